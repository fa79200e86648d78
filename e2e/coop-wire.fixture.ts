import './runtime.fixture';
import type { GamePorts } from '../app/scripts/app/ports/game-ports';
import type { BoardCell } from '../app/scripts/game/board/types';
import type { CoopPacket } from '../app/scripts/game/coop/wire/packets';
import { seededRandom } from '../app/scripts/rules/seeded-random';
import { createTrialClock } from '../tools/level-trial/trial-clock';
import { TRIAL_PLAYERS } from '../tools/level-trial/trial-player';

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
const MOVE_MS = 100;
const STUCK_MS = 30_000;

export interface WireGame {
  level: number;
  seed: number;
  /** Of both players together. */
  pieces: number;
}

export interface WireReport {
  end: 'advanced' | 'lost' | 'parted' | 'stuck';
  rests: number;
  /** For the reader of a failure: the two boards, and the packets before. */
  story: string;
}

interface Player {
  game: GamePorts;
  inbox: { due: number; packet: CoopPacket }[];
  piece: unknown;
  target: { col: number; turns: number };
  actAt: number;
}

const clock = createTrialClock();
const players: Player[] = [];
let random = seededRandom(1);
let log: string[] = [];
let pieces = 0;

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

/** Lets the page's own tasks run. */
const breathe = () => new Promise((resolve) => setTimeout(resolve, 0));

async function join(index: number): Promise<Player> {
  const { overrides, window: own } = await window.runtimeBench.createBotEnvironment();
  let built = false;
  const building = window.QuorravelTest.createRuntime({ ...overrides, ...clock.environment }).finally(() => {
    built = true;
  });
  while (!built) {
    clock.frame(FRAME_MS);
    await breathe();
  }
  await building;
  const { game } = own.QuorravelTest as Window['QuorravelTest'];
  game._identity.googleUser = { sub: IDS[index] } as typeof game._identity.googleUser;
  const stream = { sendAttackTo: (_to: string, packet: object) => transmit(index, packet) };
  own.QuorravelVersusLobby = {
    stream: new Proxy(stream, { get: (known, name) => Reflect.get(known, name) ?? (() => {}) }),
    challenges: new Proxy(
      { serverNow: () => clock.now },
      { get: (known, name) => Reflect.get(known, name) ?? (() => {}) },
    ),
  };
  return { game, inbox: [], piece: null, target: { col: 0, turns: 0 }, actAt: 0 };
}

function answerDialogs({ game }: Player): void {
  const { active, started, isOwner } = game._coopModal;
  if (game._xpState.dialogClosing) return;
  if (game._creatorHint.key) game._creatorHint.continueHint();
  else if (game._specialIntroSession.active) game._closeSpecialIntro();
  else if (active?.type === 'cards' && started && isOwner) game._coopModal.action({ op: 'select', index: 0 });
  else if (active?.type === 'jackpot' && started && isOwner) game._jackpotStopNextReel();
  else if (game._bonusSequence.phase === 'time' || game._levelCompletionState.waitingForSpace)
    game._requestCoopLevelContinue();
}

function steer(player: Player): void {
  const { game } = player;
  const { current, grid } = game._gameBoard;
  if (!current || !game._runMode.running) return;
  if (current !== player.piece) {
    player.piece = current;
    pieces++;
    // Choices of cards come often, and at any moment.
    if (random() < 0.08) game._xpState.value = game._xpState.threshold - 1;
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
  clock.frame(FRAME_MS);
  await null;
  for (const player of players) {
    if (clock.now < player.actAt) continue;
    player.actAt = clock.now + MOVE_MS;
    answerDialogs(player);
    if (steering) steer(player);
  }
}

const drawCell = (cell: BoardCell | null): string =>
  cell
    ? `${cell.type ?? cell.kind?.slice(0, 2)}${cell.resistance ?? ''}${cell._rotation ? `^${cell._rotation / 90}` : ''}${typeof cell.hiddenRewardType === 'number' ? `+${cell.hiddenRewardType}` : ''}`
    : '.';
const drawBoard = ({ game }: Player): string[] =>
  game._gameBoard.grid.map((row) => row.map((cell) => drawCell(cell).padEnd(6)).join(''));

const isResting = ({ game, inbox }: Player): boolean =>
  inbox.every(({ packet }) => isAboutPiece(packet)) &&
  !game._hasPendingBoardResolution() &&
  game.boardGravitySettledReady();

function tell(): string {
  const [ana, ben] = players.map(drawBoard);
  const boards = ana.flatMap((row, at) =>
    /[^. ]/.test(row + ben[at]) ? `${at}\t${row}${row === ben[at] ? '|' : '≠'} ${ben[at]}` : [],
  );
  const states = players.map(({ game }) =>
    JSON.stringify({
      level: game._runProgress.level,
      running: game._runMode.running,
      blocked: game._runMode.coopModalBlocked,
      piece: game._gameBoard.current?.type,
      dialog: game._coopModal.active?.id,
      missions: game._coopMissionProgressSnapshot(),
    }),
  );
  return [...log.slice(-12), `now ${Math.round(clock.now)}`, ...boards, ...states].join('\n');
}

async function start({ level, seed }: WireGame): Promise<void> {
  if (players.length === 0) {
    for (const index of IDS.keys()) players.push(await join(index));
    // The page's own game would draw its menu, and from the same random numbers.
    await window.QuorravelTest.dispose();
  }
  random = seededRandom(seed * 104_729 + level);
  Math.random = seededRandom(seed * 7919 + level);
  log = [];
  pieces = 0;
  for (const player of players) player.inbox.length = 0;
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

/** Plays a level, compares the boards at each rest, and after so many pieces wins it on one side alone. */
async function play(wanted: WireGame): Promise<WireReport> {
  await start(wanted);
  let rests = 0;
  let restingSince = clock.now;
  let looks = '';
  let restAfter = PIECES_BETWEEN_RESTS;
  let progress = { pieces, at: clock.now };
  const report = (end: WireReport['end']): WireReport => ({ end, rests, story: tell() });
  const both = (holds: (game: GamePorts) => unknown) => players.every(({ game }) => holds(game));

  for (let frames = 1; clock.now - progress.at < STUCK_MS; frames++) {
    await frame(pieces < restAfter);
    if (frames % 100 === 0) await breathe();
    if (pieces > progress.pieces && pieces < wanted.pieces * 2) progress = { pieces, at: clock.now };
    if (both((game) => game._coopSessionState.gameOverActive)) return report('lost');
    if (both((game) => game._runProgress.level > wanted.level && game._gameBoard.current))
      return report('advanced');
    if (pieces >= wanted.pieces && players[1].game._runProgress.level === wanted.level) {
      for (const mission of players[1].game._missionState.currentMissions) mission.completed = mission.count;
    }

    const isPlayed = both((game) => game._runMode.running && !game.missionsComplete());
    const [ana, ben] = players.map((player) => drawBoard(player).join());
    if (!isPlayed || !players.every(isResting) || ana + ben !== looks) restingSince = clock.now;
    looks = ana + ben;
    if (clock.now - restingSince < REST_MS) continue;
    if (ana !== ben) return report('parted');
    if (pieces < restAfter) continue;
    restAfter = pieces + PIECES_BETWEEN_RESTS;
    rests++;
  }
  return report('stuck');
}

export type PlayOnWire = typeof play;

Object.assign(window, { playOnWire: play });
