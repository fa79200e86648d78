export const CAMPAIGN_COVER_BACKGROUND = 'assets/campaign-default-background.jpg';

/** The background has islands of its own, so behind maps it is out of focus. The blur is a fraction of the height. */
export const CAMPAIGN_COVER_HAZE = { blur: 0.04, brightness: 0.72 } as const;

/** The centre as fractions of the cover's width and height, and the side as a fraction of its height. */
export type CoverPlacement = readonly [x: number, y: number, size: number];

/** Where the maps of an automatic cover stand, by their number. Lower ones are drawn in front. */
export const CAMPAIGN_COVER_LAYOUTS: Readonly<Record<number, readonly CoverPlacement[]>> = {
  1: [[0.5, 0.44, 0.78]],
  2: [
    [0.3, 0.45, 0.7],
    [0.7, 0.45, 0.7],
  ],
  3: [
    [0.25, 0.46, 0.66],
    [0.65, 0.28, 0.46],
    [0.67, 0.59, 0.54],
  ],
  4: [
    [0.23, 0.46, 0.64],
    [0.53, 0.25, 0.43],
    [0.8, 0.41, 0.54],
    [0.56, 0.61, 0.53],
  ],
};

const MOST_MAPS = 4;

/** The different maps of these worlds; of more than four the first, the last and two between. */
export function selectCampaignCoverMaps<World>(
  worlds: readonly World[],
  mapUrl: (world: World) => string,
): string[] {
  const byPath = new Map<string, string>();
  for (const world of worlds) {
    const address = mapUrl(world);
    const [path] = address.split('?');
    if (!byPath.has(path)) byPath.set(path, address);
  }
  const maps = [...byPath.values()];
  if (maps.length <= MOST_MAPS) return maps;
  return Array.from(
    { length: MOST_MAPS },
    (_, i) => maps[Math.round((i * (maps.length - 1)) / (MOST_MAPS - 1))],
  );
}
