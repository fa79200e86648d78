/*
 * Tears a runtime instance down by calling the ending operations of its parts in one sequence. The
 * parts come in as groups of narrow interfaces, so the code knows little more about them than how
 * to end them. A running game is ended near the start, while its stage and frame slot can still be
 * looked at, and the host environment's own dispose comes last. No step is awaited, and nothing is
 * caught between steps, so one that throws keeps the later ones from running.
 */
import { publishedLobby } from '../runtime/lobby-window';
import type { RuntimeEnvironmentOverrides } from '../runtime/runtime-environment';
import type { RuntimeWindow } from '../runtime/runtime-environment-types';

interface Releasable {
  release(): void;
}
interface Disposable {
  dispose(): void;
}
interface Resettable {
  reset(): void;
}
interface Invalidatable {
  invalidate(): void;
}

export interface RuntimeDisposerDeps {
  document: Document;
  window: RuntimeWindow;
  /** The overrides that the instance was created with. */
  runtimeEnvironment: RuntimeEnvironmentOverrides;
  game: {
    /** Holds the mounted gameplay frame session, if a game is mounted. */
    frameSlot: { readonly current: { readonly active: boolean } | null };
    sessionExit: Disposable;
    /**
     * Null or absent where there is nothing to release. It is read when dispose runs, so a value
     * set after the disposer was created still counts.
     */
    soloResumeRuntime?: Releasable | null;
    adminBotMode: Resettable;
    /** Ends the special blocks' introduction as at the end of a match. */
    abortSpecialIntro(): void;
    introSlot: { clear(): void };
    audio: Releasable;
    frameClock: { stop(): void };
    modeSession: Releasable;
    runMode: Releasable;
    horizontalInput: Releasable;
    controllerInput: Releasable;
    /** Puts the gameplay input's state back. */
    resetInput(): void;
    /** Aborts a running board turn and closes the frame slot. */
    releaseFrameSession(): void;
    anvilChains: Resettable;
    demoExitInput: Releasable;
    keyboardRouter: Releasable;
  };
  editor: {
    globalDialogs: Disposable;
    releaseTutorial(): void;
    worldsScreenLauncher: Invalidatable;
    levelEntry: Invalidatable;
    worldsControllers: { releaseControllerModal(): void };
    slots: Releasable;
    mode: Resettable;
    styles: Releasable;
  };
  versus: {
    botTransport?: { close(): void } | null;
    rules: Releasable;
    challengePause: Releasable;
    invitationAudio: Releasable;
  };
  menu: {
    legendaryCollection: { clearAdminPreview(): void };
    attractor: Releasable;
    carousel: Disposable;
    cubes: Releasable;
    errorLog: Disposable;
    splash: { release(options: { removeEntry: boolean }): void };
    music: Releasable;
    credits: Releasable;
    rankingCursor: Releasable;
    rankingsStore: { clear(): void };
  };
  app: {
    /**
     * Compared by identity with what the window publishes; no method is called on it.
     */
    botDebug: unknown;
    networkAvailability: Releasable;
    releaseDesktopApiFetchBridge(): void;
    desktopCredentialBridge: Releasable;
    adminAccess: Releasable;
    adminShortcuts: Releasable;
    pageGuards: Releasable;
    stableResize: Releasable;
    bootSequence: Disposable;
    backHeaderAlignment: Releasable;
    globalDialogs: Releasable;
    keyboardGuards: Releasable;
    controllerPresence: Releasable;
    signIn: Releasable;
    playStatistics: Releasable;
    communityPlayTime: Releasable;
    focusListeners: Releasable;
    focusSession: Releasable;
  };
  actions: {
    resetCampaignWorldsScreenState(): void;
    closePracticeUpgrades(): void;
    closeRankings(): void;
    closeInventory(): void;
    closeOnline(): void;
    closeSettings(): void;
    cancelTrailer(): void;
  };
}

/** The operation that ends a runtime instance: it releases everything the instance owns, in a fixed order. */
export function createRuntimeDisposer(deps: RuntimeDisposerDeps): () => void {
  // The names document and window shadow the browser's globals, so every use below goes to the
  // instance's own. Only the groups are picked here; their members are read when dispose runs.
  const { document, window, runtimeEnvironment, game, editor, versus, menu, app, actions } = deps;

  function releaseRunningGame() {
    // Either sign is enough: a stage element in the document, or an active session in the slot. An
    // empty slot counts as inactive, so without a stage the exit is left alone.
    if (document.getElementById('stage') || game.frameSlot.current?.active) game.sessionExit.dispose();
  }

  function withdrawLobby() {
    // The lobby is looked up while the window's properties are still in place. Both a missing
    // lobby and a lobby without a release operation are passed over.
    publishedLobby(window)?.release?.();
    delete window.QuorravelVersusLobby;
    // The property stays on the window with null in it, whereas the lobby's is removed altogether.
    window.QuorravelActiveChallenge = null;
  }

  // No record is kept of having run, so a second call goes through every step again.
  return function dispose() {
    game.soloResumeRuntime?.release();
    releaseRunningGame();
    actions.cancelTrailer();
    editor.globalDialogs.dispose();
    game.adminBotMode.reset();
    // Only the very object that this instance published is removed. If another instance has put
    // its own there since, the comparison fails and that one stays.
    if (window.QuorravelBot === app.botDebug) delete window.QuorravelBot;

    actions.resetCampaignWorldsScreenState();
    actions.closePracticeUpgrades();
    actions.closeRankings();
    actions.closeInventory();
    actions.closeOnline();
    actions.closeSettings();

    app.networkAvailability.release();
    menu.legendaryCollection.clearAdminPreview();
    withdrawLobby();
    menu.attractor.release();
    versus.botTransport?.close();
    game.abortSpecialIntro();
    game.introSlot.clear();
    menu.splash.release({ removeEntry: true });
    menu.music.release();
    game.audio.release();
    app.releaseDesktopApiFetchBridge();

    editor.releaseTutorial();
    editor.worldsScreenLauncher.invalidate();
    editor.levelEntry.invalidate();
    editor.worldsControllers.releaseControllerModal();
    editor.slots.release();
    editor.mode.reset();
    versus.rules.release();
    versus.challengePause.release();
    editor.styles.release();

    app.desktopCredentialBridge.release();
    game.frameClock.stop();
    menu.credits.release();
    menu.errorLog.dispose();
    menu.carousel.dispose();
    menu.cubes.release();
    app.adminAccess.release();
    app.adminShortcuts.release();
    app.pageGuards.release();
    app.stableResize.release();
    app.bootSequence.dispose();

    game.modeSession.release();
    game.runMode.release();
    app.backHeaderAlignment.release();
    versus.invitationAudio.release();
    game.horizontalInput.release();
    app.globalDialogs.release();
    app.keyboardGuards.release();
    app.controllerPresence.release();
    game.controllerInput.release();
    app.playStatistics.release();
    app.communityPlayTime.release();
    app.signIn.release();
    game.resetInput();
    // The check in releaseRunningGame reads the frame slot, so the slot is closed only after it.
    // Closed earlier, a game without a stage element would look as if none were running, and its
    // exit would be skipped.
    game.releaseFrameSession();
    game.anvilChains.reset();
    game.demoExitInput.release();
    game.keyboardRouter.release();
    app.focusListeners.release();
    app.focusSession.release();
    menu.rankingCursor.release();
    menu.rankingsStore.clear();
    // The host comes last, so it is still in place during every step above. Overrides without a
    // dispose operation are accepted.
    runtimeEnvironment.dispose?.();
  };
}
