/** The world of the boss encounter. It has no levels: whoever starts it starts the encounter. */
export interface InfernoWorld {
  readonly id: number;
  readonly key: 'inferno';
  readonly assetKey: 'inferno';
  readonly name: string;
  readonly accent: string;
  readonly musicTheme: 'inferno';
  readonly levelCount: 0;
  levels: never[];
  readonly finalEncounter: true;
}

export const INFERNO_WORLD: InfernoWorld = Object.freeze({
  id: 9,
  key: 'inferno',
  assetKey: 'inferno',
  name: 'Inferno',
  accent: '#e84b29',
  musicTheme: 'inferno',
  levelCount: 0,
  levels: Object.freeze([]) as unknown as never[],
  finalEncounter: true,
});

/** The encounter's world, numbered after the last of these. */
export function infernoWorldAfter(worlds: readonly { id?: unknown }[]): InfernoWorld {
  return { ...INFERNO_WORLD, id: 1 + Math.max(0, ...worlds.map(({ id }) => Number(id) || 0)) };
}

/** Every level of the campaign is completed. */
export function infernoIsUnlocked(
  progress: { maxCompletedGlobalLevel?: unknown } | null | undefined,
  campaignLevelCount: number,
): boolean {
  return (Number(progress?.maxCompletedGlobalLevel) || 0) >= campaignLevelCount;
}
