import { EDITOR_NEW_WORLD_LEVELS } from '../document/limits';
import { levelsOf } from '../document/records';
import type { EditorLevel, EditorWorld } from '../document/types';
import type { WorldSettings } from './world-edit';
import { uploadWorldImage, type WorldImagePorts } from './world-images';
import { jsonRequest, worldUrl } from './world-requests';
import type { WorldSaves } from './world-saves';

export interface WorldCreateRequest extends WorldImagePorts {
  apiUrl: string;
  saves: Pick<WorldSaves, 'imagesInTurn'>;
  payload: WorldSettings & { isCampaign: boolean };
  defaultLevels: EditorLevel[];
  /** The same for each attempt: one whose answer never came may have created the world. */
  requestId: string;
  /** The background. */
  svgFile?: Blob | null;
  mapFile?: Blob | null;
  /** The world exists from now on, whatever becomes of its images. */
  onCreated?(world: EditorWorld): void;
  /** What an attempt that failed later on has created: go on with it instead of creating another. */
  createdWorld?: EditorWorld | null;
}

const defaultMissions = () => [
  { kind: 'any', count: 8 },
  { kind: 'double', count: 2 },
];

export function createDefaultEditorWorldLevels(
  count = EDITOR_NEW_WORLD_LEVELS,
  now: () => number = Date.now,
): EditorLevel[] {
  const time = now();
  return Array.from({ length: count }, (_, index) => ({
    id: `l${time}-${index + 1}`,
    missions: defaultMissions(),
    coopMissions: defaultMissions(),
  }));
}

const hasDefaultMissions = ({ missions }: EditorLevel): boolean =>
  Array.isArray(missions) &&
  defaultMissions().every(({ kind, count }) =>
    missions.some((mission) => mission.kind === kind && Number(mission.count) === count),
  );

async function storeWorld(request: WorldCreateRequest): Promise<EditorWorld | null> {
  const { apiUrl, fetchWorlds, payload, defaultLevels, requestId, createdWorld } = request;
  if (createdWorld?.worldId) {
    // The fields may have been changed between the two attempts.
    const { isCampaign: _fixedAtCreation, ...settings } = payload;
    const response = await fetchWorlds(worldUrl(apiUrl, createdWorld.worldId), jsonRequest('PUT', settings));
    return response.ok ? createdWorld : null;
  }
  const body = { ...payload, levels: defaultLevels, requestId };
  const response = await fetchWorlds(apiUrl, jsonRequest('POST', body));
  if (!response.ok) return null;
  const world: EditorWorld = await response.json();
  request.onCreated?.(world);
  return world;
}

/** Null when the service refuses the world itself; throws when a later step fails. */
export async function createEditorWorld(request: WorldCreateRequest): Promise<EditorWorld | null> {
  const { fetchWorlds, payload, defaultLevels, svgFile, mapFile } = request;
  const world = await storeWorld(request);
  if (!world?.worldId) return world;
  const url = worldUrl(request.apiUrl, world.worldId);

  const levels = levelsOf(world);
  if (levels.length !== defaultLevels.length || !levels.every(hasDefaultMissions)) {
    const upgrade = jsonRequest('PUT', { levels: defaultLevels, cells: {}, language: payload.language });
    if (!(await fetchWorlds(url, upgrade)).ok) throw new Error('default levels update failed');
    world.levels = defaultLevels;
  }
  await request.saves.imagesInTurn(world.worldId, async () => {
    if (svgFile) await uploadWorldImage(request, `${url}/background`, 'background', svgFile);
    if (mapFile) await uploadWorldImage(request, `${url}/map`, 'map', mapFile);
  });
  return world;
}
