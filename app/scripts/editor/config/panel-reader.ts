/*
 * Carries the panel's controls back into the selected level. Each reader normalizes what its
 * control holds and compares it with the level's own value, normalized the same way; only a
 * difference is written, to the variant of each mode in the edit scope. Missions are the
 * exception: they are handed to storeMissions on every read. The comparison starts from the level
 * as it is now, so the panel must have been rendered for that same level first.
 */
import type { AuthoredMission } from '../../game/outcome/types';
import { fallSpeedValueToFallMs } from '../../game/piece/fall/fall-speed';
import { clampEditorCols } from '../../rules/authored-cell-rules';
import { sameJson } from '../document/records';
import type { DesignMode, EditorLevel, EditorLevelSettings } from '../document/types';
import { missionList, missionsOfList } from '../missions/chip-record';
import { configSlider } from './controls';
import { writeSpecials, writeTimeLimit } from './level-writes';
import type { ConfigParams, ConfigSpecials, EditorConfigModel } from './model';
import { isActiveTile, specialIdOf, specialTiles, specialZones, tilePercent } from './specials/tiles';

export interface EditorConfigPanelReaderDeps {
  document: Document;
  model: Pick<EditorConfigModel, 'normalizeParams' | 'normalizeSpecials'>;
  isReadOnly(): boolean;
  getCurrentLevel(): EditorLevel | null;
  levelVariant(level: EditorLevel): EditorLevel;
  scopeModes(): DesignMode[];
  mutableLevelVariant(level: EditorLevel, mode: DesignMode): EditorLevelSettings;
  getVisibleCols(): number;
  enforceMissionVarietyMinimum(slider: HTMLInputElement): unknown;
  /** Replaces the list of the current mission mode. */
  storeMissions(level: EditorLevel, missions: AuthoredMission[]): void;
}

export interface EditorConfigPanelReader {
  /**
   * Writes into the selected level only what differs from what was rendered. So a co-op variant keeps its own
   * settings until the designer touches just that control.
   */
  read(): void;
}

/**
 * Runs one write for each mode in the edit scope. The mutable variant is fetched only here, so a
 * read that finds no difference does not ask for one.
 */
type WriteToScope = (write: (variant: EditorLevelSettings, mode: DesignMode) => void) => void;

export function createEditorConfigPanelReader(deps: EditorConfigPanelReaderDeps): EditorConfigPanelReader {
  const { document, model } = deps;

  /** The controls of a panel that shows no level would overwrite one with their defaults. */
  const isBlank = (): boolean => document.getElementById('cfg-fields')?.style.display === 'none';

  // Columns need a second case. A level without a column count is shown with the clamped default,
  // so nothing differs, yet the count is still stored. The `??` lets a variant that has its own
  // count keep it.
  function readColumns(shownCols: number | undefined, toScope: WriteToScope): void {
    const cols = clampEditorCols(deps.getVisibleCols());
    if (cols !== clampEditorCols(shownCols)) toScope((variant) => Object.assign(variant, { cols }));
    else if (shownCols == null) toScope((variant) => Object.assign(variant, { cols: variant.cols ?? cols }));
  }

  // The slider holds a speed, not milliseconds. The shown fallMs has been through the same scale,
  // so a stored 400 that is shown as 397 counts as untouched and stays 400.
  function readSpeed(shown: ConfigParams, toScope: WriteToScope): void {
    const slider = configSlider(document, 'speed');
    if (!slider) return;
    const fallMs = fallSpeedValueToFallMs(slider.value);
    if (fallMs !== shown.fallMs) toScope((variant) => Object.assign(variant, { fallMs }));
  }

  function readVariety(shown: ConfigParams, toScope: WriteToScope): void {
    const slider = configSlider(document, 'variety');
    if (!slider) return;
    // Must come before the value is read, because it may raise the slider to what the missions
    // need.
    deps.enforceMissionVarietyMinimum(slider);
    const { maxTypes } = model.normalizeParams({ maxTypes: slider.value });
    if (maxTypes !== shown.maxTypes) toScope((variant) => Object.assign(variant, { maxTypes }));
  }

  function readTime(shown: ConfigParams, toScope: WriteToScope): void {
    const slider = configSlider(document, 'time');
    if (!slider) return;
    // Slider seconds become milliseconds before normalizing. A level that stores 7000 is shown at
    // 15 s; both sides then come to 15 000 and the 7000 stays.
    const { timeMs } = model.normalizeParams({ timeMs: Number.parseInt(slider.value, 10) * 1000 });
    if (timeMs !== shown.timeMs) toScope((variant, mode) => writeTimeLimit(variant, mode, timeMs));
  }

  function readSpecials(shown: ConfigSpecials, toScope: WriteToScope): void {
    // With fewer than two zones the tiles have not been laid out. Reading on would take the
    // missing tiles for default settings and could overwrite the level's own.
    if (specialZones(document).length < 2) return;
    const tiles = specialTiles(document);
    const byId = <Value>(read: (tile: HTMLElement) => Value) =>
      Object.fromEntries(tiles.map((tile) => [specialIdOf(tile), read(tile)]));
    // Normalizing puts the specials in table order, so the position of a tile in the panel makes
    // no difference to the comparison.
    const specials = model.normalizeSpecials({
      allowedSpecials: byId(isActiveTile),
      specialSpawnPercents: byId(tilePercent),
    });
    if (!sameJson(specials, shown)) toScope((variant) => writeSpecials(variant, specials));
  }

  return {
    read() {
      const level = deps.getCurrentLevel();
      if (!level || deps.isReadOnly() || isBlank()) return;
      const shown = deps.levelVariant(level);
      // Taken before the first write, so that the later comparisons still see the values the level
      // had at the start.
      const params = model.normalizeParams(shown);
      const toScope: WriteToScope = (write) => {
        for (const mode of deps.scopeModes()) write(deps.mutableLevelVariant(level, mode), mode);
      };

      readColumns(shown.cols, toScope);
      readSpeed(params, toScope);
      readVariety(params, toScope);
      readTime(params, toScope);
      readSpecials(model.normalizeSpecials(shown), toScope);
      const list = missionList(document);
      // Skipped when the list is not in the page. An empty list, however, is stored as such and
      // clears the missions of the current mode.
      if (list) deps.storeMissions(level, missionsOfList(list));
    },
  };
}
