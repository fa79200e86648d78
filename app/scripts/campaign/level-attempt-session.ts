/*
 * Works out which level an attempt belongs to and what its end may change. When a level finishes,
 * the multiplayer award is checked first, then progress is recorded, and then come the
 * achievements and the statistics post. Two separate gates decide what counts: one for solo
 * campaign progress, one for matches with others. The session keeps no state of its own; it asks
 * its deps afresh each time, so the order of the steps matters when one of them changes what a
 * later one reads.
 */
import type { ActiveLevelConfig } from '../game/launch/types';
import type { OnlineWorldRun } from '../game/stage/world-run-content';
import type { ProgressEventName, ProgressInfo } from '../rules/profile-progress';
import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';
import type { CampaignData, LevelEntry, WorldEntry } from './campaign-data-types';
import { completedCampaignWorld } from './world-achievements';

/** What kind of game runs, and what it may count for. */
export interface AttemptFlags {
  versus: boolean;
  coop: boolean;
  inferno: boolean;
  survival: boolean;
  practice: boolean;
  /** Nobody plays: the game shows itself. */
  demo: boolean;
  /** A level is being tried out from the editor. */
  editorPlay: boolean;
  /** What the start of the game decided. */
  progressEligible: boolean;
  admin: boolean;
  trailerCapture: boolean;
  videoRecording: boolean;
  testingLevelSkip: boolean;
  botRunner: boolean;
}

/** The online match that has started, as far as its awards go. */
export interface ActiveChallenge {
  state?: string;
  gameMode?: string;
  rules?: { missionsMode?: string };
  match?: {
    world?: { mode?: string };
    players?: readonly { id?: unknown; status?: string }[];
  };
}

/** The editor's own view of what is being tried out. */
export interface EditorAttempt {
  /** The editor is open on the official campaign. */
  campaign: boolean;
  playContext: { worldId?: unknown; levelId?: unknown } | null | undefined;
  currentWorld: WorldEntry | null | undefined;
}

export interface LevelAttemptSessionDeps {
  /** The official campaign, whatever is being played. */
  campaignData(): CampaignData | null;
  editor(): EditorAttempt;
  activeLevelConfig(): ActiveLevelConfig;
  /** The run's level, from 1. */
  runLevel(): number;
  onlineWorld(): OnlineWorldRun | null;
  /** Absent for a guest. */
  playerId(): string | undefined;
  challenge(): ActiveChallenge | null | undefined;
  /** The world and level that a completion counts for. */
  completionConfig(): { world?: unknown; level?: unknown };
  flags(): AttemptFlags;
  sameLevelId(a: unknown, b: unknown): boolean;
  levelsPerWorld: number;
  levelFallbackName(levelNumber: number): string;
  gameplayMode(): string | null;
  recordProgress(event: ProgressEventName, options: { completed: boolean }): unknown;
  markCampaignLevelCompleted(globalLevel: number): void;
  awardAchievement(id: string): void;
  fetch: RuntimeEnvironment['fetch'];
  statsApi: string;
}

export interface LevelKeyOptions {
  includeEditor?: boolean;
  includePractice?: boolean;
}

/** Gives every attempt at a level its key, and tells everyone concerned how it ended. */
export interface LevelAttemptSession {
  campaignGlobalLevelForEditor(world: WorldEntry, levelId: unknown): number;
  /** Null when no level is being tried out, or when it isn't stored yet. */
  editorLevelKey(): string | null;
  /** Null for what no statistics are kept of. */
  currentLevelKey(options?: LevelKeyOptions): string | null;
  /** Whether the game may change the player's campaign progress. The boss encounter passes. */
  isLegalCampaignProgressSession(): boolean;
  currentUserProgressInfo(): ProgressInfo | null;
  reportLevelFinished(completed: boolean): void;
}

const campaignLevelKey = (globalLevel: number): string => `campaign:g${globalLevel}`;

const isNumber = (value: unknown): value is number => typeof value === 'number' && Number.isFinite(value);

/**
 * An empty or zero worldId falls through to id.
 */
const worldIdOf = (world: WorldEntry): unknown => world.worldId || world.id;

/** Null unless all three are there: a key must name one level. */
function userLevelKey(world: WorldEntry, worldId: unknown, levelId: unknown): string | null {
  // A level id of 0 is valid and gives a key such as user:u1:7:0, which is why it isn't tested for
  // truth like the user and world ids.
  const isWhole = world.userId && worldId && levelId !== undefined && levelId !== null && levelId !== '';
  return isWhole ? `user:${world.userId}:${worldId}:${levelId}` : null;
}

function levelOfOnlineWorld(data: CampaignData | null | undefined, runLevel: number): string | null {
  // Walks the worlds, taking off each one's length. With worlds of 3 and 5 levels, run level 5
  // starts as index 4, becomes 1 after the first world and picks the second level of the second.
  // Run levels below 1 count as 1; one past the last level gives null.
  let index = Math.max(1, runLevel) - 1;
  for (const world of data?.worlds ?? []) {
    const levels = world.levels ?? [];
    if (index < levels.length) return userLevelKey(world, world.worldId, levels[index]?.id);
    index -= levels.length;
  }
  return null;
}

export function createLevelAttemptSession(deps: LevelAttemptSessionDeps): LevelAttemptSession {
  const { levelsPerWorld } = deps;

  const officialWorlds = (): WorldEntry[] => deps.campaignData()?.worlds ?? [];

  function isLegalCampaignProgressSession(): boolean {
    const flags = deps.flags();
    const isBarred =
      flags.versus ||
      flags.coop ||
      flags.admin ||
      flags.demo ||
      flags.trailerCapture ||
      flags.videoRecording ||
      flags.editorPlay ||
      flags.practice ||
      flags.testingLevelSkip;
    // Eligibility from the start of the game isn't enough: a single barring flag, or a loaded
    // online world, overrules it. Inferno isn't among the flags, which is how the boss encounter
    // passes.
    return flags.progressEligible && !isBarred && !deps.onlineWorld();
  }

  function campaignGlobalLevelForEditor(world: WorldEntry, levelId: unknown): number {
    // The index of the level within its world, from 0. An unknown id or a missing list gives 0,
    // the world's first level.
    const place = (levels: readonly LevelEntry[] | undefined) =>
      Math.max(0, levels?.findIndex((level) => deps.sameLevelId(level.id, levelId)) ?? 0);
    const id = worldIdOf(world);
    const worldNumber = world._campaignWorldNum;

    // Adds up the real lengths of the worlds before the match. If the first world has 8 levels,
    // the second starts at 9, and its level at index 2 is global level 11. A world without a level
    // list counts as levelsPerWorld.
    let firstLevel = 1;
    for (const [index, official] of officialWorlds().entries()) {
      const hasSameId = Boolean(id) && String(worldIdOf(official)) === String(id);
      // Either the id or the campaign number is enough for a match. Ids are compared as strings,
      // so 3 and '3' agree.
      if (hasSameId || worldNumber === index + 1) return firstLevel + place(official.levels);
      firstLevel += official.levels?.length ?? levelsPerWorld;
    }
    // No official world matched, so equal world lengths are assumed: world 3 at index 4, with 10
    // levels per world, gives 20 + 4 + 1 = 25.
    if (isNumber(worldNumber)) return (worldNumber - 1) * levelsPerWorld + place(world.levels) + 1;
    return deps.activeLevelConfig()?.globalLevel || deps.runLevel();
  }

  function editorLevelKey(): string | null {
    const { campaign, playContext, currentWorld: world } = deps.editor();
    if (!playContext || !world) return null;
    const { levelId } = playContext;
    // Campaign levels share the campaign:g keys of ordinary play, while other worlds get a key
    // under their author.
    if (campaign || world.userId === 'campaign' || isNumber(world._campaignWorldNum)) {
      return campaignLevelKey(campaignGlobalLevelForEditor(world, levelId));
    }
    return userLevelKey(world, worldIdOf(world) || playContext.worldId, levelId);
  }

  function currentLevelKey({ includeEditor = false, includePractice = false }: LevelKeyOptions = {}) {
    const { versus, survival, practice, editorPlay } = deps.flags();
    // includePractice lifts the bar for practice only; versus and survival give null whatever the
    // options.
    if (versus || survival || (practice && !includePractice)) return null;
    if (editorPlay) return includeEditor ? editorLevelKey() : null;
    const onlineWorld = deps.onlineWorld();
    if (onlineWorld) return levelOfOnlineWorld(onlineWorld.data, deps.runLevel());
    return campaignLevelKey(deps.activeLevelConfig().globalLevel);
  }

  function currentUserProgressInfo(): ProgressInfo | null {
    // Progress uses the same campaign:g key as currentLevelKey, but only where the solo gate is
    // open; otherwise callers get null.
    if (!isLegalCampaignProgressSession()) return null;
    const { world, worldKey, worldName, globalLevel, level, levelTitle } = deps.activeLevelConfig();
    return {
      type: 'campaign',
      worldKey: `campaign:w${world}`,
      levelKey: campaignLevelKey(globalLevel),
      worldId: worldKey || String(world),
      worldNumber: Number(world),
      globalLevel,
      levelNumber: level,
      worldName: worldName || '',
      levelName: levelTitle || deps.levelFallbackName(level || deps.runLevel()),
      mode: deps.gameplayMode(),
    };
  }

  /** The mode in which the player has just helped to finish a world with others, if the match counts. */
  function multiplayerMode(): 'coop' | 'versus' | null {
    const flags = deps.flags();
    const isBarred =
      flags.practice ||
      flags.editorPlay ||
      flags.admin ||
      flags.demo ||
      flags.botRunner ||
      flags.survival ||
      flags.inferno ||
      flags.trailerCapture ||
      flags.videoRecording ||
      flags.testingLevelSkip;
    // Equal flags mean neither mode or both at once, and neither case names a single mode to
    // award.
    if (flags.coop === flags.versus || isBarred || deps.onlineWorld()) return null;

    const mode = flags.coop ? 'coop' : 'versus';
    const challenge = deps.challenge();
    // The challenge must have started in the mode the run is in, so one left in another state or
    // mode earns nothing.
    if (challenge?.state !== 'started' || challenge.gameMode !== mode) return null;
    if (mode === 'versus' && challenge.rules?.missionsMode !== 'campaign') return null;
    const worldMode = challenge.match?.world?.mode;
    if (worldMode === 'random' || worldMode === 'deathmatch') return null;

    const playerId = deps.playerId();
    if (!playerId || playerId.startsWith('bot:')) return null;
    // Only a player still alive in the match gets the award. Ids are turned into strings first,
    // since the match may hold them in another type.
    const isAlive = challenge.match?.players?.some(
      ({ id, status }) => String(id) === playerId && status === 'alive',
    );
    return isAlive ? mode : null;
  }

  function awardMultiplayerWorld(): void {
    const mode = multiplayerMode();
    if (!mode) return;
    // Uses completionConfig, not the active level, because in versus the board shown may differ
    // from the level that counts.
    const award = completedCampaignWorld(deps.completionConfig(), officialWorlds(), levelsPerWorld, mode);
    if (award) deps.awardAchievement(award);
  }

  function rewardCompletion(): void {
    const config = deps.activeLevelConfig();
    deps.markCampaignLevelCompleted(config.globalLevel);
    deps.awardAchievement('FIRST_LEVEL');
    const worldAward = completedCampaignWorld(config, officialWorlds(), levelsPerWorld);
    if (worldAward) deps.awardAchievement(worldAward);
  }

  async function postFinish(levelKey: string, completed: boolean): Promise<void> {
    // Failures end here, so the caller can leave the promise unawaited without an unhandled
    // rejection.
    try {
      await deps.fetch(deps.statsApi, {
        method: 'POST',
        headers: { 'Content-Type': 'application/json' },
        body: JSON.stringify({ levelKey, event: 'finished', completed }),
      });
    } catch {
      // One attempt less in the statistics.
    }
  }

  return {
    campaignGlobalLevelForEditor,
    editorLevelKey,
    currentLevelKey,
    isLegalCampaignProgressSession,
    currentUserProgressInfo,

    reportLevelFinished(completed) {
      // First, while the level that was played is still the one in force.
      if (completed) awardMultiplayerWorld();
      const { practice, versus, coop, demo } = deps.flags();
      // Practice and multiplayer stop here: they record no progress and send no statistics, and
      // the multiplayer award is already settled above.
      if (practice || versus || coop) return;
      // Failed attempts are recorded too, with completed set to false.
      if (!demo) deps.recordProgress('finished', { completed });

      const key = currentLevelKey();
      const isLegal = isLegalCampaignProgressSession();
      // A level tried out from the editor has no key here, as includeEditor isn't passed. Keys
      // beginning with user: pass without the campaign gate, which is closed whenever an online
      // world is loaded.
      if (!key || demo || (key.startsWith('campaign:') && !isLegal)) return;

      const onlineWorld = deps.onlineWorld();
      const author = onlineWorld?.data?.worlds?.[0]?.userId;
      // Depends on who made the world, not on success: a failed attempt earns it too. The first
      // world's author stands for the whole set, and an unknown author counts as someone else.
      if (onlineWorld && (!author || author !== deps.playerId())) deps.awardAchievement('ONLINE_WORLD');
      if (completed && isLegal) rewardCompletion();
      void postFinish(key, completed);
    },
  };
}
