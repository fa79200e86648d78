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

type Markup = [tag: string, attributes?: Record<string, string>, ...children: Markup[]];

/**
 * Makes a tube of light out of a stroke: a bright rim that glows both ways around a faint body. Its region is
 * given in stage sizes, because the box of a straight path has no width; beyond the stage lies what the layer
 * of a rival draws before it is shrunk.
 */
const BEAM: Markup = [
  'filter',
  {
    id: 'mouse-aim-beam',
    filterUnits: 'userSpaceOnUse',
    x: '-50%',
    y: '-100%',
    width: '200%',
    height: '300%',
    'color-interpolation-filters': 'sRGB',
  },
  ['feMorphology', { in: 'SourceAlpha', operator: 'erode', radius: '2', result: 'core' }],
  ['feComposite', { in: 'SourceGraphic', in2: 'core', operator: 'out', result: 'rim' }],
  ['feGaussianBlur', { in: 'rim', stdDeviation: '7', result: 'blur' }],
  ['feComponentTransfer', { in: 'blur', result: 'glow' }, ['feFuncA', { type: 'linear', slope: '2' }]],
  [
    'feComponentTransfer',
    { in: 'SourceGraphic', result: 'body' },
    ['feFuncA', { type: 'linear', slope: '0.18' }],
  ],
  [
    'feMerge',
    {},
    ['feMergeNode', { in: 'body' }],
    ['feMergeNode', { in: 'glow' }],
    ['feMergeNode', { in: 'rim' }],
  ],
];

function layerMarkup({ layer, parts }: MouseAimLayerIds): Markup {
  const part = (tag: string, name: string): Markup => [
    tag,
    { id: `${parts}-${name}`, class: `mouse-aim-${name}` },
  ];
  const arrow: Markup = ['polygon', { class: 'mouse-aim-arrow', points: ARROW_SHAPE }];
  return [
    'g',
    { id: layer },
    part('path', 'edge'),
    part('path', 'band'),
    part('path', 'sheen'),
    ['g', { id: `${parts}-arrows` }, ...Array<Markup>(ARROW_COUNT).fill(arrow)],
    part('circle', 'target-ring'),
    part('circle', 'target-dot'),
  ];
}

function build(document: Document, [tag, attributes = {}, ...children]: Markup): SVGElement {
  const element = document.createElementNS(SVG, tag) as SVGElement;
  for (const name in attributes) element.setAttribute(name, attributes[name]);
  for (const child of children) element.append(build(document, child));
  return element;
}

/** Puts the guide on the stage, over the board. `fresh` when it was not there yet. */
export function mountMouseAimView(document: Document): { guide: SVGElement; fresh: boolean } {
  const mounted = guides.get(document);
  if (mounted?.isConnected) return { guide: mounted, fresh: false };

  const guide = build(document, [
    'svg',
    { id: MOUSE_AIM_GUIDE_ID, 'aria-hidden': 'true' },
    ['defs', {}, BEAM],
    layerMarkup(PLAYER_AIM_LAYER),
    layerMarkup(OPPONENT_AIM_LAYER),
  ]);
  guide.lastElementChild?.setAttribute('hidden', '');

  const stage = document.getElementById('stage');
  stage?.insertBefore(guide, stage.querySelector(':scope > .game-logo'));
  guides.set(document, guide);
  return { guide, fresh: true };
}

export function releaseMouseAimView(document: Document): void {
  guides.get(document)?.remove();
  guides.delete(document);
}
