import type { Mission } from '../../game/outcome/types';
import { wholeOf } from '../stream/wire-values';

export type DuelTransferKind = 'score' | 'combo';
export type DuelTransferDirection = 'lost' | 'gained';

export interface DuelTransferOptions {
  animate?: boolean;
  /** Only moves the progress; `finalize` shows it later. */
  deferUI?: boolean;
}

export interface ParasiteCredit {
  mission: Mission;
  amount: number;
  /** The mission's progress before. */
  before: number;
  direction: 'gained';
  onImpact(): void;
}

export interface DuelMissionTransferDeps {
  /** A versus match under duel rules. */
  active(): boolean;
  missions(): readonly Mission[];
  syncScore(): unknown;
  /** The run's score at which the score mission stands at nothing. */
  scoreBaseline(): number;
  setScoreBaseline(score: number): void;
  updateUI(): void;
  animate(
    kind: DuelTransferKind,
    amount: number,
    direction: DuelTransferDirection,
    mission: Mission,
  ): unknown;
  animateParasite(credit: ParasiteCredit): unknown;
  missionsComplete(): boolean;
  finishLevel(): void;
}

/** Moves the progress of a duel's missions from and to a rival. The run's score stays as it is. */
export interface DuelMissionTransferController {
  entry(kind: DuelTransferKind): Mission | null;
  /** How much of `limit` the mission could take in. */
  capacity(kind: DuelTransferKind, limit: number): number;
  /** Answers how much was moved, as does `creditParasite`. */
  change(
    kind: DuelTransferKind,
    amount: number,
    direction: DuelTransferDirection,
    options?: DuelTransferOptions,
  ): number;
  finalize(direction: DuelTransferDirection): void;
  creditParasite(amount: number): number;
}

const roomOf = ({ count, completed }: Mission): number => wholeOf(count - completed);

export function createDuelMissionTransferController(
  deps: DuelMissionTransferDeps,
): DuelMissionTransferController {
  function entry(kind: DuelTransferKind): Mission | null {
    if (!deps.active()) return null;
    const missionKind = kind === 'combo' ? 'duel_combo' : kind;
    return deps.missions().find((mission) => mission.kind === missionKind && !mission._removing) ?? null;
  }

  function syncedEntry(kind: DuelTransferKind): Mission | null {
    if (kind === 'score') deps.syncScore();
    return entry(kind);
  }

  function finishIfWon(direction: DuelTransferDirection): void {
    if (direction === 'gained' && deps.missionsComplete()) deps.finishLevel();
  }

  function finalize(direction: DuelTransferDirection): void {
    deps.updateUI();
    finishIfWon(direction);
  }

  const change: DuelMissionTransferController['change'] = (kind, amount, direction, options = {}) => {
    const mission = syncedEntry(kind);
    if (!mission) return 0;
    const lost = direction === 'lost';
    const moved = Math.min(wholeOf(amount), lost ? wholeOf(mission.completed) : roomOf(mission));
    if (moved === 0) return 0;

    const step = lost ? -moved : moved;
    mission.completed += step;
    // Progress is measured as score minus baseline: the next sync must not undo the transfer.
    if (kind === 'score') deps.setScoreBaseline(deps.scoreBaseline() - step);
    if (options.deferUI) return moved;

    deps.updateUI();
    if (options.animate !== false) deps.animate(kind, moved, direction, mission);
    finishIfWon(direction);
    return moved;
  };

  return {
    entry,
    capacity(kind, limit) {
      const mission = syncedEntry(kind);
      return mission ? Math.min(wholeOf(limit), roomOf(mission)) : 0;
    },
    change,
    finalize,
    creditParasite(offered) {
      const mission = syncedEntry('score');
      if (!mission) return 0;
      const before = wholeOf(mission.completed);
      const amount = change('score', offered, 'gained', { animate: false, deferUI: true });
      const onImpact = () => finalize('gained');
      if (amount > 0) deps.animateParasite({ mission, amount, before, direction: 'gained', onImpact });
      return amount;
    },
  };
}
