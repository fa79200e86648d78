/*
 * Wires the path of incoming packets. The router passes them to the attack receiver, the result
 * receiver, the mirror, or the coop and invasion handlers. A checked attack is first offered to
 * the mirror and goes to the presentation queue only if the mirror leaves it. Mirror and result
 * receiver share the pending attacks and the settlement functions, so an own attack is credited or
 * restored by the same means whichever of them ends it.
 */
import { activeChallenge, matchStream } from '../../../../runtime/lobby-window';
import type { AttackAnswer, AttackSource, CheckedAttack } from '../../../../versus/attacks/attack-packets';
import { LEVEL_GENERATION_FIELDS } from '../../../../versus/attacks/attack-state';
import {
  createVersusMagicMirrorSession,
  type VersusMagicMirrorSession,
} from '../../../../versus/attacks/mirror/magic-mirror-session';
import {
  createMagicMirrorReflectionView,
  type MagicMirrorReflectionView,
} from '../../../../versus/attacks/mirror/magic-mirror-view';
import type { AttackPresentationQueue } from '../../../../versus/attacks/presentation/presentation-queue';
import type { ExchangeNormalizers } from '../../../../versus/attacks/receiving/attack-check';
import { createVersusStandardAttackReceiver } from '../../../../versus/attacks/receiving/attack-receiver';
import {
  createVersusAttackRouter,
  type VersusAttackRouter,
} from '../../../../versus/attacks/receiving/attack-router';
import { createVersusStandardAttackResultReceiver } from '../../../../versus/attacks/receiving/result-receiver';
import type { VersusCombatComposition } from './combat-composition';
import { effectPage, statusNotices } from './combat-page';
import type { CombatPorts } from './combat-ports';
import { wireLateExchanges } from './exchanges';

const MIRROR_CARD = 'vs_magic_mirror';

/** The way of attacks and replies from the stream into the game, past the player's mirror. */
export interface AttackReception {
  router: VersusAttackRouter;
  mirror: VersusMagicMirrorSession;
  mirrorView: MagicMirrorReflectionView;
}

export function wireAttackReception(
  api: CombatPorts,
  combat: VersusCombatComposition,
  presentations: AttackPresentationQueue,
): AttackReception {
  // The session and the pending attacks belong to the ports and are only borrowed here; what this
  // wiring records in them is seen by their other users too.
  const { _runMode: run, _versusAttackSession: session, _versusPendingAttacks: pending } = api;
  const { _versusInventoryExchangeSession: items, _versusCardExchangeSession: cards } = combat;
  const showStatus = statusNotices(api);

  // Given to both receivers, so items, cards and boards are brought into the same form whether
  // they come with an attack or with a reply.
  const normalizers: ExchangeNormalizers = {
    normalizeItems: (list) => api._normalizeVersusInventoryExchangeItems(list),
    normalizeCards: (list) => api._normalizeVersusActiveCards(list),
    normalizeBoard: (board) => api._versusBoardExchangeBoard.normalize(board),
  };
  /** An own attack ends the same way, whether a reply or a mirror ends it. */
  const settlement = {
    rememberResultId: session.rememberResultId,
    creditXp: combat._creditVersusStolenXP,
    creditMission: combat._creditVersusDuelMissionProgress,
    restoreInventoryExchange: items.restoreFailed,
    restoreCardExchange: cards.restoreFailed,
  };

  const mirrorView = createMagicMirrorReflectionView({
    ...effectPage(api),
    getStage: () => api.document.getElementById('stage'),
    getAsset: () => api.CARD_DEFS.find(({ id }) => id === MIRROR_CARD)?.asset,
    label: () => api.t('versus.attackReflected'),
    fallback: () => showStatus('versus.attackReflected'),
  });

  // Takes the shared settlement, so a reflected attack remembers its result id and pays out or
  // restores through the same functions as an ordinary reply.
  const mirror = createVersusMagicMirrorSession({
    ...settlement,
    activeCards: () => api._cardState.activeCards,
    syncLookahead: () => api._syncOracleLookaheadQueue(),
    updateItems: () => api._updateItemsPanel(),
    renderUpgrades: () => api._pauseUpgradesView.renderIfOpen(),
    playSound: (mode) => api.playVersusMagicMirrorSound(mode),
    showReflection: mirrorView.show,
    pendingAttacks: pending,
    cancelBoardExchange: (id) => api._versusBoardExchangeSession.cancelSender(id),
    // Asked for at each use, so a reflection goes out on the stream that the match has at that
    // time.
    stream: () => matchStream(api.window),
    randomUUID: () => api.crypto.randomUUID(),
    // Router and mirror refer to each other, and the router is declared below. The arrow delays
    // the lookup, so the mirror must not receive an attack before the wiring is done.
    receiveAttack: (payload, context) => router.receive(payload, context),
  });

  const { late, shortfalls } = wireLateExchanges(api, combat);
  // Returns the queue's own promise and not the one made by then, so noting a shortfall can't
  // change the answer the caller gets. The note is attached before the return and therefore runs
  // ahead of any handler the caller adds.
  function present(attack: CheckedAttack, context: AttackSource): Promise<AttackAnswer> {
    const shown = presentations.enqueue(attack, context);
    void shown.then((answer) => shortfalls.note(attack, context, answer));
    return shown;
  }

  const attacks = createVersusStandardAttackReceiver({
    ...normalizers,
    isDeathmatch: () => api._isDeathmatchMode(),
    isDuel: () => api._versusRules.missionsMode === 'duel',
    isCampaign: () => api._versusRules.missionsMode === 'campaign',
    cols: () => api._boardDimensions.cols,
    // Turns the kind into the name of its counter and reads that from the live state. The receiver
    // thus sees the current level's number, even when it has gone up since the attack was sent.
    levelGeneration: (kind) => combat._versusAttackState[LEVEL_GENERATION_FIELDS[kind]],
    rememberAttackId: session.rememberAttackId,
    applyDamage: (amount, attackerId) => api._applyDeathmatchDamage(amount, attackerId),
    // A null or undefined from intercept means that the mirror did not take the attack, and only
    // then is it queued for showing. With a reflected attack the mirror's own answer is returned
    // and present is not called.
    enqueue: (attack, context) => mirror.intercept(attack, context) ?? present(attack, context),
  });

  // Settles replies to the player's own attacks. It has the same pending attacks as the mirror,
  // and the late exchanges and shortfalls come from the same wiring that present reports to.
  const results = createVersusStandardAttackResultReceiver({
    ...normalizers,
    ...settlement,
    cancelTimeout: api.cancelTimeout,
    pending,
    late,
    receiveShortfall: shortfalls.receive,
    showStatus,
    playStealGuardSound: () => api.playVersusStealGuardSound(),
    playParasiteReleaseSound: (reason) => api.playVersusParasiteReleaseSound(reason),
    creditParasiteDrain: combat._creditVersusParasiteMissionProgress,
    normalizeItem: (item) => api._normalizeVersusTransferredItem(item),
    isCardItem: (item) => api._isInventoryCardItem(item),
    creditItem: (item) => api._creditVersusStolenItem(item),
    creditCard: (item) => api._creditVersusStolenCard(item),
    returnCard: (cardId) => api._returnUnusedVersusAttackCard(cardId),
    completeInventoryExchange: items.completeSender,
    completeCardExchange: cards.completeSender,
    // Board exchanges are finished and restored through the ports, while the item and card
    // exchanges above use their sessions in combat.
    completeBoardExchange: (id, board) => api._completeVersusBoardExchangeSender(id, board),
    restoreBoardExchange: (exchange) => api._restoreFailedVersusBoardExchange(exchange),
  });

  // The written type breaks the circular inference between router and mirror. By this point the
  // mirror and both receivers exist, so they can be handed over directly.
  const router: VersusAttackRouter = createVersusAttackRouter({
    isCoop: () => run.coop,
    isVersus: () => run.versus,
    // Without a challenge or a match the chain ends in undefined, and the answer is a plain false.
    isCampaignRace: () => activeChallenge(api.window)?.match?.world.mode === 'campaign_race',
    boardActivity: () => api._versusLocalBoardActivity(),
    receiveCoopPacket: (payload, context) => api._receiveCoopPacket(payload, context),
    receiveInvasionAttack: combat._versusInvasionAttackReceiver.receive,
    receiveInvasionOutcome: combat._receiveVersusInvasionOutcome,
    receiveInvasionReply: combat._versusInvasionOutboundController.receiveResult,
    mirror,
    attacks,
    results,
  });

  return { router, mirror, mirrorView };
}
