import type { RuntimeWindow } from '../runtime/runtime-environment-types';
import type { GameCounter } from './achievement-ids';

export interface AchievementText {
  name: string;
  description: string;
}

/** How an achievement is shown. */
export interface AchievementEntry {
  id: string;
  group?: string;
  /** Stays a secret until it is unlocked. */
  hidden?: boolean;
  /** By language code; English is always there. */
  translations: Readonly<Record<string, AchievementText | undefined>>;
  iconUnlocked: string;
  iconLocked: string;
  /** Shows how far the player is. */
  target?: number;
  /** What the target counts: games played unless it says otherwise. */
  counter?: GameCounter;
}

const CATALOGUE_URL = 'data/achievements.json';

export async function loadAchievementCatalogue(
  window: RuntimeWindow,
  signal?: AbortSignal,
): Promise<readonly AchievementEntry[]> {
  const response = await window.fetch(CATALOGUE_URL, { signal });
  if (!response.ok) throw new Error(`Achievements: ${response.status}`);
  return response.json();
}

export const achievementText = ({ translations }: AchievementEntry, language: string): AchievementText =>
  translations[language] ?? translations.en ?? { name: '', description: '' };
