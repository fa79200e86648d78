import type { BackendRequestOptions } from '../../auth/authenticated-backend-client';
import { isRecord } from '../../rules/is-record';
import { MAX_REVISION_STEP } from '../../rules/worlds/world-limits';
import type { EditorId, EditorWorld } from '../document/types';
import type { WorldSaves } from './world-saves';

/** A request with the player's credential. */
export type FetchWorlds = (url: string, init?: BackendRequestOptions) => Promise<Response>;

/** What the service may say about a world or one of its images. */
export interface WorldAnswer {
  world?: EditorWorld;
  error?: string;
  /** Of a refused save: that of the world as it is stored by now. */
  contentRevision?: number;
  code?: string;
  bgTs?: number;
  bgExt?: string;
  bgKey?: string;
  mapTs?: number;
  mapKey?: string;
  moderationWarning?: unknown;
}

/** While the editor waits for one of these, the designer can do nothing else. */
export const ANSWER_LIMIT_MS = 15_000;
/** A save keeps him in the editor only. It may hold two megabytes, and his line may be slow. */
const SAVE_LIMIT_MS = 60_000;
/** An image is as large, and is reviewed as well. */
export const UPLOAD_LIMIT_MS = 120_000;

/** No other creation's. */
export const newRequestId = (): string => `${Date.now().toString(36)}-${Math.random().toString(36).slice(2)}`;

export const worldUrl = (apiUrl: string, worldId: EditorId): string =>
  `${apiUrl}/${encodeURIComponent(worldId)}`;

export const jsonRequest = (method: 'PUT' | 'POST', body: object): BackendRequestOptions => ({
  method,
  headers: { 'Content-Type': 'application/json' },
  body: JSON.stringify(body),
});

/** An answer that can't be read says nothing. */
export async function readAnswer(response: Response): Promise<WorldAnswer> {
  const answer: unknown = await response.json().catch(() => null);
  return isRecord(answer) ? answer : {};
}

export interface WorldContentPorts {
  fetchWorlds: FetchWorlds;
  /** The world has been saved elsewhere since it was loaded here, and has this revision by now. */
  confirmOverwrite(storedRevision?: number): Promise<boolean>;
  saves: WorldSaves;
}

/** No other save's: the revision to which it leads tells whose save the stored state comes from. */
const newRevisionStep = (): number => Math.ceil((0.5 + Math.random() / 2) * MAX_REVISION_STEP);

/** Null when the designer keeps what was saved elsewhere; throws for any other refusal. */
export async function storeWorldContent<Content extends { contentRevision: number | undefined }>(
  ports: WorldContentPorts,
  url: string,
  content: Content,
): Promise<WorldAnswer | null> {
  const { unanswered } = ports.saves;
  const revisionStep = newRevisionStep();
  const stateAt = (revision = 0) => `${url} ${revision}`;
  const next = stateAt((content.contentRevision ?? 0) + revisionStep);
  unanswered.add(next);
  const response = await ports.fetchWorlds(url, {
    ...jsonRequest('PUT', { ...content, revisionStep }),
    answerWithinMs: SAVE_LIMIT_MS,
  });
  const answer = await readAnswer(response);
  if (answer.world) unanswered.delete(next);
  if (response.ok) return answer;
  const { code, contentRevision } = answer;
  if (code !== 'WORLD_CHANGED')
    throw Object.assign(new Error(answer.error || `editor-save-${response.status}`), { code });
  const isOurs = unanswered.has(stateAt(contentRevision));
  if (!isOurs && !(await ports.confirmOverwrite(contentRevision))) return null;
  return storeWorldContent(ports, url, { ...content, contentRevision });
}

export async function refusalError(action: string, response: Response): Promise<Error> {
  const { code } = await readAnswer(response);
  return Object.assign(new Error(`${action}-${response.status}`), { code });
}

/** The service has answered, and stored nothing. */
export const isRefusal = (error: unknown): boolean => isRecord(error) && typeof error.code === 'string';

export const isGone = (error: unknown): boolean => isRecord(error) && error.code === 'WORLD_NOT_FOUND';

/** The translation key that explains a refusal. */
export function refusalTextKey(error: unknown, otherwise: string): string {
  const code = isRecord(error) ? error.code : undefined;
  if (code === 'WORLD_IN_CAMPAIGN') return 'campaigns.worldLocked';
  if (code === 'WORLD_PUBLISHED') return 'editor.readOnlyReason';
  // It was deleted, or its designer has taken it back from the administrator: trying again is of no use.
  if (isGone(error) || code === 'EDITOR_CHANGED') return 'campaigns.changed';
  return code === 'WORLD_CHANGED' ? 'worlds.changedDialogTitle' : otherwise;
}
