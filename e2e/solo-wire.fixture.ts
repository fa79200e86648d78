import './runtime.fixture';
import type { GamePorts } from '../app/scripts/app/ports/game-ports';
import { createSilentMusic } from '../app/scripts/audio/silent-music';
import { communityRunData } from '../app/scripts/community/runs/campaign-run';
import type { BoardCell } from '../app/scripts/game/board/types';
import { SURVIVAL_HAZARD_DEFS } from '../app/scripts/game/survival/survival-hazard-table';
import { blockIdToIndex, HOOK_TYPE, PORTAL_TYPE } from '../app/scripts/rules/block-table';
import { takeOverChance } from '../tools/level-trial/seeded-chance';
import { createTrialClock } from '../tools/level-trial/trial-clock';
import { factsOf, type GameFacts } from './game-facts.fixture';
import { breathe, seatGame } from './seated-game.fixture';

// Runs in the page: whole games of one player, which nobody sees, each on a clock of its own.

const FRAME_MS = 50;
/** Between two presses of a key that answers whatever comes. */
const PRESS_FRAMES = 10;
/** Only a broken game needs so many. */
const MOST_FRAMES = 3000;
/** What is still to come after a game has come by then. */
const AFTERMATH_MS = 3000;

export const LEVEL = 5;
/** Links on the way add far less than a thief takes of it. */
const START_XP = 4000;
const MARKS = ['speed_reduce_1', 'bomb_power_1', 'score_x2_1', 'hook_1'];

interface Seat {
  game: GamePorts;
  clock: ReturnType<typeof createTrialClock>;
  /** What would be heard if the game could sound. */
  music: { track: string | null };
}

function noteMusic() {
  const heard: Seat['music'] = { track: null };
  const choose = (track: string | null) => {
    heard.track = track;
  };
  const engine = {
    ...createSilentMusic(),
    play: choose,
    playForWorld: choose,
    stop: () => choose(null),
    victory: () => choose('victory'),
    defeat: () => choose('defeat'),
  };
  return { heard, engine };
}

async function sitDown(): Promise<Seat> {
  const clock = createTrialClock();
  const { heard, engine } = noteMusic();
  Object.assign(clock.environment, { ZUZeziz: engine });
  const game = await seatGame('ana', clock, FRAME_MS);
  game._languagePreferences.tipsEnabled = false;
  // The boss's scenes go by the window.
  const { startTimeout: setTimeout, cancelTimeout: clearTimeout } = clock.environment;
  Object.assign(game.window, { setTimeout, clearTimeout });
  return { game, clock, music: heard };
}

const seedChance = takeOverChance();

/** The game that is played throughout. */
export let seat: Seat;

export const find = ({ game }: Seat, selector: string) => game.document.querySelector<HTMLElement>(selector);
export const screenOf = (player: Seat) =>
  [...find(player, '#start-screen')!.classList].filter((name) => name.endsWith('-open')).join(' ');
const isMenuShown = (player: Seat) => find(player, '#start-screen')!.style.display !== 'none';
export const pieceFalls = ({ game }: Seat) =>
  game._runMode.running && !game._runMode.paused && game._gameBoard.current !== null;

function press({ game }: Seat, key: string): void {
  const event = () => new KeyboardEvent('keydown', { key, code: key, bubbles: true, cancelable: true });
  // This document stands in no window.
  if (game.document.body.dispatchEvent(event())) game.window.dispatchEvent(event());
}

/** Lets the game's time run until this is so, and answers it. Meanwhile a key may be pressed now and then. */
export async function until<Seen>(
  player: Seat,
  look: () => Seen,
  key?: () => string | false,
): Promise<NonNullable<Seen>> {
  for (let frames = 1; frames < MOST_FRAMES; frames++) {
    const seen = look();
    if (seen) return seen;
    const pressed = frames % PRESS_FRAMES === 0 && key?.();
    if (pressed) press(player, pressed);
    player.clock.frame(FRAME_MS);
    // What waited for a timer goes on through several promises.
    for (let turn = 0; turn < 12; turn++) await null;
    if (frames % PRESS_FRAMES === 0) await breathe();
  }
  throw new Error(`It never comes to this: ${look}. Open: ${screenOf(player)}`);
}

export function pass(player: Seat, ms: number): Promise<boolean> {
  const end = player.clock.now + ms;
  return until(player, () => player.clock.now >= end);
}

/** Passes what waits for a key, but never starts another game from the menu. */
export const untilPieceFalls = (player: Seat) =>
  until(
    player,
    () => pieceFalls(player),
    () => !isMenuShown(player) && 'Enter',
  );

const GARDEN = {
  worldId: 'garden',
  name: 'Garden',
  levels: ['a', 'b', 'c'].map((id) => ({ id, timeMs: 300_000, missions: [{ kind: 'any', count: 8 }] })),
};

const launchGarden = ({ _launchPreparedGameplay: launch }: GamePorts, options = {}) =>
  launch({
    worldRef: GARDEN,
    onlineWorld: { ...GARDEN, isCommunity: true, data: communityRunData([GARDEN]) },
    options,
  });

const STARTS = {
  'the campaign': (game) => game._launchPreparedGameplay({ startLevel: LEVEL }),
  'a practice': (game) => game._launchPreparedGameplay({ startLevel: LEVEL, options: { practice: true } }),
  survival: (game) => game.startSurvivalMode(),
  'the boss': (game) => game._startInferno(),
  "a player's world": (game) => launchGarden(game),
  'a playtest'(game) {
    game._editorMode.playtest = true;
    return launchGarden(game, { editorPlay: true });
  },
} satisfies Record<string, (game: GamePorts) => unknown>;
export type Mode = keyof typeof STARTS;

/** Answers what the player meets. */
export async function start(mode: Mode, player = seat): Promise<GameFacts> {
  if (!isMenuShown(player)) player.game.showStartScreen();
  seedChance(7);
  void STARTS[mode](player.game);
  await untilPieceFalls(player);
  return factsOf(player.game);
}

/** What the player meets in the first game after sitting down. */
const startAfresh = async (mode: Mode) => start(mode, await sitDown());

/** Leaves a mark on everything that a game has. Answers whether time that ran out has brought overtime. */
function play(): boolean {
  const { game } = seat;
  game._levelOvertime.tick(3_600_000);
  game._applyPracticeUpgradeCards(MARKS, { practice: true });
  game._awardItem('earthquake', { silent: true });
  game._addToXP(100);
  game.applyScoreGain(50);
  game.survivalEffects.fallSpeed();
  game.survivalEffects.reverse();
  game.survivalEffects.hallucinations();
  return game._levelOvertime.overtime;
}

function startJackpot(): void {
  const { game } = seat;
  const cascade = game._newCascadeState();
  cascade.jackpotTargets.push({ targetType: blockIdToIndex('circle'), heldLinkScore: 0 });
  game._maybeStartJackpotSequence(cascade, () => game.resumeGameplayIfNotPaused());
}

/** Knocked out, the boss falls to four portals. */
export async function beatBoss(): Promise<void> {
  const { _inferno: boss } = seat.game;
  await until(
    seat,
    () => {
      boss.damage(2000);
      return boss.phase === 'ko';
    },
    () => 'Enter',
  );
  boss.onMatch(4, PORTAL_TYPE, false);
  await until(
    seat,
    () => seat.game._infernoVictoryFlow.active(),
    () => 'Enter',
  );
}

export function winLevel(): void {
  const { game } = seat;
  for (const mission of game._missionState.currentMissions) mission.completed = mission.count;
  game.advanceLevelFromMissions();
}

const WAYS = {
  async quits() {
    seat.game.showPauseMenu();
    (
      await until(seat, () => find(seat, '#pause-overlay.active [data-pause-action="menu-principal"]'))
    ).click();
  },
  /** In the middle of a jackpot. */
  loses() {
    startJackpot();
    seat.game.triggerGameOver();
  },
  wins: () => (seat.game._runMode.inferno ? beatBoss() : winLevel()),
};
export type Way = keyof typeof WAYS;

/** Confirms what comes after the game, until the menu stands again. Answers what the player finds there. */
async function leave(way: Way) {
  const { game } = seat;
  // A game starts no music where it may not sound.
  seat.music.track = "a level's";
  await WAYS[way]();
  // At once: the player may be gone in the next moment.
  const saved = savedModes();
  const jackpot = game._jackpotRuntimeState.round !== null;
  await until(
    seat,
    () => isMenuShown(seat),
    () => 'Enter',
  );
  await pass(seat, AFTERMATH_MS);

  const { running, paused, practice, survival, inferno } = game._runMode;
  const { _gameBoard: board, _cardState: cards, _inventoryState: items } = game;
  const remains = {
    running,
    paused,
    practice,
    survival,
    inferno,
    game: !isMenuShown(seat),
    piece: board.current !== null,
    blocks: board.grid.flat().some(Boolean),
    cards: cards.activeCards.length > 0,
    items: items.visible.length > 0,
    jackpot,
    'a game that friends see': game._socialPresenceActivity() === 'playing',
  };
  return {
    screen: screenOf(seat),
    music: seat.music.track,
    saved,
    savedLater: savedModes(),
    remains: Object.entries(remains).flatMap(([name, isLeft]) => (isLeft ? [name] : [])),
  };
}

const savedGame = (mode = 'campaign') => seat.game.persistentStore.getItem(`qv_solo_save_v1_${mode}`);
const savedModes = () => ['campaign', 'survival'].filter((mode) => savedGame(mode));

/** Wins the level before that of the campaign, deep in overtime. Answers what the player meets in the next. */
async function reachNextLevel(): Promise<GameFacts> {
  const { game } = seat;
  void game._launchPreparedGameplay({ startLevel: LEVEL - 1 });
  await untilPieceFalls(seat);
  play();
  winLevel();
  await until(
    seat,
    () => game._runProgress.level === LEVEL && pieceFalls(seat),
    () => 'Enter',
  );
  return factsOf(game);
}

/** Wins a level while a hook steals. Answers whether it steals before, and under the banner. */
async function winUnderHook(): Promise<boolean[]> {
  const { game } = seat;
  await start('the campaign');
  const put = (row: number, type: number): BoardCell => {
    const cell = { type, obj: game.createBlockGroup(type), gravity: false };
    const { x, y } = game.cellPos(row, 0);
    cell.obj.position.set(x, y, 0);
    game.scene.add(cell.obj);
    game._gameBoard.grid[row][0] = cell;
    return cell;
  };
  put(13, 0);
  const hook = put(12, HOOK_TYPE);
  hook._hookStealCooldownMs = null;
  game.applyScoreGain(500);
  const steals = () => hook._hookStealCycle !== undefined;
  await until(seat, steals);
  const before = steals();
  winLevel();
  await until(seat, () => game._bonusSequence.phase);
  return [before, steals()];
}

/** From the layer behind PLAY. Answers what opens. */
async function chooseMode(key: string): Promise<'saved game' | 'map'> {
  if (!find(seat, '.play-modes-open')) press(seat, '1');
  await pass(seat, 1000);
  press(seat, key);
  return until(seat, () => {
    if (find(seat, '#solo-resume-dialog')) return 'saved game';
    return find(seat, '.campaign-worlds-open') && 'map';
  });
}

const shownItems = () => seat.game.document.querySelectorAll('#items-zone-slots img').length;

/** Leaves a campaign game in the middle of a jackpot, looks into the practice, and goes on with the game. */
async function leaveJackpotAndReturn() {
  const { game } = seat;
  await start('the campaign');
  play();
  const before = await until(seat, () => {
    const record = savedGame();
    return record && JSON.parse(record).state.score === game._runProgress.score && record;
  });
  const items = shownItems();
  startJackpot();
  await WAYS.quits();
  await until(seat, () => isMenuShown(seat));
  const after = savedGame();
  const practice = await chooseMode('4');
  game.showStartScreen();
  const campaign = await chooseMode('2');
  press(seat, 'Enter');
  await until(seat, () => pieceFalls(seat));
  return { before, after, practice, campaign, items: [items, shownItems()] };
}

/** A campaign game stands paused in a forgotten window, and another window saves its own. Answers whether that stays. */
async function keepsNewerGame(points: number): Promise<boolean> {
  const { game } = seat;
  await start('the campaign');
  game.applyScoreGain(points);
  game.showPauseMenu();
  await pass(seat, AFTERMATH_MS);
  const newer = 'Of another window';
  game.persistentStore.setItem('qv_solo_save_v1_campaign', newer);
  await pass(seat, AFTERMATH_MS);
  const isKept = savedGame() === newer;
  game.persistentStore.removeItem('qv_solo_save_v1_campaign');
  return isKept;
}

/** How fast pieces fall at the boss's, at first and a minute later. */
async function fightForAMinute(): Promise<number[]> {
  const { game } = seat;
  await start('the boss');
  const atFirst = game.normalFallCellsPerSecond();
  game._inferno.tick(60);
  return [atFirst, game.normalFallCellsPerSecond()];
}

/** Answers what plays while he introduces himself. */
async function meetBoss(): Promise<string | null> {
  void seat.game._startInferno();
  await until(seat, () => seat.game._infernoIntro.active);
  return seat.music.track;
}

/** Loses right after a blow for which the boss has something to say. Answers whether he says it over the lost game. */
async function loseAfterBlow(health: number): Promise<boolean> {
  const { game } = seat;
  await start('the boss');
  game._inferno.damage(game._inferno.health - health);
  game.triggerGameOver();
  const end = seat.clock.now + AFTERMATH_MS;
  await until(seat, () => game._infernoIntro.active || seat.clock.now >= end);
  return game._infernoIntro.active;
}

/** Wins a designer's playtest and confirms that. The editor has no screen here, and the menu is not to take its place. */
async function winPlaytest(): Promise<'menu' | 'no menu'> {
  await start('a playtest');
  winLevel();
  await until(seat, () => find(seat, '#level-complete-banner.show'));
  const end = seat.clock.now + AFTERMATH_MS;
  return until(
    seat,
    () => {
      if (isMenuShown(seat)) return 'menu';
      return seat.clock.now >= end ? 'no menu' : null;
    },
    () => 'Enter',
  );
}

/** What a player sees of each hazard as it strikes. */
export const STRIKES: Record<string, (game: GamePorts) => unknown> = {
  vs_hidenext: () => find(seat, '.next-hidden'),
  vs_wallup: (game) => game._versusAttackState.wallRise,
  vs_shrinkzone: (game) => game._versusAttackState.shrinkZone,
  vs_piece_rain: (game) => game._versusPieceRain.falling > 0,
  vs_parasite_swarm: (game) => game._versusParasiteSession.entries.length > 0,
  vs_fallspeed: (game) => game._versusAttackState.fallSpeedAttackBonus > 0,
  vs_mess: (game) => game._versusAttackState.mess,
  vs_reverse: (game) => game._versusAttackState.reverseControlsActive,
  vs_board_flip: (game) => game._boardFlipActive(),
  vs_hallucinations: (game) => game._versusHallucinations.active,
  vs_steal_xp: (game) => game._xpState.value < START_XP,
};

/** Drops the piece where it finds room of its own. */
function dropPiece(turn: number): void {
  const { game } = seat;
  const { col } = game._gameBoard.current!;
  const target = (turn * 3) % 7;
  for (let step = Math.abs(target - col); step > 0; step--) {
    if (col < target) game.moveRight();
    else game.moveLeft();
  }
  game.hardDrop();
}

/** Lets each hazard of a survival run strike, one a turn. Answers for how many turns the last one hid the queue. */
async function sufferEachHazard(): Promise<number> {
  const { game } = seat;
  await start('survival');
  // Full experience would ask for a card.
  game._xpState.threshold = Number.POSITIVE_INFINITY;
  // A special piece would mix in, and a skull that comes all the same must not end the run.
  Object.assign(game._runProgress.activeLevelConfig, { specialSpawnChance: 0, specialSpawnPercents: {} });
  game._cardState.skullShieldCount = 1;
  const nextPiece = (last: unknown) =>
    until(seat, () => pieceFalls(seat) && game._gameBoard.current !== last);
  let turn = 0;
  const [hideNext, ...others] = SURVIVAL_HAZARD_DEFS;
  for (const { cardId } of [...others, hideNext]) {
    // Effects that steer or hurry the piece never come together.
    game._versusAttackState.resetFallSpeed();
    game._versusAttackState.resetReverse();
    game._versusHallucinations.clear();
    game._xpState.value = START_XP;
    // On the walls and anvils of the others, a piece may end without a turn.
    if (cardId === hideNext.cardId) game.resetGrid();
    game._survivalHazards.restore({ pendingId: cardId });
    const { current } = game._gameBoard;
    dropPiece(turn++);
    await until(seat, () => STRIKES[cardId](game));
    // A board that still turns would keep the next one off.
    await until(seat, () => !game._boardFlipActive());
    await nextPiece(current);
  }
  let hidden = 0;
  for (; find(seat, '.next-hidden') && hidden < 12; hidden++) {
    const { current } = game._gameBoard;
    dropPiece(turn++);
    await nextPiece(current);
  }
  return hidden;
}

/** The next game starts before the service tells a record's place. Answers whether its name is asked for all the same. */
async function startBeforePlace(): Promise<boolean> {
  const { game } = seat;
  const { fetch } = game.window;
  let tellPlace: (answer: Response) => void;
  game.showStartScreen();
  game._setNetworkAvailable(true);
  game.window.fetch = () => new Promise((resolve) => (tellPlace = resolve));
  const record = { world: 1, level: 1, worldId: 'campaign', cause: 'overflow', durationSeconds: 90 };
  const isAsked = game.checkAndShowHighscore(500, record);
  game.window.fetch = fetch;
  game._setNetworkAvailable(false);
  await start('the campaign');
  tellPlace!(Response.json({ qualifies: true, rank: 1 }));
  return isAsked;
}

export async function open(): Promise<void> {
  // The page's own game would draw its menu, and from the same random numbers.
  window.QuorravelTest.dispose();
  seat = await sitDown();
}

const soloBench = {
  open,
  startAfresh,
  start,
  play,
  leave,
  reachNextLevel,
  winUnderHook,
  leaveJackpotAndReturn,
  keepsNewerGame,
  startBeforePlace,
  fightForAMinute,
  loseAfterBlow,
  meetBoss,
  sufferEachHazard,
  winPlaytest,
};
export type SoloBench = typeof soloBench;

Object.assign(window, { soloBench });
