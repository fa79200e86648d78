/*
 * Keeps a mission in the making as plain data and turns it to and from the authored form. An
 * existing mission comes in through _wizardStateFromMission, which lays its goal over a fresh
 * state, and goes out again through missionFromWizardState. The key functions boil either form
 * down to one string, the mission's side first becoming a state, so that both sides are compared
 * by the same rules. Nothing here keeps state between calls.
 */
import { normalizeMissionAssignee } from '../../../game/outcome/missions/mission-records';
import type { AuthoredMission, MissionLinkSize } from '../../../game/outcome/types';
import { normalizeMissionComboSize } from '../../../game/stage/mission-panel/mission-panel-labels';

export const MISSION_TYPES = ['pair', 'combo', 'block'] as const;
const LINK_SIZES = ['simple', 'air', 'double', 'triple', 'any'] as const;
export const COMBO_SIZES: readonly number[] = [2, 3, 4, 5, 6, 7, 8, 9, 10];
export const ASSIGNEES = ['any', 'host', 'guest'] as const;

export type MissionType = (typeof MISSION_TYPES)[number];
export type Assignee = (typeof ASSIGNEES)[number];
export type WizardStep = 'type' | 'block' | 'linksize' | 'combosize' | 'count';

/** A mission in the making. */
export interface WizardState {
  type: MissionType;
  blockId: string | null;
  linkSize: MissionLinkSize;
  comboSize: number;
  teamLink: boolean;
  teamCombo: boolean;
  /** Kept while a team flag is on, so that it comes back. */
  assignee: Assignee;
  count: number;
  /** Index into the type's steps. */
  step: number;
}

/**
 * WizardState.step is an index into one of these lists, so it has a meaning only together with the
 * type. In each list the type question comes first and the count last.
 */
const STEPS: Record<MissionType, readonly WizardStep[]> = {
  pair: ['type', 'linksize', 'count'],
  combo: ['type', 'combosize', 'count'],
  block: ['type', 'block', 'linksize', 'count'],
};

const DEFAULT_COUNTS = {
  pair: { simple: 8, air: 8, double: 3, triple: 1, any: 8 },
  block: { simple: 3, air: 3, double: 2, triple: 1, any: 3 },
} as const;

export const _steps = (type: MissionType): readonly WizardStep[] => STEPS[type];

/**
 * A combo starts at 1 whatever the link size. Otherwise type and size decide together: 'double'
 * gives 3 for a pair but 2 for a block.
 */
export const _defaultMissionCount = (type: MissionType, linkSize: MissionLinkSize): number =>
  type === 'combo' ? 1 : DEFAULT_COUNTS[type][linkSize];

/**
 * An air link takes both partners, so without co-op the list shrinks to simple, double, triple and
 * any.
 */
export const offeredLinkSizes = (coop: boolean): MissionLinkSize[] =>
  LINK_SIZES.filter((size) => coop || size !== 'air');

export const freshWizardState = (): WizardState => ({
  type: 'pair',
  blockId: null,
  linkSize: 'any',
  comboSize: 2,
  teamLink: false,
  teamCombo: false,
  assignee: 'any',
  count: 8,
  step: 0,
});

const asLinkSize = (value: unknown) => LINK_SIZES.find((size) => size === value);

/**
 * Gives only the fields that the mission's kind decides; the caller fills the rest from a fresh
 * state. A kind that is neither combo nor block is read as a pair's link size, and an unknown one
 * becomes 'any'.
 */
function goalOf(mission: AuthoredMission): Partial<WizardState> {
  const team = mission.team === true;
  if (mission.kind === 'combo') {
    const comboSize = normalizeMissionComboSize(mission.comboSize);
    return { type: 'combo', linkSize: 'simple', comboSize, teamCombo: team };
  }
  // Air is a joint link by itself, so the team flag stays off beside it.
  const link = (linkSize: MissionLinkSize) => ({ linkSize, teamLink: team && linkSize !== 'air' });
  if (mission.kind !== 'block') return link(asLinkSize(mission.kind) ?? 'any');
  // Goes through a string so that an index of 0 survives as '0'; only a missing or empty index
  // becomes null.
  const blockId = String(mission.blockIdx ?? '') || null;
  return { type: 'block', blockId, ...link(asLinkSize(mission.linkSize) ?? 'simple') };
}

export function _wizardStateFromMission(mission: AuthoredMission): WizardState {
  const state = { ...freshWizardState(), ...goalOf(mission) };
  const count = Number.parseInt(String(mission.count), 10);
  state.assignee = normalizeMissionAssignee(mission.assignee) || 'any';
  // "3.7" gives 3, and 0 or -2 gives 1. A missing count parses to NaN and takes the default, which
  // needs the type and link size already in the state.
  state.count = Number.isNaN(count) ? _defaultMissionCount(state.type, state.linkSize) : Math.max(1, count);
  return state;
}

const takesBothPartners = (state: WizardState): boolean =>
  state.type === 'combo' ? state.teamCombo : state.teamLink || state.linkSize === 'air';

export const _wizardSupportsAssignee = (state: WizardState, coop: boolean): boolean =>
  coop && !takesBothPartners(state);

/** Two missions with the same key are duplicates; an empty key blocks nothing. */
export function _missionWizardKeyFromState(state: WizardState, coop: boolean): string {
  // In co-op, a double pair for the host gives "pair:double:host", and with the team flag
  // "pair:double:team". Without co-op both end in "regular", so the owner no longer tells them
  // apart.
  const owner = takesBothPartners(state) ? 'team' : state.assignee;
  const variant = coop ? owner : 'regular';
  if (state.type === 'pair') return `pair:${state.linkSize}:${variant}`;
  if (state.type === 'combo') return `combo:${state.comboSize}:${variant}`;
  return state.blockId ? `block:${state.blockId}:${state.linkSize}:${variant}` : '';
}

export function _missionWizardKeyFromMission(mission: AuthoredMission, coop: boolean): string {
  // An unknown kind has to stop here: the conversion would turn it into an 'any' pair, and its key
  // would then block a real one.
  const known = mission.kind === 'block' || mission.kind === 'combo' || asLinkSize(mission.kind);
  return known ? _missionWizardKeyFromState(_wizardStateFromMission(mission), coop) : '';
}

export function missionFromWizardState(state: WizardState, coop: boolean): AuthoredMission {
  const { type, linkSize, assignee } = state;
  // The team flag can still be on in the state after a change to air, so it is filtered out again
  // on the way out. An assignee kept behind a team flag is left out in the same way.
  const team = type === 'combo' ? state.teamCombo : state.teamLink && linkSize !== 'air';
  return {
    kind: type === 'pair' ? linkSize : type,
    count: state.count,
    ...(type === 'block' && { blockIdx: state.blockId ?? '', linkSize }),
    ...(type === 'combo' && { comboSize: state.comboSize }),
    ...(team && { team }),
    ...(assignee !== 'any' && _wizardSupportsAssignee(state, coop) && { assignee }),
  };
}
