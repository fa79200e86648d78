/**
 * Builds the SVG guide for aiming and keeps at most one on record for each document. Mounting
 * hands back the guide that is still on the page, or makes a new one with two layers of the same
 * shapes, of which the rival's starts with the `hidden` attribute. Releasing takes the guide off
 * the page and forgets it.
 */
const SVG = 'http://www.w3.org/2000/svg';

export const MOUSE_AIM_GUIDE_ID = 'mouse-aim-guide';

/** The ids of a layer's group and of its parts. */
export interface MouseAimLayerIds {
  layer: string;
  parts: string;
}

export const PLAYER_AIM_LAYER: MouseAimLayerIds = { layer: 'mouse-aim-player-layer', parts: 'mouse-aim' };
/** Draws the way of a piece across a rival's board. */
export const OPPONENT_AIM_LAYER: MouseAimLayerIds = {
  layer: 'versus-opponent-aim-layer',
  parts: 'versus-opponent-aim',
};

const ARROW_COUNT = 5;
/** A chevron that points along +x. */
const ARROW_SHAPE = '-14,-10 -7,-10 3,0 -7,10 -14,10 -4,0';

/** One guide per document. */
const guides = new WeakMap<Document, SVGElement>();

function buildLayer(document: Document, { layer, parts }: MouseAimLayerIds): SVGElement {
  const part = (tag: string, attributes: Record<string, string>): SVGElement => {
    const element = document.createElementNS(SVG, tag) as SVGElement;
    for (const [name, value] of Object.entries(attributes)) element.setAttribute(name, value);
    return element;
  };
  // The id differs by layer, the class doesn't: 'band' gives the ids `mouse-aim-band` and
  // `versus-opponent-aim-band`, both with the class `mouse-aim-band`.
  const classed = (tag: string, name: string): SVGElement =>
    part(tag, { id: `${parts}-${name}`, class: `mouse-aim-${name}` });

  const arrows = part('g', { id: `${parts}-arrows` });
  for (let index = 0; index < ARROW_COUNT; index++) {
    arrows.append(part('polygon', { class: 'mouse-aim-arrow', points: ARROW_SHAPE }));
  }
  // SVG paints in document order, so the edge lies lowest and the dot on top.
  const group = part('g', { id: layer });
  group.append(
    classed('path', 'edge'),
    classed('path', 'band'),
    classed('path', 'sheen'),
    arrows,
    classed('circle', 'target-ring'),
    classed('circle', 'target-dot'),
  );
  return group;
}

/** Puts the guide on the stage, over the board. `fresh` when it was not there yet. */
export function mountMouseAimView(document: Document): { guide: SVGElement; fresh: boolean } {
  const mounted = guides.get(document);
  if (mounted?.isConnected) return { guide: mounted, fresh: false };

  const guide = document.createElementNS(SVG, 'svg') as SVGElement;
  guide.id = MOUSE_AIM_GUIDE_ID;
  guide.setAttribute('aria-hidden', 'true');
  const opponentLayer = buildLayer(document, OPPONENT_AIM_LAYER);
  opponentLayer.setAttribute('hidden', '');
  guide.append(buildLayer(document, PLAYER_AIM_LAYER), opponentLayer);

  const stage = document.getElementById('stage');
  // Without a logo the query gives null, and the guide is appended as the last child. Without a
  // stage it stays off the page, so the next call builds another.
  stage?.insertBefore(guide, stage.querySelector(':scope > .game-logo'));
  guides.set(document, guide);
  return { guide, fresh: true };
}

export function releaseMouseAimView(document: Document): void {
  guides.get(document)?.remove();
  guides.delete(document);
}
