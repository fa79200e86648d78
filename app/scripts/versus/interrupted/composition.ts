/*
 * Builds the session that sets a solo game aside for a versus match, and ties its steps to the
 * live game. Capture and detach come from the checkpoint; the restorer decides whether a game can
 * be captured, and later launches its level again and has the checkpoint put the snapshot onto it.
 * The restorer in turn asks the session for the active snapshot, so the two depend on each other
 * through a function that is called only after both exist.
 */
import {
  createSavedBoardEffects,
  createSavedParasites,
  type SavedEffectsDeps,
  type SavedParasitesDeps,
} from '../../game/outcome/solo-save/effects';
import { createSavedHazards, type SavedHazardsDeps } from '../../game/outcome/solo-save/hazards';
import { isGameShown } from '../../runtime/start-screen';
import type { SettingsScreenController } from '../../settings/settings-screen-controller';
import {
  createVersusInterruptedGameRuntimeAdapter,
  type InterruptedGameParts,
  showReturnPause,
} from './checkpoint';
import type { InterruptedGameRuntime } from './records';
import { createVersusInterruptedGameRestorer, type InterruptedGameRestorerDeps } from './restorer';
import { createVersusInterruptedGameSession, type InterruptedGameSession } from './session';
import type { InterruptedGameSnapshot } from './snapshot';
import { createInterruptedGameVisuals, type InterruptedGameViews } from './visuals';

/**
 * Widens the runtime that the checkpoint needs by the ports of the views, the restorer and the
 * saved effects. Where two of them use the same object, its type is the intersection of both
 * demands.
 */
export interface InterruptedGamePorts extends InterruptedGameRuntime, InterruptedGameViews {
  readonly _gameplayModeSession: { readonly socialGameplayActive: boolean };
  readonly _campaignSession: InterruptedGameRestorerDeps['campaignSession'];
  readonly _editorMode: InterruptedGameRestorerDeps['editorMode'];
  /**
   * While current is null, the settings do not count as covering the pause menu.
   */
  readonly _settingsSlot: {
    readonly current: { screen: Pick<SettingsScreenController, 'returnTarget'> } | null;
  };
  readonly _blackHoleField: SavedEffectsDeps['blackHoles'];
  readonly _skullShieldRetention: SavedEffectsDeps['skullRetention'];
  readonly _lavaHeatVisuals: InterruptedGameRuntime['_lavaHeatVisuals'] & SavedEffectsDeps['lavaVisuals'];
  readonly _versusAttackState: InterruptedGameRuntime['_versusAttackState'] & SavedHazardsDeps['attacks'];
  readonly _versusAttackSession: SavedHazardsDeps['attackQueues'];
  readonly _versusPieceRain: SavedHazardsDeps['pieceRain'];
  readonly _versusHallucinations: SavedHazardsDeps['hallucinations'];
  readonly _versusParasiteSession: SavedParasitesDeps['parasites'];
  readonly _versusParasiteView: SavedParasitesDeps['parasiteView'];
  _settleLevelBonus(): void;
  /**
   * Asked before _wayBackToResult. A function from either of them makes the game fit for capture
   * even when nothing is running.
   */
  _wayOnFromLevel(): (() => void) | null;
  _wayBackToResult(): (() => void) | null;
  /**
   * Handed on as a bare function, so it has to work without api as its receiver.
   */
  _cursedStatueRefreshTexture: SavedEffectsDeps['refreshStatue'];
  _translateLevelNames(): void;
  _launchPreparedGameplay: InterruptedGameRestorerDeps['launchGameplay'];
  showStartScreen(): void;
}

/**
 * What the caller supplies itself: the run's fields and the card textures. The five omitted parts
 * are built in the composition.
 */
export interface InterruptedGameLinks
  extends Omit<InterruptedGameParts, 'visuals' | 'boardEffects' | 'hazards' | 'parasites' | 'wayBack'> {
  /** Forgets the pause that the challenge caused. */
  clearPausedGame(): void;
  console: Pick<Console, 'error'>;
}

/**
 * Most parts are read from api once, during this call, so they must be in place before it. What
 * may be replaced later is reached through a function.
 */
export function createInterruptedGameComposition(
  api: InterruptedGamePorts,
  links: InterruptedGameLinks,
): InterruptedGameSession<InterruptedGameSnapshot> {
  const visuals = createInterruptedGameVisuals(api);
  const boardEffects = createSavedBoardEffects({
    // A function, because detach and restore each put another grid on the board; a stored
    // reference would point to the old one.
    grid: () => api._gameBoard.grid,
    blackHoles: api._blackHoleField,
    skullRetention: api._skullShieldRetention,
    lavaVisuals: api._lavaHeatVisuals,
    refreshStatue: api._cursedStatueRefreshTexture,
  });
  const hazards = createSavedHazards({
    attacks: api._versusAttackState,
    attackQueues: api._versusAttackSession,
    pieceRain: api._versusPieceRain,
    hallucinations: api._versusHallucinations,
  });
  const parasites = createSavedParasites({
    // Looked up at each use for the same reason as for the board effects.
    grid: () => api._gameBoard.grid,
    parasites: api._versusParasiteSession,
    parasiteView: api._versusParasiteView,
  });
  // Over the menu, too, a card may be open.
  const wayBack = () => api._wayOnFromLevel() ?? (isGameShown(api.document) ? api._wayBackToResult() : null);
  const checkpoint = createVersusInterruptedGameRuntimeAdapter(api, {
    ...links,
    visuals,
    boardEffects,
    hazards,
    parasites,
    wayBack,
  });
  const restorer = createVersusInterruptedGameRestorer({
    document: api.document,
    mode: api._runMode,
    socialGameplayActive: () => api._gameplayModeSession.socialGameplayActive,
    // A pause menu behind the settings still counts as a paused game, which canCapture accepts.
    settingsCoverPause: () => api._settingsSlot.current?.screen.returnTarget === 'pause',
    wayBack,
    campaignSession: api._campaignSession,
    editorMode: api._editorMode,
    // Called on api at the time of the launch, so the method keeps its receiver.
    launchGameplay: (request) => api._launchPreparedGameplay(request),
    // Here session is not yet assigned. That does no harm as long as the restorer calls this
    // during a launch and not while it is being created.
    activeSnapshot: () => session.snapshot,
    // The names are translated after the restore, as the checkpoint brings back what was there
    // before the match.
    restoreCheckpoint(snapshot) {
      checkpoint.restore(snapshot);
      // The player may have changed the language during the match.
      api._translateLevelNames();
    },
    clearPausedGame: links.clearPausedGame,
  });
  const session: InterruptedGameSession<InterruptedGameSnapshot> = createVersusInterruptedGameSession({
    canCapture: restorer.canCapture,
    settleScore: () => api._settleLevelBonus(),
    captureSnapshot: checkpoint.capture,
    detachSnapshot: checkpoint.detach,
    // For roots that will not return to the scene. Detaching merely took them out, so their
    // resources are released here.
    disposeDetachedSnapshot({ sceneRoots = [] }) {
      for (const root of sceneRoots) api.removeSceneObject(root);
    },
    // For a game that is still in place: nothing is launched or put back. The old pause is
    // forgotten before the menu opens anew.
    resumePausedGame() {
      links.clearPausedGame();
      // Where the game isn't played, or lies behind the settings, everything is as it was.
      if (!wayBack() && isGameShown(api.document)) showReturnPause(api);
    },
    restoreDetachedGame: restorer.restore,
    // With the restore failed there is no whole game to go on with, so the player lands on the
    // start screen and the error goes to the console.
    onRestoreError(error) {
      links.console.error('Versus interrupted game restore failed', error);
      api.showStartScreen();
    },
  });
  return session;
}
