import './runtime.fixture';
import type { GamePorts } from '../app/scripts/app/ports/game-ports';
import { BLACK_HOLE_INTERVAL_MS } from '../app/scripts/game/blocks/black-hole/bounds';
import type { Grid } from '../app/scripts/game/board/types';
import type { CoopPacket } from '../app/scripts/game/coop/wire/packets';
import type { PlainItemKind } from '../app/scripts/inventory/types';
import { BLACK_HOLE_BLOCK_TYPE, blockIdToIndex } from '../app/scripts/rules/block-table';
import { seededRandom } from '../app/scripts/rules/seeded-random';
import { quiet } from '../tools/level-trial/quiet';
import { takeOverChance } from '../tools/level-trial/seeded-chance';
import { createTrialClock } from '../tools/level-trial/trial-clock';
import { TRIAL_PLAYERS } from '../tools/level-trial/trial-player';
import { drawBoard, drawBoards, drawCell, isAtRest } from '../tools/level-trial/trial-watch';
import { factsOf } from './game-facts.fixture';
import { breathe, seatGame } from './seated-game.fixture';

// Runs in the page: two whole games that nobody sees play co-op, on a clock of their own and a wire between them.

const IDS = ['ana', 'ben'];
const FRAME_MS = 34;
/** The wire keeps the order, as the match's stream does. */
const DELAY_MS = { least: 20, spread: 120 };
const DOUBLED = 0.3;
/** So long both boards must have stood still. */
const REST_MS = 600;
/** After so many pieces the players wait for a rest; between, their landings cross. */
const PIECES_BETWEEN_RESTS = 4;
const PIECES_BETWEEN_ITEMS = 7;
const MOVE_MS = 100;
const STUCK_MS = 60_000;
/** More than any test asks for. */
const ENOUGH_RESTS = 5;
/** Longer than a death is announced, and than a choice takes. */
const AFTER_DEATH_MS = 8000;

export interface WireGame {
  level: number;
  /** Ben's place is taken by somebody whose game has never been played. */
  withNewcomer?: boolean;
  seed: number;
  /** Of both players together: then one of them wins the level. Without it, the game ends by itself. */
  pieces?: number;
  /** Given to the players in turn soon after the start, and used while the pieces fall. */
  item?: PlainItemKind;
  /** Nobody gets a card, so both gain the same experience. */
  withoutCards?: boolean;
  /** As most screens show a game, not as a slow computer does. */
  at60Frames?: boolean;
}

export interface WireReport {
  end: 'advanced' | 'completed' | 'lost' | 'parted' | 'miscounted' | 'stuck';
  rests: number;
  /** What each player met as the first pieces fell. */
  starts: object[];
  /** Of each player. */
  itemsUsed: number[];
  /** The hands that each player saw when a card was taken, with a `*` after a reroll. */
  hands: string[][];
  /** For the reader of a failure: the two boards, and the packets before. */
  story: string;
}

interface Player {
  game: GamePorts;
  inbox: { due: number; packet: CoopPacket }[];
  piece: unknown;
  target: { col: number; turns: number };
  actAt: number;
  itemsUsed: number;
  /** By the id of the choice: as it was dealt, and as it was chosen from. */
  hands: Map<string, { dealt: string; chosenFrom?: string }>;
}

const clock = createTrialClock();
const seedChance = takeOverChance();
const players: Player[] = [];
let random = seededRandom(1);
let log: string[] = [];
let pieces = 0;
let item: PlainItemKind | undefined;
let withoutCards = false;
let frameMs = FRAME_MS;

const isAboutPiece = ({ kind }: CoopPacket) => kind === 'coop_piece_state';

function transmit(from: number, sent: object): boolean {
  const packet: CoopPacket = JSON.parse(JSON.stringify(sent));
  const { inbox } = players[1 - from];
  const due = Math.max(inbox.at(-1)?.due ?? 0, clock.now + DELAY_MS.least + random() * DELAY_MS.spread);
  inbox.push({ due, packet });
  if (random() < DOUBLED) inbox.push({ due: due + DELAY_MS.least, packet });
  const { eventId: _eventId, ...told } = packet;
  if (!isAboutPiece(packet) && !packet.board)
    log.push(`${Math.round(clock.now)} ${IDS[from]} ${JSON.stringify(told).slice(0, 260)}`);
  return true;
}

async function join(index: number): Promise<Player> {
  const game = await seatGame(IDS[index], clock, FRAME_MS);
  game.window.QuorravelVersusLobby = {
    stream: quiet({ sendAttackTo: (_to, packet) => transmit(index, packet) }),
    challenges: quiet({ serverNow: () => clock.now, match: quiet({}) }),
  };
  return {
    game,
    inbox: [],
    piece: null,
    target: { col: 0, turns: 0 },
    actAt: 0,
    itemsUsed: 0,
    hands: new Map(),
  };
}

function noteHand({ game, hands }: Player): void {
  const { active, started } = game._coopModal;
  if (active?.type !== 'cards' || !game._xpState.dialogOpen) return;
  const hand = game._cardState.pendingCardRoll.map(({ id }) => id).join();
  if (!started) hands.set(active.id, { dealt: hand });
  const noted = hands.get(active.id);
  if (noted && game._xpState.cardSelected) noted.chosenFrom ??= hand;
}

const handsOf = ({ hands }: Player): string[] =>
  [...hands.values()].flatMap(({ dealt, chosenFrom }) =>
    chosenFrom ? chosenFrom + (chosenFrom === dealt ? '' : '*') : [],
  );

/** Every reroll is spent first. */
function chooseCard(game: GamePorts): void {
  if (game._xpState.rerollsRemaining > 0) void game._rerollExperienceCards();
  else game._selectXPCard(0, game._cardState.pendingCardRoll[0]);
}

function giveItem(): void {
  const turn = (pieces - 3) / PIECES_BETWEEN_ITEMS;
  if (item && Number.isInteger(turn)) players[turn % 2].game._awardItem(item, { silent: true });
}

/** An item that can't be used now waits for the next move. */
function useItem(player: Player): void {
  const { game } = player;
  const count = () => game._inventoryState.visible.filter((held) => held === item).length;
  const before = count();
  if (!item || before === 0) return;
  game._useItem(game._inventoryState.visible.indexOf(item));
  player.itemsUsed += before - count();
}

function answerDialogs({ game }: Player): void {
  const { active, started, isOwner } = game._coopModal;
  if (game._xpState.dialogClosing) return;
  if (game._creatorHint.key) game._creatorHint.continueHint();
  else if (game._specialIntroSession.active) game._closeSpecialIntro();
  else if (active?.type === 'cards' && started && isOwner) chooseCard(game);
  else if (active?.type === 'jackpot' && started && isOwner) game._jackpotStopNextReel();
  else if (game._bonusSequence.phase === 'time' || game._levelCompletionState.waitingForSpace)
    game._requestCoopLevelContinue();
}

const HIGH_ROW = 5;
const LAST_FREE_ROW = 3;

function lowestColumn(grid: Grid): number {
  const top = (col: number) => {
    const row = grid.findIndex((cells) => cells[col]);
    return row < 0 ? grid.length : row;
  };
  return grid[0].reduce((best, _, col) => (top(col) > top(best) ? col : best), 0);
}

function steer(player: Player): void {
  const { game } = player;
  const { current, grid } = game._gameBoard;
  if (!current || !game._runMode.running) return;
  if (current !== player.piece) {
    player.piece = current;
    pieces++;
    giveItem();
    // Choices of cards come often, and at any moment.
    if (random() < 0.08 && !withoutCards) game._xpState.value = game._xpState.threshold - 1;
    player.target = TRIAL_PLAYERS.newcomer.choose(
      {
        grid,
        piece: { type: current.type, col: current.col, rotation: current._rotation ?? 0 },
        next: game._nextPieceChoices.type,
        missions: game._missionState.currentMissions,
        typeCount: game._runProgress.activeLevelConfig.maxTypes,
        mayTurn: game._canRotateCurrentBlock(),
      },
      random,
    );
    // Nobody piles up a single column to the top: the game would be lost by chance.
    if (grid[HIGH_ROW][player.target.col]) player.target.col = lowestColumn(grid);
    player.actAt += random() * 600;
  } else if (player.target.turns-- > 0) game._rotateCurrentBlockClockwise();
  else if (current.col > player.target.col) game.moveLeft();
  else if (current.col < player.target.col) game.moveRight();
  else game.hardDrop();
}

async function frame(steering: boolean): Promise<void> {
  for (const [index, { game, inbox }] of players.entries()) {
    while (inbox[0]?.due <= clock.now)
      game._receiveCoopPacket(inbox.shift()!.packet, { from: IDS[1 - index] });
  }
  clock.frame(frameMs);
  await null;
  for (const player of players) {
    noteHand(player);
    if (clock.now < player.actAt) continue;
    player.actAt = clock.now + MOVE_MS;
    answerDialogs(player);
    if (steering) steer(player);
    useItem(player);
  }
}

const experienceOf = ({ game }: Player): number => game._xpState.value;
const isResting = ({ game, inbox }: Player): boolean =>
  inbox.every(({ packet }) => isAboutPiece(packet)) &&
  game._hudAwards.activeFlights + game._hudAwards.pendingXPFlightAwards === 0 &&
  isAtRest(game);

function tell(): string {
  const boards = drawBoards(players.map(({ game }) => drawBoard(game)));
  const states = players.map(({ game }) =>
    JSON.stringify({
      level: game._runProgress.level,
      experience: game._xpState.value,
      running: game._runMode.running,
      blocked: game._runMode.coopModalBlocked,
      piece: game._gameBoard.current?.type,
      dialog: game._coopModal.active?.id,
      missions: game._coopMissionProgressSnapshot(),
    }),
  );
  return [...log.slice(-12), `now ${Math.round(clock.now)}`, ...boards, ...states].join('\n');
}

async function start(wanted: WireGame): Promise<void> {
  const { level, seed } = wanted;
  if (players.length === 0) {
    for (const index of IDS.keys()) players.push(await join(index));
    // The page's own game would draw its menu, and from the same random numbers.
    await window.QuorravelTest.dispose();
  }
  if (wanted.withNewcomer) {
    players[1].game.showStartScreen();
    players[1] = await join(1);
  }
  random = seededRandom(seed * 104_729 + level);
  seedChance(seed * 7919 + level);
  log = [];
  pieces = 0;
  item = wanted.item;
  withoutCards = wanted.withoutCards ?? false;
  frameMs = wanted.at60Frames ? 1000 / 60 : FRAME_MS;
  for (const player of players) Object.assign(player, { inbox: [], itemsUsed: 0, hands: new Map() });
  for (const { game } of players) {
    game.hideStartScreen();
    game.startGame(null, level, {
      coop: true,
      coopRoster: IDS,
      coopHostId: IDS[0],
      versusSeed: seed,
      silentAudio: true,
    });
  }
}

/** A bar that is never full. */
function takeCardsAway(): void {
  for (const { game } of players) game._xpState.threshold = 1e9;
}

/** Plays a level, compares the boards at each rest, and after so many pieces wins it on one side alone. */
async function play(wanted: WireGame): Promise<WireReport> {
  await start(wanted);
  const { level, pieces: wantedPieces = Infinity } = wanted;
  let rests = 0;
  let starts: object[] = [];
  let restingSince = clock.now;
  let looks = '';
  let restAfter = PIECES_BETWEEN_RESTS;
  let progress = { pieces, at: clock.now };
  const report = (end: WireReport['end']): WireReport => ({
    end,
    rests,
    starts,
    itemsUsed: players.map(({ itemsUsed }) => itemsUsed),
    hands: players.map(handsOf),
    story: tell(),
  });
  const both = (holds: (game: GamePorts) => unknown) => players.every(({ game }) => holds(game));

  for (let frames = 1; clock.now - progress.at < STUCK_MS; frames++) {
    if (withoutCards) takeCardsAway();
    await frame(pieces < restAfter);
    if (frames % 100 === 0) await breathe();
    if (starts.length === 0 && both((game) => game._runMode.running && game._gameBoard.current))
      starts = players.map(({ game }) => factsOf(game));
    if (pieces > progress.pieces && pieces < wantedPieces * 2) progress = { pieces, at: clock.now };
    if (both((game) => game._coopSessionState.gameOverActive)) return report('lost');
    if (both((game) => game.document.querySelector('#overlay-card.active-overlay')))
      return report('completed');
    if (both((game) => game._runProgress.level > level && game._gameBoard.current)) return report('advanced');
    // Pieces pile up while nobody steers them: the level is won before they end the game by chance.
    const isFull = both((game) => game._gameBoard.grid[LAST_FREE_ROW].some(Boolean));
    const isWon = pieces >= wantedPieces || (isFull && rests >= ENOUGH_RESTS && wantedPieces < Infinity);
    if (isWon && players[1].game._runProgress.level === level) {
      for (const mission of players[1].game._missionState.currentMissions) mission.completed = mission.count;
    }

    const isPlayed = both((game) => game._runMode.running && !game.missionsComplete());
    const [ana, ben] = players.map(({ game }) => drawBoard(game).join());
    if (!isPlayed || !players.every(isResting) || ana + ben !== looks) restingSince = clock.now;
    looks = ana + ben;
    if (clock.now - restingSince < REST_MS) continue;
    if (ana !== ben) return report('parted');
    if (withoutCards && new Set(players.map(experienceOf)).size > 1) return report('miscounted');
    if (pieces < restAfter) continue;
    restAfter = pieces + PIECES_BETWEEN_RESTS;
    rests++;
  }
  return report('stuck');
}

/** What one player is about to get when the other one dies. */
const CROSSINGS = {
  'a choice of cards': (game) => game._addToXP(game._xpState.threshold),
  'a jackpot'(game) {
    const cascade = game._newCascadeState(0);
    cascade.jackpotTargets.push(0);
    game._maybeStartJackpotSequence(cascade, () => game.resumeGameplayIfNotPaused());
  },
  'the won level'(game) {
    for (const mission of game._missionState.currentMissions) mission.completed = mission.count;
  },
} satisfies Record<string, (game: GamePorts) => void>;

export type Crossing = keyof typeof CROSSINGS;

async function until(what: string, holds: () => boolean): Promise<void> {
  for (let frames = 0; !holds(); frames++) {
    if (frames > 1000) throw new Error(`Never: ${what}\n${tell()}`);
    await frame(false);
  }
}

async function untilBothPlay(level = 1): Promise<void> {
  await start({ level, seed: 1 });
  await until('the game has started', () => players.every(({ game }) => game._gameBoard.current));
}

/** One player overflows while the other gets something. Answers what each of them sees a while later. */
async function dieDuring({ crossing, dying }: { crossing: Crossing; dying: number }) {
  await untilBothPlay();
  CROSSINGS[crossing](players[1 - dying].game);
  clock.frame(FRAME_MS);
  players[dying].game.triggerGameOver();
  for (const end = clock.now + AFTER_DEATH_MS; clock.now < end; ) {
    await frame(false);
    await breathe();
  }
  return players.map(({ game }) => ({
    running: game._runMode.running,
    dialog: game._coopModal.active?.type ?? null,
    banner: game.document.getElementById('level-complete-banner') !== null,
    gameOver: game.document.getElementById('gameover-img-overlay') !== null,
  }));
}

/**
 * Both have the menu beside the board open when one of them dies or, in the last level, both win. Answers who still
 * sees it at the result.
 */
async function endBesideMenu(lastLevel?: number): Promise<boolean[]> {
  await untilBothPlay(lastLevel);
  const areOpen = () => players.map(({ game }) => game._pauseViewController.isActive());
  for (const { game } of players) game.showPauseMenu();
  await until('both menus are open', () => areOpen().every(Boolean));
  if (lastLevel) for (const { game } of players) CROSSINGS['the won level'](game);
  else players[0].game.triggerGameOver();
  await until('both see the result', () => players.every(({ game }) => game._resultOverlays.primaryAction()));
  return areOpen();
}

/** Ben gets cards to choose from while Ana has the menu beside the board open. Answers whether it still covers them. */
async function chooseBesideMenu(): Promise<boolean> {
  await untilBothPlay();
  const [ana, ben] = players.map(({ game }) => game);
  ana.showPauseMenu();
  ben._addToXP(ben._xpState.threshold);
  await until('Ana sees the cards', () => ana._xpState.dialogOpen);
  return ana._pauseViewController.isActive();
}

export interface TwoLinks {
  /** Who links first. What hangs over that link falls long enough for the other to link, too. */
  first: number;
  /** So long after the first, the other lets go of the piece. */
  delayMs: number;
  /** How many blocks the second link has. */
  size: number;
}

/** Lays out the same few blocks on both boards, and nothing else. */
function layOut(cells: readonly (readonly [row: number, col: number, block: string])[]): void {
  for (const player of players) {
    const { game } = player;
    const { grid } = game._gameBoard;
    player.inbox = player.inbox.filter(({ packet }) => !packet.board);
    for (const row of grid) row.fill(null);
    for (const [row, col, block] of cells) {
      const type = blockIdToIndex(block);
      const obj = game.createBlockGroup(type);
      obj.position.copy(game.cellPos(row, col));
      grid[row][col] = { type, obj };
    }
    for (const mission of game._missionState.currentMissions) mission.count = 99;
    game._xpState.threshold = 1e6;
  }
}

function drop({ game }: Player, block: string, col: number): void {
  const { current } = game._gameBoard;
  if (!current) throw new Error('No piece to drop');
  Object.assign(current, { type: blockIdToIndex(block), col });
  game.hardDrop();
}

/**
 * The first player links two circles, and a drop that falls after them links with another. Meanwhile the second
 * links diamonds. Answers what each page has counted, and whose jackpot it shows.
 */
async function linkTogether({ first, delayMs, size }: TwoLinks) {
  await untilBothPlay();
  const last = players[0].game._boardDimensions.cols - 1;
  const diamonds = Array.from({ length: size - 1 }, (_, at) => [13, last - 1 - at, 'diamond'] as const);
  layOut([[13, 1, 'circle'], [3, 1, 'drop'], [13, 2, 'drop'], ...diamonds]);
  const before = players.map(({ game }) => game._runProgress.score);
  drop(players[first], 'circle', 0);
  for (const end = clock.now + delayMs; clock.now < end; ) await frame(false);
  drop(players[1 - first], 'diamond', last);

  const owners = new Set<number>();
  for (let end = clock.now + 4000; clock.now < end; ) {
    await frame(false);
    for (const { game } of players) {
      if (!game._coopModal.active) continue;
      owners.add(game._coopModal.active.owner);
      end = clock.now + 1000;
    }
  }
  return {
    points: players.map(({ game }, at) => game._runProgress.score - before[at]),
    jackpotsOf: [...owners],
  };
}

const MYSTERY = { row: 3, col: 1 };

/** Lays out a mystery that hides a joker, beside a circle. Both hang, so that pieces fall past them. */
function hangMystery(): void {
  const { row, col } = MYSTERY;
  layOut([
    [row, col, 'mistery'],
    [row, col - 1, 'circle'],
  ]);
  for (const { game } of players) {
    const [circle, mystery] = game._gameBoard.grid[row];
    circle!.gravity = false;
    Object.assign(mystery!, { gravity: false, mysteryTargetType: blockIdToIndex('joker') });
  }
}

/**
 * A joker comes out of a mystery as a piece falls past it, and has changed before the two pieces match in the air.
 * Answers whether each player has got his next piece.
 */
async function matchPastMystery(): Promise<boolean[]> {
  await untilBothPlay();
  const { row, col } = MYSTERY;
  hangMystery();
  const [ana, ben] = players.map(({ game }) => game._gameBoard.current!);
  Object.assign(ana, { type: blockIdToIndex('circle'), col: 2 });
  Object.assign(ben, { type: ana.type, col: 6 });
  // What each has heard of the other's piece is no longer true.
  for (const player of players) {
    player.inbox = player.inbox.filter(({ packet }) => !isAboutPiece(packet));
    player.game._coopPeerPieceSession.clear();
  }
  const isRevealed = ({ game }: Player) => {
    const { type } = game._gameBoard.grid[row][col] ?? {};
    return (
      type !== blockIdToIndex('mistery') &&
      type !== blockIdToIndex('joker') &&
      game._jokerTransformSession.transforms.length === 0
    );
  };
  await until('the mystery is open', () => players.every(isRevealed));
  Object.assign(ben, { vy: ana.vy, col: 4 });
  players[1].game.moveLeft();
  await until('the pieces have met', () =>
    players.every(({ game }) => ![ana, ben].includes(game._gameBoard.current!)),
  );
  for (const end = clock.now + AFTER_DEATH_MS; clock.now < end; ) await frame(false);
  return players.map(({ game }) => game._gameBoard.current !== null);
}

/**
 * A joker comes out of a mystery as Ana's piece falls past it, and links only when that piece lands. Meanwhile Ben's
 * board is cursed. Answers for how many milliseconds on end the boards have differed before the landing.
 */
async function waitForLanding(): Promise<number> {
  await untilBothPlay();
  hangMystery();
  const [ana, ben] = players.map(({ game }) => game);
  const piece = Object.assign(ana._gameBoard.current!, { type: blockIdToIndex('square'), col: 2 });
  let cursed = false;
  let alikeAt = clock.now;
  let longest = 0;
  while (ana._gameBoard.current === piece) {
    await frame(false);
    const linkWaits =
      ana._transformResolution.pendingFullBoardMatch && ana._jokerTransformSession.transforms.length === 0;
    if (!cursed && linkWaits) {
      cursed = true;
      ben._gameBoard.grid[MYSTERY.row][MYSTERY.col - 1] = null;
    }
    if (drawBoard(ana).join() === drawBoard(ben).join()) alikeAt = clock.now;
    longest = Math.max(longest, clock.now - alikeAt);
  }
  return cursed ? longest : Infinity;
}

/** One player's piece opens a mystery that lies under others. Answers each look of that column on the partner's board. */
async function openUnderOthers(): Promise<string[]> {
  await untilBothPlay();
  layOut([
    [13, 1, 'mistery'],
    [12, 1, 'drop'],
    [11, 1, 'diamond'],
  ]);
  for (const { game } of players) game._gameBoard.grid[13][1]!.mysteryTargetType = blockIdToIndex('circle');
  const looks = new Set<string>();
  drop(players[0], 'square', 3);
  for (const end = clock.now + 3000; clock.now < end; ) {
    await frame(false);
    looks.add(
      players[1].game._gameBoard.grid
        .slice(10)
        .map((row) => drawCell(row[1]))
        .join(' '),
    );
  }
  return [...looks];
}

/** A black hole on both boards that eats in half a second. */
function placeHole(row: number, col: number): void {
  for (const { game } of players) {
    const obj = game.createFixedObstacleGroup(BLACK_HOLE_BLOCK_TYPE);
    game._gameBoard.grid[row][col] = game.createFixedObstacleCell(BLACK_HOLE_BLOCK_TYPE, obj);
    game._blackHoleField.syncCores();
    game._blackHoleField.states()[0][1].elapsedMs = BLACK_HOLE_INTERVAL_MS - 500;
  }
}

/**
 * Ana's piece takes the bag on which two blocks stand, and carries them down. Meanwhile Ben's piece lands on a circle,
 * or a black hole eats that. Answers whether one of them was ever seen below her piece.
 */
async function landBesideLoad(block: string | null): Promise<boolean> {
  await untilBothPlay();
  layOut([
    [5, 1, 'goldbag'],
    [4, 1, 'drop'],
    [3, 1, 'diamond'],
    [13, 6, 'circle'],
  ]);
  const [ana, ben] = players.map(({ game }) => game);
  for (const { _gameBoard: board } of [ana, ben]) board.grid[5][1]!.gravity = false;
  const piece = Object.assign(ana._gameBoard.current!, { type: blockIdToIndex('square'), col: 2 });
  await until('her piece is beside the bag', () => piece.row === 5);
  ana.moveLeft();
  if (block) drop(players[1], block, 6);
  else placeHole(13, 7);
  let hasDropped = false;
  let changedAt = Infinity;
  while (ana._gameBoard.current === piece) {
    await frame(false);
    const { grid } = ana._gameBoard;
    if (!grid[13][6] || grid[12][6]) changedAt = Math.min(changedAt, piece.row);
    hasDropped ||= grid.slice(piece.row + 1).some((row) => row[1]);
  }
  if (changedAt > 10) throw new Error(`Too late: ${changedAt}`);
  return hasDropped;
}

export type Release = 'a link of the partner' | 'a black hole';

/**
 * A drop loses what it stands on while Ana's piece falls below. Answers in which rows it has lain, on either board,
 * before her piece lands.
 */
async function releaseAbovePiece(release: Release): Promise<number[]> {
  await untilBothPlay();
  layOut([
    [4, 1, 'drop'],
    [5, 1, 'circle'],
    [6, 0, 'diamond'],
  ]);
  const [ana, ben] = players.map(({ game }) => game);
  for (const game of [ana, ben]) {
    const { grid } = game._gameBoard;
    for (const cell of [grid[5][1]!, grid[6][0]!]) cell.gravity = false;
  }
  if (release === 'a black hole') placeHole(6, 2);
  const put = (game: GamePorts, block: string, row: number, col: number) =>
    Object.assign(game._gameBoard.current!, {
      ...{ type: blockIdToIndex(block), row, col },
      vy: game.cellPos(row, col).y,
    });
  const piece = put(ana, 'square', 7, 1);
  put(ben, 'circle', 0, release === 'a black hole' ? 7 : 0);
  if (release !== 'a black hole') ben.hardDrop();
  const isDrop = (row: Grid[number]) => row[1]?.type === blockIdToIndex('drop');
  const rows = new Set<number>();
  while (ana._gameBoard.current === piece) {
    await frame(false);
    for (const { _gameBoard: board } of [ana, ben]) rows.add(board.grid.findIndex(isDrop));
  }
  return [...rows];
}

export type PlayOnWire = typeof play;
export type ReleaseAbovePiece = typeof releaseAbovePiece;
export type LandBesideLoad = typeof landBesideLoad;
export type LinkOnWire = typeof linkTogether;
export type DieOnWire = typeof dieDuring;
export type EndBesideMenu = typeof endBesideMenu;
export type ChooseBesideMenu = typeof chooseBesideMenu;
export type OpenUnderOthers = typeof openUnderOthers;
export type MatchPastMystery = typeof matchPastMystery;
export type WaitForLanding = typeof waitForLanding;

Object.assign(window, {
  playOnWire: play,
  dieOnWire: dieDuring,
  endBesideMenu,
  chooseBesideMenu,
  linkOnWire: linkTogether,
  matchPastMystery,
  openUnderOthers,
  waitForLanding,
  landBesideLoad,
  releaseAbovePiece,
});
