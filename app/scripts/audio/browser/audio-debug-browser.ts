/*
 * Runs the dialog in which every sound can be played, and puts the game back as it was on closing.
 * Opening records the state of the music, freezes the game, silences the music and shows a first
 * catalogue, which is built again once the list of files has arrived. Input from the view and the
 * keys ends in `toggle`, `close` or a change of filter or volume, and `draw` shows the result. At
 * most one entry is recorded as playing, and `session` is null exactly while the dialog is closed.
 */
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import type { MusicEngine } from '../music-engine';
import { type AudioBrowserKeys, createAudioBrowserKeys } from './audio-browser-keys';
import { type AudioBrowserTexts, audioBrowserTexts } from './audio-browser-texts';
import { type AudioBrowserView, type AudioCategory, createAudioBrowserView } from './audio-browser-view';
import { type AudioEntry, buildAudioDebugCatalog } from './audio-catalogue';
import { playEffect } from './effect-playback';
import { createEffectSounds } from './effect-sounds';
import { playFile } from './file-playback';
import { playMusic } from './music-playback';
import type { Playback, PlaybackEvents } from './playback';

export interface AudioDebugBrowserDeps extends Pick<RuntimeEnvironment, 'window' | 'document' | 'fetch'> {
  music: MusicEngine;
  loadSettings(): { musicVol: number; fxVol: number };
  /** Takes the player's setting, 0 to 100. */
  setMusicOutputVolume(value: number): void;
  /** Opens the context that the music plays on. */
  unlockAppAudio(): unknown;
  /** True when it froze a running game. */
  pauseGameplay(): boolean;
  resumeGameplay(): unknown;
  language(): string;
}

/** Lets administrators listen to every sound of the game. */
export interface AudioDebugBrowser {
  open(): void;
  /** The music and the game go on as they were. */
  close(): void;
  isOpen(): boolean;
  /** True while the dialog is open: the controller is for it alone. */
  handleGamepad(pad: Gamepad, now: number): boolean;
  dispose(): void;
}

/** The dialog while it is open, and what it has interrupted. */
interface Session {
  view: AudioBrowserView;
  keys: AudioBrowserKeys;
  /**
   * The track at the time of opening; with null there was none, and the music is stopped instead
   * of started again.
   */
  track: string | null;
  isMusicPaused: boolean;
  /**
   * Only then may closing resume the game; one that wasn't frozen from here is left alone.
   */
  hasFrozenGame: boolean;
  /**
   * The id of the frame requested last, renewed on every frame so that closing cancels the right
   * one.
   */
  frame: number;
}

const FILE_LIST = 'data/audio-debug-assets.json';
const FIRST_VOLUME = 55;

const messageOf = (reason: unknown): string => (reason instanceof Error ? reason.message : String(reason));

/**
 * Drops whatever isn't a path below assets/; an answer that isn't an array counts as an empty
 * list.
 */
const usablePaths = (list: unknown): string[] =>
  Array.isArray(list)
    ? list.filter((path): path is string => typeof path === 'string' && path.startsWith('assets/'))
    : [];

export function createAudioDebugBrowser(deps: AudioDebugBrowserDeps): AudioDebugBrowser {
  const { window, document, music } = deps;
  // The timers are wrapped so that they are called on `window`, as browsers require; a null timer
  // becomes undefined, which clears nothing.
  const environment = {
    ...deps,
    performance: window.performance,
    startTimeout: (run: () => void, delay?: number) => window.setTimeout(run, delay),
    cancelTimeout: (timer?: number | null) => window.clearTimeout(timer ?? undefined),
  };
  let session: Session | null = null;
  let entries: AudioEntry[] = [];
  let files: string[] = [];
  /** What there is to say about the list of files. */
  let fileStatus: keyof AudioBrowserTexts | null = null;
  // Category and volume last from one opening to the next, while the query is cleared each time.
  let category: AudioCategory = 'all';
  let query = '';
  let volume = FIRST_VOLUME;
  // `playback` is null while the entry is still being started.
  let playing: { entry: AudioEntry; playback: Playback | null } | null = null;

  // Shows the entries of the chosen category whose name or source contains the query, whatever the
  // case. It also sets the status line again, which wipes a problem shown there before.
  function draw(): void {
    if (!session) return;
    const wanted = query.toLocaleLowerCase();
    const shown = entries.filter(
      ({ kind, name, source }) =>
        (category === 'all' || kind === category) && `${name} ${source}`.toLocaleLowerCase().includes(wanted),
    );
    session.view.showEntries(shown, entries.length, playing?.entry.id ?? '');
    session.view.showStatus(fileStatus ? audioBrowserTexts(deps.language())[fileStatus] : '');
  }

  /** Until the list is drawn again. */
  const showProblem = (reason: unknown): void => session?.view.showStatus(messageOf(reason));

  // The sounds made here serve only to have their operations listed, and are released right after.
  // Runs twice per opening: at once with the files known so far, then when loading is over.
  function rebuildCatalogue(): void {
    const sample = createEffectSounds(deps, volume);
    entries = buildAudioDebugCatalog({
      music,
      runtimeAudio: sample.runtime,
      uiSounds: sample.ui,
      filePaths: files,
    });
    sample.release();
    draw();
  }

  function cueTrack(): void {
    if (session?.track) music.play(session.track);
    else music.stop();
  }

  function silenceMusic(): void {
    music.pause();
    music.setVolume(0);
  }

  function stop(): void {
    if (!playing) return;
    const { entry, playback } = playing;
    // Cleared first, so that a playback reporting its end while being stopped finds nothing left
    // to stop.
    playing = null;
    playback?.stop();
    // Cues the track from before the opening again, since a music entry may have replaced it, and
    // silences it because the dialog is still open.
    if (entry.kind === 'music') {
      cueTrack();
      silenceMusic();
    }
    draw();
  }

  function start(entry: AudioEntry, events: PlaybackEvents): Playback {
    const { kind, key } = entry;
    if (kind === 'music') return playMusic(key, volume, environment, events);
    if (kind === 'file') return playFile(key, volume, environment, events);
    return playEffect(entry, volume, environment, events);
  }

  function play(entry: AudioEntry): void {
    stop();
    const end = (reason?: unknown): void => {
      stop();
      // After `stop`, whose drawing would wipe the message.
      if (reason !== undefined) showProblem(reason);
    };
    // Set before starting, so that an error thrown by `start` goes through `stop`, which restores
    // the music and redraws the list.
    playing = { entry, playback: null };
    try {
      playing.playback = start(entry, { onEnd: end, onProblem: showProblem });
      draw();
    } catch (error) {
      end(error);
    }
  }

  function toggle(id: string): void {
    const entry = entries.find((other) => other.id === id);
    if (playing?.entry.id === id) stop();
    else if (entry) play(entry);
  }

  async function loadFiles(loadedFor: Session): Promise<void> {
    // Null means that loading failed, while an empty array is a valid answer without usable paths.
    let found: string[] | null = null;
    try {
      const response = await deps.fetch(new URL(FILE_LIST, document.baseURI).href);
      if (response.ok) found = usablePaths(await response.json());
    } catch {
      // The status line says it.
    }
    // The dialog may have been closed, or closed and opened again, during the wait; this answer
    // then belongs to no open dialog and is dropped.
    if (session !== loadedFor) return;
    // After a failure the files of an earlier opening stay listed, next to the error message.
    files = found ?? files;
    fileStatus = found ? null : 'loadError';
    rebuildCatalogue();
  }

  function createView(): AudioBrowserView {
    return createAudioBrowserView({
      document,
      texts: audioBrowserTexts(deps.language()),
      category,
      volume,
      onClose: close,
      onCategory(chosen) {
        category = chosen;
        draw();
      },
      onSearch(text) {
        query = text.trim();
        draw();
      },
      // Changes the sound now playing and those started later; the player's saved setting isn't
      // touched.
      onVolume(value) {
        volume = value;
        playing?.playback?.setVolume(value);
      },
      onRow: toggle,
    });
  }

  // One constant function, because the listener can only be removed with the same reference it was
  // added with.
  const takeKey = (event: KeyboardEvent): void => session?.keys.takeKey(event);

  function drawFrame(): void {
    if (!session) return;
    session.view.visualizer.draw(playing?.playback ?? null);
    session.frame = window.requestAnimationFrame(drawFrame);
  }

  function open(): void {
    if (session) return;
    // Read before the game is frozen and the music silenced; afterwards `isPaused` would tell of
    // this dialog's own pause.
    const track = music.getCurrentTrack();
    const isMusicPaused = music.isPaused();
    const hasFrozenGame = deps.pauseGameplay();
    silenceMusic();
    fileStatus = 'loading';
    query = '';
    const view = createView();
    const keys = createAudioBrowserKeys({ document, dialog: view.dialog, close });
    document.body.append(view.dialog);
    // Capturing at the window comes before any listener on the elements inside, so the dialog gets
    // its keys first.
    window.addEventListener('keydown', takeKey, true);
    // The frame runs only after this function has returned, so `drawFrame` finds the session set.
    const frame = window.requestAnimationFrame(drawFrame);
    session = { view, keys, track, isMusicPaused, hasFrozenGame, frame };
    rebuildCatalogue();
    view.focusSearch();
    void loadFiles(session);
  }

  function close(): void {
    if (!session) return;
    // Needs the session still in place: without it `cueTrack` finds no track and would stop the
    // music for good.
    stop();
    const { view, isMusicPaused, hasFrozenGame, frame } = session;
    window.removeEventListener('keydown', takeKey, true);
    window.cancelAnimationFrame(frame);
    view.dialog.remove();
    cueTrack();
    // `cueTrack` has started the track, so a pause from before the opening has to be made again.
    if (isMusicPaused) music.pause();
    // Undoes the volume of 0 from `silenceMusic`, using the saved setting and not the dialog's
    // slider.
    deps.setMusicOutputVolume(deps.loadSettings().musicVol);
    // Before the game resumes, so that `isOpen` already says no when it does.
    session = null;
    if (hasFrozenGame) deps.resumeGameplay();
  }

  return {
    open,
    close,
    isOpen: () => session !== null,
    handleGamepad(pad, now) {
      if (!session) return false;
      // The press that closes it is its own, too.
      session.keys.takeGamepad(pad, now);
      return true;
    },
    dispose: close,
  };
}
