/*
 * Writes a mission into the data attributes of a chip and reads it back, so that the order and
 * content of a list element can be turned into mission records. Storing fills in defaults; reading
 * normalizes again and leaves out members that do not belong to the mission's kind. Attributes
 * hold strings, so a blockIdx of 4 comes back as '4'.
 */
import { normalizeMissionAssignee } from '../../game/outcome/missions/mission-records';
import type { AuthoredMission } from '../../game/outcome/types';
import { normalizeMissionComboSize } from '../../game/stage/mission-panel/mission-panel-labels';

// While the configuration tab is shown, the chips are the mission list: each keeps its mission in data attributes.

export const CHIP_SELECTOR = '.cfg-mission-chip';
export const DROP_BEFORE = 'chip-drop-before';
export const DROP_AFTER = 'chip-drop-after';

const DEFAULT_COUNT = 3;

export const missionList = (document: Document): HTMLElement | null =>
  document.getElementById('cfg-missions-list');

export const chipsOf = (list: Element | null): HTMLElement[] => [
  ...(list?.querySelectorAll<HTMLElement>(CHIP_SELECTOR) ?? []),
];

export function storeInChip({ dataset }: HTMLElement, mission: AuthoredMission): void {
  const { kind, comboSize } = mission;
  dataset.kind = kind ?? '';
  // The default replaces a missing count only. A stored 0 is kept in the attribute, yet reading
  // turns it, like unreadable text, into 1.
  dataset.count = String(mission.count ?? DEFAULT_COUNT);
  dataset.blockIdx = String(mission.blockIdx ?? '');
  dataset.linkSize = mission.linkSize || 'simple';
  // Other kinds keep their size unnormalized, or get 2, although reading returns a size for
  // 'combo' alone.
  dataset.comboSize = String(kind === 'combo' ? normalizeMissionComboSize(comboSize) : (comboSize ?? 2));
  dataset.team = String(mission.team === true);
  dataset.assignee = normalizeMissionAssignee(mission.assignee);
}

/** The members come in the order in which levels are stored and compared. */
export function missionFromChip({ dataset }: HTMLElement): AuthoredMission {
  const { kind = '' } = dataset;
  const assignee = normalizeMissionAssignee(dataset.assignee);
  // A spread of false or of an empty string adds nothing, so optional members are absent instead
  // of being present as undefined.
  return {
    kind,
    ...(kind === 'block' && { blockIdx: dataset.blockIdx ?? '', linkSize: dataset.linkSize || 'simple' }),
    ...(kind === 'combo' && { comboSize: normalizeMissionComboSize(dataset.comboSize) }),
    ...(dataset.team === 'true' && { team: true }),
    ...(assignee && { assignee }),
    count: Number.parseInt(dataset.count ?? '', 10) || 1,
  };
}

export const missionsOfList = (list: Element | null): AuthoredMission[] => chipsOf(list).map(missionFromChip);
