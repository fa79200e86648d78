/*
 * Turns a challenge into a running game in two steps. `prepare` loads the world ahead of time and
 * keeps one promise per round; `launch` works out world, level and options and hands that promise
 * to the launcher. Keys made of challenge, round and world keep repeated calls from doing the work
 * twice, and a rising `generation` tells older preparations that they are no longer wanted.
 * Community content must be loaded before `launchTarget` can name it, so `launch` waits for it,
 * while shipped art may still be loading when the launcher is called.
 */
import type { CampaignMapWorld } from '../../../campaign/campaign-map-worlds';
import type { DeathmatchWorldRef } from '../../../game/deathmatch/deathmatch-tuning';
import type { GameplayStartOptions } from '../../../game/launch/start-options';
import type { WorldRef } from '../../../game/render/world-asset-resolver';
import type { GameplayLaunchRequest } from '../../../game/stage/gameplay-launcher';
import type { OnlineWorldRun } from '../../../game/stage/world-run-content';
import type { Challenge } from '../../../rules/wire/challenge';
import { isSafeInteger } from '../../stream/wire-values';
import { playerOf } from './match-reading';

/** The countdown stays on screen in place of the loading cover. */
const LOADER_DELAY_MS = 60_000;

export interface VersusWorldLaunchDeps {
  loadCommunityContent(challenge: Challenge): Promise<OnlineWorldRun>;
  deathmatchWorldRef: DeathmatchWorldRef;
  getCampaignWorlds(): readonly CampaignMapWorld[];
  activeChallenge(): Challenge | null | undefined;
  preloadWorldUiAssets(world: WorldRef): unknown;
  prepareWorldUiForDisplay(world: WorldRef): unknown;
  campaignWorldStartGlobalLevel(worlds: readonly CampaignMapWorld[], worldId: number): number;
  closeLobby(): unknown;
  cacheCoopMissionPlayerCards(challenge: Challenge): unknown;
  ownPlayerId(): string | undefined;
  launchPreparedGameplay(request: GameplayLaunchRequest): unknown;
  warn(message: string, error: unknown): void;
}

export interface LaunchTarget {
  world: WorldRef;
  /**
   * Counted across the whole campaign, not within the world; 1 for deathmatch and community
   * content.
   */
  startLevel: number;
  /** Only for community content. */
  onlineWorld?: OnlineWorldRun;
}

/** Readies each round's world while the countdown runs, and launches it exactly once. */
export interface VersusWorldLaunchController {
  /** Null when there is no world to prepare. */
  prepare(challenge: Challenge): Promise<void> | null;
  /** Throws when there is none. */
  launchTarget(challenge: Challenge): LaunchTarget;
  /** Answers what the launcher answered, or false when this round's world was launched before. */
  launch(challenge: Challenge): Promise<unknown>;
  /** Forgets the preparation, and cancels what remains of it. */
  releasePrepared(): void;
  release(): void;
  readonly launchedWorldKey: string;
  readonly preparedWorldKey: string;
}

export function createVersusWorldLaunchController(deps: VersusWorldLaunchDeps): VersusWorldLaunchController {
  let launchedWorldKey = '';
  let preparedWorldKey = '';
  let preparedWorldUi: Promise<void> | null = null;
  // Rises with each new preparation and each release. Work that began under a lower number stops
  // at its next check.
  let generation = 0;
  // Holds one run at most, since it is cleared before each new entry.
  const communityRuns = new Map<string, OnlineWorldRun>();

  // Loading that is under way isn't aborted; it finds itself unwanted after its present step and
  // goes no further. A loaded community run stays until `release`.
  function releasePrepared(): void {
    generation += 1;
    preparedWorldKey = '';
    preparedWorldUi = null;
  }

  // Unlike missing art, missing content can't be played around, so a failure here rejects.
  async function prepareCommunity(challenge: Challenge, isWanted: () => boolean): Promise<void> {
    const run = await deps.loadCommunityContent(challenge);
    // Checked after each wait, because another round or a release may have come meanwhile. A late
    // answer would otherwise replace the newer run.
    if (!isWanted()) return;
    const world = run.data?.worlds[0];
    await deps.preloadWorldUiAssets(world);
    if (!isWanted()) return;
    communityRuns.clear();
    communityRuns.set(challenge.id, run);
    await deps.prepareWorldUiForDisplay(world);
  }

  async function prepareArt(world: WorldRef, isWanted: () => boolean): Promise<void> {
    // A failure is only warned about, so the promise still resolves and the round can start
    // without the prepared art.
    try {
      await deps.preloadWorldUiAssets(world);
      if (isWanted()) await deps.prepareWorldUiForDisplay(world);
    } catch (error) {
      deps.warn('Versus countdown preparation continued with an asset fallback', error);
    }
  }

  function shippedWorld({ match }: Challenge): WorldRef {
    if (match?.world.mode === 'deathmatch') return deps.deathmatchWorldRef;
    return deps.getCampaignWorlds().find(({ id }) => id === match?.world.id);
  }

  function prepare(challenge: Challenge): Promise<void> | null {
    const round = challenge.match?.world;
    // Challenge `c1` in round 2 on world 2 gives `c1:2:2`. A new round on the same world thus
    // counts as a new preparation.
    const key = [challenge.id, round?.round ?? 0, round?.id ?? 0].join(':');
    // Callers for the same round share one promise, whether it is still running or done.
    if (key === preparedWorldKey && preparedWorldUi) return preparedWorldUi;
    const world = challenge.content ? null : shippedWorld(challenge);
    if (!challenge.content && !world) return null;

    preparedWorldKey = key;
    const own = ++generation;
    // Besides being the newest, the preparation must belong to the challenge that is active at
    // that moment.
    const isWanted = () => own === generation && deps.activeChallenge()?.id === challenge.id;
    preparedWorldUi = world ? prepareArt(world, isWanted) : prepareCommunity(challenge, isWanted);
    // A failure is not kept, so that the next snapshot tries again.
    preparedWorldUi.catch(() => own === generation && releasePrepared());
    // The original promise, so the caller still sees a failure; the handler above only watches it
    // from the side.
    return preparedWorldUi;
  }

  function launchTarget(challenge: Challenge): LaunchTarget {
    if (challenge.content) {
      // Filled by `prepareCommunity`, so `prepare` must have finished for this challenge first.
      const run = communityRuns.get(challenge.id);
      if (!run) throw new Error('Cooperative content is not prepared');
      return { world: run.data?.worlds[0], startLevel: 1, onlineWorld: run };
    }
    const round = challenge.match?.world;
    // Mode and id must both fit. Any other id is looked up among the campaign worlds, and throws
    // below if it isn't there.
    if (round?.mode === 'deathmatch' && round.id === 'deathmatch') {
      return { world: deps.deathmatchWorldRef, startLevel: 1 };
    }
    const worlds = deps.getCampaignWorlds();
    const world = worlds.find(({ id }) => id === round?.id);
    // Only a random round picks its level; the others start at the first level of their world.
    const level = round?.mode === 'random' ? round.level : 1;
    if (!world || !isSafeInteger(level) || level < 1 || world.levelCount < 1) {
      throw new Error('Unknown Versus world or level');
    }
    const firstLevel = deps.campaignWorldStartGlobalLevel(worlds, world.id);
    // The level wraps within its world. With a first level of 9 and eight levels, level 8 gives 16
    // and level 9 comes round to 9 again.
    return { world, startLevel: firstLevel + ((level - 1) % world.levelCount) };
  }

  function startOptions(challenge: Challenge): GameplayStartOptions {
    const { id, roster, match } = challenge;
    const coop = challenge.gameMode === 'coop';
    const ownId = deps.ownPlayerId();
    return {
      versus: !coop,
      coop,
      versusContinuation: !coop && (match?.world.round ?? 1) > 1,
      versusChallengeId: id,
      versusRoster: roster,
      // The last level's score may still come in while the world loads.
      get versusScore() {
        const active = deps.activeChallenge();
        // If another challenge has become active, the score comes from the snapshot this launch
        // was given. A missing player or score counts as 0.
        return playerOf(active?.id === id ? active : challenge, ownId)?.score || 0;
      },
      versusSeed: match?.pieceSeed,
      versusRound: match?.world.round,
      versusRules: challenge.rules,
      coopChallengeId: coop ? id : '',
      coopRoster: coop ? roster : undefined,
      coopHostId: coop ? challenge.host.id : '',
      coopSeed: coop ? match?.pieceSeed : undefined,
    };
  }

  async function launch(challenge: Challenge): Promise<unknown> {
    // If the countdown has already prepared the content, this gets the same promise and doesn't
    // load again.
    if (challenge.content) await prepare(challenge);
    deps.closeLobby();
    deps.cacheCoopMissionPlayerCards(challenge);
    const round = challenge.match?.world;
    const key = [challenge.id, round?.round ?? 1, round?.id].join(':');
    // A repeated call has closed the lobby and cached the cards by now, but doesn't start the game
    // anew.
    if (key === launchedWorldKey) return false;
    const { world, ...target } = launchTarget(challenge);
    // Set before the wait, so a second call during the launch answers false. It comes after
    // `launchTarget`, so a target that throws leaves the round free to launch.
    launchedWorldKey = key;
    try {
      return await deps.launchPreparedGameplay({
        worldRef: world,
        ...target,
        preparedUi: prepare(challenge),
        loaderDelayMs: LOADER_DELAY_MS,
        options: startOptions(challenge),
      });
    } catch (error) {
      // Gives the round free for another try, unless a later launch has put its own key here
      // during the wait.
      if (launchedWorldKey === key) launchedWorldKey = '';
      throw error;
    }
  }

  return {
    prepare,
    launchTarget,
    launch,
    releasePrepared,
    release() {
      releasePrepared();
      communityRuns.clear();
      // Without this, the same round could not be launched again after a release.
      launchedWorldKey = '';
    },
    // A getter, because a plain property would keep the value from when the controller was made.
    get launchedWorldKey() {
      return launchedWorldKey;
    },
    get preparedWorldKey() {
      return preparedWorldKey;
    },
  };
}
