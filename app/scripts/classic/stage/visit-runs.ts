import { followLanguage } from '../../i18n/follow-language';
import type { ClassicCampaign } from '../../rules/classic/campaign-file';
import { postClassicMessage, type RunOrder, type StageMessage } from '../frame-messages';
import { createFrameDevices } from './frame-devices';
import { arrangeStage, type ClassicGame, fetchClassicGame } from './game-configuration';
import type { Stage, VisitState } from './stage-types';
import { stopClassicFrame } from './stop-frame';

/** The starts of the DOS game within one visit. Each has a frame and a token of its own. */
export interface VisitRuns {
  /** Fetches the game's configuration, and starts the first run when the frame has loaded. */
  begin(onConfigured: () => void): void;
  reset(): Promise<void>;
  /** The run is live, or has failed. */
  settle(state: 'running' | 'error'): void;
  send(message: StageMessage): void;
  isMuted(): boolean;
}

export function createVisitRuns(stage: Stage, visit: VisitState): VisitRuns {
  const { window, document, translate } = stage.deps;
  const { view, signal } = visit;
  /** What the frame tells instead of a game. */
  let notice: 'classic.unavailable' | 'classic.error' | null = null;
  const followDevices = createFrameDevices(stage.deps, visit);

  const send = (message: StageMessage) => postClassicMessage(view.frame.contentWindow, visit.token, message);
  const isPaused = () => visit.suspended || stage.editor.isOpen();
  const isMuted = () => !stage.switches.soundOn || stage.lore.isOpen() || isPaused();

  const showBusy = (isBusy: boolean) => view.root.setAttribute('aria-busy', String(isBusy));

  function showState(state: 'loading' | 'running' | 'error'): void {
    view.resetButton.disabled = state === 'loading';
    showBusy(state === 'loading');
    view.root.dataset.emulatorState = state;
  }

  function orderOf(game: ClassicGame, bundleUrl: string, levels: ClassicCampaign | null): RunOrder {
    const test = visit.customPlay;
    const trackIntro = game.supportsSkipIntro === true;
    return {
      paused: isPaused(),
      muted: isMuted(),
      skipIntro: test !== null || (trackIntro && stage.introHistory.hasSeen()),
      trackIntro,
      trackPortals: !test && game.supportsPortalEvents === true,
      trackRecords: !test && game.supportsRecordEvents === true,
      trackFinishes: !test && game.supportsFinishEvents === true,
      persistHighScores: !test && game.highScoresFile === 'HISCORES.DAT',
      persistSettings: game.settingsFile === 'QX3.DAT',
      levels: test ? null : levels,
      ...(test && { customLevels: test.levels, levelStart: test.start }),
      bundleUrl: new URL(bundleUrl, document.baseURI).href,
      unavailable: translate('classic.unavailable'),
      error: translate('classic.error'),
    };
  }

  async function start(): Promise<void> {
    const { game } = visit;
    if (visit.closing || !game?.bundleUrl) return;
    if (!view.frame.contentDocument) {
      visit.resetting = false;
      showState('error');
      return;
    }
    visit.token = window.crypto.randomUUID();
    visit.records.clear();
    visit.finishedGames.clear();
    const sequence = ++visit.runSequence;
    const isWanted = () => !visit.closing && sequence === visit.runSequence;
    showState('loading');
    notice = null;
    // With the token, the frame has its way back to the menu, however long the levels take.
    send({ type: 'quorravel-classic-start', unavailable: '' });
    try {
      const levels = visit.customPlay ? null : (await stage.levelStore.load({ signal })).data;
      if (isWanted()) send({ type: 'quorravel-classic-start', ...orderOf(game, game.bundleUrl, levels) });
    } catch (failure) {
      if (!isWanted()) return;
      visit.resetting = false;
      showState('error');
      console.error('Classic levels unavailable', failure);
    }
  }

  function sendNotice(): void {
    if (notice) send({ type: 'quorravel-classic-start', unavailable: translate(notice) });
  }

  function showInstead(key: NonNullable<typeof notice>): void {
    showBusy(false);
    notice = key;
    sendNotice();
  }

  /** Without a connection, the browser fills the frame with a page of its own, which hears nothing. */
  function showPage(): void {
    const isOurs = view.frame.contentDocument !== null;
    view.frame.hidden = !isOurs;
    view.notice.hidden = isOurs;
  }

  function whenLoaded(frame: HTMLElement, step: () => unknown): void {
    for (const act of [showPage, followDevices, step])
      frame.addEventListener('load', act, { once: true, signal });
  }

  followLanguage(stage.deps, sendNotice, signal);
  return {
    send,
    isMuted,
    begin(onConfigured) {
      showBusy(true);
      const configuration = fetchClassicGame(window, signal);
      // A failure waits for the frame, which shows it.
      configuration.catch(() => {});
      whenLoaded(view.frame, async () => {
        try {
          const game = await configuration;
          if (signal.aborted) return;
          visit.game = game;
          arrangeStage(view, game);
          onConfigured();
          if (game.bundleUrl) await start();
          else showInstead('classic.unavailable');
        } catch (failure) {
          if (signal.aborted) return;
          showInstead('classic.error');
          console.error('Classic screen failed to load', failure);
        }
      });
    },
    async reset() {
      if (visit.closing || visit.resetting || !visit.game?.bundleUrl) return;
      visit.resetting = true;
      showState('loading');
      const old = view.frame;
      await stopClassicFrame(window, old, visit.token);
      if (visit.closing) return;
      // Only the end of its page is sure to end the emulator's thread.
      view.frame = old.cloneNode(false) as HTMLIFrameElement;
      whenLoaded(view.frame, start);
      old.replaceWith(view.frame);
      // The old frame has taken the focus with it, and a controller is heard only where that is.
      if (document.activeElement === document.body) view.root.focus({ preventScroll: true });
    },
    settle(state) {
      visit.resetting = false;
      notice = state === 'error' ? 'classic.error' : null;
      showState(state);
      view.root.dataset.emulatorGeneration = String(visit.runSequence);
    },
  };
}
