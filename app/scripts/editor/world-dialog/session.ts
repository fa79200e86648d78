import { normalizeCommunityAssetPack } from '../../rules/worlds/asset-packs';
import { sameJson, worldIdOf } from '../document/records';
import type { EditorWorld } from '../document/types';
import type { WorldImageKind } from '../persistence/world-images';

export interface WorldImageLoad {
  /** No newer file of this kind has been chosen, and the image has not been removed. */
  isCurrent(): boolean;
  finish(): void;
}

export interface SettingsOnTheirWay {
  /** The world's own record has them now. */
  arrive(): void;
  /** Those that haven't arrived are shown until the dialog of their world is closed, once more if it is closed now. */
  end(): void;
}

/** The state of the world dialog. Files and the world belong to one opening only. */
export interface WorldModalSession {
  /** Raised by every opening and closing; work begun under an older value is dropped. */
  generation: number;
  /** Null while a world is being created. */
  worldId: string | null;
  /** The caller's own record, updated in place by a save. */
  world: EditorWorld | null;
  assetPack: string;
  locked: boolean;
  /** The service holds an uploaded image. */
  hadBackground: boolean;
  hadMap: boolean;
  removeBackground: boolean;
  removeMap: boolean;
  /** The normalised image that waits for its upload. */
  backgroundFile: File | null;
  mapFile: File | null;
  backgroundDataUrl: string | null;
  mapDataUrl: string | null;
  beginSending(world: EditorWorld, settings: EditorWorld): SettingsOnTheirWay;
  /** With the settings that haven't arrived yet: the next save of a dialog without them would take them back. */
  withSentSettings(world: EditorWorld): EditorWorld;
  /** Overtakes the pending load of that kind. */
  beginImageLoad(kind: WorldImageKind): WorldImageLoad;
  cancelImageLoad(kind: WorldImageKind): void;
  /** Also waits for loads that begin meanwhile. */
  waitForImages(): Promise<void>;
  beginCreate(): void;
  beginEdit(world: EditorWorld): void;
  clearUploads(): void;
  close(): void;
}

const NO_WORLD = {
  worldId: null,
  world: null,
  assetPack: 'base',
  locked: false,
  hadBackground: false,
  hadMap: false,
} as const;

const NO_UPLOADS = {
  removeBackground: false,
  removeMap: false,
  backgroundFile: null,
  mapFile: null,
  backgroundDataUrl: null,
  mapDataUrl: null,
} as const;

export function createWorldModalSession(): WorldModalSession {
  const loads = new Map<WorldImageKind, WorldImageLoad & { finished: Promise<void> }>();
  /** By world, whose dialog may have been closed, and opened again since. */
  const sent = new Map<string, { settings: EditorWorld; hasEnded: boolean }>();
  const cancelImageLoad = (kind: WorldImageKind) => loads.get(kind)?.finish();

  function beginImageLoad(kind: WorldImageKind): WorldImageLoad {
    cancelImageLoad(kind);
    let signal = () => {};
    const load = {
      finished: new Promise<void>((resolve) => {
        signal = resolve;
      }),
      isCurrent: (): boolean => loads.get(kind) === load,
      finish(): void {
        if (load.isCurrent()) loads.delete(kind);
        signal();
      },
    };
    loads.set(kind, load);
    return load;
  }

  function clearUploads(): void {
    for (const load of loads.values()) load.finish();
    Object.assign(session, NO_UPLOADS);
  }

  function close(): void {
    session.generation++;
    if (session.worldId && sent.get(session.worldId)?.hasEnded) sent.delete(session.worldId);
    clearUploads();
    Object.assign(session, NO_WORLD);
  }

  const session: WorldModalSession = {
    generation: 0,
    ...NO_WORLD,
    ...NO_UPLOADS,
    beginSending(world, settings) {
      const worldId = worldIdOf(world);
      const earlier = sent.get(worldId)?.settings ?? {};
      const known: EditorWorld = { ...world, assetPack: normalizeCommunityAssetPack(world.assetPack) };
      // What he left alone may be changed in the level screen before the dialog is opened again.
      const changes = Object.entries(settings).filter(
        ([field, value]) => Object.hasOwn(earlier, field) || !sameJson(value, Reflect.get(known, field)),
      );
      const own = { settings: Object.fromEntries(changes), hasEnded: false };
      sent.set(worldId, own);
      return {
        arrive() {
          if (sent.get(worldId) === own) sent.delete(worldId);
        },
        end() {
          own.hasEnded = true;
        },
      };
    },
    withSentSettings(world) {
      const unknown = sent.get(worldIdOf(world));
      return unknown ? { ...world, ...unknown.settings } : world;
    },
    beginImageLoad,
    cancelImageLoad,
    async waitForImages() {
      while (loads.size > 0) await Promise.all([...loads.values()].map((load) => load.finished));
    },
    beginCreate: close,
    beginEdit(world) {
      close();
      session.worldId = worldIdOf(world) || null;
      session.world = world;
      session.assetPack = normalizeCommunityAssetPack(session.withSentSettings(world).assetPack);
      session.hadBackground = Boolean(world.bgCustom);
      session.hadMap = Boolean(world.mapCustom);
    },
    clearUploads,
    close,
  };
  return session;
}

/** The background preview shows the pack's or the campaign's art, not the designer's own. */
export const showsFallbackBackground = (session: WorldModalSession): boolean =>
  !session.backgroundFile && (!session.hadBackground || session.removeBackground);

export const showsFallbackMap = (session: WorldModalSession): boolean =>
  !session.mapFile && (!session.hadMap || session.removeMap);
