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
