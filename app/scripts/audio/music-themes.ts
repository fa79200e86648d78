import { MUSIC_THEME_OPTIONS, type MusicTheme, normalizeMusicTheme } from '../rules/worlds/music-themes';

export { MUSIC_THEME_OPTIONS, type MusicTheme, normalizeMusicTheme };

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
