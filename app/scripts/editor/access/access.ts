import { isRecord } from '../../rules/is-record';

/** Whether the service lets the player into the editor, and how many of their images it has turned down. */
export interface EditorAccess {
  activeStrikes: number;
  /** So many lock the editor. */
  maxStrikes: number;
  canAccessEditor: boolean;
  /** The end of the lock, in epoch seconds. */
  blockedUntil: number | null;
  strikes: unknown[];
}

export interface EditorAccessState {
  /** Null until the service has said something. */
  readonly state: EditorAccess | null;
  /** A payload that makes no record changes nothing. */
  apply(payload: unknown): EditorAccess | null;
  clear(): void;
}

export interface EditorAccessRuntime extends EditorAccessState {
  /** Shows the state on the menu's item. */
  sync(): void;
}

export interface EditorAccessRuntimeDeps {
  document: Document;
  isOnlineAvailable(): boolean;
  isSignedIn(): boolean;
}

const DEFAULT_MAX_STRIKES = 3;

export const strikeCounts = (payload: Record<string, unknown>) => ({
  activeStrikes: Math.max(0, Number(payload.activeStrikes) || 0),
  maxStrikes: Math.max(1, Number(payload.maxStrikes) || DEFAULT_MAX_STRIKES),
});

export function normalizeEditorAccessPayload(payload: unknown): EditorAccess | null {
  if (!isRecord(payload) || typeof payload.canAccessEditor !== 'boolean') return null;
  return {
    ...strikeCounts(payload),
    canAccessEditor: payload.canAccessEditor,
    blockedUntil: Number(payload.blockedUntil) || null,
    strikes: Array.isArray(payload.strikes) ? payload.strikes : [],
  };
}

export function createEditorAccessState(): EditorAccessState {
  let state: EditorAccess | null = null;
  return {
    get state() {
      return state;
    },
    apply(payload) {
      const access = normalizeEditorAccessPayload(payload);
      state = access ?? state;
      return access;
    },
    clear() {
      state = null;
    },
  };
}

export function syncEditorAccessUi(
  document: Document,
  { access, online, signedIn }: { access: EditorAccess | null; online: boolean; signedIn: boolean },
): void {
  const item = document.getElementById('btn-level-editor');
  if (!item) return;
  const locked = access?.canAccessEditor === false;
  item.classList.toggle('editor-access-blocked', locked);
  item.classList.toggle('sign-in-required', online && !signedIn);
  item.setAttribute('aria-disabled', String(locked || !online));
}

export function createEditorAccessRuntime(deps: EditorAccessRuntimeDeps): EditorAccessRuntime {
  const held = createEditorAccessState();
  const sync = () =>
    syncEditorAccessUi(deps.document, {
      access: held.state,
      online: deps.isOnlineAvailable(),
      signedIn: deps.isSignedIn(),
    });

  return Object.freeze({
    get state() {
      return held.state;
    },
    apply(payload: unknown) {
      const access = held.apply(payload);
      if (access) sync();
      return access;
    },
    sync,
    clear: held.clear,
  });
}
