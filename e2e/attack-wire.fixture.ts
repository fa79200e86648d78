/*
 * Plays whole versus games against each other inside one page, passing their messages through a
 * pretend socket that can delay, repeat or spoil them. A card played through use makes the game's
 * stream call relay, which puts packets in flight; pass moves the shared clock frame by frame and
 * hands over whatever has come due, and replies go back the same way. startMatch has to come
 * first, since it seats the games, sets the current challenge and chooses how the wire behaves.
 * sheetOf then boils a player down to plain values that can leave the page and be compared. Games
 * are kept and reused from one match to the next, so a new match begins by clearing what the last
 * one left in them.
 */
import './runtime.fixture';
import type { GamePorts } from '../app/scripts/app/ports/game-ports';
import { normalizeVersusRules, type VersusMissionsMode } from '../app/scripts/rules/versus/versus-rules';
import type { Challenge, Match } from '../app/scripts/rules/wire/challenge';
import type { ClientMatchMessage } from '../app/scripts/rules/wire/socket';
import { encodeBoard } from '../app/scripts/versus/stream/board-codec';
import type { VersusStream } from '../app/scripts/versus/stream/stream-types';
import { createVersusStream } from '../app/scripts/versus/stream/versus-stream';
import { quiet } from '../tools/level-trial/quiet';
import { takeOverChance } from '../tools/level-trial/seeded-chance';
import { createTrialClock } from '../tools/level-trial/trial-clock';
import { breathe, seatGame } from './seated-game.fixture';

// Runs in the page: two to four whole games that nobody sees, each with its real stream, on a clock of their own and a socket
// that does as it is told.

const IDS = ['ana', 'ben', 'cy', 'dee'];
/**
 * The clock moves in steps of this size, so pass(250) takes three frames and lasts 300 ms.
 */
const FRAME_MS = 100;
/** Longer than anybody waits for a reply. */
const LATE_MS = 25_000;
/**
 * High enough that an attack can throw a player back a level.
 */
const LEVEL = 3;
const MATCH_ID = 'match';

type Packet = Record<string, unknown>;
/**
 * One kind applies to a whole match. The late kinds change when a packet arrives, 'doubled'
 * changes how often, and the others change what arrives.
 */
export type Wire =
  | 'sound'
  | 'doubled'
  | 'late attack'
  | 'late reply'
  | 'malformed'
  /** Nothing but its id and its kind can be read. */
  | 'garbled reply'
  /** Packets that only look like it come first. */
  | 'false replies';

export interface Seating {
  seats?: number;
  /** In a race, only a player who is playing can be attacked. */
  race?: boolean;
}

/**
 * The stream's callbacks hold on to this very object, so a new match must change its fields and
 * not put another object in its place.
 */
export interface Player {
  id: string;
  game: GamePorts;
  stream: VersusStream;
  /**
   * The stream asks for this through a callback, so a test can cut the socket by setting it to
   * false.
   */
  connected: boolean;
  watchId: string;
  /** Every attack and result that has left, as it left. */
  sent: Packet[];
  /** What has been seen to befall this player. */
  suffered: Set<string>;
}

const clock = createTrialClock();
/**
 * Takes over the page's random numbers; startMatch seeds them again, so equal matches draw equal
 * numbers.
 */
const seedChance = takeOverChance();
/**
 * Grows in the order of IDS and never shrinks. The players of a match are its first few entries.
 */
const joined: Player[] = [];
/** Those in the match. */
let players: Player[] = [];
/**
 * The snapshot that was announced last. It is replaced by a changed clone, so those who haven't
 * heard the news keep the older one.
 */
let challenge: Challenge;
/**
 * Due times are read from the trial clock, not from real time.
 */
let inFlight: { due: number; to: Player; message: object }[] = [];
let wire: Wire = 'sound';
let frames = 0;

const playerOf = (id: string | null) => players.find((player) => player.id === id);
const scope = () => ({ challengeId: MATCH_ID, round: challenge.match!.world.round });
const nothing = () => {};

/** Its fields are such as no conversion survives. */
function garbled({ id, kind, ...fields }: Packet): Packet {
  // A toString and a valueOf that are numbers can't be called, so String(field) or Number(field)
  // throws a TypeError. Being plain data, they still survive the trip through JSON.
  const rubbish = Object.keys(fields).map((name) => [name, { toString: 1, valueOf: 1 }]);
  return { ...Object.fromEntries(rubbish), id, kind };
}

/** Bad ids, and a kind that every object has. */
const misnamed = (packet: Packet): Packet[] => [
  { ...packet, id: 'x' },
  { ...packet, id: 7 },
  { ...packet, kind: 'constructor' },
];

/**
 * On a malformed wire the real packet is left out altogether, so whatever the target does was
 * caused by a bad one.
 */
function attacksFor(packet: Packet): unknown[] {
  if (wire !== 'malformed') return [packet];
  // A packet with nothing but an id and a kind would come out of garbled unchanged and strike as a
  // valid attack, so it is left at the three misnamed ones.
  const hasFields = Object.keys(packet).length > 2;
  return [...misnamed(packet), ...(hasFields ? [garbled(packet)] : [])];
}

/**
 * With false replies, eight impostors go ahead of the real packet: three that are no objects with
 * fields, three misnamed, and two that claim a reflection without a proper attack in it. The
 * sender has to pass over all of them and still accept the ninth.
 */
function repliesFor(packet: Packet): unknown[] {
  if (wire === 'garbled reply') return [garbled(packet)];
  if (wire !== 'false replies') return [packet];
  const empty = garbled(packet);
  const mirrored = [{ reflectedAttack: 7 }, { reflectedAttack: { id: packet.id, kind: 'mess' } }];
  return [
    null,
    'x',
    [],
    ...misnamed(empty),
    ...mirrored.map((how) => ({ ...empty, ...how, mirrored: true })),
    packet,
  ];
}

/**
 * Stands in for the socket's send and reports success for every message, including the kinds it
 * ignores.
 */
function relay(from: Player, message: ClientMatchMessage): boolean {
  if (message.action === 'stream.subscribe') from.watchId = message.watchId;
  if (message.action !== 'match.event') return true;
  const { kind, challengeId, round, targetId } = message;
  // The trip through JSON cuts the payload loose from the sender's own objects, so later changes
  // there can't reach a packet in flight.
  const packet: Packet = JSON.parse(JSON.stringify(message.payload));
  // Noted before the wire multiplies or spoils anything, so one attack counts once here even if
  // three copies arrive.
  from.sent.push(packet);
  const isAttack = kind === 'attack';
  const due = clock.now + (wire === (isAttack ? 'late attack' : 'late reply') ? LATE_MS : 0);
  for (const payload of isAttack ? attacksFor(packet) : repliesFor(packet)) {
    const event = { type: 'match.event', challengeId, round, kind, from: from.id, payload };
    // A doubled packet arrives twice in the same frame and a third time 3000 ms later, when the
    // first may already have been dealt with.
    for (const delayMs of wire === 'doubled' ? [0, 0, 3000] : [0])
      inFlight.push({ due: due + delayMs, to: playerOf(targetId)!, message: event });
  }
  return true;
}

/**
 * The current match and round are only defaults: a message that carries its own keeps them, so a
 * packet sent in round 1 still says so when it lands in round 2.
 */
const hand = (to: Player, message: object) =>
  to.stream.handle(JSON.parse(JSON.stringify({ ...scope(), ...message })));

/**
 * Each stream is sent the board of the player it has selected, under the watchId of its latest
 * subscription. The frame number rises over all boards and is never reset.
 */
function showBoards(): void {
  for (const player of players) {
    const watched = playerOf(player.stream.selected());
    if (!watched) continue;
    const { id, game } = watched;
    const frame = game._captureVersusBoard(clock.now);
    const payload = frame && encodeBoard(frame, null, ++frames)?.packet;
    const { watchId } = player;
    hand(player, { type: 'stream.message', kind: 'board', from: id, connectionId: id, watchId, payload });
  }
}

async function join(id: string): Promise<Player> {
  const game = await seatGame(id, clock, FRAME_MS);

  const stream = createVersusStream({
    environment: { ...clock.environment, crypto, window: {} },
    user: () => ({ sub: id }),
    // The callbacks name player before it is declared, which works as long as createVersusStream
    // doesn't call them while it is still being set up.
    send: (message) => relay(player, message),
    connected: () => player.connected,
    cards: () => [],
    onBoard: (sample, card) => game._setVersusOpponentBoard(sample, card),
    onIntel: nothing,
    onAttack: (attack, context) => game._receiveVersusAttack(attack, context),
    onAttackResult: (result, context) => game._receiveVersusAttackResult(result, context),
    onAttackNotice: nothing,
    onBotRank: nothing,
  });
  const player: Player = { id, game, stream, connected: true, watchId: '', sent: [], suffered: new Set() };
  // The game looks on its own window for its stream and its challenges, so each seated game gets a
  // separate lobby.
  game.window.QuorravelVersusLobby = {
    stream,
    challenges: quiet({ serverNow: () => clock.now, match: quiet({ canPlay: () => true }) }),
  };
  return player;
}

function matchWith(missionsMode: VersusMissionsMode, roster: string[], race: boolean): Challenge {
  // Each minimum equals its maximum, so the duel's targets are fixed at 4000 points and 25 combos
  // and nothing is left to chance.
  const rules = {
    missionsMode,
    duelPointsMin: 4000,
    duelPointsMax: 4000,
    duelCombosMin: 25,
    duelCombosMax: 25,
  };
  const record = {
    status: 'alive',
    score: 0,
    finishedLevels: 0,
    completedLevels: 0,
    eloAtStart: 300,
  } as const;
  return {
    id: MATCH_ID,
    revision: 1,
    state: 'started',
    gameMode: 'versus',
    createdAt: 0,
    host: { id: IDS[0], name: IDS[0], avatar: '', elo: 300, piece: 'pawn' },
    participants: [],
    roster,
    content: null,
    preflight: true,
    launchAt: clock.now,
    rules: normalizeVersusRules({ ...rules, duelObjective: 'mixed', xpPerUpgrade: 1500 }),
    match: {
      pieceSeed: 1,
      controlsGuide: { required: false, closed: true },
      players: roster.map((id) => ({ id, name: id, ...record })),
      world: {
        round: 1,
        phase: 'playing',
        readyIds: [],
        completed: [],
        ...(race && { mode: 'campaign_race' }),
      },
    },
  };
}

/** The service's next snapshot, which may reach some players before the others. */
export function announce(change: (match: Match) => void, hearers = players): void {
  // Read before the change, because only a new round moves the launch time to now; a change of
  // phase or status leaves it alone.
  const { round } = challenge.match!.world;
  // Without the clone, a player who isn't among the hearers would see the change as well, through
  // the object it already holds.
  challenge = structuredClone(challenge);
  change(challenge.match!);
  if (challenge.match!.world.round !== round) challenge.launchAt = clock.now;
  for (const { game, stream } of hearers) {
    game.window.QuorravelActiveChallenge = challenge;
    stream.ingest(challenge);
  }
}

/**
 * Effects may be over before a test looks, so it runs after every frame, and a sign once seen
 * stays in the set for the rest of the match.
 */
function watchOver({ game, suffered }: Player): void {
  const state = game._versusAttackState;
  const signs = {
    faster: state.fallSpeedAttackBonus > 0,
    reversed: state.reverseControlsActive,
    hurried: state.timeSpeedAttackBonus > 0,
    blind: state.hideNextActive,
    hallucinating: game._versusHallucinations.active,
    flipped: game._boardFlipActive(),
    infested: game._versusParasiteSession.entries.length > 0,
    invaded: game._versusInvasionState.inbound?.activePiece,
  };
  for (const [sign, seen] of Object.entries(signs)) if (seen) suffered.add(sign);
}

/** Nobody plays, so pieces that aren't dropped hang where they are: whatever changes, an attack has changed it. */
export async function pass(ms: number): Promise<void> {
  for (const end = clock.now + ms; clock.now < end; ) {
    // The due packets leave the list before they are handed over. A reply sent meanwhile joins the
    // new list and travels with the next frame at the earliest.
    const due = inFlight.filter(({ due }) => due <= clock.now);
    inFlight = inFlight.filter((packet) => !due.includes(packet));
    for (const { to, message } of due) hand(to, message);

    const pieces = players.map(({ game }) => game._gameBoard.current).filter((piece) => piece !== null);
    // Speed and row are copied before the frame and written back after it, since the frame changes
    // the piece itself. A dropped piece is left alone, or it would never land.
    const heights = pieces.map(({ vy, row }) => ({ vy, row }));
    clock.frame(FRAME_MS);
    for (const [index, piece] of pieces.entries()) if (!piece.forceDrop) Object.assign(piece, heights[index]);
    // What waited for a timer goes on through several promises.
    for (let turn = 0; turn < 12; turn++) await null;

    for (const player of players) {
      const { game } = player;
      // Nobody is there to click a hint or a special's introduction away, so both are dismissed
      // after each frame.
      if (game._creatorHint.key) game._creatorHint.continueHint();
      else if (game._specialIntroSession.active) game._closeSpecialIntro();
      watchOver(player);
    }
  }
}

/** Until nothing is on the wire, and what came last has been shown. */
export async function settle(): Promise<void> {
  // A lone packet that is 25 seconds late takes six rounds, or 27 seconds. A reply that it sets
  // off keeps the loop going.
  do await pass(4500);
  while (inFlight.length > 0);
  await pass(3000);
}

/**
 * Shows everybody the boards first, then puts the card into the inventory and uses it from there.
 * The id is matched by its beginning, so the first card of a family will do, and the offer
 * overwrites fields of the definition.
 */
export function use({ game }: Player, cardId: string, offer: object = {}): void {
  showBoards();
  const card = game.CARD_DEFS.find(({ id }) => id.startsWith(cardId));
  if (!card) throw new Error(`There is no card ${cardId}`);
  game._storeInventoryCard({ ...card, ...offer });
  game._useItem(
    game._inventoryState.visible.findIndex(
      (item) => game._isInventoryCardItem(item) && item.cardId === card.id,
    ),
  );
}

/** Rows of block types, the lowest last. */
export function layBoard({ game }: Player, rows: (number | undefined)[][]): void {
  // Rows are aligned to the bottom: on a board 20 rows high, a single given row fills row 19 and
  // all above it stay empty. The width is that of the first row, so there must be at least one.
  const board = game._versusBoardExchangeBoard;
  const { rows: height, current } = board.capture()!;
  const cols = rows[0].length;
  const cells = Array.from({ length: height }, (_, row) =>
    Array.from({ length: cols }, (_, col) => {
      const type = rows[row - height + rows.length]?.[col];
      return type === undefined ? null : ({ type, kind: 'block' } as const);
    }),
  );
  // The falling piece moves to the first column, which exists however narrow the new board is.
  board.replace({ cols, rows: height, cells, current: current && { ...current, col: 0 }, holes: [] });
}

/**
 * Indexed by seat. Amounts, goods and board widths (6, 8, 7 and 5) differ, so a sheet shows whose
 * things a player ends up with.
 */
const POSSESSIONS = [
  {
    xp: 100,
    points: 300,
    combos: 1,
    items: ['earthquake', 'earthquake'],
    card: 'vs_reveal_items_perm',
    row: [0, 1, 2, 3, 4, 5],
  },
  {
    xp: 200,
    points: 1000,
    combos: 8,
    items: [{ type: 'card', cardId: 'vs_mess', payload: {} }],
    card: 'vs_reveal_cards_perm',
    row: [5, 4, 3, 2, 1, 0, 5, 4],
  },
  {
    xp: 50,
    points: 500,
    combos: 2,
    items: ['ice_boot'],
    card: 'vs_parasite_boost_perm',
    row: [1, 2, 3, 4, 5, 0, 1],
  },
  {
    xp: 70,
    points: 700,
    combos: 3,
    items: ['hook_shield'],
    card: 'vs_reveal_cards_perm',
    row: [2, 3, 4, 5, 0],
  },
] as const;

function endow(player: Player, { xp, points, combos, items, card, row }: (typeof POSSESSIONS)[number]): void {
  const { game } = player;
  game._xpState.value = xp;
  // Missions exist only once the game has started, and a mode without these kinds simply keeps
  // none of the values.
  for (const mission of game._missionState.currentMissions) {
    if (mission.kind === 'score') mission.completed = points;
    if (mission.kind === 'duel_combo') mission.completed = combos;
  }
  game._replaceVersusInventory(items);
  game._replaceVersusActiveCards([{ id: card, levelsRemaining: 0 }]);
  layBoard(player, [[...row]]);
}

function endMatch(game: GamePorts): void {
  game._clearVersusWallAttackState();
  game._clearVersusInventoryExchangeState();
  game._clearVersusCardExchangeState();
  game._clearVersusBoardExchangeState();
  game._clearVersusXPAttackState();
  game._clearVersusInvasionState();
  game._versusAttackState.release();
}

/** A fresh match, in which all own different things. */
export async function startMatch(
  mode: VersusMissionsMode,
  how: Wire = 'sound',
  { seats = 2, race = false }: Seating = {},
): Promise<Player[]> {
  // Has to be asked before anyone joins, because the list is no longer empty afterwards.
  const isFirst = joined.length === 0;
  const roster = IDS.slice(0, seats);
  // Only the missing seats are filled: with two already joined, a match for four adds the last
  // two.
  for (const id of roster.slice(joined.length)) joined.push(await join(id));
  if (isFirst) {
    // The page's own game would draw its menu, and from the same random numbers.
    await window.QuorravelTest.dispose();
    // An invasion goes by the wall clock.
    Date.now = () => clock.now;
  }
  await breathe();
  // Seeded after the joining, so that a match draws the same numbers whether or not new games had
  // to be set up for it.
  seedChance(7919);
  // These are still the players of the previous match. Their running flag is lowered too, or the
  // wait further down could take the old game for the new one.
  for (const { game, stream } of players) {
    endMatch(game);
    stream.reset();
    game._runMode.running = false;
  }
  players = joined.slice(0, seats);
  challenge = matchWith(mode, roster, race);
  for (const { game, stream } of players) {
    game.window.QuorravelActiveChallenge = challenge;
    stream.ingest(challenge);
    game.hideStartScreen();
    game.startGame(null, mode === 'deathmatch' ? 1 : LEVEL, {
      versus: true,
      versusChallengeId: challenge.id,
      versusRoster: roster,
      versusSeed: 1,
      versusRound: 1,
      versusRules: challenge.rules,
      silentAudio: true,
    });
  }
  // Drops whatever the previous match or the start has left on the wire.
  inFlight = [];
  for (
    let waits = 0;
    !players.every(({ game }) => game._runMode.running && game._gameBoard.current);
    waits++
  ) {
    // Gives up after 51 rounds of 300 ms, about 15 seconds on the trial clock.
    if (waits > 50) throw new Error('The match does not start');
    await pass(300);
  }
  for (const [index, player] of players.entries()) {
    endow(player, POSSESSIONS[index]);
    // Whatever was sent or suffered during the start doesn't count.
    Object.assign(player, { connected: true, sent: [], suffered: new Set() });
  }
  await pass(500);
  // Set last, so the chosen trouble begins with what the test itself plays.
  wire = how;
  return players;
}

/** All that an attack can do to a player, or bring in. */
export function sheetOf({ game, suffered }: Player) {
  // Items and cards are sorted, as their order tells nothing about ownership, and the board keeps
  // only rows with something in them. Experience still on its way to the bar is counted in.
  const { visible, queued } = game._inventoryState;
  const progress = (kind: string) =>
    game._missionState.currentMissions.find((mission) => mission.kind === kind)?.completed ?? 0;
  const rows = game._gameBoard.grid.filter((row) => row.some(Boolean));
  return {
    xp: game._xpState.value + game._xpState.pendingValue,
    points: progress('score'),
    combos: progress('duel_combo'),
    health: game._deathmatchRunState.health,
    level: game._runProgress.level,
    items: [...visible, ...queued]
      .map((item) => (game._isInventoryCardItem(item) ? item.cardId : item))
      .sort(),
    cards: game._cardState.activeCards.map(({ id }) => id).sort(),
    board: rows.map((row) => row.map((cell) => cell?.type ?? cell?.kind ?? '.').join(' ')),
    suffered: [...suffered],
    running: game._runMode.running,
  };
}

export type Sheet = ReturnType<typeof sheetOf>;

/** How many of the player's attacks have had no answer. */
export function unanswered({ game }: Player): number {
  // Parasites keep their entry while they feed, so one counts as unanswered only while none has
  // attached. Elsewhere every key still in a map is an attack that waits; values that aren't maps
  // add nothing.
  const { parasite, ...others } = game._versusPendingAttacks;
  const entries = Object.values(others).flatMap((value) => (value instanceof Map ? [...value.keys()] : []));
  return entries.length + [...parasite.values()].filter(({ attached }) => attached === 0).length;
}

const attackBench = { startMatch, announce, use, pass, settle, layBoard, sheetOf, unanswered };
export type AttackBench = typeof attackBench;

// A test outside the page can reach functions only through window, so the bench is published
// there.
Object.assign(window, { attackBench });
