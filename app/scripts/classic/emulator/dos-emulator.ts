/*
 * Starts the DOS game in a worker and ties everything around it to one run. The engine and the
 * bundle are loaded first, then the launch line is adapted and the stored files and levels are
 * laid over the bundle as further archives. Once the instance is up, picture, sound and input are
 * connected, and after them the observers and watchers of its drive. The returned run owns all of
 * these, and its stop takes them down in a fixed order. Custom levels switch off the high scores
 * and the event watchers.
 */
import type { CommandInterface } from 'emulators';
import {
  type ClassicCampaign,
  type ClassicStart,
  encodeClassicLevels,
} from '../../rules/classic/campaign-file';
import type { ClassicFinish, ClassicRecord } from '../classic-record';
import {
  createClassicHighScoreStore,
  createClassicSettingsStore,
  type DosFileStore,
} from '../drive/dos-file-store';
import type { DriveWatcher } from '../drive/drive-poll';
import { watchClassicFinishes, watchClassicPortals, watchClassicRecords } from '../drive/event-watchers';
import { createDosFileOverlay } from '../drive/file-overlay';
import { prepareClassicLaunch, watchClassicMenu } from './classic-launch';
import { createDosAudio, type DosAudio } from './dos-audio';
import { type FrameWindow, loadDosEngine } from './dos-engine';
import { createDosInput, type DosInput } from './dos-input';
import { createDosRenderer } from './dos-renderer';

/** A callback that isn't given has no watcher. */
export interface DosEmulatorOptions {
  document: Document;
  window: FrameWindow;
  canvas: HTMLCanvasElement;
  bundleUrl: string;
  signal: AbortSignal;
  muted?: boolean;
  skipIntro?: boolean;
  levels?: ClassicCampaign | null;
  /** Makes it a test play. */
  customLevels?: ClassicCampaign | null;
  /**
   * Goes into the level file, so it has no effect unless levels or customLevels are given.
   */
  levelStart?: ClassicStart;
  persistHighScores?: boolean;
  persistSettings?: boolean;
  onMenuReady?(): void;
  onPortalCompleted?(portal: number): void;
  onRecord?(record: ClassicRecord): void;
  onGameFinished?(result: ClassicFinish): void;
}

/** One start of the DOS game. */
export interface DosRun {
  key: DosInput['key'];
  getRunningProgram(): Promise<string>;
  setMuted(value: boolean): void;
  setPaused(value: boolean): void;
  /** May never settle while a DOS program runs; all that must survive is done by `onSaved`. */
  stop(options?: { onSaved?(): void }): Promise<void>;
}

/**
 * Called after awaits, since a cancellation may come during any of them and the code would
 * otherwise go on with a start that nobody wants.
 */
function failIfCancelled(signal: AbortSignal): void {
  if (signal.aborted) throw new DOMException('Emulation cancelled', 'AbortError');
}

function createStores({ window, customLevels, persistHighScores, persistSettings }: DosEmulatorOptions) {
  const stores: DosFileStore[] = [];
  // A test play neither restores nor saves high scores, whatever the option says; the settings are
  // still kept.
  if (persistHighScores && !customLevels) stores.push(createClassicHighScoreStore(window));
  if (persistSettings) stores.push(createClassicSettingsStore(window));
  return stores;
}

/** A file of a later archive replaces that of an earlier one. */
function listArchives(
  bundle: Uint8Array,
  stores: DosFileStore[],
  { levels, customLevels, levelStart }: DosEmulatorOptions,
): Uint8Array[] {
  let archives = [bundle];
  // A store sees all archives gathered so far and may answer with one or with several. The call to
  // flat accepts both, and leaves a Uint8Array whole because it isn't an Array.
  for (const store of stores) archives = [store.restoreInto(archives)].flat();
  // Custom levels win over the campaign. With neither, the bundle's own files stay in force.
  const campaign = customLevels ?? levels;
  if (campaign) archives.push(createDosFileOverlay('LEVELS.DAT', encodeClassicLevels(campaign, levelStart)));
  if (customLevels) archives.push(createDosFileOverlay('QVTEST.DAT', Uint8Array.of(1)));
  return archives;
}

/** Picture, sound and input. If one fails, the instance goes too. */
async function connectDevices(
  instance: CommandInterface,
  { window, canvas, signal, muted }: DosEmulatorOptions,
) {
  let sound: DosAudio | undefined;
  let input: DosInput | undefined;
  try {
    // The instance already runs here, so a cancellation during its start must fail inside the try,
    // where the instance is ended.
    failIfCancelled(signal);
    createDosRenderer(canvas, instance);
    sound = await createDosAudio(window, instance, { muted });
    // The sound was set up asynchronously; if the run was cancelled meanwhile, the catch closes it
    // again.
    failIfCancelled(signal);
    input = createDosInput(window, canvas, instance, sound);
    canvas.focus({ preventScroll: true });
    sound.resume();
    return { sound, input };
  } catch (failure) {
    // What hadn't been created when the failure came is still undefined and is skipped.
    input?.close();
    sound?.close();
    await instance.exit();
    throw failure;
  }
}

function watchEvents(instance: CommandInterface, options: DosEmulatorOptions): DriveWatcher[] {
  const { window, customLevels, onPortalCompleted, onRecord, onGameFinished } = options;
  // In a test play, portals, records and finishes aren't reported, even if their callbacks are
  // given.
  if (customLevels) return [];
  return [
    onPortalCompleted && watchClassicPortals(instance, { window, onPortalCompleted }),
    onRecord && watchClassicRecords(instance, { window, onRecord }),
    onGameFinished && watchClassicFinishes(instance, { window, onGameFinished }),
  ].filter((watcher) => watcher !== undefined);
}

export async function startDosEmulator(options: DosEmulatorOptions): Promise<DosRun> {
  const { window, document, signal, skipIntro = false, onMenuReady } = options;
  const engine = await loadDosEngine(window, document);
  failIfCancelled(signal);
  const response = await window.fetch(options.bundleUrl, { signal });
  if (!response.ok) throw new Error('DOS game unavailable');
  const stores = createStores(options);
  const bundle = await prepareClassicLaunch(engine, new Uint8Array(await response.arrayBuffer()), skipIntro);
  const archives = listArchives(bundle, stores, options);
  // Last check before the worker starts; up to here there is no instance to end.
  failIfCancelled(signal);
  const instance = await engine.dosboxWorker(archives);
  const { sound, input } = await connectDevices(instance, options);

  // The observers start only after the devices are connected, so a failure there leaves none of
  // them behind.
  const observers = stores.map((store) => store.observe(instance));
  const watchers = watchEvents(instance, options);
  const stopMenuWatch = onMenuReady && watchClassicMenu(instance, { window, signal, onMenuReady });
  let stopped = false;

  return {
    key: input.key,
    getRunningProgram: () => instance.getRunningProgram(),
    setMuted: sound.setMuted,
    setPaused(value) {
      // The input goes first, so the releases of held keys and buttons are sent before the
      // instance is paused.
      input.setPaused(value);
      if (value) instance.pause();
      else instance.resume();
    },
    async stop({ onSaved } = {}) {
      // A second call returns at once and doesn't wait for the first, nor is its onSaved called.
      if (stopped) return;
      stopped = true;
      stopMenuWatch?.();
      input.close();
      sound.close();
      // They are stopped one after another while the instance still exists, the event watchers
      // before the stores' observers. Both onSaved and the exit wait for the last of them.
      for (const watcher of [...watchers, ...observers]) await watcher.stop();
      onSaved?.();
      await instance.exit();
    },
  };
}
