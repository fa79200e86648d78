/*
 * Builds navigation, intel and board for the watched rival and ties them together. What they need
 * of the player's run comes through readState, called anew inside each port, so they see the
 * values of the moment. Navigation and intel depend on each other, which works because navigation
 * reaches intel through functions that run after both exist. The board comes last, as it takes its
 * sample and its shown columns from intel's session.
 */
import type { RunMode } from '../../game/engine/types';
import type { Challenge } from '../../rules/wire/challenge';
import { extendPorts } from '../../runtime/extend-ports';
import { matchStream } from '../../runtime/lobby-window';
import type { RuntimeWindow } from '../../runtime/runtime-environment-types';
import {
  createVersusOpponentBoardDomain,
  type VersusOpponentBoardDeps,
  type VersusOpponentBoardDomain,
} from './board/board-domain';
import {
  createVersusOpponentIntelDomain,
  type VersusOpponentIntelDeps,
  type VersusOpponentIntelDomain,
} from './panel/intel-domain';
import {
  createVersusOpponentNavigationRuntime,
  type VersusOpponentNavigationDeps,
  type VersusOpponentNavigationRuntime,
} from './panel/navigation';
import type { StatRules } from './panel/stat-values';
import { createVersusOpponentAvatarsView, type VersusOpponentAvatarsDeps } from './people/avatars-view';

/** What the rival's view needs to know of the player's own run. */
export interface OpponentLiveState {
  challenge: Challenge | null;
  localUserId: string | undefined;
  /** Set while the player's invasion is under way. */
  invasionOutbound: unknown;
  language: string;
  mode: Pick<RunMode, 'versus' | 'running' | 'paused' | 'demo'>;
  activeCards: ReturnType<VersusOpponentIntelDeps['activeCards']>;
  liveRankByPlayer: ReturnType<VersusOpponentIntelDeps['liveRankByPlayer']>;
  versusRules: Pick<StatRules, 'missionsMode' | 'duelObjective'>;
  /**
   * timeMs goes to the intel part; boardCols is the board's last resort for the number of level
   * columns.
   */
  activeLevelConfig: { timeMs?: number | null; boardCols?: number } | null | undefined;
}

export interface VersusOpponentRuntimeDeps {
  document: Document;
  window: RuntimeWindow;
  /** Never called while the runtime is built. */
  readState(): OpponentLiveState;
  navigationDeps: Pick<VersusOpponentNavigationDeps, 'playAdvanceSound' | 'consumeKey' | 'markKeyboard'> &
    Pick<VersusOpponentAvatarsDeps, 'getPlacement' | 'restoreQuickMessages'>;
  /**
   * Leaves out the ports that the factory below supplies itself. A port that is newly supplied
   * there has to be added to this list too, or callers would still be required to pass it.
   */
  intelDeps: Omit<
    VersusOpponentIntelDeps,
    | 'document'
    | 'window'
    | 'mode'
    | 'activeCards'
    | 'language'
    | 'liveRankByPlayer'
    | 'missionsMode'
    | 'duelObjective'
    | 'activeLevelTimeMs'
    | 'syncTargetSelection'
  >;
  boardDeps: Omit<
    VersusOpponentBoardDeps,
    'document' | 'isVersusMode' | 'getSample' | 'getLevelCols' | 'displayedCols'
  >;
}

/** Everything that is shown of the watched rival. The three parts share the intel domain's session. */
export interface VersusOpponentRuntime {
  readonly navigation: VersusOpponentNavigationRuntime;
  readonly intel: VersusOpponentIntelDomain;
  readonly board: VersusOpponentBoardDomain;
  /** Ends the presentation of one match; the runtime then serves the next. */
  release(): void;
}

export function createVersusOpponentRuntime(deps: VersusOpponentRuntimeDeps): VersusOpponentRuntime {
  const { document, window, readState } = deps;

  // Kept apart from the call below because the avatars view is built on the same ports.
  const navigationPorts = extendPorts(deps.navigationDeps, {
    document,
    getLanguage: () => readState().language,
    // intel is declared further down, so this port and pulse must not be called while navigation
    // is being built: reading a const before its initialisation throws.
    renderStats: (): void => intel.renderStats(),
    getChallenge: () => readState().challenge,
    getLocalUserId: () => readState().localUserId,
    // With no stream, or a stream without the method, this and watchOpponent give undefined and do
    // not fail.
    getSelectedOpponentId: () => matchStream(window)?.selected?.(),
    watchOpponent: (id: string) => matchStream(window)?.watch?.(id),
    isInvasionOutbound: () => Boolean(readState().invasionOutbound),
    pulse: (direction: number): void => intel.uiSession.pulseSwitch(direction),
    isVersus: () => readState().mode.versus,
    isRunning: () => readState().mode.running,
    isPaused: () => readState().mode.paused,
  });
  const navigation = createVersusOpponentNavigationRuntime(
    extendPorts(navigationPorts, {
      // A factory, because switchOpponent comes from the navigation runtime and does not exist yet
      // when these ports are put together.
      createAvatarsView: (switchOpponent: (direction: number) => boolean) =>
        createVersusOpponentAvatarsView(extendPorts(navigationPorts, { switchOpponent })),
    }),
  );

  const intel: VersusOpponentIntelDomain = createVersusOpponentIntelDomain(
    extendPorts(deps.intelDeps, {
      document,
      window,
      mode: () => readState().mode,
      activeCards: () => readState().activeCards,
      language: () => readState().language,
      liveRankByPlayer: () => readState().liveRankByPlayer,
      missionsMode: () => readState().versusRules.missionsMode,
      duelObjective: () => readState().versusRules.duelObjective,
      activeLevelTimeMs: () => readState().activeLevelConfig?.timeMs,
      // The way back from intel to navigation, which already exists here. The challenge may be
      // null.
      syncTargetSelection: () => navigation.render(readState().challenge),
    }),
  );
  // Taken once: the board keeps using this very session, also after a release.
  const { uiSession } = intel;

  // renderSample and displayedCols are handed over without their object, so they have to work
  // without uiSession as this.
  const board = createVersusOpponentBoardDomain(
    extendPorts(deps.boardDeps, {
      document,
      isVersusMode: () => readState().mode.versus,
      getSample: uiSession.renderSample,
      // The rival's level goes first: slotCols 12 beside an own boardCols of 10 gives 12, and
      // without a context the answer is 10. Only null or undefined falls through; a 0 would stand.
      getLevelCols: () => uiSession.levelContext()?.slotCols ?? readState().activeLevelConfig?.boardCols,
      displayedCols: uiSession.displayedCols,
    }),
  );

  function release(): void {
    uiSession.release();
    board.painter.clear();
    navigation.release();
    intel.statsView.reset();
  }

  return { navigation, intel, board, release };
}
