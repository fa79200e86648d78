import type { OnlineWorldRun } from '../game/stage/world-run-content';
import { infernoIsUnlocked, infernoWorldAfter } from '../inferno/inferno-world';
import type { CampaignMapWorld } from './campaign-map-worlds';
import type { CampaignProgress, CampaignWorldSpan } from './campaign-progress';
import type { CampaignSessionState } from './campaign-session-state';

export interface CampaignJourneyDeps {
  session: CampaignSessionState;
  document: Document;
  progress: CampaignProgress;
  communityCampaign(): OnlineWorldRun | null;
  /** Absent for a guest. */
  playerId(): string | undefined;
  canUseUnlockPreview(): boolean;
  /** The player has beaten the boss and holds its card. */
  ownsZiraroz(): boolean;
  /** Stops the map's route where it is and answers its offset; nothing without an open map. */
  freezeRoute(route: HTMLElement): number | undefined;
  renderMap(options: { preserveRouteX?: number }): void;
}

/** What one look at the map shows: the campaign's worlds, and the boss once it is within reach. */
export interface CampaignJourneySession {
  worlds(): CampaignMapWorld[];
  worldForLevel(globalLevel: number): CampaignWorldSpan;
  isPracticeMode(): boolean;
  /** True when it switched. */
  toggleUnlockAllPreview(): boolean;
}

export function createCampaignJourneySession(deps: CampaignJourneyDeps): CampaignJourneySession {
  const { session, document, progress } = deps;

  const isPracticeMode = () => session.worldMode === 'practice';

  function isBossShown(worlds: readonly CampaignMapWorld[]): boolean {
    if (session.unlockAllPreview && deps.canUseUnlockPreview()) return true;
    // A guest's way there doesn't count for the account that signs in, as the guest's levels don't.
    if (session.infernoUnlockPending && session.infernoUnlockedBy === deps.playerId()) return true;
    if (deps.ownsZiraroz()) return true;
    if (isPracticeMode()) return infernoIsUnlocked(progress.read(), progress.totalLevels());
    const lastWorld = worlds.at(-1);
    if (!lastWorld) return false;
    const lastWorldStart = progress.worldStartGlobalLevel(worlds, lastWorld.id);
    return (session.selectedGlobalLevel ?? 0) >= lastWorldStart;
  }

  function worlds(): CampaignMapWorld[] {
    const mapWorlds = progress.getMapWorlds();
    if (deps.communityCampaign() || !isBossShown(mapWorlds)) return mapWorlds;
    return [...mapWorlds, infernoWorldAfter(mapWorlds)];
  }

  /** The preview chooses levels, as practice does; it begins at the level or world that is chosen now. */
  function beginPreview(screen: HTMLElement | null): void {
    screen?.classList.remove('is-campaign-entry');
    const { selectedGlobalLevel, selectedWorldId } = session;
    session.practiceSelectedGlobalLevel =
      selectedGlobalLevel && selectedGlobalLevel > 0
        ? selectedGlobalLevel
        : Math.max(1, progress.worldStartGlobalLevel(worlds(), selectedWorldId));
    session.practiceSelectionKind = 'level';
  }

  /** The boss world may just have gone. */
  function keepSelectionOnMap(): void {
    const shown = worlds();
    const first = shown[0];
    const last = shown.at(-1);
    if (!first || !last || shown.some(({ id }) => id === session.selectedWorldId)) return;
    session.selectedWorldId = session.selectedWorldId > last.id ? last.id : first.id;
  }

  return {
    worlds,
    isPracticeMode,

    worldForLevel(globalLevel) {
      const bossLevel = progress.totalLevels() + 1;
      if (deps.communityCampaign() || Number(globalLevel) !== bossLevel) {
        return progress.worldForGlobalLevel(globalLevel);
      }
      const mapWorlds = progress.getMapWorlds();
      const world = infernoWorldAfter(mapWorlds);
      return { world, start: bossLevel, end: bossLevel, worlds: [...mapWorlds, world] };
    },

    toggleUnlockAllPreview() {
      if (!deps.canUseUnlockPreview()) return false;
      const route = document.querySelector<HTMLElement>('#campaign-world-map .campaign-route');
      const preserveRouteX = route ? deps.freezeRoute(route) : undefined;
      session.unlockAllPreview = !session.unlockAllPreview;
      const isCampaignPreview = session.unlockAllPreview && !isPracticeMode();
      const screen = document.getElementById('campaign-worlds-screen');
      screen?.classList.toggle('is-admin-preview', isCampaignPreview);
      if (isCampaignPreview) beginPreview(screen);
      keepSelectionOnMap();
      deps.renderMap({ preserveRouteX });
      return true;
    },
  };
}
