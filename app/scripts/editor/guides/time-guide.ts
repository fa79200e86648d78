/*
 * Gathers what the time estimator needs from the panel, the board and the stored level, and shows
 * the resulting estimate in the time slider's tooltip. Each reading is taken afresh and nothing is
 * cached, so an estimate follows the latest edits. The tooltip sets the chosen limit beside the
 * estimated target and names a tier for how the two compare. The estimate and its input are also
 * handed out for use outside the tooltip.
 */
import type { AuthoredMission } from '../../game/outcome/types';
import { fallSpeedValueToFallMs, normalizeFallMsForPlay } from '../../game/piece/fall/fall-speed';
import { cellHiddenRewardType, cellMysteryTargetType, editorCellType } from '../../rules/authored-cell-rules';
import {
  blockIdToIndex,
  blockIndexToId,
  NORMAL_BLOCK_COUNT,
  STANDARD_APPEARANCE_ORDER_IDS,
  UNKNOWN_BLOCK_TYPE,
} from '../../rules/block-table';
import { MAX_BOARD_COLS, MIN_BOARD_COLS } from '../../rules/board-tuning';
import { configSlider } from '../config/controls';
import { cellPosition } from '../document/records';
import type { EditorBoard, EditorLevelSettings } from '../document/types';
import { missionList, missionsOfList } from '../missions/chip-record';
import { type ActiveSpecialsSources, activeSpecials } from './active-specials';
import type { LevelTimeInput } from './estimate/input';
import {
  editorTimeTierForEstimate,
  estimateEditorLevelTime,
  type LevelTimeEstimate,
} from './estimate/time-estimator';
import { clamp, wholeSliderValue } from './numbers';
import { createSliderGuide, type EditorSliderGuide, type SliderGuideDeps } from './slider-guide';

/**
 * Used where there is neither a speed slider nor a stored fall time.
 */
const DEFAULT_FALL_MS = 250;

export interface EditorTimeGuideDeps extends SliderGuideDeps, ActiveSpecialsSources {
  /** Of the selected level, in the active mode. */
  levelVariant(): EditorLevelSettings | null;
  storedMissions(): AuthoredMission[];
  visibleCols(): number;
  boardCells(): EditorBoard;
}

export interface EditorTimeGuide extends EditorSliderGuide {
  /** The level as the panel shows it; what the panel lacks, as it is stored. */
  readInput(): LevelTimeInput;
  estimate(): LevelTimeEstimate;
  tierKey(availableSeconds: number, details?: LevelTimeEstimate): string;
}

/** A mission names its block by id, by alias or by type number, and a chip holds the number as text. */
function withBlockId(mission: AuthoredMission): AuthoredMission {
  if (mission?.kind !== 'block') return mission;
  // Digits held as text must become a number before the lookup: "3" is looked up as type 3, not as
  // an id spelled "3". Ids and aliases go through unchanged.
  const block = String(mission.blockIdx);
  const type = blockIdToIndex(/^\d+$/.test(block) ? Number(block) : mission.blockIdx);
  return { ...mission, blockIdx: blockIndexToId(type) };
}

/**
 * A missing type takes the default, so undefined and the unknown type both end as an empty id.
 */
const optionalId = (type = UNKNOWN_BLOCK_TYPE): string =>
  type === UNKNOWN_BLOCK_TYPE ? '' : blockIndexToId(type);

/**
 * Flattens the board's keyed cells into a list, with the position read from the key and types
 * turned into ids.
 */
const listedCells = (board: EditorBoard) =>
  Object.entries(board).map(([key, cell]) => ({
    ...cellPosition(key),
    typeId: blockIndexToId(editorCellType(cell)),
    hiddenRewardId: optionalId(cellHiddenRewardType(cell)),
    mysteryTargetId: optionalId(cellMysteryTargetType(cell)),
  }));

/** "2m 05s", with the units in elements of their own: the line around them is set in capitals. */
function timeNodes(document: Document, time: number): (string | Node)[] {
  if (!Number.isFinite(time)) return ['∞'];
  // Makes a new span on each call, because a node can stand in one place only and "2m 05s" needs
  // two.
  const unit = (textContent: string) =>
    Object.assign(document.createElement('span'), { className: 'editor-time-unit', textContent });
  const minutes = Math.floor(time / 60);
  const seconds = String(time % 60);
  if (minutes === 0) return [seconds, unit('s')];
  // Seconds are padded only after minutes: 125 gives 2m 05s, 120 gives just 2m, and 45 has already
  // returned as 45s.
  const rest = time % 60 === 0 ? [] : [` ${seconds.padStart(2, '0')}`, unit('s')];
  return [String(minutes), unit('m'), ...rest];
}

export function createEditorTimeGuide(deps: EditorTimeGuideDeps): EditorTimeGuide {
  const { document, translate } = deps;

  function readInput(): LevelTimeInput {
    const level = deps.levelVariant();
    const list = missionList(document);
    const speed = configSlider(document, 'speed');
    // With || a 0 counts as no value too, so it falls through to the stored maximum and then to
    // the full block count.
    const variety =
      wholeSliderValue(configSlider(document, 'variety')) || level?.maxTypes || NORMAL_BLOCK_COUNT;
    // The mission list in the panel wins over the stored missions even when it is empty; those
    // serve only while the list is not on the page.
    return {
      missions: (list ? missionsOfList(list) : deps.storedMissions()).map(withBlockId),
      standardTypes: clamp(variety, 1, NORMAL_BLOCK_COUNT),
      columns: clamp(deps.visibleCols(), MIN_BOARD_COLS, MAX_BOARD_COLS),
      fallMs: speed
        ? fallSpeedValueToFallMs(speed.value)
        : normalizeFallMsForPlay(level?.fallMs ?? DEFAULT_FALL_MS),
      specialPercents: activeSpecials(deps),
      cells: listedCells(deps.boardCells()),
      standardIds: STANDARD_APPEARANCE_ORDER_IDS,
    };
  }

  const estimate = (): LevelTimeEstimate => estimateEditorLevelTime(readInput());
  // The default estimate is computed only when the caller passes none. The tooltip passes its own,
  // so that tier and target rest on the same reading.
  const tierKey = (availableSeconds: number, details = estimate()): string =>
    `editor.timeTier.${editorTimeTierForEstimate(availableSeconds, details)}`;

  const guide = createSliderGuide(deps, {
    id: 'editor-time-tooltip',
    describe(input) {
      // 0 stands for no limit and is shown as words instead of as 0s.
      const seconds = wholeSliderValue(input);
      const details = estimate();
      return {
        tierKey: tierKey(seconds, details),
        value: [
          ...(seconds === 0 ? [translate('editor.unlimitedTime')] : timeNodes(document, seconds)),
          ` · ${translate('editor.timeGuideTarget')} ≈ `,
          ...timeNodes(document, details.targetSeconds),
        ],
      };
    },
  });

  return { ...guide, readInput, estimate, tierKey };
}
