/*
 * Builds the administrators' tools in a real page and puts the maker of the bench on window for
 * the tests. Music, sound, menu, overlay check and error log are the game's own, while most other
 * calls are only written down in one list as text. The tests steer the bench through facts,
 * runMode and pages, which the tools read while they run, and empty the list with take. The menu
 * is mounted before the tools are made, and the error log is mounted last.
 */
import { createAdminRuntimeComposition } from '../app/scripts/app/admin/admin-runtime-composition';
import type { AdminRuntimeCompositionPorts } from '../app/scripts/app/ports/admin-runtime';
import { createAudioContextRuntime } from '../app/scripts/audio/audio-context';
import { createMusicEngine } from '../app/scripts/audio/music-engine';
import { createSyntheticGamepadKey } from '../app/scripts/input/gamepad/synthetic-gamepad-key';
import { createOverlayPresence } from '../app/scripts/input/overlay-presence';
import { createClientErrorLogController } from '../app/scripts/menu/error-log/client-error-log';
import type { ClientErrorReport } from '../app/scripts/menu/error-log/client-error-log-types';
import { mountMainMenuView } from '../app/scripts/menu/main-menu-view';
import type { RuntimeWindow } from '../app/scripts/runtime/runtime-environment-types';

/** Runs in the page: the administrators' tools over a main menu. What they ask of the game is written down. */
function createAdminBench() {
  const page = window as unknown as RuntimeWindow;
  const calls: string[] = [];
  // Answers to the tools' questions. The ports look here at each call, so a test can change a
  // value at any time. The object is also passed as _languagePreferences, which is why the
  // language sits among them.
  const facts = {
    isRealAdmin: true,
    isAdminMode: false,
    isMainMenu: true,
    language: 'en',
    forcedCard: false,
  };
  // Makes a function that writes down its name and its arguments as JSON: '_setAdminBotMode false
  // {"announce":false}'. An argument that is undefined leaves an empty place, so the text then
  // ends in a blank or has two in a row.
  const note =
    (name: string) =>
    (...values: unknown[]): void => {
      calls.push([name, ...values.map((value) => JSON.stringify(value))].join(' '));
    };
  const timers = {
    startTimeout: (run: () => void, ms?: number) => window.setTimeout(run, ms),
    cancelTimeout: (timer?: number | null) => window.clearTimeout(timer ?? undefined),
  };
  const requestFrame = (run: (now: number) => void) => window.requestAnimationFrame(run);

  mountMainMenuView(document);

  const music = createMusicEngine(timers);
  // Gets a document that is never hidden and has the focus, so sound doesn't depend on the state
  // of the browser's window.
  const sound = createAudioContextRuntime({
    window,
    document: { hidden: false, hasFocus: () => true },
    music,
    loadSettings: () => ({ musicVol: 40, fxVol: 60 }),
    isBotRunnerMode: () => false,
  });
  const runMode = { running: false, paused: false, videoRecording: false };
  const nothing = () => false;
  // The ports that have to answer or change something. Those that need only be noticed are made
  // from the list of names below.
  const ports = {
    ...timers,
    window: page,
    document,
    fetch: window.fetch.bind(window),
    requestFrame,
    ZUZeziz: music,
    getAudioCtx: sound.open,
    setMusicOutputVolume: sound.setMusicVolume,
    loadSettings: () => ({ musicVol: 40, fxVol: 60 }),
    _isAdminModeActive: () => facts.isAdminMode,
    _canUseTestingShortcuts: () => facts.isAdminMode,
    _isRealAdminUser: () => facts.isRealAdmin,
    _adminPermissions: {
      // Flips the same fact that _isAdminModeActive reads, so the tools see the change at once.
      toggle() {
        facts.isAdminMode = !facts.isAdminMode;
      },
    },
    _isMainMenuScreenActive: () => facts.isMainMenu,
    _hasBlockingOverlayOpen: createOverlayPresence({
      document,
      controlsIntroActive: nothing,
      specialIntroActive: nothing,
      gamepadDisconnectDialogOpen: nothing,
    }).hasBlockingOverlayOpen,
    _languagePreferences: facts,
    _runMode: runMode,
    _playGate: {
      // Writes to runMode, the same object that the tests read, and gives the value back.
      setRunning(running: boolean) {
        runMode.running = running;
        return running;
      },
    },
    _campaignSession: { unlockAllPreview: true },
    _pauseSessionController: { versusPauseOpen: true },
    _trailerCapture: { active: false },
    _xpState: { dialogOpen: true, dialogClosing: false, cardSelected: false },
    _adminUpgradeFlow: { isOpen: () => true },
    _legendaryCollection: { clearAdminPreview: note('clearAdminPreview') },
    _adminEndgamePreview: { open: note('endgamePreview') },
    _cardRewardRuntimeShell: {
      // Says whether a forced card was waiting. It isn't used up by asking, so it stays until the
      // test changes the fact.
      _takeForcedLegendaryOffer: () => facts.forcedCard,
      _rerollExperienceCardsInstantForAdmin: note('rerollExperienceCards'),
    },
    resumeGameplayIfNotPaused() {
      runMode.running = true;
    },
  };
  // Names of ports that do nothing but leave a line in calls. A new port of this kind is added
  // here, spelled just as the tools call it.
  const noted = [
    '_markAdminUsedForRun _activateAllLegendaryAdminPreview initInventoryScreen _cancelTrailerCaptureState',
    '_startTrailerCapture _clearAdminGrantedCardEffects _closePracticeUpgradeDialog _cycleAdminLanguage',
    'focusCampaignRouteOnSelected renderCampaignWorldMap _updateCampaignEditorBtn updateSettingsSessionPanel',
    'updateUserChip _attractorReset _attractorStop _clearBufferedMove _finishTouchGameplayGesture',
    '_hideGamepadDisconnectDialog _setAdminBotMode _stopFastDropHold _stopGameplayDemo _stopHeldMove',
    '_stopMouseFastDrop',
  ]
    .join(' ')
    .split(' ');
  const notes = Object.fromEntries(noted.map((name) => [name, note(name)]));
  // The ports come after the notes, so one that really answers wins over a note of the same name.
  // The cast hides gaps from the type checker: a port that is in neither shows up only when it is
  // called.
  const admin = createAdminRuntimeComposition({
    ...notes,
    ...ports,
  } as unknown as AdminRuntimeCompositionPorts);

  /** What the backend answers, by the token that it is asked with. */
  const pages: Record<string, { errors?: ClientErrorReport[]; nextToken?: string } | number> = {};
  const errorLog = createClientErrorLogController({
    ...timers,
    window: page,
    document,
    requestFrame,
    editorApi: 'https://backend.example',
    // Answers from pages: a GET looks under its token, '' for the first page, and other methods
    // under their own name. A number becomes a failed response with that status, and a key that
    // isn't there gives an empty object.
    async fetchErrors(url, { method = 'GET' } = {}) {
      const { pathname, searchParams } = new URL(url);
      const token = searchParams.get('nextToken') ?? '';
      // The last part of the path is kept as it was escaped, so deleting the report 1/2 reads
      // 'DELETE 1%2F2'. A token comes out decoded, and trim drops the blank when there is none.
      calls.push(`${method} ${pathname.split('/').pop()} ${token}`.trim());
      const answer = pages[method === 'GET' ? token : method] ?? {};
      return typeof answer === 'number' ? new Response('', { status: answer }) : Response.json(answer);
    },
    copyText: async (text) => note('copy')(text),
    stopAttractor: note('attractor.stop'),
    resetAttractor: note('attractor.reset'),
    isAdminActive: () => facts.isAdminMode,
    isRealAdmin: () => facts.isRealAdmin,
    isMainMenuActive: () => facts.isMainMenu,
    language: () => facts.language,
  });
  errorLog.mount();

  // These are the objects themselves, not copies, so what a test changes in them reaches the
  // tools.
  return {
    facts,
    runMode,
    admin,
    errorLog,
    music,
    sound,
    pages,
    /** A controller's button as a key, as menus get it. */
    pressAsKey: createSyntheticGamepadKey({ document, window: page }).dispatch,
    /** What was asked of the rest of the game since the last time. */
    take: () => calls.splice(0),
  };
}

/**
 * Taken from the function, so that the tests' types follow whatever the bench gives.
 */
export type AdminBench = ReturnType<typeof createAdminBench>;

// The script is loaded into the page as a bundle, and window is where code from page.evaluate can
// find it.
Object.assign(window, { createAdminBench });
