/*
 * Sets up the showing of incoming attacks from three parts: a view that draws, a queue that
 * orders, and a runner that takes one attack through its steps. The queue hands each run to the
 * runner, which uses the view's popovers and launch, reports back through the queue and calls the
 * given apply to make the attack count. Queue and runner need each other, so the queue is built
 * first and reaches the runner through a late lookup.
 */
import { versusEmptyStealIcon } from '../../../../versus/attacks/presentation/empty-steal-icon';
import {
  type AttackPresentationQueue,
  createAttackPresentationQueue,
} from '../../../../versus/attacks/presentation/presentation-queue';
import {
  createVersusAttackPresentationRunner,
  type PresentationRunnerDeps,
} from '../../../../versus/attacks/presentation/presentation-runner';
import {
  createVersusAttackPresentationView,
  type VersusAttackPresentationView,
} from '../../../../versus/attacks/presentation/presentation-view';
import {
  renderStolenItemPopover,
  type StolenItemDeps,
} from '../../../../versus/attacks/presentation/stolen-item-popover';
import { STEAL_GUARD_FAMILY } from '../../../../versus/attacks/steal-guard';
import type { VersusCombatComposition } from './combat-composition';
import { effectPage } from './combat-page';
import type { CombatPorts } from './combat-ports';

/** An incoming attack's card flies from its sender to the board, one at a time, and strikes on arrival. */
export interface AttackPresentation {
  view: VersusAttackPresentationView;
  queue: AttackPresentationQueue;
}

export function wireAttackPresentation(
  api: CombatPorts,
  combat: VersusCombatComposition,
  { apply, boardIsCalm }: Pick<PresentationRunnerDeps, 'apply' | 'boardIsCalm'>,
): AttackPresentation {
  // The same page tools are spread into both the view and the queue.
  const page = effectPage(api);

  const view = createVersusAttackPresentationView({
    ...page,
    window: api.window,
    logicalWidth: api.GAME_W,
    logicalHeight: api.GAME_H,
    clientToBodyPoint: (x, y) => api.clientToBodyPoint(x, y),
    cardPresentation: combat._versusAttackCardPresentation,
    anchorFor: (playerId) => api._versusQuickMessageAnchor(playerId),
    attackLabel: () => api.t('versus.attackFrom'),
    stage: () => api._gameplayViewLifecycle.stage,
    layoutNotice: (notice) => api._layoutFloatingTextEntry(notice),
  });

  const queue: AttackPresentationQueue = createAttackPresentationQueue({
    ...page,
    performance: api.performance,
    // The arrow puts off reading present, which is declared further down; passing it directly
    // would throw, as a const can't be read before its declaration has run. The queue must
    // therefore start no run until this function has returned. The written return type spares the
    // compiler a circular inference.
    run: (run): Promise<void> => present(run),
    clearNotices: () => api._clearVersusOpponentAttackNotices(),
    removePopovers: view.clearPopovers,
    clearIncomingNotices: view.clearNotices,
  });

  const stolenItem: StolenItemDeps = {
    // Both conditions must hold: the id matches and the card belongs to the guard family. A known
    // card of another family gives undefined, just like an unknown id.
    guardAsset: (cardId) =>
      api.CARD_DEFS.find(({ id }) => id === cardId && api._cardFamilyId(id) === STEAL_GUARD_FAMILY)?.asset,
    emptyIcon: versusEmptyStealIcon(api.encodeAddressPart),
    translate: (key) => api.t(key),
    playGuardSound: () => api.playVersusStealGuardSound(),
    playEmptySound: () => api.playVersusEmptyStealSound(),
  };

  const present = createVersusAttackPresentationRunner({
    now: () => api.performance.now(),
    wait: queue.wait,
    finish: queue.finish,
    deliverResult: queue.deliverResult,
    turnAway: queue.turnAway,
    createPopover: view.createPopover,
    launch: view.launch,
    playIncomingSound: () => api.playVersusIncomingAttackSound(),
    boardIsCalm,
    // Either of the two holds is enough for a yes; holds for other reasons don't count here.
    boardIsLeaving: () => api._playGate.isHeldBy('board exchange', 'world shift'),
    // With no exchange under way the state is empty, the comparison is with undefined, and the
    // answer is false.
    boardIsOffered: () => api._versusBoardExchangeSession.state()?.phase === 'waiting',
    apply,
    applyCardExchange: combat._versusCardExchangeSession.apply,
    // Adds the assets, texts and sounds gathered above, so the runner needs to know only the
    // popover and the theft.
    renderStolenItem: (popover, theft) => renderStolenItemPopover(popover, theft, stolenItem),
  });

  return { view, queue };
}
