/** Counts how long the player has played each world and campaign of others, and tells the backend bit by bit. */
import { isRecord } from '../../rules/is-record';
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import {
  loadPlayTimeLedger,
  type PlayRoute,
  type PlayTimeChunk,
  type PlayTimeLedger,
} from './play-time-ledger';
import { GUEST, type TextStore } from './player-store';

const SAVE_AFTER_S = 5;
const SAVE_EVERY_MS = 15_000;
/** A longer gap between two frames wasn't play. */
const LONGEST_FRAME_S = 1;

type Listened = Pick<EventTarget, 'addEventListener' | 'removeEventListener'>;

export interface CommunityPlayTimeDeps extends Pick<RuntimeEnvironment, 'startInterval' | 'cancelInterval'> {
  storage: TextStore;
  window: Listened & { crypto?: { randomUUID?(): string } };
  document: Listened;
  getOwner(): string | null | undefined;
  getContext(): PlayRoute | null;
  isActive(): boolean;
  canSync?(): boolean;
  /** Answers what the backend said, or nothing when it wasn't asked. */
  sendUpdate?(owner: string, chunk: PlayTimeChunk): Promise<unknown>;
}

export interface CommunityPlayTime {
  /** Once per frame, with the frame's time in ms. */
  accumulate(frameTime: number): void;
  totalSeconds(contentId: string): number;
  save(): void;
  /** Sends until nothing is left or a chunk isn't confirmed. Never fails. */
  flush(): Promise<void>;
  release(): void;
}

export function createCommunityPlayTime(deps: CommunityPlayTimeDeps): CommunityPlayTime {
  const { window, document, canSync = () => true } = deps;
  let ledger: PlayTimeLedger | null = null;
  /** 0 before the first frame of a stretch. */
  let lastFrame = 0;
  let countedWorld = '';
  let unsavedSeconds = 0;
  let sending: Promise<boolean> | null = null;
  let stopWatching: (() => void) | undefined;

  const newOperationId = (): string =>
    window.crypto?.randomUUID?.() ??
    `communityTime:${Date.now().toString(36)}:${Math.random().toString(36).slice(2, 14)}`;

  function endStretch(): void {
    lastFrame = 0;
    countedWorld = '';
  }

  function selectOwner(): PlayTimeLedger {
    const owner = deps.getOwner() || GUEST;
    if (ledger?.owner === owner) return ledger;
    save();
    endStretch();
    ledger = loadPlayTimeLedger(deps.storage, owner);
    stopWatching ??= watch();
    return ledger;
  }

  /** True when the chunk is confirmed. */
  async function send(owner: string, chunk: PlayTimeChunk): Promise<boolean> {
    const answer = await deps.sendUpdate?.(owner, chunk).catch(() => null);
    sending = null;
    return isRecord(answer) && answer.ok === true && ledger?.owner === owner && ledger.confirm(chunk);
  }

  async function flush(): Promise<void> {
    if (!sending && ledger && ledger.owner !== GUEST && canSync()) {
      const chunk = ledger.nextChunk(newOperationId);
      if (chunk) sending = send(ledger.owner, chunk);
    }
    if (await sending) await flush();
  }

  function save(): void {
    if (ledger?.save()) unsavedSeconds = 0;
    void flush();
  }

  function accumulate(frameTime: number): void {
    const own = selectOwner();
    const route = deps.isActive() ? deps.getContext() : null;
    if (!route?.worldId) {
      endStretch();
      return;
    }
    if (route.worldId !== countedWorld) {
      lastFrame = 0;
      countedWorld = route.worldId;
      save();
    }
    const before = lastFrame;
    lastFrame = Math.max(0, frameTime || 0);
    if (!before) return;
    const seconds = Math.min(LONGEST_FRAME_S, Math.max(0, (lastFrame - before) / 1000));
    own.add(route, seconds);
    unsavedSeconds += seconds;
    if (unsavedSeconds >= SAVE_AFTER_S) save();
  }

  /** Saves now and then, and whenever the page may be about to go. Answers the end of that. */
  function watch(): () => void {
    const timer = deps.startInterval(save, SAVE_EVERY_MS);
    const onOnline = () => void flush();
    const onVisibilityChange = () => {
      lastFrame = 0;
      save();
    };
    window.addEventListener('pagehide', save);
    window.addEventListener('online', onOnline);
    document.addEventListener('visibilitychange', onVisibilityChange);
    return () => {
      deps.cancelInterval(timer);
      window.removeEventListener('pagehide', save);
      window.removeEventListener('online', onOnline);
      document.removeEventListener('visibilitychange', onVisibilityChange);
    };
  }

  function release(): void {
    ledger?.save();
    stopWatching?.();
  }

  return { accumulate, totalSeconds: (contentId) => selectOwner().total(contentId), save, flush, release };
}
