/*
 * Walks through possible missions in a fixed order and returns the first whose key isn't taken. A
 * search combines goals, such as a size or a block, with choices of who carries them out; the
 * methods differ in the goals they line up, and `firstFree` does the walking for them. Nothing is
 * remembered between calls: mode, offered blocks and taken keys are asked for each time.
 */
import type { MissionLinkSize } from '../../../game/outcome/types';
import {
  _missionWizardKeyFromState,
  ASSIGNEES,
  type Assignee,
  COMBO_SIZES,
  freshWizardState,
  MISSION_TYPES,
  type MissionType,
  offeredLinkSizes,
  type WizardState,
} from './state';

/** Who carries a mission out. */
export interface ExecutionChoice {
  team: boolean;
  assignee: Assignee;
}

/**
 * Holds only the fields that a search varies; what is left out takes the value of a fresh state in
 * `isFree`.
 */
type Goal = Partial<Pick<WizardState, 'linkSize' | 'comboSize' | 'blockId'>>;
type Choices = readonly ExecutionChoice[];

export type WizardSelection = ExecutionChoice & Goal;
type Found = WizardSelection | undefined;

export interface WizardSearchPorts {
  isCoop(): boolean;
  offeredBlockIds(): string[];
  isTaken(key: string): boolean;
}

/** Finds the nearest mission that the list doesn't hold yet. A size gives way before the execution does. */
export interface WizardSearch {
  /** The current way first, then anyone, each player, the team. */
  _missionExecutionChoices(currentTeam?: boolean, currentAssignee?: Assignee): Choices;
  _executionChoicesForTeam(team: boolean, preferredAssignee?: Assignee): Choices;
  _firstAvailablePairSelection(preferredLink: MissionLinkSize, choices: Choices): Found;
  _firstAvailableComboSelection(preferredSize: number, choices: Choices): Found;
  _firstAvailableBlockSelection(
    preferredId: string | null,
    preferredLink: MissionLinkSize,
    choices: Choices,
  ): Found;
  _firstAvailableBlockLinkSelection(
    blockId: string | null,
    preferredLink: MissionLinkSize,
    choices: Choices,
  ): Found;
  /** The first choice under which exactly this goal is free. */
  freeExecution(type: MissionType, goal: Goal, choices: Choices): Found;
  /** Where a newly chosen type starts. */
  openingSelection(type: MissionType, preferredBlockId?: string | null): Found;
  _typeHasAvailableMission(type: MissionType): boolean;
  _firstAvailableMissionType(preferred?: MissionType): MissionType | undefined;
}

/**
 * A team has no single player, so the assignee is "any". The model uses the same value for air.
 */
export const AS_TEAM: ExecutionChoice = { team: true, assignee: 'any' };

const alone = (assignee: Assignee): ExecutionChoice => ({ team: false, assignee });

/** The offered values, the preferred one first if it is among them. */
const preferring = <T>(preferred: T | null, offered: readonly T[]): T[] => [
  ...offered.filter((value) => value === preferred),
  ...offered.filter((value) => value !== preferred),
];

export function createWizardSearch(ports: WizardSearchPorts): WizardSearch {
  // Completes the selection to a whole state, because keys are made from states. The flag fills
  // both team fields, so pairs, blocks and combos can share this check.
  function isFree(type: MissionType, { team, ...selection }: WizardSelection): boolean {
    const state = { ...freshWizardState(), ...selection, type, teamLink: team, teamCombo: team };
    return !ports.isTaken(_missionWizardKeyFromState(state, ports.isCoop()));
  }

  // The choice is the outer loop. With the choices anyone and host and the goals double and
  // simple, the order is anyone double, anyone simple, host double, host simple. Without goals the
  // result is undefined.
  const firstFree = (type: MissionType, goals: readonly Goal[], choices: Choices): Found =>
    choices
      .flatMap((choice) => goals.map((goal) => ({ ...choice, ...goal })))
      .find((selection) => isFree(type, selection));

  // A preferred size that this mode doesn't offer is left out and not tried first.
  const linkGoals = (preferred: MissionLinkSize): Goal[] =>
    preferring(preferred, offeredLinkSizes(ports.isCoop())).map((linkSize) => ({ linkSize }));

  // Under one choice, all sizes of a block are tried before the next block, so the preferred block
  // is kept longer than the preferred size.
  const firstFreeBlock = (blockIds: readonly string[], preferredLink: MissionLinkSize, choices: Choices) =>
    firstFree(
      'block',
      blockIds.flatMap((blockId) => linkGoals(preferredLink).map((goal) => ({ ...goal, blockId }))),
      choices,
    );

  const search: WizardSearch = {
    _missionExecutionChoices(team = false, assignee = 'any') {
      // Outside co-op there is nobody to choose between, so the arguments are ignored and the
      // search has a single execution to try.
      if (!ports.isCoop()) return [alone('any')];
      // The current way is put in front and its equal filtered out here, so it isn't tried twice.
      // For "host" without a team, the list begins with host and goes on with anyone, the other
      // player and the team.
      const others = [...ASSIGNEES.map(alone), AS_TEAM];
      return [
        { team, assignee },
        ...others.filter((other) => other.team !== team || other.assignee !== assignee),
      ];
    },
    _executionChoicesForTeam(team, preferredAssignee = 'any') {
      if (!ports.isCoop()) return [alone('any')];
      // Stricter than the list above: the requested team flag holds for every choice, so a search
      // can't answer "team on" with a single player.
      return team ? [AS_TEAM] : preferring(preferredAssignee, ASSIGNEES).map(alone);
    },
    _firstAvailablePairSelection: (preferredLink, choices) =>
      firstFree('pair', linkGoals(preferredLink), choices),
    _firstAvailableComboSelection: (preferredSize, choices) =>
      firstFree(
        'combo',
        preferring(preferredSize, COMBO_SIZES).map((comboSize) => ({ comboSize })),
        choices,
      ),
    _firstAvailableBlockSelection: (preferredId, preferredLink, choices) =>
      firstFreeBlock(preferring(preferredId, ports.offeredBlockIds()), preferredLink, choices),
    // Without a block there are no goals, so the answer is undefined, not some other block.
    _firstAvailableBlockLinkSelection: (blockId, preferredLink, choices) =>
      firstFreeBlock(blockId ? [blockId] : [], preferredLink, choices),
    // With a single goal neither size nor block can give way, only the execution.
    freeExecution: (type, goal, choices) => firstFree(type, [goal], choices),
    // Starts from "any" for pairs, size 2 for combos and "simple" for blocks. These are only
    // preferences: the search goes on through the other sizes, executions and offered blocks until
    // something is free.
    openingSelection(type, preferredBlockId = null) {
      const choices = search._missionExecutionChoices();
      if (type === 'pair') return search._firstAvailablePairSelection('any', choices);
      if (type === 'combo') return search._firstAvailableComboSelection(2, choices);
      return search._firstAvailableBlockSelection(preferredBlockId, 'simple', choices);
    },
    // The opening search covers every goal and execution of a type, so finding nothing there means
    // that the type is used up.
    _typeHasAvailableMission: (type) => search.openingSelection(type) !== undefined,
    // Tries the preferred type first and then the others in the order of `MISSION_TYPES`;
    // undefined means that no type has a mission left.
    _firstAvailableMissionType: (preferred = 'pair') =>
      preferring(preferred, MISSION_TYPES).find(search._typeHasAvailableMission),
  };
  return search;
}
