import type { WorldAssetResolver, WorldRef } from '../../render/world-asset-resolver';

/** The pictures that every world has for the screen around its board, besides background and frame. */
export const WORLD_UI_ASSETS: readonly string[] = Object.freeze([
  'logo.png',
  'inventory.png',
  'missions.png',
  'stats.png',
  'exp.png',
  'next.png',
  'time.png',
  'level.png',
  'map.png',
  'score.png',
  'level_completed.png',
  'gameover.png',
]);

export interface WorldHudViewDeps
  extends Pick<WorldAssetResolver, 'worldUiAsset' | 'getCampaignAssetDir' | 'getCampaignWorldAssetId'> {
  document: Document;
  /** The world that the rival of a versus game plays now. */
  getOpponentWorldRef(): WorldRef;
}

/** Dresses the HUD, the result screens and the rival's panel in a world's pictures. */
export interface WorldHudView {
  apply(world: WorldRef): void;
  /** The rival's panel only. */
  applyOpponent(world: WorldRef): void;
  /** What a result screen that opens now shows. */
  levelCompleteImageSrc(): string;
  gameoverImageSrc(): string;
}

/** Where the list and the title lie on a mission panel, in percent of the picture. */
type MissionPanelLayout = readonly [
  listTop: number,
  listBottom: number,
  titleTop: number,
  titleBottom: number,
  gap?: number,
];

const FIRST_ART = 'assets/levels/campaign/forest';
const TITLE_ART = 'assets/logo.png';
const BOSS_DIR = 'assets/levels/campaign/inferno';
const DEFAULT_GAP = 1.25;

const FOREST_LAYOUT: MissionPanelLayout = [17.4, 14.6, 8.5, 84.6];
const CAMPAIGN_LAYOUTS: readonly MissionPanelLayout[] = [
  FOREST_LAYOUT,
  [17.1, 15.6, 8.9, 84.3],
  [17.6, 13.9, 8.5, 84.6],
  [15.8, 15.8, 8.3, 84.7],
  [16.1, 14.1, 8, 85.2],
  [18, 14, 9.9, 83.3],
  [16.3, 15.1, 8.5, 84.6],
  [17.2, 14.5, 8.5, 84.6],
];
const BOSS_LAYOUT: MissionPanelLayout = [19.5, 12, 10.5, 83.5, 0.4];
const COMMUNITY_LAYOUT: MissionPanelLayout = [16.5, 15.3, 9, 84.1];

/** The panels of the HUD and their pictures. */
const PANELS: readonly (readonly [id: string, picture: string])[] = [
  ['score-panel-img', 'score.png'],
  ['level-panel-img', 'level.png'],
  ['level-map-img', 'map.png'],
  ['time-panel-img', 'time.png'],
  ['next-panel-img', 'next.png'],
  ['exp-panel-img', 'exp.png'],
  ['missions-panel-img', 'missions.png'],
  ['inventory-panel-img', 'inventory.png'],
];

function show(image: HTMLImageElement, address: string, missing: () => void): void {
  image.onerror = () => {
    image.onerror = null;
    missing();
  };
  image.src = address;
}

/** Shows a picture, or the other one where it doesn't load. */
function showEither(image: HTMLImageElement, address: string, otherwise: string): void {
  show(image, address, () => {
    if (image.getAttribute('src') !== otherwise) image.src = otherwise;
  });
}

export function createWorldHudView(deps: WorldHudViewDeps): WorldHudView {
  const { document, worldUiAsset } = deps;
  const findImage = (id: string) => document.getElementById(id) as HTMLImageElement | null;
  let levelComplete = `${FIRST_ART}/level_completed.png`;
  let gameover = `${FIRST_ART}/gameover.png`;

  function missionPanelLayout(world: WorldRef): MissionPanelLayout {
    const directory = deps.getCampaignAssetDir(world);
    if (!directory) return COMMUNITY_LAYOUT;
    if (directory === BOSS_DIR) return BOSS_LAYOUT;
    return CAMPAIGN_LAYOUTS[(deps.getCampaignWorldAssetId(world) ?? 1) - 1] ?? FOREST_LAYOUT;
  }

  function layOutMissions(world: WorldRef): void {
    const panel = findImage('missions-panel-img')?.closest<HTMLElement>('.missions-img-panel');
    if (!panel) return;
    const [listTop, listBottom, titleTop, titleBottom, gap = DEFAULT_GAP] = missionPanelLayout(world);
    const lines = {
      '--mission-list-top': listTop,
      '--mission-list-bottom': listBottom,
      '--mission-list-gap': gap,
      '--mission-title-top': titleTop,
      '--mission-title-bottom': titleBottom,
    };
    for (const [name, percent] of Object.entries(lines)) panel.style.setProperty(name, `${percent}%`);
  }

  function applyOpponent(world: WorldRef): void {
    const image = document.querySelector<HTMLImageElement>('.versus-opponent-stats-img');
    if (image) showEither(image, worldUiAsset(world, 'stats.png'), `${FIRST_ART}/stats.png`);
    const panel = document.querySelector<HTMLElement>('.versus-opponent-above');
    if (panel) panel.style.width = '100%';
  }

  return {
    applyOpponent,
    apply(world) {
      const logo = document.querySelector<HTMLImageElement>('.game-logo');
      if (logo) showEither(logo, worldUiAsset(world, 'logo.png'), TITLE_ART);
      for (const [id, picture] of PANELS) {
        const image = findImage(id);
        if (!image) continue;
        image.style.display = 'block';
        // One that failed is tried again when the connection is back.
        image.onload = () => {
          image.style.display = 'block';
        };
        // A torn picture would look worse than none.
        show(image, worldUiAsset(world, picture), () => {
          image.style.display = 'none';
        });
      }
      layOutMissions(world);
      applyOpponent(deps.getOpponentWorldRef() ?? world);

      levelComplete = worldUiAsset(world, 'level_completed.png');
      gameover = worldUiAsset(world, 'gameover.png');
      const results = { 'lc-bg-img': levelComplete, 'gameover-img': gameover };
      for (const [id, address] of Object.entries(results)) {
        const image = findImage(id);
        if (image) image.src = address;
      }
    },
    levelCompleteImageSrc: () => levelComplete,
    gameoverImageSrc: () => gameover,
  };
}
