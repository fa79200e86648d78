import './runtime.fixture';
import type { GamePorts } from '../app/scripts/app/ports/game-ports';
import { seededRandom } from '../app/scripts/rules/seeded-random';
import type { VersusRules } from '../app/scripts/rules/versus/versus-rules';
import type { Challenge, MatchAction, PlayerCard } from '../app/scripts/rules/wire/challenge';
import type { RuntimeWindow } from '../app/scripts/runtime/runtime-environment-types';
import { createBotHostTransport } from '../app/scripts/versus/bots/host/host-transport';
import { createCanonicalMemoryBotRunner } from '../app/scripts/versus/bots/runtime/memory-runner';
import { createMemoryWindow } from '../app/scripts/versus/bots/runtime/memory-window';
import { settleDeadlines } from '../server/matches/rules/deadlines';
import { actInMatch } from '../server/matches/rules/play';
import type { ChallengeRecord, Moment } from '../server/matches/rules/record';
import { openRoom } from '../server/matches/rules/room';
import { startMatch } from '../server/matches/rules/rounds';
import { MATCH_TIMINGS } from '../server/matches/rules/timings';
import { takeOverChance } from '../tools/level-trial/seeded-chance';
import { createTrialClock } from '../tools/level-trial/trial-clock';

// Runs in the page: bots play a match among themselves, through their real host and by the service's real rules, on a
// clock that goes as fast as the machine can.

/** A little more than a bot's frame, so that every step holds one. */
const STEP_MS = 33.4;
const STEPS_PER_SWEEP = 30;
/** The service ends a match without humans, so it knows the first bot by this name. */
const HUMAN = 'human';
const OWNER = 'owner';

export interface Bout {
  bots: string[];
  rules: Partial<VersusRules>;
  seed: number;
  /** Where the rules let the players choose one. */
  worldId?: number;
}

export interface Arena {
  /** As the bots know it. */
  readonly challenge: Challenge;
  /** Since the match was started. */
  readonly seconds: number;
  gameOf(botId: string): GamePorts;
  /** Until the condition holds, which is asked after every frame; or the time or the match is over. */
  play(until: () => unknown, seconds?: number): Promise<void>;
  close(): void;
}

const page = window as unknown as RuntimeWindow;
const clock = createTrialClock();
const seedChance = takeOverChance();
const hostWindow = createMemoryWindow(page, {
  performance: clock.environment.performance,
  setTimeout: clock.environment.startTimeout,
  clearTimeout: clock.environment.cancelTimeout,
  setInterval: clock.environment.startInterval,
  clearInterval: clock.environment.cancelInterval,
  requestAnimationFrame: clock.environment.requestFrame,
  cancelAnimationFrame: clock.environment.cancelFrame,
  queueMicrotask: queueMicrotask.bind(page),
  fetch: fetch.bind(page),
});
let markup = '';
let course: ChallengeRecord['course'] = [];

/** Lets the page's own tasks run. A timer would wait 4 ms each time. */
const breathe = () =>
  new Promise<unknown>((resolve) => {
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = resolve;
    port2.postMessage(null);
  });

async function takeOverPage(): Promise<void> {
  const { overrides } = await window.runtimeBench.createBotEnvironment();
  markup = overrides.document?.documentElement.outerHTML ?? '';
  course = window.QuorravelTest.game
    .getCampaignJourneyWorlds()
    .filter(({ finalEncounter }) => !finalEncounter)
    .map(({ id, levelCount }) => ({ id: Number(id), levelCount }));
  // The page's own game would draw its menu, and from the same random numbers.
  await window.QuorravelTest.dispose();
  Date.now = () => Math.round(clock.now);
}

const cardOf = (id: string): PlayerCard => ({ id, name: id, avatar: '', elo: 300, piece: 'pawn' });

async function open({ bots, rules, seed, worldId = 1 }: Bout): Promise<Arena> {
  if (!markup) await takeOverPage();
  seedChance(seed * 7919);
  const random = seededRandom(seed * 104_729);
  const moment = (): Moment => ({ now: Date.now(), timings: MATCH_TIMINGS, random });
  const [first, ...guests] = bots;
  const invitation = { id: `match-${seed}`, host: cardOf(HUMAN), guests: guests.map(cardOf), content: null };
  const record = openRoom({ ...invitation, gameMode: 'versus', rules, campaign: course }, Date.now());
  const startedAt = clock.now;
  const games = new Map<string, RuntimeWindow>();
  let challenge = record.challenge;
  let published = '';

  const transport = createBotHostTransport({
    environment: { ...clock.environment, crypto },
    ownerId: () => OWNER,
    createRunner: (botId, emit) =>
      createCanonicalMemoryBotRunner({
        botId,
        emit,
        hostWindow,
        markup,
        address: new URL('?versusBotRunner=1', location.href),
        createRuntime(environment) {
          games.set(botId, environment?.window as RuntimeWindow);
          return window.QuorravelTest.createRuntime(environment);
        },
      }),
    async onAction(botId, action, _, data) {
      await null;
      const report = botId === first ? { action } : { action: `bot_${action}`, targetId: botId };
      act({ ...data, ...report } as MatchAction);
      return challenge;
    },
  });

  function publish(): void {
    const text = JSON.stringify(record.challenge).replaceAll(`"${HUMAN}"`, `"${first}"`);
    if (text === published) return;
    published = text;
    challenge = { ...JSON.parse(text), host: cardOf(OWNER), revision: challenge.revision + 1 };
    transport.update(challenge);
  }

  function act(action: MatchAction): void {
    actInMatch(record, HUMAN, action, moment());
    publish();
  }

  /** What the service does by itself, and what a player is asked between two worlds. */
  function sweep(): void {
    settleDeadlines(record, new Map(), moment());
    publish();
    const { phase, round, completed } = record.challenge.match!.world;
    if (phase === 'selecting') act({ action: 'choose_world', round, worldId: worldId + completed.length });
    if (phase === 'preparing') act({ action: 'ready_world', round });
  }

  startMatch(record, HUMAN, moment());
  publish();
  // Loading takes real time, which is not to count as the match's.
  const isBooting = () =>
    Object.values(transport.diagnostics().runners).some(({ runtime }) => runtime?.state === 'starting');
  while (isBooting()) {
    clock.frame(1);
    await breathe();
  }

  let steps = 0;
  return {
    get challenge() {
      return challenge;
    },
    get seconds() {
      return (clock.now - startedAt) / 1000;
    },
    gameOf: (botId) => games.get(botId)!.QuorravelTest.game,
    async play(until, seconds = Infinity) {
      const end = clock.now + seconds * 1000;
      while (challenge.state === 'started' && clock.now < end && !until()) {
        if (steps++ % STEPS_PER_SWEEP === 0) sweep();
        clock.frame(STEP_MS);
        await breathe();
      }
    },
    close: transport.close,
  };
}

const botArena = { open };
export type BotArena = typeof botArena;

Object.assign(window, { botArena });
