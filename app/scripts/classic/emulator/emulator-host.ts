/** The emulator page's side of the talk with the stage: one run at a time. */
import { consumeKey } from '../../runtime/dialog-keys';
import {
  type FrameMessage,
  isClassicBackKey,
  postClassicMessage,
  type RunOrder,
  readClassicMessage,
  type StageMessage,
  type WithToken,
} from '../frame-messages';
import type { DosEmulatorOptions, DosRun } from './dos-emulator';
import type { FrameWindow } from './dos-engine';
import { createClassicGamepadInput, pollGamepad } from './gamepad-input';

/** A test play leaves the DOS menu by itself. */
const TEST_ENTER_DELAY_MS = 300;
const TEST_ENTER_HOLD_MS = 100;

export interface EmulatorHostDeps {
  window: FrameWindow;
  document: Document;
  startDosEmulator(options: DosEmulatorOptions): Promise<DosRun>;
}

/** Lives as long as its page. */
export function installEmulatorHost({ window, document, startDosEmulator }: EmulatorHostDeps): void {
  const stage = window.parent;
  const canvas = document.querySelector<HTMLCanvasElement>('#dos-canvas')!;
  const status = document.getElementById('dos-status')!;
  // Aborting this removes the listeners on the stage's window and document, which would otherwise
  // go on calling into a page that is gone.
  const pageLife = new AbortController();
  let player: DosRun | null = null;
  let token: string | null = null;
  /** Every stop raises it, which tells a start under way that it is no longer wanted. */
  let generation = 0;
  let loading: AbortController | null = null;
  let stopping: Promise<void> | null = null;
  let muted = false;
  let paused = false;

  // The token can be given explicitly, for messages that must name a run which may no longer be
  // the current one. Before the first start there is no token, and nothing is posted.
  function post(message: FrameMessage, runToken = token): void {
    if (runToken !== null) postClassicMessage(stage, runToken, message);
  }

  function showStatus(text = ''): void {
    status.textContent = text;
    status.hidden = false;
  }

  /** Who has turned to another tab or window can't play, and hears nothing. */
  function syncPause(): void {
    // The stage's document counts as focused while the focus is inside this frame too, so moving
    // between the two is not being away.
    const isAway = stage.document.hidden || !stage.document.hasFocus();
    player?.setPaused(paused || isAway);
  }

  function requestBack(): void {
    if (!paused) post({ type: 'quorravel-classic-back' });
  }

  // The controller counts only while the run isn't paused, the page is visible and focused, and no
  // overlay lies over the stage. Inside a frame, the focus must also be within the classic screen;
  // a page that is its own stage skips that test.
  function ownsController(): boolean {
    const page = stage.document;
    return (
      !paused &&
      !document.hidden &&
      page.hasFocus() &&
      (stage === window || Boolean(page.activeElement?.closest('#classic-screen'))) &&
      !page.querySelector('#classic-lore-overlay, #classic-editor-overlay')
    );
  }

  // Only the way back is handled here: every other key of the controller goes to an empty
  // function.
  const backButton = createClassicGamepadInput({
    navigator: window.navigator,
    sendKey() {},
    isActive: ownsController,
    onBack: requestBack,
  });

  async function stop(): Promise<void> {
    backButton.release();
    // Raised before the first await, so a start that is still loading is unwanted as soon as stop
    // is called.
    generation++;
    loading?.abort();
    loading = null;
    // A stop that comes during another one finds the promise already set and waits for the same
    // end, so a run is not stopped twice.
    if (!stopping && player) {
      const runToken = token;
      stopping = player
        .stop({ onSaved: () => post({ type: 'quorravel-classic-disposable' }, runToken) })
        .finally(() => {
          stopping = null;
        });
      // Cleared without waiting for the save, so that keys, sound and pause no longer reach a run
      // that is ending.
      player = null;
    }
    await stopping;
  }

  // Asks again at each step, so a run that was replaced in between gets no key. With the menu
  // ready at 0 ms, Enter goes down at 300 ms and up about 100 ms later.
  function pressEnterSoon(isWanted: () => boolean): void {
    const enter = (pressed: boolean) => isWanted() && player?.key('Enter', pressed);
    window.setTimeout(() => {
      enter(true);
      window.setTimeout(() => enter(false), TEST_ENTER_HOLD_MS);
    }, TEST_ENTER_DELAY_MS);
  }

  function reportsOf(order: WithToken<RunOrder>, isWanted: () => boolean): Partial<DosEmulatorOptions> {
    // By the token, not the generation: what the last look at the drive finds during a stop still counts.
    const report = (message: FrameMessage) => order.token === token && post(message);
    // An order that doesn't ask for a kind of report spreads `undefined` or `false` here, which
    // adds no callback at all.
    return {
      ...(order.trackFinishes && {
        onGameFinished: (result) => report({ type: 'quorravel-classic-game-finished', result }),
      }),
      ...(order.trackRecords && {
        onRecord: (record) => report({ type: 'quorravel-classic-record', record }),
      }),
      ...(order.trackPortals && {
        onPortalCompleted: (portal) => report({ type: 'quorravel-classic-portal-completed', portal }),
      }),
      ...(order.trackIntro && {
        onMenuReady() {
          if (!isWanted()) return;
          post({ type: 'quorravel-classic-menu-ready' });
          if (order.customLevels) pressEnterSoon(isWanted);
        },
      }),
    };
  }

  async function start(order: WithToken<RunOrder>): Promise<void> {
    // The stop runs up to its first await at once, so the generation read next is already this
    // start's own. Read after the await, it could be that of a later start. Two quick starts from
    // 0 get 1 and 2; when both go on, the generation is 2 and only the second passes.
    const stopped = stop();
    const startedIn = generation;
    const isWanted = () => generation === startedIn;
    await stopped;
    if (!isWanted()) return;
    // Changed only after the old run has ended, because its last reports are matched against this
    // token.
    token = order.token;
    muted = Boolean(order.muted);
    paused = Boolean(order.paused);
    showStatus(order.bundleUrl ? '' : order.unavailable);
    if (!order.bundleUrl) return;
    loading = new AbortController();
    try {
      const run = await startDosEmulator({
        window,
        document,
        canvas,
        bundleUrl: order.bundleUrl,
        signal: loading.signal,
        muted,
        skipIntro: order.skipIntro === true,
        levels: order.levels ?? null,
        customLevels: order.customLevels ?? null,
        levelStart: order.levelStart,
        persistHighScores: order.persistHighScores === true,
        persistSettings: order.persistSettings === true,
        ...reportsOf(order, isWanted),
      });
      // While this run was loading there was no player for a stop to act on, so the late run has
      // to be ended here.
      if (!isWanted()) return await run.stop();
      player = run;
      // Sound and pause messages may have come during the load; the options hold only what was
      // true at its beginning.
      run.setMuted(muted);
      syncPause();
      status.hidden = true;
      post({ type: 'quorravel-classic-running', generation });
    } catch (failure) {
      // A start that was replaced fails in silence: its abort is no error to show, and the status
      // belongs to its successor.
      if (!isWanted()) return;
      showStatus(order.error);
      console.error('Classic emulation failed', failure);
      post({ type: 'quorravel-classic-error' });
    }
  }

  async function onMessage(event: MessageEvent): Promise<void> {
    const message = readClassicMessage<StageMessage>(window, stage, event);
    // A start brings a new token and so is taken before the comparison. Everything else must name
    // the current run; a message that was not accepted has no token and ends here too.
    if (message?.type === 'quorravel-classic-start') return start(message);
    if (message?.token !== token) return;
    switch (message.type) {
      case 'quorravel-classic-stop':
        await stop();
        // Names the run that was asked to stop, since a start waiting for the same stop may have
        // changed the current token by now.
        post({ type: 'quorravel-classic-stopped' }, message.token);
        break;
      case 'quorravel-classic-key':
        player?.key(message.code, message.pressed);
        break;
      case 'quorravel-classic-sound':
        muted = message.muted;
        player?.setMuted(muted);
        break;
      case 'quorravel-classic-pause':
        paused = message.paused;
        syncPause();
        break;
    }
  }

  function onKeyDown(event: KeyboardEvent): void {
    if (!isClassicBackKey(event)) return;
    consumeKey(event);
    // A key held down is consumed each time it repeats, but asks to go back only once.
    if (!event.repeat) requestBack();
  }

  window.addEventListener('message', onMessage);
  window.addEventListener('keydown', onKeyDown, { capture: true });
  // The stage's page outlives this one.
  const { signal } = pageLife;
  for (const type of ['focus', 'blur'])
    for (const target of new Set<Window>([window, stage]))
      target.addEventListener(type, syncPause, { signal });
  stage.document.addEventListener('visibilitychange', syncPause, { signal });
  window.addEventListener('pagehide', () => {
    pageLife.abort();
    void stop();
  });
  pollGamepad(window, backButton, signal);
}
