/*
 * Builds the parts of the rankings once and ties them together. The elo store, community worlds,
 * cursor, renderer and view last as long as the domain, while a screen controller is created when
 * the rankings open and dropped when they close. The returned screen is a lasting front that
 * passes calls on to the current controller and answers with defaults while there is none. Some
 * parts reach each other through functions that read constants declared further down, so these
 * must not be called during the setup.
 */
import { createRankingCursorController, type RankingCursorDeps } from '../ranking-cursor';
import { type CommunityRankingWorldsDeps, createCommunityRankingWorlds } from './community-ranking-worlds';
import { createEloRankingsStore } from './elo-rankings-store';
import type {
  EloRankingsStore,
  RankingCursorController,
  RankingsRuntimeDomain,
  RankingsScreen,
} from './hall-of-fame-types';
import { rankingsModeForRecord } from './rankings-modes';
import { createRankingsRenderer, type RankingsRendererDeps } from './rankings-renderer';
import {
  createRankingsScreen,
  type RankingsScreenController,
  type RankingsScreenDeps,
} from './rankings-screen';
import { createRankingsView } from './rankings-view';

/**
 * What is made or fixed in here. A part missing from this list would be demanded from the caller
 * as well.
 */
type OwnParts =
  | 'communityWorlds'
  | 'currentMode'
  | 'eloCacheTtlMs'
  | 'eloStore'
  | 'onClosed'
  | 'refreshMs'
  | 'refreshScores'
  | 'renderer'
  | 'view';

export interface RankingsRuntimeDomainDeps
  extends Omit<
    RankingsScreenDeps & RankingsRendererDeps & RankingCursorDeps & CommunityRankingWorldsDeps,
    OwnParts
  > {
  showStartScreen(): void;
}

const REFRESH_MS = 60_000;
/**
 * Given to both the cursor and the screen, so that elo data goes stale for them at the same time.
 */
const ELO_FRESH_MS = 60_000;

/** The Hall of Fame: what it keeps while the game runs, and a screen for each visit. */
export function createRankingsRuntimeDomain(deps: RankingsRuntimeDomainDeps): RankingsRuntimeDomain {
  let controller: RankingsScreenController | null = null;

  const communityWorlds = createCommunityRankingWorlds(deps);
  const eloStore: EloRankingsStore = createEloRankingsStore({
    fetch: deps.fetch,
    startTimeout: deps.startTimeout,
    cancelTimeout: deps.cancelTimeout,
    apiBase: deps.editorApi,
    now: Date.now,
    // The cursor does not exist yet at this point. Reading it inside the function puts that off
    // until the store reports its first change.
    onChange: () => cursor.update(),
  });
  const cursor: RankingCursorController = createRankingCursorController({
    ...deps,
    eloStore,
    refreshScores: deps.refreshHighscoresInBackground,
    refreshMs: REFRESH_MS,
    eloCacheTtlMs: ELO_FRESH_MS,
  });
  cursor.start();
  // The same holds for screen: its mode is asked for when something is rendered, not now.
  const renderer = createRankingsRenderer({ ...deps, currentMode: () => screen.mode });
  const view = createRankingsView(deps);

  const openController = (): RankingsScreenController => {
    // Opening again during a visit goes to the controller that is already there.
    controller ??= createRankingsScreen({
      ...deps,
      communityWorlds,
      eloStore,
      eloCacheTtlMs: ELO_FRESH_MS,
      renderer,
      view,
      onClosed() {
        controller = null;
      },
    });
    return controller;
  };

  const screen: RankingsScreen = {
    get mode() {
      return controller?.mode ?? 'scores';
    },
    get switching() {
      return controller?.switching ?? false;
    },
    get loading() {
      return controller?.loading ?? false;
    },
    get returnTimer() {
      return controller?.returnTimer ?? null;
    },
    openRankings: (options) => openController().openRankings(options),
    // A record mode without a board returns false before the menu is touched. True means that the
    // opening has begun, not that the board is loaded.
    openRankingsAfterRecord(recordMode = 'campaign') {
      const initialMode = rankingsModeForRecord(recordMode);
      if (!initialMode) return false;
      deps.showStartScreen();
      const opened = openController();
      // Runs synchronously until its board is being loaded, so the screen is already open when the
      // return is scheduled.
      void opened.openRankings({ initialMode });
      opened.scheduleRankingsReturnToMenu();
      return true;
    },
    // With no visit under way, this and the calls below do nothing.
    closeRankings: () => controller?.closeRankings(),
    scheduleRankingsReturnToMenu: (delay) => controller?.scheduleRankingsReturnToMenu(delay),
    stopRankingsReturnTimer: () => controller?.stopRankingsReturnTimer(),
    stopRankingsAutoScroll: () => controller?.stopRankingsAutoScroll(),
    handleGamepad: (pad) => controller?.handleGamepad(pad) ?? false,
  };

  return { store: eloStore, cursor, renderer, screen, refreshCursor: cursor.refresh };
}
