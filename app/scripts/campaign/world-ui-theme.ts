/*
 * Adjusts the HUD's offsets to the frame art of the current world through CSS variables. A
 * complete set of defaults is overlaid with the corrections for one art number, or with those for
 * community worlds. The corrections are kept as a text table that is parsed once, when the module
 * loads. Applying a world rewrites the full set and switches the mode classes on the body, so the
 * result depends on the new world alone.
 */
import type { WorldRef } from '../game/render/world-asset-resolver';

/** Style variables by name. */
type Theme = Readonly<Record<string, string>>;

/**
 * Shared by the HUD, score and level values, which keeps the three alike by default.
 */
const VALUE_GRADIENT = 'linear-gradient(180deg, #FFF5A0 0%, #FFD700 30%, #FFA500 65%, #CC6600 100%)';

/**
 * Must name each variable that any correction sets. One that appeared only in a correction would
 * not be written for the other worlds and would keep its last value.
 */
const DEFAULT_THEME: Theme = {
  '--hud-gold-label-gradient': 'linear-gradient(180deg, #FFE87A 0%, #D4A000 50%, #A06800 100%)',
  '--hud-gold-value-gradient': VALUE_GRADIENT,
  '--score-value-gradient': VALUE_GRADIENT,
  '--level-value-gradient': VALUE_GRADIENT,
  '--hud-gold-glow-strong': 'rgba(255, 160, 0, 0.9)',
  '--hud-gold-glow-soft': 'rgba(255, 100, 0, 0.6)',
  '--hud-content-y': '0px',
  '--score-content-top': '36px',
  '--score-content-bottom': '28px',
  '--score-optical-y': '0px',
  '--score-medal-optical-y': '0px',
  '--level-content-top': '38px',
  '--level-content-bottom': '28px',
  '--level-text-optical-x': '0px',
  '--level-text-optical-y': '0px',
  '--level-sub-optical-y': '0px',
  '--level-map-optical-x': '0px',
  '--level-map-optical-y': '0px',
  '--next-content-top': '44px',
  '--next-content-bottom': '31px',
  '--next-content-optical-y': '0px',
  '--time-content-top': '47px',
  '--time-content-bottom': '35px',
  '--time-text-optical-x': '-30px',
  '--time-content-optical-y': '0px',
  '--time-clock-optical-y': '0px',
  '--xp-content-optical-y': '0px',
  '--xp-bar-optical-y': '0px',
  '--mission-title-optical-y': '0px',
  '--inventory-title-optical-y': '0px',
  '--inventory-slots-optical-x': '0px',
  '--inventory-slots-optical-y': '0px',
  '--level-complete-bonus-optical-y': '30px',
  '--mission-text-color': '#9AABC0',
  '--mission-count-color': '#DCE9FF',
  '--mission-complete-color': 'var(--world-accent, #A050FF)',
};

/** Corrections in pixels for the art of worlds 1 to 8 and the boss world, 9. A dot keeps the default. */
const CORRECTIONS = `
  --score-content-top            40  45  47  42  47  49  40  46   .
  --score-content-bottom         20  35  21  30  22  24  21  29   .
  --score-optical-y               4   .   4   .   .   .   .  -3  10
  --score-medal-optical-y        -4   .   .   .   .   .   .   .   .
  --level-content-top            38  38  38  35  40  42  38  39   .
  --level-content-bottom         24  27  26  35  24  27  28  29   .
  --level-text-optical-x         -8 -16  -6  -8 -10 -10 -10 -10 -10
  --level-text-optical-y          .  -3  -3   .   .   .   .  -2   .
  --level-sub-optical-y           2   2   .   4   3   .   .   .   .
  --level-map-optical-x           .  -2  -2  -1   .  -1   .  -1   .
  --level-map-optical-y          -1  -5  -5  -1   1   1  -4  -5   .
  --next-content-optical-y        .  -4  -8  -8   .   .   .  -6   .
  --time-content-optical-y        4  -2   .   .   .   .   .  -2   .
  --time-clock-optical-y          .   .   .   .   .   .   .   .  -4
  --xp-content-optical-y          2   .   1   1   4   .  -1   .   1
  --xp-bar-optical-y              .   .   .   1   .   .   .   1   1
  --mission-title-optical-y       4   2   8   4  -2   5  -2   2   3
  --inventory-title-optical-y    -5  -5  -4  -4  -4  -3  -4  -4  -4
  --inventory-slots-optical-x     .   .   .   .   .   .   .   .   2
  --inventory-slots-optical-y     .   2   2   2   2   2   2   2   1
`;

/**
 * Each row becomes the variable name at index 0 and the value for art n at index n. The outer trim
 * removes the blank first and last lines, which would otherwise turn into rows with an empty name.
 */
const correctionRows = CORRECTIONS.trim()
  .split('\n')
  .map((line) => line.trim().split(/\s+/));

/** What each world's HUD art changes in the defaults, by art number. */
export const WORLD_UI_THEMES: Readonly<Record<number, Theme>> = Object.freeze(
  Object.fromEntries(
    Array.from({ length: 9 }, (_, index) => [
      index + 1,
      Object.fromEntries(
        correctionRows
          .filter((row) => row[index + 1] !== '.')
          .map((row) => [row[0], `${row[index + 1]}px`] as const),
      ),
    ]),
  ),
);

/**
 * Laid over the defaults for worlds that have no asset directory and are not survival. Pixel units
 * are written out here, whereas the table parser adds them.
 */
const COMMUNITY_CORRECTIONS: Theme = {
  '--level-map-optical-y': '-3px',
  '--level-text-optical-x': '-12px',
  '--next-content-optical-y': '-4px',
  '--mission-title-optical-y': '1px',
  '--inventory-title-optical-y': '-3px',
};

/**
 * Deathmatch is recognised by this exact directory, so it has to match what assetDir returns.
 */
const DEATHMATCH_DIR = 'assets/levels/deathmatch';

export interface WorldUiThemeViewDeps {
  document: Document;
  /**
   * An empty or absent answer means the world has no frame art; it is then treated as community
   * unless it is survival.
   */
  assetDir(worldRef: WorldRef): string | null | undefined;
  /**
   * Selects the table column, 1 to 9. Without a number, or with one outside the table, the
   * defaults stand.
   */
  assetId(worldRef: WorldRef): number | null | undefined;
  isSurvivalWorld(worldRef: WorldRef): boolean;
}

export interface WorldUiThemeView {
  /** Fits the HUD to the frame art of a world. Writes every variable, so nothing of the last world stays. */
  apply(worldRef: WorldRef): void;
}

export function createWorldUiThemeView(deps: WorldUiThemeViewDeps): WorldUiThemeView {
  const { document } = deps;

  function apply(worldRef: WorldRef): void {
    const directory = deps.assetDir(worldRef);
    // The art number is only asked for when there is a directory, so a community world can't pick
    // up an official world's corrections.
    const art = directory ? deps.assetId(worldRef) : null;
    const deathmatch = directory === DEATHMATCH_DIR;
    const survival = deps.isSurvivalWorld(worldRef);
    const community = !directory && !survival;

    // Later spreads win, and spreading null adds nothing. For art 2, '--level-text-optical-x'
    // starts at 0px and ends at -16px, while '--score-optical-y' has a dot in that column and
    // stays at 0px. '--hud-content-y' is set last, so a table row for it would have no effect.
    const theme: Record<string, string> = {
      ...DEFAULT_THEME,
      ...(art ? WORLD_UI_THEMES[art] : null),
      ...(community ? COMMUNITY_CORRECTIONS : null),
      '--hud-content-y': community || survival || art === 1 ? '0px' : '-4px',
    };

    const marks = document.body.classList;
    marks.add('optical-hud-mode');
    // Passing the flag makes toggle remove the class when it is false; without it, applying the
    // same kind of world twice would switch the class off again.
    marks.toggle('community-hud-mode', community);
    marks.toggle('survival-hud-mode', survival);
    marks.toggle('deathmatch-hud-mode', deathmatch);

    // A variable set on the map element itself wins over the one inherited from the root, so both
    // get the same values. The element is looked up on each call and skipped when absent.
    for (const target of [document.documentElement, document.getElementById('world-map')]) {
      if (!target) continue;
      for (const [name, value] of Object.entries(theme)) target.style.setProperty(name, value);
    }
  }

  return { apply };
}
