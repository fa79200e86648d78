/*
 * Builds the parts of an invasion around one shared state object and hands out their functions as
 * one flat set. Some parts need each other in a circle, so they reach a partner through a small
 * arrow function that looks it up when called. The factories therefore must not call these
 * functions while they are still building, because the constant behind them has no value yet.
 * Values from the board, the match and the clocks are also read through functions, so that they
 * are current when used.
 */
import type { VersusInteractionAssemblyPorts } from '../../app/ports/versus-interaction';
import { pointsText } from '../../game/effects/points-text';
import { FAST_DROP_CELLS_PER_SECOND, FORCE_DROP_CELLS_PER_SECOND } from '../../rules/board-tuning';
import { extendPorts } from '../../runtime/extend-ports';
import { invasionPieceSprite } from '../stream/capture/cell-sprites';
import type { VersusStream } from '../stream/stream-types';
import { createVersusInvasionInboundController, type InvasionInboundController } from './inbound-controller';
import { createVersusInboundPieceLanding } from './inbound-landing';
import { createVersusIncomingPieceMotion, type IncomingPieceMotion } from './incoming-motion';
import { createVersusInvasionAwards, type InvasionAwards } from './invasion-awards';
import { createVersusInvasionSessionLifecycle, type InvasionSessionLifecycle } from './invasion-lifecycle';
import { isVersusInvasionTransferType } from './invasion-packets';
import { createVersusInvasionAttackReceiver, type InvasionAttackReceiver } from './invasion-receiver';
import {
  createVersusInvasionRuntimeState,
  type Invader,
  type VersusInvasionRuntimeState,
} from './invasion-session';
import { createVersusInvasionView, type InvaderCard, type InvasionView } from './invasion-view';
import {
  createVersusInvasionOutboundController,
  type InvasionOutboundController,
} from './outbound-controller';
import { createVersusInvasionPieceOutcome, type InvasionPieceOutcome } from './piece-outcome';
import { createVersusInvasionPortalTravel } from './portal-travel';

type PlayerCard = InvaderCard & { id: string };

/** What an invasion needs of the match. Nothing here is asked for before a match runs. */
export interface InvasionMatchParts {
  /**
   * May answer null at any time. The lifecycle then reports a direct packet as not sent and skips
   * the close notice, without an error.
   */
  stream():
    | Pick<VersusStream, 'selected' | 'state' | 'sendAttackTo' | 'sendAttackResultTo' | 'sendDirectResultTo'>
    | null
    | undefined;
  activeChallenge(): { host?: PlayerCard | null; participants?: readonly PlayerCard[] } | null | undefined;
  rememberAttackId(id: string): boolean;
  rememberResultId(id: string): boolean;
}

/**
 * The signatures are taken from the interfaces of the parts, so a changed parameter there shows up
 * here without a second edit.
 */
export interface VersusInvasionComposition {
  _versusInvasionState: VersusInvasionRuntimeState;
  _versusInvasionAttackReceiver: InvasionAttackReceiver;
  _versusInvasionOutboundController: InvasionOutboundController;
  _versusInvasionPieceSprite: typeof invasionPieceSprite;
  _isVersusInvasionTransferType: typeof isVersusInvasionTransferType;

  _sendVersusInvasionCard: InvasionOutboundController['sendCard'];
  _beginVersusInvasionCross: InvasionOutboundController['cross'];
  _sendVersusInvasionControl: InvasionOutboundController['sendControl'];
  _receiveVersusInvasionOutcome: InvasionAttackReceiver['receiveOutcome'];

  _startVersusIncomingInvasionPiece: InvasionInboundController['start'];
  _applyVersusInvasionControl: InvasionInboundController['applyControl'];
  _versusInvasionGravityBlockers: InvasionInboundController['gravityBlockers'];
  _updateVersusIncomingInvasion: IncomingPieceMotion['update'];
  _finishVersusIncomingInvasionPiece: InvasionPieceOutcome['finish'];
  _resolveSettledVersusInvaderSkullDeath: InvasionPieceOutcome['resolveSettledSkullDeath'];
  _registerVersusInvasionAward: InvasionAwards['register'];
  _deliverVersusInvasionAwards: InvasionAwards['deliver'];

  _closeVersusInvasionOutboundPortal: InvasionSessionLifecycle['closeOutbound'];
  _closeVersusInvasionInboundPortal: InvasionSessionLifecycle['closeInbound'];
  _updateVersusInvasionSession: InvasionSessionLifecycle['update'];
  _clearVersusInvasionState: InvasionSessionLifecycle['clear'];
  _syncVersusInvasionVisuals: InvasionView['sync'];
}

/**
 * One spot and delay for both status and score notices.
 */
const NOTICE = { x: 0, y: 2.2, delayMs: 80 } as const;

export function createVersusInvasionComposition(
  api: VersusInteractionAssemblyPorts,
  match: InvasionMatchParts,
): VersusInvasionComposition {
  const showNotice = (text: string, kind: 'item' | 'success'): void =>
    api.showFloatingText(text, NOTICE.x, NOTICE.y, kind, NOTICE.delayMs);

  const state = createVersusInvasionRuntimeState();
  // The base that the parts share. Spreading `match` copies its own properties only, and the
  // functions are later called on another object, so they must be plain closures that don't use
  // `this`.
  const common = {
    ...match,
    state,
    newId: () => api.crypto.randomUUID(),
    wallTime: () => Date.now(),
    showStatus: (key: string) => showNotice(api.t(key), 'item'),
    // `view` is declared further down and needs this object itself, so the lookup has to wait
    // until the call.
    syncView: (): void => view.sync(),
    // Without a current piece there is nothing to collide with, and the list is empty.
    pieceBlockers: () => (api._gameBoard.current ? api._currentGravityBlockers() : []),
    // A forced drop outranks a fast one: with both flags set the piece falls at the forced speed.
    // Only the normal speed is asked of the game at each call, as it may change.
    fallSpeed({ forceDrop, fastDrop }: Invader): number {
      if (forceDrop) return FORCE_DROP_CELLS_PER_SECOND;
      return fastDrop ? FAST_DROP_CELLS_PER_SECOND : api.normalFallCellsPerSecond();
    },
  };
  // Adds the shared base and the part's own entries to the game's ports. `own` is spread last, so
  // it wins over a shared entry of the same name.
  const ports = <Own extends object>(own: Own) => extendPorts(api, { ...common, ...own });

  // The host is looked at first, so its card is used if the same id is also among the
  // participants. With no challenge the list holds just undefined, and the answer is undefined.
  function _versusInvasionPlayerCard(playerId: string): PlayerCard | null | undefined {
    const challenge = match.activeChallenge();
    return [challenge?.host, ...(challenge?.participants ?? [])].find((card) => card?.id === playerId);
  }

  const view: InvasionView = createVersusInvasionView(
    ports({ stage: () => api._gameplayViewLifecycle.stage, playerCard: _versusInvasionPlayerCard }),
  );
  // The lifecycle needs the outbound controller, which in turn needs `lifecycle.closeOutbound`.
  // These wrappers break the circle and let the lifecycle be built first.
  const toAttacker: Pick<InvasionOutboundController, 'release' | 'sendControl'> = {
    release: (session, how) => outbound.release(session, how),
    sendControl: (action, extras) => outbound.sendControl(action, extras),
  };
  const lifecycle = createVersusInvasionSessionLifecycle(
    ports({ ...toAttacker, view, clearPointerHover: () => api._versusOpponentPointer.clearHover() }),
  );
  // Here the circle is between steering and motion: `move` is looked up late, while motion gets
  // the finished `inbound.cellBlocked` below.
  const inbound = createVersusInvasionInboundController(
    ports({ view, closePortal: lifecycle.closeInbound, move: (dir: -1 | 1): boolean => motion.move(dir) }),
  );
  // Awards go out through the lifecycle's direct send, once and without the retry queue that piece
  // outcomes use.
  const awards = createVersusInvasionAwards({ newId: common.newId, sendDirect: lifecycle.sendDirect });
  const outcome = createVersusInvasionPieceOutcome(ports({ view, queueOutcome: lifecycle.queueOutcome }));
  const landing = createVersusInboundPieceLanding(ports({ outcome }));
  const portals = createVersusInvasionPortalTravel(ports({ finish: outcome.finish }));
  // Has to come after `inbound`, `landing` and `portals`, whose functions are read here at once
  // and not through wrappers.
  const motion = createVersusIncomingPieceMotion(
    ports({ view, portals, cellBlocked: inbound.cellBlocked, land: landing.land }),
  );
  const outbound = createVersusInvasionOutboundController(
    ports({
      closePortal: lifecycle.closeOutbound,
      earthquakeActive: () => Boolean(api._earthquakeSession.state || api._bombEarthquakeQueue.state()),
    }),
  );
  // Gets a list of its own instead of the extended ports, so anything more that it needs from the
  // game must be added here by hand.
  const receiver = createVersusInvasionAttackReceiver({
    ...common,
    inbound,
    // A function, not a number, so a board of another width is noticed without building the
    // receiver again.
    cols: () => api._boardDimensions.cols,
    closeInbound: lifecycle.closeInbound,
    settleOutcome: outbound.settleOutcome,
    applyScoreGain: (points) => api.applyScoreGain(points),
    isDeathmatch: () => api._isDeathmatchMode(),
    sendDeathmatchDamage: (amount, targetId) => api._sendDeathmatchDamage(amount, targetId),
    showScore: (points) =>
      showNotice(
        api.t('versus.invasionScore').replace('{n}', pointsText(points, api.localeForLang())),
        'success',
      ),
  });

  // The functions are handed out detached from their parts, so they must work without `this`.
  // Those of the lifecycle, motion and awards do, since they use only their closures.
  return {
    _versusInvasionState: state,
    _versusInvasionAttackReceiver: receiver,
    _versusInvasionOutboundController: outbound,
    _versusInvasionPieceSprite: invasionPieceSprite,
    _isVersusInvasionTransferType: isVersusInvasionTransferType,

    _sendVersusInvasionCard: outbound.sendCard,
    _beginVersusInvasionCross: outbound.cross,
    _sendVersusInvasionControl: outbound.sendControl,
    _receiveVersusInvasionOutcome: receiver.receiveOutcome,

    _startVersusIncomingInvasionPiece: inbound.start,
    _applyVersusInvasionControl: inbound.applyControl,
    _versusInvasionGravityBlockers: inbound.gravityBlockers,
    _updateVersusIncomingInvasion: motion.update,
    _finishVersusIncomingInvasionPiece: outcome.finish,
    _resolveSettledVersusInvaderSkullDeath: outcome.resolveSettledSkullDeath,
    _registerVersusInvasionAward: awards.register,
    _deliverVersusInvasionAwards: awards.deliver,

    _closeVersusInvasionOutboundPortal: lifecycle.closeOutbound,
    _closeVersusInvasionInboundPortal: lifecycle.closeInbound,
    _updateVersusInvasionSession: lifecycle.update,
    _clearVersusInvasionState: lifecycle.clear,
    _syncVersusInvasionVisuals: view.sync,
  };
}
