/*
 * Keeps the dialog's background and map in step between the session, which records what the
 * designer chose, and the preview, which shows it. A chosen file is processed asynchronously and
 * reaches the session only if that load is still the current one. Removing a picture cancels its
 * load and marks it for removal. Where no own picture applies, the asset pack or the official
 * world supplies one.
 */
import type { WorldAssetResolver } from '../../game/render/world-asset-resolver';
import type { EditorWorld } from '../document/types';
import type { WorldImageKind } from '../persistence/world-images';
import type { WorldImageRefusal } from './choices/image-files';
import { isWorldModalShown, showRemoveButton } from './elements';
import type { WorldModalMedia } from './media-session';
import type { WorldModalRuntimePolicy } from './policy';
import { showsFallbackBackground, showsFallbackMap, type WorldModalSession } from './session';

export interface WorldModalPicturesDeps
  extends Pick<WorldAssetResolver, 'communityBackgroundUrl' | 'communityMapUrl'> {
  document: Document;
  session: WorldModalSession;
  media: WorldModalMedia;
  policy: WorldModalRuntimePolicy;
  translate(key: string): string;
  isCampaignMode(): boolean;
  /** The emblem that the level screen shows for a world. */
  headerMapUrl(world: EditorWorld): string;
  showBaseBackground(): void;
}

/** The background and the map of the world in the dialog. */
export interface WorldModalPictures {
  /** The pictures that a world has when the dialog opens; a new world has the pack's. */
  showStored(world: EditorWorld | null): void;
  /** The designer's own pictures stay. */
  followPack(): void;
  take(kind: WorldImageKind, file: File | null | undefined): Promise<void>;
  removeBackground(): void;
  removeMap(): void;
}

/**
 * Errors without an entry fall back to the general map message in refusalKey.
 */
const MAP_REFUSAL_KEYS: Partial<Record<WorldImageRefusal['error'], string>> = {
  type: 'createWorld.mapErrPng',
  square: 'createWorld.mapErrSquare',
  small: 'createWorld.mapErrSmall',
  alpha: 'createWorld.mapErrAlpha',
};

/**
 * The size check comes first because its message is shared by both kinds; any other background
 * error gets one general text.
 */
function refusalKey(kind: WorldImageKind, { error }: WorldImageRefusal): string {
  if (error === 'tooLarge') return 'createWorld.fileTooLarge';
  if (kind === 'background') return 'createWorld.bgProcessError';
  return MAP_REFUSAL_KEYS[error] ?? 'createWorld.mapErrProcess';
}

export function createWorldModalPictures(deps: WorldModalPicturesDeps): WorldModalPictures {
  const { document, session, media } = deps;

  const showPackMap = () => media.preview?.map(deps.communityMapUrl({ assetPack: session.assetPack }));

  // The session decides for each picture on its own, so a designer's map can stay while the
  // background changes with the pack.
  function followPack(): void {
    if (showsFallbackBackground(session)) deps.showBaseBackground();
    if (showsFallbackMap(session)) showPackMap();
  }

  // Sets file, data URL and removal flag together so that they cannot disagree. For a map, a file
  // gives removeMap false, and null gives true.
  function choose(kind: WorldImageKind, file: File | null, dataUrl: string | null): void {
    session[`${kind}File`] = file;
    session[`${kind}DataUrl`] = dataUrl;
    session[kind === 'map' ? 'removeMap' : 'removeBackground'] = file === null;
  }

  // The load is cancelled first; otherwise one that finishes later could put the removed picture
  // back.
  function remove(kind: WorldImageKind): void {
    session.cancelImageLoad(kind);
    choose(kind, null, null);
  }

  function showRefusal(kind: WorldImageKind, refusal: WorldImageRefusal): void {
    const message = deps.translate(refusalKey(kind, refusal)).replace('{limit}', refusal.limit ?? '20 MB');
    media.preview?.error(kind, message, { large: kind === 'background' && refusal.error === 'tooLarge' });
  }

  return {
    showStored(world) {
      // A custom background also needs a world id in the session; without one the generated
      // preview is used.
      const hasBackground = Boolean(world?.bgCustom && session.worldId);
      showRemoveButton(document, 'background', hasBackground);
      showRemoveButton(document, 'map', Boolean(world?.mapCustom));
      if (!world) return followPack();
      // The time makes the address differ from earlier ones, so the browser does not show a cached
      // picture after a replacement.
      if (hasBackground) media.preview?.background(deps.communityBackgroundUrl(world, `?t=${Date.now()}`));
      else deps.policy.updateGeneratedPreview(world);
      media.preview?.map(deps.headerMapUrl(world));
    },
    followPack,
    async take(kind, file) {
      // A cancelled file choice leaves the present picture alone.
      if (!file) return;
      const load = session.beginImageLoad(kind);
      // Taken before the wait, so that a changed generation afterwards reveals that the session
      // has moved on.
      const { generation } = session;
      // All three must hold: no newer or cancelled load, the same session generation and a visible
      // dialog. The check is also handed to the processing, which can consult it on its way.
      const isCurrent = () =>
        load.isCurrent() && session.generation === generation && isWorldModalShown(document);
      try {
        const result = await media.imageFiles?.[kind](file, isCurrent);
        // The result is also undefined when the media are not mounted. The second check is needed
        // because the state may have changed during the wait.
        if (!result || !isCurrent()) return;
        // A refusal returns before the session is touched, so an earlier choice survives a bad
        // file.
        if ('error' in result) return showRefusal(kind, result);
        choose(kind, result.file, result.dataUrl);
        media.preview?.[kind](result.dataUrl);
        showRemoveButton(document, kind, true);
      } finally {
        // Runs for success, refusal, stale results and exceptions alike, so each begun load is
        // finished; an exception still reaches the caller.
        load.finish();
      }
    },
    // Unlike removeMap, this changes only the session and draws nothing.
    removeBackground: () => remove('background'),
    removeMap() {
      remove('map');
      // The emblem is requested for a copy with mapCustom off; the world in the session keeps its
      // own flag.
      if (deps.isCampaignMode())
        media.preview?.map(deps.headerMapUrl({ ...session.world, mapCustom: false }));
      else showPackMap();
    },
  };
}
