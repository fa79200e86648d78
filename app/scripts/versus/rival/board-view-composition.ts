/*
 * Wires the streaming of the player's own board and the view of the rival's board together, and
 * flattens both into one object of underscored members for the rest of the game. The two halves
 * need each other: the local stream asks for the selected rival and has the rival's stats redrawn,
 * while the rival's view is built from the finished local stream. Two callbacks close that circle
 * by reading variables that are filled in later. Most members pass straight through to their
 * owners; a few add defaults, a fallback id or a late lookup on the ports.
 */
import type { PlayerCard } from '../../rules/wire/challenge';
import { matchStream } from '../../runtime/lobby-window';
import type {
  VersusLocalBoardRuntime as LocalBoard,
  VersusLocalIntelRuntime as LocalIntel,
} from '../match/local-stream/local-stream-runtime';
import type { VersusRankRuntimeDomain as Rank } from '../stream/rank-runtime';
import type { VersusOpponentBoardDomain as Board } from './board/board-domain';
import type { VersusOpponentCanvasPainter as Painter } from './board/canvas-painter';
import type { VersusBoardViewPorts } from './board-view-ports';
import { wireLocalStream } from './local-stream-wiring';
import { wireOpponent } from './opponent-wiring';
import type { VersusOpponentNavigationRuntime as Navigation } from './panel/navigation';
import type { VersusOpponentRevealAccess } from './panel/reveal-access';
import type { VersusOpponentUiSession as Session } from './panel/ui-session';
import type { OpponentAttackNotices } from './people/attack-notices';

/** The way of the rest of the game to the rival's view, and to what is streamed of the player's board. */
export interface VersusBoardViewComposition {
  /**
   * Indexed types like this one borrow the owner's signature, so a changed parameter there shows
   * up as a type error at the callers instead of being copied by hand here.
   */
  _activateVersusOpponentSwitch: Navigation['input']['activate'];
  _captureVersusAttackEffects: LocalIntel['attackEffects'];
  _captureVersusBoard: LocalBoard['capture'];
  _captureVersusBotSummary: LocalIntel['botSummary'];
  _captureVersusIntel: LocalIntel['capture'];
  _captureVersusRank: Rank['capture'];
  _clearVersusOpponentAttackNotices(): void;
  _drawVersusOpponentMatch: Painter['drawMatch'];
  _handleVersusOpponentItemsKeyDown: Session['handleItemsKeyDown'];
  _handleVersusOpponentItemsKeyUp: Session['handleItemsKeyUp'];
  _handleVersusOpponentKeyboardShortcut: Navigation['input']['handleKeyboard'];
  _queueVersusOpponentIntelRender: Session['queueIntelRender'];
  _receiveVersusRankUpdate: Rank['receive'];
  /** Leaves the live ranks and the snapshot's entity ids to the match's exit. */
  _releaseVersusOpponentRenderState(): void;
  _renderVersusOpponent: Painter['renderBoard'];
  _renderVersusOpponentAvatars: Navigation['render'];
  _renderVersusOpponentIntel(): void;
  _renderVersusOpponentStats(): void;
  _setVersusOpponentBoard: Session['setBoard'];
  /** Without a card it belongs to the rival whom the stream has selected. */
  _setVersusOpponentIntel(payload: unknown, opponentCard?: PlayerCard | null): void;
  _setVersusOpponentItemsView: Session['setItemsView'];
  _showVersusOpponentAttackNotice: OpponentAttackNotices['show'];
  /**
   * The values may be left out here; the composition then passes an empty object on to the rank
   * runtime.
   */
  _storeVersusLiveRank(uid: string, values?: Parameters<Rank['store']>[1]): boolean;
  _syncVersusOpponentPlacementBadges: Navigation['syncPlacementBadges'];
  _versusBoardSnapshot: LocalBoard['snapshot'];
  _versusLiveRankByPlayer: Rank['ranks'];
  _versusLiveRankSession: Rank['session'];
  _versusLocalBoardActivity: LocalBoard['activity'];
  _versusOpponentAimCellBlocked: Board['aimCellBlocked'];
  _versusOpponentAimLandingRow: Board['aimLandingRow'];
  _versusOpponentDisplayedCols: Session['displayedCols'];
  _versusOpponentItemsViewActive: Session['itemsViewActive'];
  _versusOpponentReveal: VersusOpponentRevealAccess;
  _versusOpponentUiSession: Session;
  _versusSpriteId: LocalBoard['spriteId'];
  _versusSpriteUrl: Painter['spriteUrl'];
}

/**
 * Call it once the ports object exists, even if some neighbours on it are still to be built. The
 * members that use those neighbours look them up on the ports when they are called, not here.
 */
export function createVersusBoardViewComposition(api: VersusBoardViewPorts): VersusBoardViewComposition {
  // Looks the stream up on every call, so a stream that appears or changes its selection after the
  // wiring is still seen. With no stream, or with nothing selected, the result is undefined.
  const streamSelection = () => matchStream(api.window)?.selected?.() ?? undefined;
  const local = wireLocalStream(api, {
    // The card in the view wins over the stream's selection, and an empty id counts as no card.
    // The arrow function is essential: session is declared further down, so reading it while
    // wireLocalStream is still running would throw a ReferenceError.
    selectedOpponentId: (): string | undefined => session.card()?.id || streamSelection(),
    // This too must wait until the wiring below has finished, since intel has no value before
    // then.
    renderOpponentStats: (): void => intel.renderStats(),
  });
  // Must come after the local stream, which it takes as an argument, and before anything invokes
  // the two callbacks above.
  const { navigation, intel, board, release } = wireOpponent(api, local);
  const session = intel.uiSession;

  // Members without a wrapper are read from their owners once, at this point. If an owner later
  // put another function or map in the same property, this object would keep the old one. They are
  // also detached from their owners, so they must not count on being called with the owner as
  // this.
  return {
    _activateVersusOpponentSwitch: navigation.input.activate,
    _captureVersusAttackEffects: local.intel.attackEffects,
    _captureVersusBoard: local.board.capture,
    _captureVersusBotSummary: local.intel.botSummary,
    _captureVersusIntel: local.intel.capture,
    _captureVersusRank: local.rank.capture,
    // Wrapped so that the notices are looked up at the call; they may not exist yet when this
    // object is made.
    _clearVersusOpponentAttackNotices: () => api._opponentAttackNotices.clear(),
    _drawVersusOpponentMatch: board.painter.drawMatch,
    _handleVersusOpponentItemsKeyDown: session.handleItemsKeyDown,
    _handleVersusOpponentItemsKeyUp: session.handleItemsKeyUp,
    _handleVersusOpponentKeyboardShortcut: navigation.input.handleKeyboard,
    _queueVersusOpponentIntelRender: session.queueIntelRender,
    _receiveVersusRankUpdate: local.rank.receive,
    // Gives up the inventory transfer effects first and then what the rival's wiring holds. The
    // effects are looked up at the call, like the other neighbours.
    _releaseVersusOpponentRenderState() {
      api._versusInventoryTransferEffects.release();
      release();
    },
    _renderVersusOpponent: board.painter.renderBoard,
    _renderVersusOpponentAvatars: navigation.render,
    _renderVersusOpponentIntel: intel.renderIntel,
    _renderVersusOpponentStats: intel.renderStats,
    _setVersusOpponentBoard: session.setBoard,
    // With a card whose id is 'a' the intel is stored under 'a', whatever the stream has selected.
    // A missing card, null or an empty id falls back to the selection, which may itself be
    // undefined.
    _setVersusOpponentIntel(payload, opponentCard) {
      session.setIntel(payload, opponentCard?.id || streamSelection());
      // The update runs after the current synchronous code has finished, so it sees the new intel
      // together with whatever else the caller changes in the same turn.
      api.enqueueMicrotask(() => api._opponentActiveEffectsView.update());
    },
    _setVersusOpponentItemsView: session.setItemsView,
    // A call without a packet shows a notice from an empty one, so the notices never get undefined
    // from here.
    _showVersusOpponentAttackNotice: (packet = {}) => api._opponentAttackNotices.show(packet),
    _storeVersusLiveRank: (uid, values = {}) => local.rank.store(uid, values),
    _syncVersusOpponentPlacementBadges: navigation.syncPlacementBadges,
    _versusBoardSnapshot: local.board.snapshot,
    _versusLiveRankByPlayer: local.rank.ranks,
    _versusLiveRankSession: local.rank.session,
    _versusLocalBoardActivity: local.board.activity,
    _versusOpponentAimCellBlocked: board.aimCellBlocked,
    _versusOpponentAimLandingRow: board.aimLandingRow,
    _versusOpponentDisplayedCols: session.displayedCols,
    _versusOpponentItemsViewActive: session.itemsViewActive,
    _versusOpponentReveal: intel.reveal,
    _versusOpponentUiSession: session,
    _versusSpriteId: local.board.spriteId,
    _versusSpriteUrl: board.painter.spriteUrl,
  };
}
