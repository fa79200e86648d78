export interface BrickColorDef {
  readonly id: string;
  readonly asset: string;
  readonly damagedAsset: string;
  /** Tints the side faces of the brick. */
  readonly depthColor: string;
  readonly damagedDepthColor: string;
}

export const BRICK_ASSET = 'assets/blocks/special/brick.png';
export const BRICK_DAMAGED_ASSET = 'assets/blocks/special/brick_damaged.png';

/** Any colour: replaced by a concrete one before the brick reaches the board. */
const RANDOM_COLOR = 'random';

const DEPTH_COLORS = [
  ['default', '#5d371d', '#422719'],
  ['terracotta', '#702313', '#4c170c'],
  ['green', '#07531a', '#043a11'],
  ['dark_green', '#06391f', '#032614'],
  ['blue', '#103f7d', '#0a2b58'],
  ['navy', '#071a4c', '#041133'],
  ['brown', '#47230d', '#301708'],
  ['light_gray', '#68727d', '#49515a'],
  ['neutral_gray', '#444b53', '#30353b'],
  ['dark_gray', '#1c222b', '#11161d'],
  ['black', '#11151c', '#090b0f'],
  ['red', '#680e1d', '#470913'],
  ['pink', '#7e1150', '#560b37'],
  ['turquoise', '#075d58', '#03413d'],
  ['purple', '#481477', '#310d52'],
  [RANDOM_COLOR, '#272933', '#171922'],
] as const;

export const BRICK_COLOR_DEFS: readonly BrickColorDef[] = DEPTH_COLORS.map(
  ([id, depthColor, damagedDepthColor]) => ({
    id,
    asset: id === 'default' ? BRICK_ASSET : `assets/blocks/special/brick_${id}.png`,
    damagedAsset: id === 'default' ? BRICK_DAMAGED_ASSET : `assets/blocks/special/brick_${id}_damaged.png`,
    depthColor,
    damagedDepthColor,
  }),
);

export const BRICK_COLOR_IDS: readonly string[] = BRICK_COLOR_DEFS.map((def) => def.id);

const CONCRETE_COLOR_IDS = BRICK_COLOR_IDS.filter((id) => id !== RANDOM_COLOR);

const DEF_BY_ID: ReadonlyMap<unknown, BrickColorDef> = new Map(BRICK_COLOR_DEFS.map((def) => [def.id, def]));
const DEFAULT_DEF = BRICK_COLOR_DEFS[0] as BrickColorDef;

const colorDef = (color: unknown): BrickColorDef => DEF_BY_ID.get(color) ?? DEFAULT_DEF;

/** The colour's id, or "default" for anything that is no colour of the table. */
export const normalizeBrickColor = (color: unknown): string => colorDef(color).id;

export const brickAssetForColor = (color: unknown, damaged = false): string =>
  damaged ? colorDef(color).damagedAsset : colorDef(color).asset;

export const brickDepthColorFor = (color: unknown, damaged = false): string =>
  damaged ? colorDef(color).damagedDepthColor : colorDef(color).depthColor;

export function randomBrickColor(random: () => number = Math.random): string {
  const draw = Math.min(0.999999999, Math.max(0, Number(random()) || 0));
  return CONCRETE_COLOR_IDS[Math.floor(draw * CONCRETE_COLOR_IDS.length)] ?? DEFAULT_DEF.id;
}

/** The colour to paint: draws from the source only for a random brick. */
export function resolveBrickColor(color: unknown, random?: () => number): string {
  const id = normalizeBrickColor(color);
  return id === RANDOM_COLOR ? randomBrickColor(random) : id;
}

/** Names the artwork on which a brick's hidden reward is drawn. */
export function brickRewardContainerId(color: unknown, damaged = false): string {
  const container = damaged ? 'brick_damaged' : 'brick';
  const id = normalizeBrickColor(color);
  return id === DEFAULT_DEF.id ? container : `${container}_color_${id}`;
}
