/*
 * Carries out an edit from the world dialog as up to three steps: settings, background, map. The
 * settings take their turn among the world's content saves, and the images then take one among its
 * image saves. Callbacks report each step as soon as it succeeds, so the caller knows what was
 * stored even if a later step throws.
 */
import type { LocalizedContent } from '../../campaign/campaign-data-types';
import type { EditorId, EditorWorld } from '../document/types';
import {
  removeWorldImage,
  uploadWorldImage,
  type WorldImageKind,
  type WorldImagePorts,
} from './world-images';
import { storeWorldContent, type WorldContentPorts, worldUrl } from './world-requests';

/** What the world dialog sends. */
export interface WorldSettings {
  name: LocalizedContent;
  description: LocalizedContent;
  accent: string;
  musicTheme: string;
  assetPack?: string;
  language: string;
}

export interface UploadedMap {
  timestamp: number;
  key?: string;
}

export interface UploadedBackground extends UploadedMap {
  extension: string;
}

export interface WorldEditRequest extends WorldImagePorts, WorldContentPorts {
  apiUrl: string;
  worldId: EditorId;
  payload: WorldSettings & { adminModeration: boolean };
  /** That of the world as this window knows it. */
  contentRevision(): number | undefined;
  backgroundFile?: Blob | null;
  mapFile?: Blob | null;
  removeBackground: boolean;
  removeMap: boolean;
  hadBackground: boolean;
  hadMap: boolean;
  assetUrl(worldId: EditorId, kind: WorldImageKind): string;
  /** Comes before the images: one of them may still be refused. */
  onSettingsStored(world: EditorWorld | undefined): void;
  onBackgroundUploaded(image: UploadedBackground): void;
  onBackgroundRemoved(): void;
  onMapUploaded(image: UploadedMap): void;
  onMapRemoved(): void;
}

/**
 * A missing or zero timestamp becomes the current time, and key is left out altogether when there
 * is none.
 */
const uploaded = (timestamp?: number, key?: string): UploadedMap => ({
  timestamp: timestamp || Date.now(),
  ...(key ? { key } : null),
});

async function storeBackground(request: WorldEditRequest): Promise<void> {
  const url = request.assetUrl(request.worldId, 'background');
  // A new file takes precedence over the removal flag, and removal sends a request only if there
  // was an image before.
  if (request.backgroundFile) {
    const { bgTs, bgExt, bgKey } = await uploadWorldImage(request, url, 'background', request.backgroundFile);
    request.onBackgroundUploaded({ ...uploaded(bgTs, bgKey), extension: bgExt || 'svg' });
  } else if (request.removeBackground && request.hadBackground) {
    await removeWorldImage(request, url);
    request.onBackgroundRemoved();
  }
}

async function storeMap(request: WorldEditRequest): Promise<void> {
  const url = request.assetUrl(request.worldId, 'map');
  if (request.mapFile) {
    const { mapTs, mapKey } = await uploadWorldImage(request, url, 'map', request.mapFile);
    request.onMapUploaded(uploaded(mapTs, mapKey));
  } else if (request.removeMap && request.hadMap) {
    await removeWorldImage(request, url);
    request.onMapRemoved();
  }
}

/**
 * Stores the settings, then the images; throws at the first step that fails. Null when the designer keeps what was
 * saved elsewhere.
 */
export async function persistEditorWorldEdit(
  request: WorldEditRequest,
): Promise<EditorWorld | undefined | null> {
  const { saves, worldId } = request;
  const answer = await saves.contentInTurn(worldId, async () => {
    // The revision is read when the turn comes and not when the edit was requested, because a save
    // ahead in the queue may have changed it.
    const content = { ...request.payload, contentRevision: request.contentRevision() };
    const stored = await storeWorldContent(request, worldUrl(request.apiUrl, worldId), content);
    // Reported within the turn, so that the caller can take over the new state before the turn
    // ends.
    if (stored) request.onSettingsStored(stored.world);
    return stored;
  });
  // The images are skipped too, so declining to overwrite leaves the whole edit unsent.
  if (!answer) return null;
  if (request.backgroundFile || request.mapFile || request.removeBackground || request.removeMap) {
    await saves.imagesInTurn(worldId, async () => {
      // One after the other: if the background fails, the map is not attempted, while the settings
      // remain stored.
      await storeBackground(request);
      await storeMap(request);
    });
  }
  // May be undefined when the answer carries no world, which differs from the null above: here the
  // settings were stored.
  return answer.world;
}
