/*
 * Finds the names of a level and its world for display, trying sources from the most specific to
 * the most general. The resolver looks the level up once and derives both names from that result,
 * so they describe the same level. If the lookup yields nothing, the global level number alone
 * leads to fallback names.
 */
import type { GamePorts } from '../../../app/ports/game-ports';
import type { CampaignLevelInfo } from '../../../campaign/level-resolver';

/** The level that the cards are for. */
export interface UpgradeTargetNames {
  levelName: string;
  worldName: string;
}

export interface UpgradeTargetDeps {
  levelInfo(globalLevel: number): CampaignLevelInfo | null;
  /** A world of a player is played, not the official campaign. */
  isOnlineWorld(): boolean;
  levelDisplayName: GamePorts['_levelDisplayName'];
  officialLevelDisplayName: GamePorts['_officialLevelDisplayName'];
  levelFallbackName: GamePorts['_levelFallbackName'];
  localizedContentText(content: unknown): string;
  localizedWorldText: GamePorts['localizedWorldText'];
  campaignWorldDef: GamePorts['getCampaignWorldDef'];
  levelConfig: GamePorts['getLevelConfig'];
}

export type UpgradeTargetResolver = (globalLevel: number) => UpgradeTargetNames;

export function createPracticeUpgradeTargetResolver(deps: UpgradeTargetDeps): UpgradeTargetResolver {
  function levelName(globalLevel: number, info: CampaignLevelInfo | null): string {
    // The fallback takes the global number, while the names below use info.li, the index that came
    // with the level.
    if (!info?.levelData) return deps.levelFallbackName(globalLevel);
    return deps.isOnlineWorld()
      ? deps.levelDisplayName(info.levelData, info.li)
      : deps.officialLevelDisplayName(info.world, info.levelData, info.li);
  }

  function worldName(globalLevel: number, world: CampaignLevelInfo['world'] | undefined): string {
    const own = world ? deps.localizedContentText(world.name) : '';
    // A player's world keeps its own name even when that is empty, so no campaign name can appear
    // in its place.
    if (world && deps.isOnlineWorld()) return own;
    // An empty text counts as missing here and passes the turn on: the world's own name, the text
    // of its definition, the level table, and finally an empty string.
    return (
      own ||
      (world && deps.localizedWorldText(deps.campaignWorldDef(world) ?? world)) ||
      deps.levelConfig(globalLevel)?.worldName ||
      ''
    );
  }

  return (globalLevel) => {
    const info = deps.levelInfo(globalLevel);
    return {
      levelName: levelName(globalLevel, info),
      worldName: worldName(globalLevel, info?.world).trim(),
    };
  };
}
