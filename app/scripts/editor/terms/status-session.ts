import type { BackendRequestOptions } from '../../auth/authenticated-backend-client';
import type { EditorTerms, EditorTermsCopy } from '../../legal/editor-terms';
import { isRecord } from '../../rules/is-record';
import type { ProfileRecord } from '../../rules/profile-progress';
import type { WindowGlobals } from '../../runtime/window-globals';

export interface EditorTermsStatus {
  requiredVersion: string;
  updatedAt: string;
  accepted: boolean;
  acceptedVersion: string | null;
  acceptedTermsUpdatedAt: string | null;
  acceptedAt: unknown;
  acceptedAtEpoch: number | null;
}

export interface EditorTermsStatusDeps {
  /** The terms themselves, in every language. */
  definition(): EditorTerms | null;
  currentLanguage(): string;
  cachedProfileState(): ProfileRecord | null | undefined;
  fetchProfile(options: Pick<BackendRequestOptions, 'answerWithinMs'>): Promise<Response>;
  applyAccess(payload: unknown): unknown;
  saveProfileState(profile: ProfileRecord): void;
  onChange(): void;
  warn(error?: unknown): void;
}

/** Whether the player has accepted the editor's terms as they stand. */
export interface EditorTermsStatusSession {
  status(): EditorTermsStatus | null;
  /** The terms in the player's language. */
  language(): EditorTermsCopy | null;
  /** What the service's payload doesn't say is taken from the profile. */
  apply(payload: unknown, profile?: ProfileRecord | null): EditorTermsStatus;
  /** Only the version that this game ships counts. */
  hasAccepted(): boolean;
  /** Asks the service only where neither a status nor the cached profile answers. */
  ensure(): Promise<EditorTermsStatus | null>;
  /** Forgets the status, and the answer that is on its way. */
  reset(): void;
}

/** Until it is there, the menu lies under the editor's loading cover. */
const PROFILE_LIMIT_MS = 15_000;

/** The terms that the page published before the game began. */
export const publishedEditorTerms = (page: WindowGlobals): EditorTerms | null => page.QV_EDITOR_TERMS ?? null;

const fieldsOf = (value: unknown): Record<string, unknown> => (isRecord(value) ? value : {});
const textOrNull = (value: unknown): string | null => (value ? String(value) : null);

function buildStatus(terms: EditorTerms | null, payload: unknown, acceptance: unknown): EditorTermsStatus {
  const told = fieldsOf(payload);
  const kept = fieldsOf(acceptance);
  const requiredVersion = String(told.requiredVersion || terms?.version || '');
  const acceptedVersion = textOrNull(told.acceptedVersion || kept.version);
  return {
    requiredVersion,
    updatedAt: String(told.updatedAt || terms?.updatedAt || ''),
    accepted: typeof told.accepted === 'boolean' ? told.accepted : requiredVersion === acceptedVersion,
    acceptedVersion,
    acceptedTermsUpdatedAt: textOrNull(told.acceptedTermsUpdatedAt || kept.termsUpdatedAt),
    acceptedAt: told.acceptedAt || kept.acceptedAt || null,
    acceptedAtEpoch: Number(told.acceptedAtEpoch || kept.acceptedAtEpoch) || null,
  };
}

export function createEditorTermsStatusSession(deps: EditorTermsStatusDeps): EditorTermsStatusSession {
  let status: EditorTermsStatus | null = null;
  let generation = 0;

  function apply(payload: unknown, profile?: ProfileRecord | null) {
    const next = buildStatus(deps.definition(), payload, (profile ?? deps.cachedProfileState())?.editorTerms);
    status = next;
    deps.onChange();
    return next;
  }

  function hasAccepted() {
    const version = deps.definition()?.version;
    if (!version || !status?.accepted) return false;
    return (status.requiredVersion || version) === version && status.acceptedVersion === version;
  }

  async function askService() {
    const askedIn = generation;
    try {
      const response = await deps.fetchProfile({ answerWithinMs: PROFILE_LIMIT_MS });
      if (askedIn !== generation || !response.ok) return;
      const answer = fieldsOf(await response.json());
      if (askedIn !== generation) return;
      const profile = isRecord(answer.state) ? answer.state : null;
      deps.applyAccess(answer.editorAccess);
      apply(answer.editorTermsStatus, profile);
      if (profile) deps.saveProfileState(profile);
    } catch (error) {
      if (askedIn === generation) deps.warn(error);
    }
  }

  return Object.freeze({
    status: () => status,
    language() {
      const copies = deps.definition()?.languages;
      return copies?.[deps.currentLanguage()] ?? copies?.en ?? copies?.es ?? null;
    },
    apply,
    hasAccepted,
    async ensure() {
      if (status) return status;
      const cached = deps.cachedProfileState();
      if (cached?.editorTerms) apply(null, cached);
      if (!hasAccepted()) await askService();
      return status;
    },
    reset() {
      generation += 1;
      status = null;
    },
  });
}
