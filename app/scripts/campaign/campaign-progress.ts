import type { OnlineWorldRun } from '../game/stage/world-run-content';
import { isRecord } from '../rules/is-record';
import {
  type CampaignProgressSummary,
  type ProfileRecord,
  summarizeProfileProgress,
} from '../rules/profile-progress';
import type { WorldDefinition } from '../rules/worlds/world-defs';
import type { CampaignData } from './campaign-data-types';
import {
  type CampaignMapWorld,
  communityMapWorlds,
  type MapWorldNames,
  officialMapWorlds,
} from './campaign-map-worlds';

/** All but the tables is asked for anew at every call. */
export interface CampaignProgressDeps extends MapWorldNames {
  worldDefs: readonly WorldDefinition[];
  levelsPerWorld: number;
  /** The table of levels that need no data. */
  levelConfigs(): readonly unknown[];
  progressKey: string;
  storage: Pick<Storage, 'getItem' | 'setItem'>;
  campaignData(): CampaignData | null;
  /** The community campaign that is being played. */
  communityCampaign(): OnlineWorldRun | null;
  profileState(): ProfileRecord | null | undefined;
  isSignedIn(): boolean;
  /** The administrators' preview in which every level is open. */
  unlockAllPreview(): boolean;
  canUseUnlockPreview(): boolean;
  isLegalProgressSession(): boolean;
}

/** A map world and the first and last of its levels. */
export interface CampaignWorldSpan<World = CampaignMapWorld> {
  world: World | null;
  start: number;
  end: number;
  worlds: readonly World[];
}

/** Which worlds there are, and how far the player has come in them. */
export interface CampaignProgress {
  getMapWorlds(): CampaignMapWorld[];
  read(): CampaignProgressSummary;
  totalLevels(): number;
  /** The highest level that may be played. */
  maxUnlockedGlobalLevel(): number;
  /** One past the list's last level for a world that isn't in it. */
  worldStartGlobalLevel(
    worlds: readonly Pick<CampaignMapWorld, 'id' | 'levelCount'>[],
    worldId: number,
  ): number;
  /** The first world for a level beyond the last. */
  worldForGlobalLevel(globalLevel: number): CampaignWorldSpan;
  markCompleted(globalLevel: number): void;
  markReached(globalLevel: number): void;
}

const NOTHING_DONE: CampaignProgressSummary = { maxCompletedGlobalLevel: 0, maxUnlockedGlobalLevel: 1 };

const positive = (value: unknown): number => (Number(value) > 0 ? Number(value) : 1);

const higher = (a: CampaignProgressSummary, b: CampaignProgressSummary): CampaignProgressSummary => ({
  maxCompletedGlobalLevel: Math.max(a.maxCompletedGlobalLevel, b.maxCompletedGlobalLevel),
  maxUnlockedGlobalLevel: Math.max(a.maxUnlockedGlobalLevel, b.maxUnlockedGlobalLevel),
});

export function createCampaignProgress(deps: CampaignProgressDeps): CampaignProgress {
  const { levelsPerWorld, progressKey, storage } = deps;

  const countOf = (world: Pick<CampaignMapWorld, 'levelCount'>): number => world.levelCount || levelsPerWorld;

  function getMapWorlds(): CampaignMapWorld[] {
    const community = deps.communityCampaign();
    if (community) return communityMapWorlds(community.data, deps.localizedContentText);
    return officialMapWorlds(deps.worldDefs, levelsPerWorld, deps.campaignData(), deps);
  }

  /** What a full or forbidden store has refused. It counts all the same, and is offered again. */
  let unwritten: CampaignProgressSummary | null = null;

  function readStore(): CampaignProgressSummary {
    try {
      const stored = JSON.parse(storage.getItem(progressKey) || '{}');
      return {
        maxCompletedGlobalLevel: Number(stored.maxCompletedGlobalLevel) || 0,
        maxUnlockedGlobalLevel: Number(stored.maxUnlockedGlobalLevel) || 1,
      };
    } catch {
      return NOTHING_DONE;
    }
  }

  /** Never takes back what somebody else has reached on this device. */
  function raiseStored(to: CampaignProgressSummary): void {
    const record = higher(readStore(), higher(unwritten ?? NOTHING_DONE, to));
    try {
      storage.setItem(progressKey, JSON.stringify(record));
      unwritten = null;
    } catch {
      unwritten = record;
    }
  }

  /** This device's own record. It outlasts every sign-in, and guests have nothing else. */
  function readStored(): CampaignProgressSummary {
    if (unwritten) raiseStored(unwritten);
    return unwritten ?? readStore();
  }

  function read(): CampaignProgressSummary {
    if (deps.communityCampaign()) return NOTHING_DONE;
    const progress = deps.profileState()?.progress;
    const ofProfile = summarizeProfileProgress(progress);
    return deps.isSignedIn() && isRecord(progress) ? ofProfile : higher(ofProfile, readStored());
  }

  function totalLevels(): number {
    const worlds = getMapWorlds();
    if (worlds.length === 0) return deps.levelConfigs().length;
    return worlds.reduce((total, world) => total + countOf(world), 0);
  }

  const mayRecord = () => !deps.communityCampaign() && deps.isLegalProgressSession();

  return {
    getMapWorlds,
    read,
    totalLevels,

    maxUnlockedGlobalLevel() {
      const limit = Math.max(1, totalLevels());
      if (deps.unlockAllPreview() && deps.canUseUnlockPreview()) return limit;
      const { maxCompletedGlobalLevel, maxUnlockedGlobalLevel } = read();
      return Math.min(limit, Math.max(1, maxUnlockedGlobalLevel, maxCompletedGlobalLevel + 1));
    },

    worldStartGlobalLevel(worlds, worldId) {
      let start = 1;
      for (const world of worlds) {
        if (world.id === worldId) break;
        start += countOf(world);
      }
      return start;
    },

    worldForGlobalLevel(globalLevel) {
      const target = positive(globalLevel);
      const worlds = getMapWorlds();
      let start = 1;
      for (const world of worlds) {
        const end = start + countOf(world) - 1;
        if (target <= end) return { world, start, end, worlds };
        start = end + 1;
      }
      const first = worlds[0] ?? null;
      return { world: first, start: 1, end: first ? countOf(first) : levelsPerWorld, worlds };
    },

    markCompleted(globalLevel) {
      if (!mayRecord()) return;
      const level = positive(globalLevel);
      const summary = read();
      // A signed-in player's profile knows of the level before this device does.
      const known = Math.min(summary.maxCompletedGlobalLevel, readStored().maxCompletedGlobalLevel);
      if (level <= known) return;
      raiseStored(higher(summary, { maxCompletedGlobalLevel: level, maxUnlockedGlobalLevel: level + 1 }));
    },

    markReached(globalLevel) {
      if (!mayRecord()) return;
      const level = positive(globalLevel);
      const summary = read();
      if (level > summary.maxUnlockedGlobalLevel) raiseStored({ ...summary, maxUnlockedGlobalLevel: level });
    },
  };
}
