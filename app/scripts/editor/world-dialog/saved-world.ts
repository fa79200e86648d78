import type { WorldAssetResolver } from '../../game/render/world-asset-resolver';
import { worldIdOf } from '../document/records';
import type { EditorWorld } from '../document/types';
import type { WorldEditRequest } from '../persistence/world-edit';
import { colourWorldCard } from '../worlds/world-cards-view';
import { DEFAULT_WORLD_ACCENT } from './choices/color-palette';

export interface SavedWorldDeps
  extends Pick<
    WorldAssetResolver,
    'communityBackgroundUrl' | 'getCampaignWorldDef' | 'getCampaignBiomeAsset'
  > {
  document: Document;
  currentWorld(): EditorWorld | null;
  /** The baseline of the open one. */
  savedWorld(): EditorWorld | null;
  isCampaignMode(): boolean;
  /** Makes these settings of the open world part of its baseline and of every undo step. */
  commitSavedMetadata(worldId: string, stored: readonly string[]): void;
  localizedContentText(value: unknown): string;
  generateBiomeSvg(accent: string, seed: string): string | undefined;
  applyBiome(world: EditorWorld): void;
  applyAccent(): void;
  updateMapHeader(world: EditorWorld): void;
}

type StoredSettings = Pick<
  EditorWorld,
  'name' | 'description' | 'accent' | 'musicTheme' | 'assetPack' | 'contentRevision'
>;

/** Brings the records, the card and the level screen up to what the service has stored of one world. */
export interface SavedWorld
  extends Pick<
    WorldEditRequest,
    'onBackgroundUploaded' | 'onBackgroundRemoved' | 'onMapUploaded' | 'onMapRemoved'
  > {
  applySettings(settings: StoredSettings): void;
  /** On its card, and in the level screen while that shows this world. */
  show(): void;
  /** The level screen's record while it shows this world: a save there renews no other. */
  latest(): EditorWorld;
}

function paint(layer: HTMLElement | null | undefined, address: string): void {
  if (!layer) return;
  layer.replaceChildren();
  Object.assign(layer.style, {
    backgroundImage: address ? `url(${JSON.stringify(address)})` : '',
    backgroundSize: 'cover',
    backgroundPosition: 'center',
  });
}

export function followSavedWorld(deps: SavedWorldDeps, world: EditorWorld, accent: string): SavedWorld {
  const { document } = deps;
  const worldId = worldIdOf(world);
  const openWorld = () => (worldIdOf(deps.currentWorld()) === worldId ? deps.currentWorld() : null);

  const cards = () =>
    [...document.querySelectorAll<HTMLElement>('.world-card')].filter(
      (card) => card.dataset.worldId === worldId,
    );

  function paintCards(address: string): void {
    for (const card of cards()) paint(card.querySelector<HTMLElement>('.world-card-bg'), address);
  }

  /** Committed at once: a later step may fail, and neither undo nor discard may take this one back. */
  function store(fields: Partial<EditorWorld>): void {
    const open = openWorld();
    for (const record of open ? [world, open] : [world]) {
      for (const [field, value] of Object.entries(fields)) {
        if (value === undefined) Reflect.deleteProperty(record, field);
        else Reflect.set(record, field, value);
      }
    }
    // Its art pack may have been changed in the level screen since, and still waits for its own save.
    if (open) deps.commitSavedMetadata(worldId, Object.keys(fields));
  }

  function fallbackArt(): string {
    const official = deps.getCampaignWorldDef(world) ?? deps.getCampaignWorldDef({ key: world.key, worldId });
    if (official) return deps.getCampaignBiomeAsset(official.id);
    const landscape = deps.generateBiomeSvg(accent, worldId);
    return landscape ? `data:image/svg+xml,${encodeURIComponent(landscape)}` : '';
  }

  function showInLevelScreen(open: EditorWorld, name: string): void {
    deps.applyBiome(open);
    deps.applyAccent();
    deps.updateMapHeader(open);
    const title = document.getElementById('editor-world-title');
    if (!title) return;
    title.textContent = name;
    title.style.color = DEFAULT_WORLD_ACCENT;
  }

  const latest = () => openWorld() ?? world;
  const packBefore = latest().assetPack;

  /** That of the level screen, chosen while the settings were on their way: it still waits for its own save. */
  function packChosenSince(): string | undefined {
    const { assetPack } = latest();
    const isStored = assetPack === packBefore || assetPack === deps.savedWorld()?.assetPack;
    return openWorld() && !isStored ? assetPack : undefined;
  }

  function show(): void {
    const shown = latest();
    const name = deps.localizedContentText(shown.name);
    const open = openWorld();
    if (open) showInLevelScreen(open, name);
    if (!deps.isCampaignMode()) paintCards(deps.communityBackgroundUrl(world));
    for (const card of cards()) {
      card.setAttribute('aria-label', name);
      card.querySelector('.world-card-name')?.replaceChildren(name);
      colourWorldCard(card, shown.accent ?? accent);
    }
  }

  return {
    show,
    latest,
    onBackgroundUploaded({ timestamp, extension, key }) {
      store({ bgCustom: true, bgTs: timestamp, bgExt: extension, bgKey: key });
      paintCards(deps.communityBackgroundUrl(world));
    },
    onBackgroundRemoved() {
      store({ bgCustom: false, bgTs: undefined, bgExt: undefined, bgKey: undefined });
      paintCards(fallbackArt());
    },
    onMapUploaded: ({ timestamp, key }) => store({ mapCustom: true, mapTs: timestamp, mapKey: key }),
    onMapRemoved: () => store({ mapCustom: false, mapTs: undefined, mapKey: undefined }),
    applySettings(settings) {
      const chosenPack = packChosenSince();
      // An imported name that waits for the next save would take the new one's place.
      store({ ...settings, _textEdits: undefined });
      if (chosenPack) {
        latest().assetPack = chosenPack;
        deps.commitSavedMetadata(worldId, []);
      }
      show();
    },
  };
}
