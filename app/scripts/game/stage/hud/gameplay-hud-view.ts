import { MAP_PANEL_MARKUP, SIDEBAR_MARKUP } from './gameplay-hud-markup';

export interface GameplayHudView {
  /** The column with the score, the level, the next pieces, the clock and the experience. */
  hud: HTMLElement;
  /** The column with the missions and the items. */
  map: HTMLElement;
  /** False when the HUD was mounted before. */
  fresh: boolean;
}

/** A headless game has a document, and thus a HUD, of its own. */
const mounted = new WeakMap<Document, Pick<GameplayHudView, 'hud' | 'map'>>();

/** What a panel is marked with once a picture of it has arrived. */
const ARRIVED: Readonly<Record<string, string>> = {
  'hud-panel-art': 'has-art',
  'level-map-thumb': 'has-map',
};

/** Until its pictures are there, a panel is drawn by the style sheet. */
function followPanelArt(tree: HTMLElement): void {
  const mark = ({ target, type }: Event): void => {
    const image = target as HTMLElement;
    const arrived = ARRIVED[image.className];
    if (arrived) image.closest('.hud-panel')?.classList.toggle(arrived, type === 'load');
  };
  // Pictures tell it to nobody above them, except while the event is on its way down.
  tree.addEventListener('load', mark, true);
  tree.addEventListener('error', mark, true);
}

function build(document: Document, markup: string): HTMLElement {
  const holder = document.createElement('div');
  holder.innerHTML = markup;
  const tree = holder.firstElementChild as HTMLElement;
  followPanelArt(tree);
  return tree;
}

/** Puts both columns beside the stage, which must be mounted. */
export function mountGameplayHudView(document: Document): GameplayHudView {
  const present = mounted.get(document);
  if (present?.hud.isConnected && present.map.isConnected) return { ...present, fresh: false };
  const stage = document.getElementById('stage');
  if (!stage) throw new Error('Gameplay stage is missing');
  // One column that lost the other would leave its ids in the page twice.
  present?.hud.remove();
  present?.map.remove();
  const view = { hud: build(document, SIDEBAR_MARKUP), map: build(document, MAP_PANEL_MARKUP) };
  stage.before(view.hud);
  stage.after(view.map);
  mounted.set(document, view);
  return { ...view, fresh: true };
}

export function releaseGameplayHudView(document: Document): void {
  const view = mounted.get(document);
  if (!view) return;
  const queue = view.hud.querySelector('#next-queue');
  for (const animation of queue?.getAnimations?.({ subtree: true }) ?? []) animation.cancel();
  for (const leaving of queue?.querySelectorAll('.next-piece-exit') ?? []) leaving.remove();
  view.hud.remove();
  view.map.remove();
  mounted.delete(document);
}
