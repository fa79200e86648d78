import { needsBothPlayers } from '../../../game/outcome/missions/team-missions';
import type { Mission } from '../../../game/outcome/types';

export interface AfterLevelIntroDeps {
  isCoop(): boolean;
  missions(): readonly Mission[];
  /** Empty for a mission without a hint. */
  missionHelperKey(mission: Mission): string;
  hasShown(helperKey: string): boolean;
  /** Shows the hints that are due to a player alone. */
  startAfterHelpers(start: () => void): void;
  /** Shows these hints, and the partner's, to both players at once. */
  startCoopIntro(helperKeys: readonly string[], start: () => void): void;
}

/** What stands between READY/SET/GO and the first piece. `start` follows it. */
export function createAfterLevelIntro(deps: AfterLevelIntroDeps): (start: () => void) => void {
  return (start) => {
    if (!deps.isCoop()) {
      deps.startAfterHelpers(start);
      return;
    }
    const helperKeys = deps
      .missions()
      .filter(needsBothPlayers)
      .map(deps.missionHelperKey)
      .filter((key) => key && !deps.hasShown(key));
    deps.startCoopIntro(helperKeys, start);
  };
}
