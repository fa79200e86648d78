import {
  ANSWER_LIMIT_MS,
  type FetchWorlds,
  readAnswer,
  UPLOAD_LIMIT_MS,
  type WorldAnswer,
} from './world-requests';

export type WorldImageKind = 'background' | 'map';

export interface WorldImagePorts {
  fetchWorlds: FetchWorlds;
  /** An upload begins; the service reviews each image before it answers. */
  onModerating(): void;
  /** Shows a refusal to the designer and answers its message. */
  readAssetError(response: Response): Promise<string> | string;
  warnModerationUnavailable(answer: WorldAnswer): void;
}

export async function uploadWorldImage(
  ports: WorldImagePorts,
  url: string,
  kind: WorldImageKind,
  file: Blob,
): Promise<WorldAnswer> {
  ports.onModerating();
  const type = kind === 'map' ? 'image/png' : file.type || 'application/octet-stream';
  const response = await ports.fetchWorlds(url, {
    method: 'PUT',
    headers: { 'Content-Type': type },
    body: file,
    answerWithinMs: UPLOAD_LIMIT_MS,
  });
  if (!response.ok) throw new Error(await ports.readAssetError(response));
  const answer = await readAnswer(response);
  ports.warnModerationUnavailable(answer);
  return answer;
}

/** An image that is gone already counts as removed. */
export async function removeWorldImage(ports: WorldImagePorts, url: string): Promise<void> {
  const response = await ports.fetchWorlds(url, { method: 'DELETE', answerWithinMs: ANSWER_LIMIT_MS });
  if (!response.ok && response.status !== 404) throw new Error(await ports.readAssetError(response));
}
