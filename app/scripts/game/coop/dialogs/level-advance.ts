/*
 * Makes both players of a coop match leave a finished level together. An advance is named by a key
 * such as "3:4"; a side goes on when its own ready key, the partner's and the continue key all
 * equal the key of its pending plan and its tally is over. markReady(), requestContinue() and
 * receivePacket() fill these keys in whatever order they come and then call tryComplete(). After
 * an advance, reset() has to come before the next one, as inProgress stays set until then.
 */
import type { BonusPhase } from '../../outcome/bonus/tally';
import type { AdvancePlan } from '../../outcome/types';
import { type CoopSend, textField } from '../wire/packets';
import type { CoopLevelAdvance } from './dialog-types';

export interface CoopLevelAdvanceSnapshot {
  coopMode: boolean;
  peerId: string;
  pending: AdvancePlan | null;
  level: number;
  bonusPhase: BonusPhase;
  /** The banner waits for the player. */
  waitingForSpace: boolean;
}

export interface CoopLevelAdvanceDeps {
  snapshot(): CoopLevelAdvanceSnapshot;
  send: CoopSend;
  rememberEvent(eventId: string): boolean;
  /** Raises every own mission to its count: a potion wins the level without a wave that would say so. */
  completeMissions(): void;
  /** Ends the own tally now. */
  settleBonus(): void;
  /** Goes on to the next level. */
  resume(): void;
}

const isLevel = (value: unknown): boolean => Number.isInteger(value) && Number(value) >= 1;

/** Empty when no advance is due. */
export const coopLevelAdvanceKey = (level: unknown, nextLevel: unknown): string =>
  isLevel(level) && isLevel(nextLevel) ? `${level}:${nextLevel}` : '';

/**
 * pendingKey() is empty for such a plan, so the two games don't wait for each other. A versus
 * level of 0 counts as well.
 */
const leavesTheRun = (plan: AdvancePlan): boolean =>
  Boolean(plan.gameComplete || plan.practiceReturnReason || plan.editorReturn) ||
  Number.isInteger(plan.versusLevel);

export function createCoopLevelAdvance(deps: CoopLevelAdvanceDeps): CoopLevelAdvance {
  let localReadyKey = '';
  let peerReadyKey = '';
  let continueKey = '';
  let inProgress = false;
  let winIsTold = false;

  function pendingKey(): string {
    const { coopMode, peerId, pending, level } = deps.snapshot();
    if (!coopMode || !peerId || !pending || leavesTheRun(pending)) return '';
    return coopLevelAdvanceKey(level, pending.nextLevel);
  }

  function isTallied(): boolean {
    const { bonusPhase, waitingForSpace } = deps.snapshot();
    return bonusPhase === 'done' && waitingForSpace;
  }

  function send(kind: string, fields: object = {}): void {
    const { level, pending } = deps.snapshot();
    deps.send(kind, { level, nextLevel: pending?.nextLevel, ...fields });
  }

  function tryComplete(): boolean {
    const key = pendingKey();
    if (!key || inProgress || !isTallied()) return false;
    // Signs left from "3:4" don't count while "4:5" is pending.
    if (localReadyKey !== key || peerReadyKey !== key || continueKey !== key) return false;
    // Set before resume(), so that neither a call from within it nor a later packet goes on twice.
    inProgress = true;
    deps.resume();
    return true;
  }

  return {
    get continueKey() {
      return continueKey;
    },
    pendingKey,
    tryComplete,
    tellWin() {
      const { coopMode, pending, level } = deps.snapshot();
      if (winIsTold || !coopMode || !pending) return;
      // The negated comparison also turns away a missing nextLevel, since NaN > level is false.
      if (!pending.gameComplete && !(Number(pending.nextLevel) > level)) return;
      // level + 1 gives the partner a valid key even when the game is complete. If send returns
      // false, a later call tries again.
      winIsTold = deps.send('coop_level_ready', { level, nextLevel: level + 1, ready: false });
    },
    markReady() {
      const key = pendingKey();
      if (!key || !isTallied()) return false;
      localReadyKey = key;
      send('coop_level_ready');
      tryComplete();
      return true;
    },
    requestContinue() {
      const key = pendingKey();
      if (!key) return false;
      // Read before settleBonus(): the partner learns whether this tally was over when the player
      // asked. If it wasn't, the local ready key still has to come from markReady().
      const ready = isTallied();
      if (ready) localReadyKey = key;
      continueKey = key;
      send('coop_level_continue', { ready });
      if (!ready) deps.settleBonus();
      tryComplete();
      return true;
    },
    receivePacket({ kind, level, nextLevel, ready, eventId }) {
      const key = coopLevelAdvanceKey(level, nextLevel);
      // A repeated event or one of another level is taken but has no effect; false means that the
      // levels make no key.
      if (!key || level !== deps.snapshot().level || !deps.rememberEvent(textField(eventId)))
        return key !== '';
      deps.completeMissions();
      // A ready packet counts unless it says ready: false, as tellWin() does. A continue packet
      // has to say ready: true.
      if (kind === 'coop_level_ready' ? ready !== false : ready === true) peerReadyKey = key;
      if (kind === 'coop_level_continue') {
        continueKey = key;
        deps.settleBonus();
      }
      tryComplete();
      return true;
    },
    reset() {
      localReadyKey = '';
      peerReadyKey = '';
      continueKey = '';
      inProgress = false;
      winIsTold = false;
    },
  };
}
