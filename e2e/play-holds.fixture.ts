import type { GamePorts } from '../app/scripts/app/ports/game-ports';
import type { GameplayStartOptions } from '../app/scripts/game/launch/start-options';
import { blockIdToIndex } from '../app/scripts/rules/block-table';
import { quiet } from '../tools/level-trial/quiet';
import { takeOverChance } from '../tools/level-trial/seeded-chance';
import { createTrialClock } from '../tools/level-trial/trial-clock';
import { pass as passInMatch, startMatch } from './attack-wire.fixture';
import { breathe, seatGame } from './seated-game.fixture';

// Runs in the page: whole games that nobody sees, in which two things that hold play meet.

const FRAME_MS = 100;
const LEVEL = 5;
/** Longer than the boss needs to speak up. */
const OPENING_MS = 800;
/** Longer than anything takes to close, and play to go on. */
const PATIENCE_MS = 12_000;

interface Hold {
  /** By the game's own operation. */
  open(game: GamePorts): unknown;
  isOpen(game: GamePorts): boolean;
  /** Asked again in every frame until it is closed; what closes by itself is only waited for. */
  close?(game: GamePorts): unknown;
}

const canvasOf = ({ document }: GamePorts) => document.getElementById('game-canvas') as HTMLCanvasElement;

const HOLDS = {
  'a choice of cards': {
    open: (game) => game._addToXP(game._xpState.threshold),
    isOpen: ({ _xpState: xp }) => xp.dialogOpen || xp.dialogClosing,
    close: (game) => game._closeExperienceDialog(),
  },
  'the pause menu': {
    open: (game) => game.showPauseMenu(),
    isOpen: (game) => game._runMode.paused,
    close: (game) => game.hidePauseMenu(),
  },
  'a hint': {
    open(game) {
      game._languagePreferences.tipsEnabled = true;
      game._showSpecialIntro(blockIdToIndex('bomb'), { force: true });
      game._languagePreferences.tipsEnabled = false;
    },
    isOpen: (game) => game._specialIntroSession.active,
    close: (game) => game._closeSpecialIntro(),
  },
  "the boss's story": {
    open: (game) => game._inferno.damage(game._inferno.health - 4000),
    isOpen: (game) => game._infernoIntro.active,
    close: (game) => game._infernoIntro.advance(),
  },
  'a jackpot': {
    open(game) {
      const cascade = game._newCascadeState(0);
      cascade.jackpotTargets.push(blockIdToIndex('circle'));
      game._maybeStartJackpotSequence(cascade, () => game.resumeGameplayIfNotPaused());
    },
    isOpen: ({ _jackpotRuntimeState: jackpot }) => Boolean(jackpot.round ?? jackpot.sequence),
    close: (game) => game._jackpotStopNextReel(null, true),
  },
  'the countdown': {
    open: (game) => startSolo(game, { skipIntro: false, creatorHint: '' }),
    isOpen: (game) => Boolean(game.document.querySelector('.li-pause-hint.visible')),
  },
  'a lost picture': {
    open(game) {
      // A headless game keeps no watch over a canvas that it never draws on.
      game._webglRecovery.bind(canvasOf(game));
      canvasOf(game).dispatchEvent(new Event('webglcontextlost'));
    },
    isOpen: (game) => game._webglRecovery.lost,
    close: (game) => canvasOf(game).dispatchEvent(new Event('webglcontextrestored')),
  },
  "a match's room": {
    open: (game) => game._challengePauseSession.setRoomActive(true),
    isOpen: (game) => game._challengePauseSession.isRoomActive(),
    close: (game) => game._challengePauseSession.setRoomActive(false),
  },
  'a player who is away': {
    open(game) {
      away.add(game);
      game._appFocusSession.loseFocus();
    },
    isOpen: (game) => away.has(game) || game._runMode.paused,
    close(game) {
      away.delete(game);
      game._appFocusSession.gainFocus();
      if (game._runMode.paused) game.hidePauseMenu();
    },
  },
  'a board exchange': {
    open: (game) => game._versusBoardExchangeSession.startSender('exchange'),
    isOpen: (game) => game._versusBoardExchangeSession.state() !== null,
    // The rival answers with a board like the player's own.
    close: (game) =>
      game._versusBoardExchangeSession.completeSender('exchange', game._versusBoardExchangeBoard.capture()),
  },
  'a teleport': {
    open: (game) => game._versusWorldShift.teleport(),
    isOpen: (game) => game._versusWorldShift.state()?.phase === 'transition',
  },
  'one level back': {
    open: (game) => game._versusWorldShift.back(),
    isOpen: (game) => game._versusWorldShift.state()?.phase === 'transition',
  },
  'a turn of the board': {
    open: (game) => game._requestBoardFlip(),
    isOpen: (game) => game._boardFlipActive(),
  },
  'moving columns': {
    open(game) {
      const { shrinkZoneLevelGeneration: levelGeneration } = game._versusAttackState;
      game._versusAttackSession.shrinkZoneQueue.push({ id: 'columns', levelGeneration });
    },
    isOpen: (game) => Boolean(game._versusAttackState.shrinkZone),
  },
} satisfies Record<string, Hold>;

export type HoldName = keyof typeof HOLDS;

export interface Meeting {
  first: HoldName;
  second: HoldName;
  closedFirst: HoldName;
}

export interface MeetingReport {
  /** Everything that was seen open. */
  opened: HoldName[];
  /** What was open while the piece fell. */
  fellUnder: HoldName[];
  /** What already lay over the game when a choice of cards opened, and so kept it from the player's eyes. */
  hidChoice: HoldName[];
  /** Whether play went on once all was closed. */
  goesOn: boolean;
}

const away = new Set<GamePorts>();
const clock = createTrialClock();
const seedChance = takeOverChance();
let solo: GamePorts | undefined;

function startSolo(game: GamePorts, options: GameplayStartOptions = {}): void {
  game.hideStartScreen();
  const level = options.inferno ? game.campaignTotalLevels() + 1 : LEVEL;
  game.startGame(null, level, { skipIntro: true, silentAudio: true, ...options });
}

async function passAlone(ms: number): Promise<void> {
  for (const end = clock.now + ms; clock.now < end; ) {
    clock.frame(FRAME_MS);
    for (let turn = 0; turn < 12; turn++) await null;
  }
}

interface Table {
  game: GamePorts;
  pass(ms: number): Promise<void>;
}

async function seatAlone(inferno: boolean): Promise<Table> {
  if (!solo) {
    solo = await seatGame('ana', clock, FRAME_MS);
    solo.window.QuorravelVersusLobby = { challenges: quiet({}) };
    solo._languagePreferences.tipsEnabled = false;
    // The boss speaks by the window's own clock.
    const { startTimeout, cancelTimeout, startInterval, cancelInterval, performance } = clock.environment;
    Object.assign(solo.window, { setTimeout: startTimeout, clearTimeout: cancelTimeout, performance });
    Object.assign(solo.window, { setInterval: startInterval, clearInterval: cancelInterval });
  }
  const game = solo;
  seedChance(7);
  // A game that has gone on after the last meeting serves for the next.
  if (!game._runMode.running || inferno || game._runMode.inferno) {
    game.showStartScreen();
    startSolo(game, { inferno });
  } else {
    game.clearCurrent();
    game.resetGrid();
    game._gameplayTiming.timeLeftMs = 90_000;
    game.spawnBlock();
  }
  for (let waits = 0; !game._runMode.running || !game._gameBoard.current; waits++) {
    if (waits > 50) throw new Error('The game does not start');
    await passAlone(FRAME_MS);
  }
  return { game, pass: passAlone };
}

async function seatInMatch(): Promise<Table> {
  const [{ game }] = await startMatch('campaign');
  return { game, pass: passInMatch };
}

const COVERS: readonly HoldName[] = [
  'the pause menu',
  'a hint',
  "the boss's story",
  'a jackpot',
  'a lost picture',
];
const OF_A_MATCH: readonly HoldName[] = [
  'a board exchange',
  'a teleport',
  'one level back',
  'moving columns',
];

/** Both come at the same moment; then one is closed after the other. */
async function meet({ first, second, closedFirst }: Meeting): Promise<MeetingReport> {
  const both = [first, second];
  const { game, pass } = both.some((name) => OF_A_MATCH.includes(name))
    ? await seatInMatch()
    : await seatAlone(both.includes("the boss's story"));
  await breathe();
  const opened = new Set<HoldName>();
  const fellUnder = new Set<HoldName>();
  const hidChoice = new Set<HoldName>();
  const age = () => game._gameBoard.current?.spawnAge ?? 0;

  const openNow = () => both.filter((name) => HOLDS[name].isOpen(game));
  async function frame(): Promise<void> {
    const before = openNow();
    for (const name of before) opened.add(name);
    const piece = game._gameBoard.current;
    const ageBefore = age();
    await pass(FRAME_MS);
    if (openNow().includes('a choice of cards') && !before.includes('a choice of cards'))
      for (const name of before) if (COVERS.includes(name)) hidChoice.add(name);
    if (game._gameBoard.current !== piece || age() === ageBefore) return;
    for (const name of openNow()) if (before.includes(name)) fellUnder.add(name);
  }
  async function watch(ms: number): Promise<void> {
    for (let passed = 0; passed < ms; passed += FRAME_MS) await frame();
  }

  async function until(isDone: () => boolean, step = () => {}): Promise<void> {
    for (let passed = 0; !isDone() && passed < PATIENCE_MS; passed += FRAME_MS) {
      step();
      await frame();
    }
  }
  async function close(name: HoldName): Promise<void> {
    const hold: Hold = HOLDS[name];
    await until(
      () => !hold.isOpen(game),
      () => hold.close?.(game),
    );
  }

  for (const name of both) HOLDS[name].open(game);
  await watch(OPENING_MS);
  const closedLast = first === closedFirst ? second : first;
  await close(closedFirst);
  await watch(OPENING_MS);
  await close(closedLast);
  // One that waited for the other comes now.
  for (const name of both) {
    await until(() => opened.has(name) || HOLDS[name].isOpen(game));
    await close(name);
  }

  let goesOn = false;
  for (let passed = 0; !goesOn && passed < PATIENCE_MS; passed += FRAME_MS) {
    const before = age();
    await frame();
    goesOn = openNow().length === 0 && game._runMode.running && age() > before;
  }
  return { opened: [...opened].sort(), fellUnder: [...fellUnder].sort(), hidChoice: [...hidChoice], goesOn };
}

export type MeetHolds = typeof meet;

/** When Left goes down. What it answers, it closes. */
export type Press = 'before' | 'meanwhile' | 'as an answer' | 'before, and up meanwhile';

function turnKey({ window, document }: GamePorts, type: 'keydown' | 'keyup'): void {
  const event = new KeyboardEvent(type, {
    key: 'ArrowLeft',
    code: 'ArrowLeft',
    bubbles: true,
    cancelable: true,
  });
  // This document stands in no window.
  if (window.dispatchEvent(event)) document.body.dispatchEvent(event);
}

/** Left is held while something holds play. Answers whether it takes the piece to the wall once play goes on. */
async function steer(name: HoldName, press: Press): Promise<boolean> {
  const { game, pass } = OF_A_MATCH.includes(name)
    ? await seatInMatch()
    : await seatAlone(name === "the boss's story");
  const hold: Hold = HOLDS[name];
  // A game that nobody sees follows no keyboard by itself.
  game._gameplayKeyboardHolds.bind();
  await breathe();
  if (press.startsWith('before')) turnKey(game, 'keydown');
  hold.open(game);
  for (let passed = 0; !hold.isOpen(game); passed += FRAME_MS) {
    if (passed > PATIENCE_MS) throw new Error(`It never comes to ${name}`);
    await pass(FRAME_MS);
  }
  await pass(FRAME_MS);
  if (press === 'meanwhile') turnKey(game, 'keydown');
  if (press === 'before, and up meanwhile') turnKey(game, 'keyup');
  for (let passed = 0; hold.isOpen(game) && passed < PATIENCE_MS; passed += FRAME_MS) {
    if (press === 'as an answer') {
      turnKey(game, 'keyup');
      turnKey(game, 'keydown');
    } else hold.close?.(game);
    await pass(FRAME_MS);
  }
  for (let passed = 0; !(game._runMode.running && game._gameBoard.current); passed += FRAME_MS) {
    if (passed > PATIENCE_MS) throw new Error(`No play after ${name}`);
    await pass(FRAME_MS);
  }
  // The old one may have come to the wall before.
  game.clearCurrent();
  game.spawnBlock();
  await pass(1000);
  const isAtWall = game._gameBoard.current?.col === 0;
  turnKey(game, 'keyup');
  game._gameplayKeyboardHolds.release();
  return isAtWall;
}

export type SteerThroughHold = typeof steer;

Object.assign(window, { meetHolds: meet, steerThroughHold: steer });
