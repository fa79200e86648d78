/** The music that a world may ask for, in the order in which an author chooses from it. */
export const MUSIC_THEME_OPTIONS = [
  { id: 'random', icon: '?' },
  { id: 'silence', icon: '∅' },
  { id: 'forest', icon: '♬' },
  { id: 'desert', icon: '♬' },
  { id: 'ocean', icon: '♬' },
  { id: 'ice', icon: '♬' },
  { id: 'volcano', icon: '♬' },
  { id: 'ruins', icon: '♬' },
  { id: 'machine', icon: '♬' },
  { id: 'cosmic', icon: '♬' },
  { id: 'hero', icon: '♬' },
] as const;

/** A deathmatch has a theme of its own, which nobody is offered. */
export type MusicTheme = (typeof MUSIC_THEME_OPTIONS)[number]['id'] | 'deathmatch';

/** The theme that a stored value stands for; whatever isn't one counts as `random`. */
export function normalizeMusicTheme(value: unknown): MusicTheme {
  const id = String(value || 'random')
    .trim()
    .toLowerCase();
  if (id === 'deathmatch') return id;
  return MUSIC_THEME_OPTIONS.find((option) => option.id === id)?.id ?? 'random';
}

/** The parts of a level's configuration that choose its music. */
export interface LevelMusic {
  inferno?: boolean;
  musicTheme?: string | null;
  worldKey?: string | null;
}

export type LevelMusicTheme = Exclude<MusicTheme, 'random'> | 'inferno';

const RANDOM_POOL = MUSIC_THEME_OPTIONS.map(({ id }) => id).filter(
  (id): id is Exclude<typeof id, 'random' | 'silence'> => id !== 'random' && id !== 'silence',
);

/** The theme that a level plays; `random` is drawn anew every time. */
export function resolveLevelMusicTheme(
  config: LevelMusic | null | undefined,
  random: () => number = Math.random,
): LevelMusicTheme {
  if (config?.inferno) return 'inferno';
  const { worldKey } = config ?? {};
  const chosen = config && 'musicTheme' in config ? config.musicTheme : worldKey;
  const theme = normalizeMusicTheme(chosen || worldKey || 'forest');
  if (theme !== 'random') return theme;
  return RANDOM_POOL[Math.floor(random() * RANDOM_POOL.length)] ?? 'forest';
}
