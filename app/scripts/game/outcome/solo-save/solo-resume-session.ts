import type { RuntimeEnvironment, TimerHandle } from '../../../runtime/runtime-environment-types';
import type { SoloGameCheckpoint } from './checkpoint';
import type { SoloSaveStore } from './store';
import type { SoloMode, SoloSave } from './types';

/** Between two automatic saves. */
const SOLO_SAVE_INTERVAL_MS = 750;
/** After one that found the board at work: between two links it may rest for a moment only. */
const SOLO_SAVE_RETRY_MS = 100;

export type SoloResumeChoice = 'new' | 'continue' | null;

export interface SoloResumeSessionDeps extends Pick<RuntimeEnvironment, 'startInterval' | 'cancelInterval'> {
  window: Pick<Window, 'addEventListener' | 'removeEventListener'>;
  store: SoloSaveStore;
  checkpoint: SoloGameCheckpoint;
  view: {
    show(save: SoloSave): Promise<SoloResumeChoice>;
    /** Says that the saved game can't be read. Null when the player doesn't go on from there. */
    tellUnreadable(mode: SoloMode): Promise<SoloResumeChoice>;
  };
  /** Null for a game that isn't kept. */
  saveMode(): SoloMode | null;
  /** Whose record ends with this game: also the campaign's while its boss is fought, who isn't saved himself. */
  recordMode(): SoloMode | null;
  score(): number;
  canCapture(): boolean;
  /** Whether the run has come to its end, won or lost. */
  ended(): boolean;
  /** Launches the saved game; true once the player has been counted in. */
  launch(save: SoloSave, restore: () => void): Promise<boolean>;
  /** Lets the game run, unless something holds play. */
  startPlay(): unknown;
  logger?: Pick<Console, 'warn'>;
}

/** Keeps the running solo game, and offers it again when the player comes back to its mode. */
export interface SoloResumeSession {
  /** True when a saved game goes on, false when nothing happened, else what `startNew` answers. */
  request<Answer>(mode: SoloMode, startNew: () => Answer | Promise<Answer>): Promise<Answer | boolean>;
  /** True when a record was written. */
  save(): boolean;
  /** The game is lost or won: it isn't offered again, however fast the player leaves. */
  forgetEndedGame(): void;
  /** An administrator has touched the run. */
  markRecordInvalid(): void;
  install(): void;
  release(): void;
  /** A saved game is on its way back, up to GO. */
  readonly restoring: boolean;
}

const PAGE_ENDS = ['beforeunload', 'pagehide'] as const;

export function createSoloResumeSession(deps: SoloResumeSessionDeps): Readonly<SoloResumeSession> {
  const { store, view, window, logger = console } = deps;
  let timer: TimerHandle | null = null;
  let retryTimer: TimerHandle | null = null;
  let foundBoardAtWork = false;
  /** Whose record is this session's own work. Only that one goes when its game is lost. */
  let ownedMode: SoloMode | null = null;
  /** Whose old record a game without points has replaced. One that is there later is another window's. */
  let clearedMode: SoloMode | null = null;
  /** The last record was refused, which is told once. */
  let refused = false;
  let requesting = false;
  let restoring = false;

  function forget(mode: SoloMode): void {
    store.remove(mode);
    if (ownedMode === mode) ownedMode = null;
  }

  function captureRecord(mode: SoloMode): boolean {
    try {
      const record = deps.checkpoint.capture(mode);
      const written = store.write(record);
      if (written) {
        ownedMode = mode;
        clearedMode = null;
      } else if (!refused) logger.warn('Solo game recovery was refused', record);
      refused = !written;
      return written;
    } catch (error) {
      logger.warn('Solo game recovery could not be saved', error);
      return false;
    }
  }

  function save(): boolean {
    foundBoardAtWork = false;
    if (restoring) return false;
    // The player may have left the game of that record, and lost another.
    if (ownedMode && ownedMode === deps.recordMode() && deps.ended()) {
      forget(ownedMode);
      return false;
    }
    const mode = deps.saveMode();
    if (!mode) return false;
    if (!(deps.score() > 0)) {
      if (clearedMode !== mode) forget(mode);
      clearedMode = mode;
      return false;
    }
    foundBoardAtWork = !deps.canCapture();
    return !foundBoardAtWork && captureRecord(mode);
  }

  function stopRetrying(): void {
    deps.cancelInterval(retryTimer);
    retryTimer = null;
  }

  function keepSaving(): void {
    save();
    if (!foundBoardAtWork) stopRetrying();
    else retryTimer ??= deps.startInterval(keepSaving, SOLO_SAVE_RETRY_MS);
  }

  /** A record that can't be put onto the board would fail for ever. */
  function restore(record: SoloSave): void {
    try {
      deps.checkpoint.restore(record);
    } catch (error) {
      store.setAside(record.mode);
      throw error;
    }
  }

  async function resume(record: SoloSave): Promise<boolean> {
    if (ownedMode === record.mode) ownedMode = null;
    restoring = true;
    try {
      if (!(await deps.launch(record, () => restore(record)))) return false;
    } finally {
      restoring = false;
    }
    deps.startPlay();
    ownedMode = record.mode;
    // The running game takes its old record's place. Until it can, the old one still guards it.
    save();
    return true;
  }

  /** Whether the player wants a new game, or what came of the old one. */
  async function offer(mode: SoloMode, record: SoloSave): Promise<boolean | 'new'> {
    const choice = await view.show(record);
    if (choice === 'continue') return resume(record);
    if (choice !== 'new') return false;
    forget(mode);
    return 'new';
  }

  async function offerRecord(mode: SoloMode): Promise<boolean | 'new'> {
    const record = store.read(mode);
    if (!record) return 'new';
    try {
      return await offer(mode, record);
    } catch (error) {
      logger.warn('Solo game recovery could not be restored', error);
      return false;
    }
  }

  return Object.freeze<SoloResumeSession>({
    async request(mode, startNew) {
      if (requesting) return false;
      requesting = true;
      let outcome: boolean | 'new' = false;
      try {
        outcome = await offerRecord(mode);
        // A match or the lobby may have taken the notice's place.
        if (store.takeSetAsideNotice(mode) && !(await view.tellUnreadable(mode))) outcome = false;
      } finally {
        requesting = false;
      }
      return outcome === 'new' ? startNew() : outcome;
    },

    save,
    get restoring() {
      return restoring;
    },

    forgetEndedGame() {
      const mode = deps.recordMode();
      if (mode) forget(mode);
    },

    markRecordInvalid() {
      const mode = deps.saveMode();
      const record = mode && store.read(mode);
      if (!record) return;
      record.state.adminUsedForRun = true;
      store.write(record);
    },

    install() {
      if (timer !== null) return;
      timer = deps.startInterval(keepSaving, SOLO_SAVE_INTERVAL_MS);
      for (const event of PAGE_ENDS) window.addEventListener(event, save);
    },

    release() {
      deps.cancelInterval(timer);
      timer = null;
      stopRetrying();
      for (const event of PAGE_ENDS) window.removeEventListener(event, save);
    },
  });
}
