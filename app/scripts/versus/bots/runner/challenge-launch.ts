/*
 * Turns challenge snapshots into a bot's identity, its views and the timed launch of its worlds.
 * `handle` ignores a snapshot without a match, a seat or a profile for the bot; otherwise it
 * refreshes the game and then stops the bot, prepares a world or arms a timer for one. The key of
 * the launched world keeps repeated snapshots from starting it twice, and a generation counter
 * tells a launch that ends late whether it was cancelled meanwhile.
 */
import type { VersusBot, VersusBotLevel } from '../../../rules/versus/versus-bots';
import type { Challenge } from '../../../rules/wire/challenge';
import type { RuntimeEnvironment, TimerHandle } from '../../../runtime/runtime-environment-types';

const BOOT_CHECK_MS = 25;

export interface BotChallengeLaunchDeps extends Pick<RuntimeEnvironment, 'startTimeout' | 'cancelTimeout'> {
  profileForBot(id: string): VersusBot | null;
  /** Puts the bot in the signed-in player's place. */
  setIdentity(profile: VersusBot): void;
  setSkill(level: VersusBotLevel): unknown;
  setActiveChallenge(challenge: Challenge): void;
  renderOpponents(challenge: Challenge): unknown;
  syncLevelAdvance(challenge: Challenge): unknown;
  /** The bot's game is still loading what a world needs. */
  isBooting(): boolean;
  prepareWorldUi(challenge: Challenge): unknown;
  launchWorld(challenge: Challenge): Promise<unknown>;
  setBotMode(active: boolean): unknown;
  reportError(text: string, error: unknown): void;
  now?(): number;
}

/** Starts each world of the match in a bot's game, at the moment at which it starts for everybody. */
export interface BotChallengeLaunch {
  handle(challenge: Challenge, serverNow?: number, botId?: string): void;
  /** A launch that is under way goes on, but the bot won't play it. */
  cancel(): void;
}

export function createBotChallengeLaunch(deps: BotChallengeLaunchDeps): BotChallengeLaunch {
  const { now = Date.now } = deps;
  let timer: TimerHandle | null = null;
  /** The world that is launched, or about to be. */
  let launchedKey = '';
  let generation = 0;

  function cancel(): void {
    generation += 1;
    deps.cancelTimeout(timer);
    timer = null;
    launchedKey = '';
  }

  async function launch(challenge: Challenge): Promise<void> {
    const own = generation;
    try {
      await deps.launchWorld(challenge);
      if (own === generation) deps.setBotMode(true);
    } catch (error) {
      deps.reportError('Bot Versus world launch failed', error);
      // Without its key the world counts as not launched, so the next `playing` snapshot tries
      // again. After a cancel the key may belong to a newer world and stays.
      if (own === generation) launchedKey = '';
    }
  }

  function launchIn(delayMs: number, challenge: Challenge): void {
    // While the game boots, the check repeats every 25 ms. Each new handle replaces `timer`, so
    // `cancel` reaches the one that is pending.
    timer = deps.startTimeout(() => {
      if (deps.isBooting()) launchIn(BOOT_CHECK_MS, challenge);
      else void launch(challenge);
    }, delayMs);
  }

  return {
    cancel,
    handle(challenge, serverNow = now(), botId = '') {
      const player = challenge.match?.players.find(({ id }) => id === botId);
      const profile = deps.profileForBot(botId);
      if (!challenge.match || !player || !profile) return;
      deps.setIdentity(profile);
      deps.setSkill(profile.level);
      deps.setActiveChallenge(challenge);
      deps.renderOpponents(challenge);
      deps.syncLevelAdvance(challenge);

      if (challenge.state === 'finished' || player.status !== 'alive') {
        cancel();
        deps.setBotMode(false);
        return;
      }
      const { world } = challenge.match;
      // The round is part of the key, so the same world played in a later round is launched again.
      const key = [challenge.id, world.round, world.id].join(':');
      if (world.phase === 'preparing') {
        if (launchedKey && launchedKey !== key) cancel();
        deps.prepareWorldUi(challenge);
      } else if (world.phase === 'playing' && key !== launchedKey) {
        cancel();
        launchedKey = key;
        // With `launchAt` 10000 and `serverNow` 9400 the world starts in 600 ms; at 10200 the
        // difference is -200, and it starts with no delay.
        launchIn(Math.max(0, (challenge.launchAt ?? now()) - serverNow), challenge);
      }
    },
  };
}
