/*
 * Builds the popover HTML for a level, a world and a locked step as strings. Names and translated
 * texts pass through escHtml, while the level's sketch goes in as the markup it already is. The
 * start buttons carry data attributes that tell which way of starting they stand for, and the last
 * chosen way is marked as selected.
 */
import type { LevelSketchView } from '../../../game/stage/level-sketch-view';
import type { LevelEntry, WorldEntry } from '../../campaign-data-types';

/** A world of the map, or of the community's catalogue. */
export interface PractisedWorld extends Pick<WorldEntry, 'id' | 'key' | 'worldId'> {
  name?: unknown;
  levelCount?: number;
  levels?: readonly unknown[];
  finalEncounter?: boolean;
}

export interface PractisedLevel extends LevelEntry {
  boardCols?: number;
}

export interface CampaignPracticePopoverMarkupDeps<World extends PractisedWorld = PractisedWorld> {
  levelDisplayName(world: World, level: PractisedLevel, index: number): string;
  /** The level's authored starting board, if it has one. */
  levelCells(world: World, level: PractisedLevel): Readonly<Record<string, unknown>> | null | undefined;
  /** 1 when the player last practised with upgrades. */
  lastActionIndex(): number;
  levelSketchMarkup: LevelSketchView['markup'];
  escHtml(text: string): string;
  t(key: string): string;
}

/** What stands above a step or a world in practice: what would be played, and the ways to start it. */
export interface CampaignPracticePopoverMarkup<World extends PractisedWorld = PractisedWorld> {
  level(world: World, level: PractisedLevel, levelNumber: number): string;
  world(world: World): string;
  /** For a step that isn't reached yet. */
  locked(): string;
}

const DEFAULT_COLS = 8;

/**
 * The singular text is for exactly 1, so a count of 0 takes the plural one. The first {n} in the
 * text is replaced.
 */
export const worldLevelsText = (t: (key: string) => string, count: number): string =>
  t(count === 1 ? 'worlds.levelOne' : 'campaignWorlds.levels').replace('{n}', () => String(count));

export function createCampaignPracticePopoverMarkup<World extends PractisedWorld = PractisedWorld>(
  deps: CampaignPracticePopoverMarkupDeps<World>,
): CampaignPracticePopoverMarkup<World> {
  const { escHtml, t } = deps;

  // A world without a name gets an empty title rather than the word undefined.
  const title = (world: World): string =>
    `<strong class="practice-level-title practice-popover-world-title">${escHtml(String(world.name ?? ''))}</strong>`;
  const subtitle = (className: string, text: string): string =>
    `<span class="practice-popover-subtitle ${className}">${escHtml(text)}</span>`;
  // The mark is written into the tag as it is, so it has to be a plain attribute name. The label
  // is translated and then escaped.
  const button = (mark: string, textKey: string, isSelected: boolean): string =>
    `<button type="button" class="practice-level-btn${isSelected ? ' is-selected' : ''}" ${mark}>${escHtml(t(textKey))}</button>`;

  /** The way that was taken last is chosen again. */
  function buttons(start: string): string {
    // Any index other than 1 selects practice without upgrades.
    const withUpgrades = deps.lastActionIndex() === 1;
    return (
      button(start, 'campaignWorlds.practice', !withUpgrades) +
      button(`${start}-upgrades`, 'campaignWorlds.practiceWithUpgrades', withUpgrades)
    );
  }

  return {
    level(world, level, levelNumber) {
      // A column count of 0 is passed over like a missing one: first cols, then boardCols, then 8.
      const sketch = deps.levelSketchMarkup({
        cells: deps.levelCells(world, level),
        cols: level.cols || level.boardCols || DEFAULT_COLS,
        published: true,
        fitColumns: true,
      });
      // Level numbers count from 1 and the name is asked for by an index from 0, so level 3 asks
      // with 2.
      const name = subtitle('practice-level-name', deps.levelDisplayName(world, level, levelNumber - 1));
      return `<div class="practice-level-popover">${title(world)}${name}${sketch}${buttons('data-practice-start')}</div>`;
    },

    world(world) {
      const count = world.levelCount || world.levels?.length || 0;
      // The boss encounter shows no level count and has one button, which is selected whatever was
      // chosen last.
      const content = world.finalEncounter
        ? button('data-practice-world-start', 'campaignWorlds.practice', true)
        : subtitle('practice-world-level-count', worldLevelsText(t, count)) +
          buttons('data-practice-world-start');
      // A manual popover isn't closed by a click elsewhere or by Escape. Code has to show and hide
      // it.
      return `<div class="practice-level-popover practice-world-popover" popover="manual">${title(world)}${content}</div>`;
    },

    locked: () =>
      `<div class="practice-level-popover is-locked-popover"><span class="practice-level-locked-message">${escHtml(t('campaignWorlds.practiceLocked'))}</span></div>`,
  };
}
