/*
 * Works out where the art of a world is to be found, from a number, a name or a record. A
 * reference is first normalized to lower-case names, then matched against the world definitions to
 * get a key and from that a directory. Survival, deathmatch and the boss world are recognized by
 * name, and whatever matches nothing ends at community art. Community files are addressed relative
 * to the page or on the web game's origin, depending on where the program runs. The resolver keeps
 * no state, so its methods may be called in any order.
 */
import type { WorldDefinition } from '../../rules/worlds/world-defs';
import { WEB_ORIGIN } from '../../runtime/service-origins';
import { type CommunityPackWorld, communityWorldAssetDir } from './community-asset-packs';

/** Where the web game publishes community art and uploads. */
export const WEB_ASSET_ORIGIN = WEB_ORIGIN;
export const SURVIVAL_ASSET_DIR = 'assets/levels/survival';
export const COMMUNITY_BASE_ASSET_DIR = 'assets/levels/community/base';

const CAMPAIGN_DIR = 'assets/levels/campaign';
const DEATHMATCH_DIR = 'assets/levels/deathmatch';
const BOSS_DIR = `${CAMPAIGN_DIR}/inferno`;
/**
 * Used when a reference to the boss world brings no usable id of its own.
 */
const BOSS_ASSET_ID = 9;
const UPLOADED_BACKGROUNDS_DIR = 'assets/levels/community/backgrounds';
const UPLOADED_MAPS_DIR = 'assets/levels/community/maps';
const CAMPAIGN_COVERS = 'assets/levels/community/campaigns/';

/**
 * Part of the address, so a new value makes browsers fetch the picture again instead of using a
 * cached one.
 */
const BACKGROUND_VERSION = '20260729-v28';
const MAP_VERSION = '20260729-v28';

/**
 * The IPv6 loopback is listed with and without brackets, since a hostname may come in either form.
 */
const LOCAL_HOSTS: readonly string[] = ['localhost', '127.0.0.1', '::1', '[::1]'];

/** What a world's record may say about its art. */
export interface WorldArtRecord extends CommunityPackWorld {
  /**
   * These fields may hold a number, a key or a label; named() turns anything that is neither
   * string nor number into an empty name.
   */
  assetKey?: unknown;
  key?: unknown;
  worldKey?: unknown;
  world?: unknown;
  name?: unknown;
  short?: unknown;
  /** The author uploaded a background of their own. */
  bgCustom?: unknown;
  /**
   * A complete path that wins over the one built from worldId and bgExt.
   */
  bgKey?: string | null;
  bgExt?: string | null;
  /** When it was uploaded; keeps an older copy from being shown. */
  bgTs?: string | number | null;
  mapCustom?: unknown;
  mapKey?: string | null;
  mapTs?: string | number | null;
}

/** A world by number, by any of its names, or as a record. */
export type WorldRef = string | number | WorldArtRecord | null | undefined;

export interface WorldAssetResolverDeps {
  worldDefs: readonly WorldDefinition[];
  isDesktopRuntime(): boolean;
  location: Pick<Location, 'protocol' | 'hostname'>;
}

/** Turns a world into the addresses of its art. Nothing here fails: an unknown world shows community art. */
export interface WorldAssetResolver {
  communityAssetUrl(path: string): string;
  /** The address of what players uploaded: only the web game's server has it. */
  communityPublishedAssetUrl(path: string): string;
  communityBackgroundUrl(world: WorldArtRecord | null | undefined, fallbackCacheBust?: string): string;
  communityMapUrl(world: WorldArtRecord | null | undefined, fallbackCacheBust?: string): string;
  isSurvivalWorldRef(ref: WorldRef): boolean;
  /** One of a world's interface pictures, by file name. */
  worldUiAsset(worldRef: WorldRef, assetName: string): string;
  getCampaignWorldDef(ref: WorldRef): WorldDefinition | null;
  /** The number by which layouts are chosen per world; the boss world counts as the ninth. */
  getCampaignWorldAssetId(ref: WorldRef): number | null;
  getCampaignWorldAssetKey(ref: WorldRef): string | null;
  /** The art directory of a campaign world, the boss world or the deathmatch. */
  getCampaignAssetDir(ref: WorldRef): string | null;
  /** The background of such a world. */
  getCampaignBiomeAsset(worldRef: WorldRef): string;
}

const recordOf = (ref: WorldRef): WorldArtRecord | null =>
  typeof ref === 'object' && ref !== null ? ref : null;

/** For comparing; empty for what names nothing. */
const named = (value: unknown): string =>
  typeof value === 'string' || typeof value === 'number' ? String(value).trim().toLowerCase() : '';

const firstNamed = (values: readonly unknown[]): string => values.map(named).find(Boolean) ?? '';

/**
 * Leading slashes go, so that a path can be joined to the origin with exactly one slash.
 */
const relative = (path: string): string => String(path ?? '').replace(/^\/+/, '');

export function createWorldAssetResolver(deps: WorldAssetResolverDeps): WorldAssetResolver {
  const { worldDefs, isDesktopRuntime, location } = deps;

  // An empty path stays empty; otherwise it would become the bare address of the origin.
  const fromOrigin = (path: string, isRemote: boolean): string =>
    path && isRemote ? `${WEB_ASSET_ORIGIN}/${path}` : path;

  // Only plain http counts: a page served from localhost over https is treated like the public
  // site.
  const isLocalServer = (): boolean =>
    location.protocol === 'http:' && LOCAL_HOSTS.includes(location.hostname);

  const communityPublishedAssetUrl = (path: string): string =>
    fromOrigin(relative(path), isDesktopRuntime() || isLocalServer());

  // Campaign covers are published like uploads, so a local server fetches them from the web game
  // too. Other community files are remote only on the desktop.
  function communityAssetUrl(path: string): string {
    const file = relative(path);
    return file.startsWith(CAMPAIGN_COVERS)
      ? communityPublishedAssetUrl(file)
      : fromOrigin(file, isDesktopRuntime());
  }

  // An upload time takes the place of the fallback. The fallback is appended as it stands and must
  // bring its own question mark.
  const uploadedUrl = (
    path: string,
    uploadedAt: string | number | null | undefined,
    fallbackCacheBust: string,
  ): string => communityPublishedAssetUrl(path) + (uploadedAt ? `?t=${uploadedAt}` : fallbackCacheBust);

  // Without a worldId the custom flag is ignored and the pack's picture is used. World 77 with
  // neither bgKey nor bgExt gives backgrounds/77.svg.
  function communityBackgroundUrl(world: WorldArtRecord | null | undefined, fallbackCacheBust = ''): string {
    if (world?.bgCustom && world.worldId) {
      const path = world.bgKey || `${UPLOADED_BACKGROUNDS_DIR}/${world.worldId}.${world.bgExt || 'svg'}`;
      return uploadedUrl(path, world.bgTs, fallbackCacheBust);
    }
    return communityAssetUrl(`${communityWorldAssetDir(world)}/background.jpg`);
  }

  function communityMapUrl(world: WorldArtRecord | null | undefined, fallbackCacheBust = ''): string {
    if (world?.mapCustom && world.worldId) {
      const path = world.mapKey || `${UPLOADED_MAPS_DIR}/${world.worldId}.png`;
      return uploadedUrl(path, world.mapTs, fallbackCacheBust);
    }
    return communityAssetUrl(`${communityWorldAssetDir(world)}/map.png`);
  }

  // A record is recognized by its ids and keys only; its display name is not looked at.
  function isSurvivalWorldRef(ref: WorldRef): boolean {
    const record = recordOf(ref);
    const values = record ? [record.worldId, record.id, record.key, record.worldKey] : [ref];
    return values.some((value) => named(value) === 'survival');
  }

  // Expects a name that has been through named(). 'w3' and '3' both find the world with id 3. A
  // number that no world has goes on to the comparison with keys and names, which uses the full
  // name, 'w' included.
  function worldNamed(name: string): WorldDefinition | undefined {
    const number = name.replace(/^w/, '');
    const numbered = /^\d+$/.test(number) && worldDefs.find((world) => world.id === Number(number));
    if (numbered) return numbered;
    return worldDefs.find((world) => [world.key, world.name, world.short].map(named).includes(name));
  }

  // The order of the candidates decides when fields disagree. One that matches no world is passed
  // over, so { name: 'x', short: 'Hielo' } is still found by its short name.
  function getCampaignWorldDef(ref: WorldRef): WorldDefinition | null {
    const record = recordOf(ref);
    const candidates = record
      ? [
          record.assetKey,
          record.key,
          record.worldKey,
          record.worldId,
          record.id,
          record.world,
          record.name,
          record.short,
        ]
      : [ref];
    for (const candidate of candidates) {
      // An empty name must not reach worldNamed, where it would match a definition with an empty
      // label.
      const name = named(candidate);
      const world = name && worldNamed(name);
      if (world) return world;
    }
    return null;
  }

  // An exact key in one of these four fields goes before a number or a label: with assetKey '3'
  // and key 'ocean' the result is 'ocean', although getCampaignWorldDef would take the third
  // world.
  function getCampaignWorldAssetKey(ref: WorldRef): string | null {
    const record = recordOf(ref);
    const keys = record ? [record.assetKey, record.key, record.worldKey, record.worldId].map(named) : [];
    const known = keys.find((key) => worldDefs.some((world) => world.key === key));
    return known ?? getCampaignWorldDef(ref)?.key ?? null;
  }

  function getCampaignAssetDir(ref: WorldRef): string | null {
    const record = recordOf(ref);
    // Comes before the names are read, so a community world that carries the key 'ice' doesn't get
    // campaign art.
    if (record?.isCommunity === true) return null;
    const name = record
      ? firstNamed([record.assetKey, record.key, record.worldKey, record.worldId, record.id])
      : named(ref);
    // These two are compared with the first non-empty name only, and before the definitions are
    // searched.
    if (name === 'deathmatch') return DEATHMATCH_DIR;
    if (name === 'inferno') return BOSS_DIR;
    const key = getCampaignWorldAssetKey(ref);
    return key && `${CAMPAIGN_DIR}/${key}`;
  }

  return {
    communityAssetUrl,
    communityPublishedAssetUrl,
    communityBackgroundUrl,
    communityMapUrl,
    isSurvivalWorldRef,
    getCampaignWorldDef,
    getCampaignWorldAssetKey,
    getCampaignAssetDir,

    getCampaignWorldAssetId(ref) {
      // { key: 'inferno', id: 12 } keeps 12; the plain name 'inferno' has no record and gets 9. A
      // zero or non-numeric id gives 9 as well.
      if (getCampaignAssetDir(ref) === BOSS_DIR) return Number(recordOf(ref)?.id) || BOSS_ASSET_ID;
      return getCampaignWorldDef(ref)?.id ?? null;
    },

    getCampaignBiomeAsset(worldRef) {
      const dir = getCampaignAssetDir(worldRef);
      if (dir) return `${dir}/background.jpg?v=${BACKGROUND_VERSION}`;
      // The leading 'w' is removed first, so 12 and 'w12' give the same file.
      return `${CAMPAIGN_DIR}/w${String(worldRef).replace(/^w/, '')}-bg.svg?v=2`;
    },

    // The checks go from special to general: survival, two exceptions for community worlds, an
    // uploaded map, the campaign directory, and at last the community pack.
    worldUiAsset(worldRef, assetName) {
      if (isSurvivalWorldRef(worldRef)) return `${SURVIVAL_ASSET_DIR}/${assetName}`;
      const record = recordOf(worldRef);
      if (record?.isCommunity) {
        if (assetName === 'step.png') return `${CAMPAIGN_DIR}/forest/step.png`;
        // Both variants are answered with the world's ordinary map.
        if (assetName === 'map_dark.png' || assetName === 'map_mistery.png') return communityMapUrl(record);
      }
      const dir = getCampaignAssetDir(worldRef);
      // An uploaded map wins even where a campaign directory is known, as for { key: 'ice',
      // worldId: 'ice', mapCustom: true }.
      const isUploadedMap = record?.mapCustom && record.worldId;
      if (record && assetName === 'map.png' && (isUploadedMap || !dir)) return communityMapUrl(record);
      if (dir) return `${dir}/${assetName}${assetName === 'map.png' ? `?v=${MAP_VERSION}` : ''}`;
      // A number or a string has no record, so the pack directory is asked for with null.
      return communityAssetUrl(`${communityWorldAssetDir(record)}/${assetName}`);
    },
  };
}
