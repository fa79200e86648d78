/*
 * Decides which name a level shows: the designer's title if there is a real one, else a translated
 * word with the level's number. Titles pass through localization and trimming before they are
 * compared with the counted pattern, so a counted name is dropped and made afresh in the player's
 * language.
 */
import type { LevelEntry } from './campaign-data-types';

type TitledLevel = Pick<LevelEntry, 'title' | 'label' | 'name'> | null | undefined;

export interface CampaignLevelTitlesDeps {
  t(key: string): string;
  localizedContentText(content: unknown): string;
}

export interface CampaignLevelTitles {
  /** "Level 3", in the player's language. */
  fallbackName(levelNumber: number): string;
  /** True for a title that an editor made up by counting ("Level 3", "Nivel 3"). */
  isAutoName(name: unknown): boolean;
  /** The designer's own title, or an empty text. */
  customName(level: TitledLevel): string;
  displayName(level: TitledLevel, index: number): string;
  officialDisplayName(world: unknown, level: TitledLevel, index: number): string;
}

/**
 * Must match the whole text: "Level 3" counts as automatic, "Level 3 Redux" doesn't.
 */
const AUTO_NAME = /^(?:level|nivel)\s+\d+$/i;

export function createCampaignLevelTitles(deps: CampaignLevelTitlesDeps): CampaignLevelTitles {
  const { t, localizedContentText } = deps;
  const text = (content: unknown) => localizedContentText(content).trim();

  const fallbackName = (levelNumber: number) => `${t('editor.levelName')} ${levelNumber}`;
  const isAutoName = (name: unknown) => AUTO_NAME.test(text(name));

  function customName(level: TitledLevel): string {
    // The first non-empty field is picked before it is localized; the later ones aren't consulted
    // after that.
    const name = text(level?.title || level?.label || level?.name);
    return AUTO_NAME.test(name) ? '' : name;
  }

  // The index is zero-based, so index 2 gives number 3.
  const displayName = (level: TitledLevel, index: number) => customName(level) || fallbackName(index + 1);

  return {
    fallbackName,
    isAutoName,
    customName,
    displayName,
    officialDisplayName: (_world, level, index) => displayName(level, index),
  };
}
