import type { ActiveLevelConfig } from '../../launch/types';

export interface PauseLevelTitle {
  /** Empty for a world without a name. */
  world: string;
  level: string;
}

export interface PauseLevelTitleSource {
  config: Pick<ActiveLevelConfig, 'inferno' | 'worldName' | 'levelTitle' | 'level'> | null | undefined;
  survival: boolean;
  survivalLevel: number;
  /** The run's level, where the configuration names none. */
  level: number;
  translate(key: string): string;
}

/** What the player is playing, in two lines. */
export function pauseLevelTitleParts(source: PauseLevelTitleSource): PauseLevelTitle {
  const { config, translate } = source;
  if (config?.inferno) return { world: 'Inferno', level: 'Inferno' };
  if (source.survival) {
    return {
      world: translate('survival.name'),
      level: `${translate('hud.level')} ${source.survivalLevel}`,
    };
  }
  const numbered = () => `${translate('editor.levelName')} ${config?.level || source.level}`;
  return { world: config?.worldName || '', level: config?.levelTitle || numbered() };
}
