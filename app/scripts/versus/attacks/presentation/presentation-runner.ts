import type { ExchangedCard } from '../../../game/cards/card-exchange-model';
import { isRecord } from '../../../rules/is-record';
import {
  VERSUS_ATTACK_CARD_TRAVEL_MS,
  VERSUS_ATTACK_POPOVER_CONSUME_MS,
  VERSUS_ATTACK_POPOVER_HOLD_MS,
  VERSUS_ATTACK_POPOVER_OPEN_MS,
  VERSUS_ITEM_STEAL_FLIP_IN_MS,
  VERSUS_ITEM_STEAL_FLIP_OUT_MS,
  VERSUS_ITEM_STEAL_REVEAL_HOLD_MS,
} from '../../../rules/versus/attack-tuning';
import type { EdgeRect } from '../../../runtime/logical-viewport';
import type { AttackAnswer, AttackKind, AttackSource, CheckedAttack } from '../attack-packets';
import type { AttackPresentationQueue, PresentationRun } from './presentation-queue';
import type { VersusAttackPresentationView } from './presentation-view';
import type { TheftOutcome } from './stolen-item-popover';

export interface PresentationRunnerDeps
  extends Pick<VersusAttackPresentationView, 'createPopover' | 'launch'>,
    Pick<AttackPresentationQueue, 'wait' | 'finish' | 'deliverResult' | 'turnAway'> {
  now(): number;
  playIncomingSound(): void;
  /** Whether nothing else changes the board. */
  boardIsCalm(): boolean;
  /** Whether the board is about to make way for another. */
  boardIsLeaving(): boolean;
  /** Whether the player has offered the board to a rival, who hasn't answered yet. */
  boardIsOffered(): boolean;
  apply(payload: CheckedAttack, context: AttackSource): AttackAnswer;
  /** Has an animation of its own, which can't be interrupted. */
  applyCardExchange(
    attackId: string,
    cards: ExchangedCard[],
    popover: HTMLElement | null,
    arrivalRect: EdgeRect | null,
  ): AttackAnswer | Promise<AttackAnswer>;
  renderStolenItem(popover: HTMLElement, theft: TheftOutcome): void;
}

const POSES = ['is-consuming', 'is-item-flipping-out', 'is-item-flipping-in'] as const;

const EXCHANGES: readonly AttackKind[] = ['object_exchange', 'card_exchange', 'board_exchange'];
/** The sender of an exchange gives up after 12 s at the earliest; the rest is left to the wire. */
const EXCHANGE_PATIENCE_MS = 8000;

/** A busy board refuses these, and they would be lost. */
const CALM_BOARD_ATTACKS: readonly AttackKind[] = ['level_back', 'random_teleport', 'hallucinations'];
/** These would leave with the board that they struck. */
const OWN_BOARD_ATTACKS: readonly AttackKind[] = ['piece_rain', 'board_flip', 'parasite_swarm'];
const LOOK_AGAIN_MS = 100;

const says = (result: AttackAnswer, flag: 'blocked' | 'busy'): boolean =>
  isRecord(result) && result[flag] === true;

/** The steps of one presentation. Each sequence ends with false at the first wait that was cancelled. */
export function createVersusAttackPresentationRunner(
  deps: PresentationRunnerDeps,
): (run: PresentationRun) => Promise<void> {
  const { wait } = deps;

  function pose({ popover }: PresentationRun, wanted: (typeof POSES)[number]): void {
    for (const name of POSES) popover?.classList.toggle(name, name === wanted);
  }

  async function arrive(run: PresentationRun): Promise<boolean> {
    if (!(await wait(run, VERSUS_ATTACK_POPOVER_OPEN_MS))) return false;
    if (!(await wait(run, VERSUS_ATTACK_POPOVER_HOLD_MS))) return false;
    if (!deps.launch(run)) return true;
    if (!(await wait(run, VERSUS_ATTACK_CARD_TRAVEL_MS))) return false;
    const card = run.attackNotice?.element.querySelector('.floating-pickup-icon');
    run.attackArrivalClientRect = card?.getBoundingClientRect() ?? null;
    deps.playIncomingSound();
    return true;
  }

  async function consume(run: PresentationRun, result: AttackAnswer): Promise<AttackAnswer> {
    pose(run, 'is-consuming');
    return (await wait(run, VERSUS_ATTACK_POPOVER_CONSUME_MS)) && result;
  }

  /** Turns the card over. `outcome` is asked while it stands on its edge. */
  async function reveal(run: PresentationRun, outcome: () => AttackAnswer): Promise<AttackAnswer> {
    pose(run, 'is-item-flipping-out');
    if (!(await wait(run, VERSUS_ITEM_STEAL_FLIP_OUT_MS))) return false;
    const result = outcome();
    if (run.popover) deps.renderStolenItem(run.popover, typeof result === 'object' ? result : {});
    pose(run, 'is-item-flipping-in');
    if (!(await wait(run, VERSUS_ITEM_STEAL_FLIP_IN_MS))) return false;
    if (!(await wait(run, VERSUS_ITEM_STEAL_REVEAL_HOLD_MS))) return false;
    return consume(run, result);
  }

  async function strike(run: PresentationRun, attack: CheckedAttack, context: AttackSource) {
    const waitedMs = deps.now() - (run.job?.arrivedAt ?? 0);
    if (EXCHANGES.includes(attack.kind) && waitedMs > EXCHANGE_PATIENCE_MS)
      return consume(run, { busy: true });
    const mustWait = () =>
      (CALM_BOARD_ATTACKS.includes(attack.kind) && !deps.boardIsCalm()) ||
      (OWN_BOARD_ATTACKS.includes(attack.kind) && deps.boardIsLeaving());
    while (mustWait()) {
      // Its sender stands still until the answer, and may be the one whom this player waits for.
      if (deps.boardIsOffered()) deps.turnAway('board_exchange');
      if (!(await wait(run, LOOK_AGAIN_MS))) return false;
    }

    function apply(): AttackAnswer {
      const result = deps.apply(attack, context);
      run.outcome = result;
      return result;
    }
    if (attack.kind === 'steal_item' || attack.kind === 'steal_card') return reveal(run, apply);
    if (attack.kind === 'card_exchange') {
      const { id, cards } = attack;
      run.outcome = deps.applyCardExchange(id, cards, run.popover, run.attackArrivalClientRect);
      const result = await run.outcome;
      if (run.cancelled) return false;
      return says(result, 'busy') ? consume(run, result) : result;
    }

    pose(run, 'is-consuming');
    const result = apply();
    if (attack.kind.startsWith('steal_') && says(result, 'blocked')) return reveal(run, () => result);
    // Both sides of an exchange are to start together.
    if (attack.kind === 'object_exchange' || attack.kind === 'board_exchange')
      deps.deliverResult(run, result);
    return consume(run, result);
  }

  return async (run) => {
    if (!run.job) return;
    const { payload, context } = run.job;
    run.popover = deps.createPopover(payload, context);
    deps.finish(run, (await arrive(run)) && (await strike(run, payload, context)));
  };
}
