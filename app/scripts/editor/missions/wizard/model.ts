/*
 * Keeps the choices of one open wizard and steers them to missions that the list doesn't hold yet.
 * The existing missions become keys once, at creation; the search tries candidates against them,
 * and `_applyExecutionSelection` copies what it finds into the one shared `state`. When nothing is
 * found, the state stays as it was. `chooseAssignee` writes without a search, so `isAssigneeFree`
 * should be asked first; otherwise `_coerceWizardSelection` moves the state on at the next render.
 */
import type { AuthoredMission, MissionLinkSize } from '../../../game/outcome/types';
import type { BlockDef } from '../../../rules/block-table';
import type { DesignMode } from '../../document/types';
import { AS_TEAM, createWizardSearch, type ExecutionChoice, type WizardSelection } from './search';
import {
  _defaultMissionCount,
  _missionWizardKeyFromMission,
  _missionWizardKeyFromState,
  _steps,
  _wizardStateFromMission,
  type Assignee,
  freshWizardState,
  type MissionType,
  missionFromWizardState,
  type WizardState,
} from './state';

export interface MissionWizardModelDeps {
  _editorMissionAvailableBlockDefs(): readonly BlockDef[];
  getEditorCampaignMode(): boolean;
  getEditorMissionMode(): DesignMode;
}

/** One opening of the wizard. No choice leads to a mission that the list already holds. */
export interface MissionWizardModel {
  state: Readonly<WizardState>;
  _isCoopMissionWizard(): boolean;
  _typeHasAvailableMission(type: MissionType): boolean;
  isBlockFree(blockId: string): boolean;
  isLinkSizeFree(linkSize: MissionLinkSize): boolean;
  isComboSizeFree(comboSize: number): boolean;
  isAssigneeFree(assignee: Assignee): boolean;
  _applyMissionTypeDefaults(type: MissionType): void;
  _setMissionLinkSize(linkSize: MissionLinkSize): void;
  /** False when the block has no free mission. */
  chooseBlock(blockId: string): boolean;
  chooseComboSize(comboSize: number): void;
  chooseAssignee(assignee: Assignee): void;
  /** The team flag of the current type. With nothing free that way, nothing changes. */
  setTeam(team: boolean): void;
  /** False at either end of the counter. */
  stepCount(delta: number): boolean;
  moveStep(delta: number): void;
  /** Moves a state that names a taken mission to the nearest free one. */
  _coerceWizardSelection(): void;
  /** Null while the state names a taken mission. */
  mission(): AuthoredMission | null;
}

const MAX_COUNT = 99;

export function createMissionWizardModel(
  deps: MissionWizardModelDeps,
  edited?: AuthoredMission | null,
  existingMissions: readonly AuthoredMission[] = [],
): MissionWizardModel {
  const isCoop = () => deps.getEditorCampaignMode() && deps.getEditorMissionMode() === 'coop';
  // These keys are built for the mode at creation, while later candidates use the mode of their
  // moment, so the mode has to stay the same during an opening. If the list contained the edited
  // mission itself, its unchanged state would count as taken.
  const takenKeys = new Set(
    existingMissions.map((mission) => _missionWizardKeyFromMission(mission, isCoop())),
  );
  const _isMissionWizardKeyTaken = (key: string) => key !== '' && takenKeys.has(key);
  const search = createWizardSearch({
    isCoop,
    isTaken: _isMissionWizardKeyTaken,
    offeredBlockIds: () => deps._editorMissionAvailableBlockDefs().map(({ id }) => id),
  });
  const state = edited ? _wizardStateFromMission(edited) : freshWizardState();

  const isTaken = (candidate: WizardState) =>
    _isMissionWizardKeyTaken(_missionWizardKeyFromState(candidate, isCoop()));
  // The current execution comes first, so a new size keeps the player or team wherever that is
  // still free.
  const linkChoices = () => search._missionExecutionChoices(state.teamLink, state.assignee);
  const comboChoices = () => search._missionExecutionChoices(state.teamCombo, state.assignee);

  // Looks for this very size and lets only the execution give way. Air is tried for the team
  // alone, whatever choices are passed in.
  const _availableLinkExecution = (linkSize: MissionLinkSize, choices = linkChoices()) =>
    search.freeExecution(
      state.type === 'block' ? 'block' : 'pair',
      { linkSize, blockId: state.blockId },
      linkSize === 'air' ? [AS_TEAM] : choices,
    );

  const _availableComboExecution = (comboSize: number, choices = comboChoices()) =>
    search.freeExecution('combo', { comboSize }, choices);

  // Without explicit choices the search starts from anyone, not from the current player. A newly
  // chosen block may therefore change the assignee, and the link size as well.
  const blockSelection = (blockId: string | null, choices = search._missionExecutionChoices()) =>
    search._firstAvailableBlockLinkSelection(blockId, state.linkSize, choices);

  function _applyExecutionSelection(selection: WizardSelection | undefined): boolean {
    if (!selection) return false;
    const { team, assignee, ...goal } = selection;
    Object.assign(state, goal);
    // The flag's field depends on the type, so `state.type` has to be set before a selection is
    // applied.
    state[state.type === 'combo' ? 'teamCombo' : 'teamLink'] = team;
    // A team selection leaves the assignee in the state. Switching the team on and off again
    // therefore returns to "guest" if that was chosen before and is still free.
    if (!team) state.assignee = assignee;
    return true;
  }

  function resetCount(): void {
    state.count = _defaultMissionCount(state.type, state.linkSize);
  }

  // Stays within the steps of the current type: with three steps, moving on from index 2 remains
  // at 2. A delta of 0 only pulls an index back that has become too high.
  function moveStep(delta: number): void {
    state.step = Math.max(0, Math.min(_steps(state.type).length - 1, state.step + delta));
  }

  function _applyMissionTypeDefaults(wanted: MissionType): void {
    // A type with nothing free gives way to another one; if every type is used up, the state isn't
    // touched.
    const type = search._firstAvailableMissionType(wanted);
    if (!type) return;
    state.type = type;
    // A pair or combo names no block. Choosing the block type again keeps the id, which the search
    // then prefers.
    if (type !== 'block') state.blockId = null;
    if (type === 'combo') {
      state.linkSize = 'simple';
      state.teamLink = false;
    }
    _applyExecutionSelection(search.openingSelection(type, state.blockId));
    // Has to follow the selection, because the default depends on the link size just found: "any"
    // starts at 8 and "double" at 3.
    resetCount();
    // The new type may have fewer steps.
    moveStep(0);
  }

  function _setMissionLinkSize(linkSize: MissionLinkSize): void {
    if (!_applyExecutionSelection(_availableLinkExecution(linkSize))) return;
    // The search finds air as a team goal and so sets the flag. The state drops it again along
    // with any player, so picking air after "host" gives an air mission that names neither.
    if (linkSize === 'air') {
      state.teamLink = false;
      state.assignee = 'any';
    }
    resetCount();
  }

  /** The current size if it is free under one of these choices, else another size; never another block. */
  function selectionUnder(choices: readonly ExecutionChoice[]): WizardSelection | undefined {
    const { type, linkSize, comboSize } = state;
    if (type === 'combo') {
      return (
        _availableComboExecution(comboSize, choices) ??
        search._firstAvailableComboSelection(comboSize, choices)
      );
    }
    // The size gives way, the team choice doesn't: if "double" is taken for the team, switching
    // the team on leads to another size for the team, or to no change at all.
    return (
      _availableLinkExecution(linkSize, choices) ??
      (type === 'block'
        ? blockSelection(state.blockId, choices)
        : search._firstAvailablePairSelection(linkSize, choices))
    );
  }

  // Wider than `selectionUnder`: every execution is allowed, and a block mission may move to
  // another block.
  function nearestFreeSelection(): WizardSelection | undefined {
    if (state.type === 'pair') return search._firstAvailablePairSelection(state.linkSize, linkChoices());
    if (state.type === 'combo') return search._firstAvailableComboSelection(state.comboSize, comboChoices());
    return search._firstAvailableBlockSelection(state.blockId, state.linkSize, linkChoices());
  }

  function _coerceWizardSelection(): void {
    if (!search._typeHasAvailableMission(state.type)) {
      _applyMissionTypeDefaults('pair');
    } else if (isTaken(state) || (state.type === 'block' && !state.blockId)) {
      _applyExecutionSelection(nearestFreeSelection());
      resetCount();
    }
  }

  function stepCount(delta: number): boolean {
    const before = state.count;
    state.count = Math.max(1, Math.min(MAX_COUNT, before + delta));
    // Tells whether the count moved: 98 plus 1 gives 99 and true, 99 plus 1 stays at 99 and gives
    // false, which ends the repeat of a held button.
    return state.count !== before;
  }

  // An edited mission opens on its last step with its own values; the defaults would overwrite
  // them.
  if (edited) state.step = _steps(state.type).length - 1;
  else _applyMissionTypeDefaults('pair');

  return {
    state,
    _isCoopMissionWizard: isCoop,
    _typeHasAvailableMission: search._typeHasAvailableMission,
    // A block counts as free if any size and any execution is left for it, while the size checks
    // below ask for one exact size.
    isBlockFree: (blockId) => blockSelection(blockId) !== undefined,
    isLinkSizeFree: (linkSize) => _availableLinkExecution(linkSize) !== undefined,
    isComboSizeFree: (comboSize) => _availableComboExecution(comboSize) !== undefined,
    // Tries the current state with just the player exchanged, so no size gives way here.
    isAssigneeFree: (assignee) => !isTaken({ ...state, assignee }),
    _applyMissionTypeDefaults,
    _setMissionLinkSize,
    chooseBlock: (blockId) => _applyExecutionSelection(blockSelection(blockId)),
    chooseComboSize(comboSize) {
      _applyExecutionSelection(_availableComboExecution(comboSize));
    },
    chooseAssignee(assignee) {
      state.assignee = assignee;
    },
    setTeam(team) {
      _applyExecutionSelection(selectionUnder(search._executionChoicesForTeam(team, state.assignee)));
    },
    stepCount,
    moveStep,
    _coerceWizardSelection,
    mission: () => (isTaken(state) ? null : missionFromWizardState(state, isCoop())),
  };
}
