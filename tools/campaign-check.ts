// Refuses what the game would silently drop, and boards and secrets that can't work as drawn.
import { CELL_CODES, LANGUAGES, ROWS, STANDARD_ORDER } from './campaign-format.ts';
import type { Board, Campaign, Cell, CellDetails, Goal, Level, Pattern } from './campaign-types.ts';

/** Notes one fault. */
type Say = (fault: string) => void;

/**
 * Rows count from 0 at the top to 13 on the floor, so a level may draw in its ten lowest rows.
 */
const FIRST_BOARD_ROW = 4;
/**
 * A secret's pattern may reach two rows higher than the cells that stand on the board from the
 * start.
 */
const FIRST_SECRET_ROW = 2;
const HINT_LENGTH = 64;
const MOST_GOALS = 5;
/**
 * Sizes of a link. A goal for a certain block has its size in linkSize, any other goal has it in
 * kind.
 */
const LINK_SIZES = ['simple', 'air', 'double', 'triple', 'any'];

/**
 * These may fall, may stand on a skull and, but for steel and black_hole, may hide something.
 */
const OBSTACLES = [
  'brick',
  'brick_damaged',
  'steel',
  'lava',
  'woodencrate',
  'cursed_statue',
  'steampunk_gear',
  'black_hole',
];
/**
 * Besides the standard symbols, only these can be the block of a goal or a part of a secret.
 */
const LINKING_SPECIALS = ['bomb', 'skull', 'hook', 'portal'];
/**
 * What "falls" may name. The standard symbols are missing, because the level's symbol count
 * decides about them.
 */
const FALLING = [
  ...LINKING_SPECIALS,
  'ice',
  'sand',
  'metal',
  'anvil',
  'mistery',
  'joker',
  'board_flip',
  ...OBSTACLES,
];
const ITEMS = [
  'ice_boot',
  'potion',
  'earthquake',
  'goldbag',
  'chest_bronze',
  'chest_silver',
  'chest_gold',
  'chest_jewels',
  'hourglass_bronze',
  'hourglass_silver',
  'hourglass_gold',
  'board_clear',
  'card_upgrade',
];
/**
 * Allowed as cells, but a mystery block must become something definite, so checkCell refuses them
 * there.
 */
const PLACEHOLDERS = ['random_standard', 'random_item', 'random_block', 'random_special'];
const CONTAINERS = ['ice', ...OBSTACLES.filter((id) => id !== 'steel' && id !== 'black_hole')];
const HIDEABLE = [...ITEMS, 'hook', 'skull', 'portal', 'random_item'];
const KNOWN = new Set([...Object.values(CELL_CODES), ...FALLING, ...ITEMS, ...PLACEHOLDERS]);

/**
 * Two like neighbours from this list are a fault. Others, such as hooks or bricks, may stand side
 * by side.
 */
const MUST_NOT_TOUCH = new Set([...STANDARD_ORDER, 'bomb', 'skull', 'portal']);
const BRICK_COLORS =
  'default terracotta green dark_green blue navy brown light_gray neutral_gray dark_gray black red pink turquoise purple random'.split(
    ' ',
  );

/**
 * A cell is a bare id or a record with details. The checks read it through here and needn't tell
 * the two apart.
 */
const detailsOf = (cell: Cell): CellDetails => (typeof cell === 'object' ? cell : { type: cell });
const typeOf = (cell: Cell) => detailsOf(cell).type;
/**
 * A missing id becomes the text "undefined", which is no hourglass, so optional fields can be
 * passed straight in.
 */
const isHourglass = (id?: string) => String(id).startsWith('hourglass');
const place = (at: string) => at.split(',').map(Number);
/**
 * May name places outside the board. Looking those up finds nothing, so no edge needs a case of
 * its own.
 */
const neighbours = ([row, col]: number[]) => [
  `${row - 1},${col}`,
  `${row + 1},${col}`,
  `${row},${col - 1}`,
  `${row},${col + 1}`,
];
/** What a cell counts as when like blocks must not touch: a mystery block is what it becomes. */
const linksAs = (cell: Cell) => detailsOf(cell).mysteryTarget || typeOf(cell);

/**
 * A missing fall time or symbol count becomes 0 and fails its range. The ranges are written as
 * negations so that NaN fails too. For the time, undefined is a fault, while null stands for "no
 * clock".
 */
function checkSettings(level: Level, say: Say) {
  const { cols, fallMs = 0, maxTypes = 0, timeMs, specialSpawnPercents } = level;
  if (!(cols >= 3 && cols <= 12)) say(`${cols} columns: the board has 3 to 12`);
  if (!(fallMs >= 63 && fallMs <= 500)) say(`fall ${fallMs}: play allows 63 to 500`);
  if (!(maxTypes >= 2 && maxTypes <= STANDARD_ORDER.length)) say(`${maxTypes} symbols: there are 2 to 21`);
  if (timeMs === undefined) say('needs a time or "no clock"');
  let total = 0;
  for (const [id, percent] of Object.entries(specialSpawnPercents)) {
    if (!FALLING.includes(id)) say(`${id} never falls`);
    // Accepts whole tenths: 2.5 becomes 25 and comes back as 2.5, but 2.25 comes back as 2.3 and
    // is refused. NaN fails the first half.
    if (!(percent > 0) || Math.round(percent * 10) / 10 !== percent)
      say(`${id} ${percent}: tenths of a percent`);
    total += percent;
  }
  if (total > 100) say('more than 100 % falls');
  for (const language of LANGUAGES) {
    if ((level.hint?.[language] ?? '').length > HINT_LENGTH)
      say(`hint (${language}) is longer than ${HINT_LENGTH}`);
  }
}

function checkGoals(level: Level, goals: Goal[], coop: boolean, say: Say) {
  if (goals.length > MOST_GOALS) say(`${goals.length} goals: at most ${MOST_GOALS}`);
  for (const { kind, linkSize, blockIdx, comboSize, count, team, assignee } of goals) {
    const name = `goal ${kind} ${blockIdx ?? comboSize ?? ''}`.trim();
    const size = linkSize ?? kind;
    if (count < 1) say(`${name}: needs a count`);
    // A combo needs a size from 2 to 10. Any other goal must have no combo size and a listed link
    // size, so "1 combo 3" passes and "3 simple 2" doesn't.
    if (
      kind === 'combo'
        ? !(comboSize && comboSize >= 2 && comboSize <= 10)
        : comboSize !== undefined || !LINK_SIZES.includes(size)
    ) {
      say(`${name}: no such goal`);
    }
    if (!coop && (size === 'air' || team || assignee)) say(`${name}: only in co-op`);
    if (size === 'air' && (team || assignee)) say(`${name}: a link in the air belongs to both`);
    if (blockIdx && !canFall(level, blockIdx)) say(`${name}: never falls here`);
    // Falling is not enough: ice can fall, but a goal to link it could not be met.
    if (blockIdx && ![...STANDARD_ORDER, ...LINKING_SPECIALS].includes(blockIdx)) say(`${name}: never links`);
  }
}

/**
 * A standard symbol falls when its place in the order is below the symbol count: with 4 symbols,
 * places 0 to 3. Anything else needs a percentage above 0; one that isn't listed is undefined,
 * which fails the comparison.
 */
function canFall(level: Level, id: string): boolean {
  const rank = STANDARD_ORDER.indexOf(id);
  return rank >= 0 ? rank < (level.maxTypes ?? 0) : level.specialSpawnPercents[id] > 0;
}

function checkCell(level: Level, at: string, cell: Cell, say: Say) {
  const { type, hiddenReward, mysteryTarget, brickColor, boardFlipIntervalMs } = detailsOf(cell);
  if (!KNOWN.has(type)) say(`${at}: no block "${type}"`);
  if (place(at)[0] < FIRST_BOARD_ROW) say(`${at}: the rows above ${FIRST_BOARD_ROW} stay free`);
  if (STANDARD_ORDER.includes(type) && !canFall(level, type))
    say(`${at}: ${type} never falls here, so it never links`);
  if (hiddenReward && !(CONTAINERS.includes(type) && HIDEABLE.includes(hiddenReward))) {
    say(`${at}: ${type} can't hide ${hiddenReward}`);
  }
  if (
    mysteryTarget &&
    (type !== 'mistery' || !KNOWN.has(mysteryTarget) || PLACEHOLDERS.includes(mysteryTarget))
  ) {
    say(`${at}: ${type} can't become ${mysteryTarget}`);
  }
  if (mysteryTarget === 'mistery' || mysteryTarget === 'board_flip')
    say(`${at}: can't become ${mysteryTarget}`);
  if (brickColor && !BRICK_COLORS.includes(brickColor)) say(`${at}: no brick colour ${brickColor}`);
  // The source gives seconds and the reader turns them into milliseconds, so "every 30" arrives as
  // 30000.
  if (boardFlipIntervalMs && ![30000, 60000, 90000].includes(boardFlipIntervalMs))
    say(`${at}: turns every 30, 60 or 90`);
  // Looks at what the cell is, hides and becomes, since an hourglass can come out of each.
  if (level.timeMs === null && [type, hiddenReward, mysteryTarget].some(isHourglass))
    say(`${at}: an hourglass without a clock`);
}

function checkBoard(level: Level, board: Board, say: Say) {
  const all = Object.entries(board);
  // Counts the cells that are, hide or become the id. A cell counts once, even if it matches
  // twice.
  const holding = (id: string) =>
    Object.values(board)
      .map(detailsOf)
      .filter((cell) => [cell.type, cell.hiddenReward, cell.mysteryTarget].includes(id)).length;
  for (const id of ['potion', 'earthquake', 'board_flip']) if (holding(id) > 1) say(`more than one ${id}`);
  for (const [at, cell] of all) {
    checkCell(level, at, cell, say);
    const [row, col] = place(at);
    const type = linksAs(cell);
    // Looking only down and to the right meets each pair of neighbours once, so a pair isn't
    // reported twice.
    for (const next of [`${row + 1},${col}`, `${row},${col + 1}`]) {
      if (MUST_NOT_TOUCH.has(type) && board[next] && linksAs(board[next]) === type)
        say(`${at} and ${next}: two ${type}s touch`);
    }
    const below = board[`${row + 1},${col}`];
    // Here a mystery block counts as itself, not as what it becomes, so it may not stand on a
    // skull.
    const weighs = !OBSTACLES.includes(typeOf(cell)) && !ITEMS.includes(typeOf(cell));
    if (below && typeOf(below) === 'skull' && weighs) say(`${at}: ${typeOf(cell)} stands on a skull`);
  }
}

/** A secret is found by closing the gaps of a picture: they must be open, supported and not link too early. */
function checkSecret(level: Level, board: Board, say: Say) {
  const { secret } = level;
  // A co-op board of its own sets the secret to null when it has none, and that ends the check
  // here.
  if (!secret) return;
  const { pattern, rewards } = secret;
  for (const [column, id] of Object.entries(rewards)) {
    // Columns count from 0: on a board of 8 columns, 7 is the last that can hold a reward.
    if (!/^\d+$/.test(column) || Number(column) >= level.cols) say(`secret: no column ${column}`);
    if (!KNOWN.has(id)) say(`secret: no reward "${id}"`);
    if (level.timeMs === null && isHourglass(id)) say('secret: an hourglass without a clock');
  }
  if (!Object.keys(rewards).length || !Object.keys(pattern).length)
    say('secret: needs a pattern and rewards');

  const gaps: string[] = [];
  for (const [at, id] of Object.entries(pattern)) {
    if (place(at)[0] < FIRST_SECRET_ROW) say(`secret ${at}: above the rows that count`);
    if (!STANDARD_ORDER.includes(id) && !LINKING_SPECIALS.includes(id))
      say(`secret ${at}: ${id} can't stay in a pattern`);
    // Places of the pattern that are empty on the board are the gaps to close. The others must
    // hold the very block that the pattern shows.
    if (!board[at]) gaps.push(at);
    else if (typeOf(board[at]) !== id)
      say(`secret ${at}: the board has ${typeOf(board[at])} there, not ${id}`);
  }
  if (!gaps.length) say('secret: complete from the start');
  if (gaps.length > 4) say('secret: more than four gaps');
  for (const at of gaps) {
    const [row, col] = place(at);
    if (!canFall(level, pattern[at])) say(`secret ${at}: ${pattern[at]} never falls here`);
    // Looks through the whole column above the gap, not just the next cell.
    for (let above = 0; above < row; above++) if (board[`${above},${col}`]) say(`secret ${at}: covered`);
  }
  // With four gaps there are at most 24 orders to try. Longer lists are reported above and not
  // searched.
  if (gaps.length <= 4 && !canClose(gaps, pattern, board)) say('secret: can be closed in no order');
}

/**
 * Tries each gap as the next to close and asks itself about the rest; one order that works is
 * enough. With gaps at 12,0 and 13,0 the upper one has no support at first, so 13,0 is closed
 * first on the floor and then carries 12,0.
 */
function canClose(gaps: string[], pattern: Pattern, board: Board): boolean {
  if (!gaps.length) return true;
  return gaps.some((at) => {
    const [row, col] = place(at);
    const support = board[`${row + 1},${col}`];
    // A piece rests on the floor or on a cell below it, which may be a gap closed earlier. The
    // blocks named here don't count as support.
    const rests =
      row === ROWS - 1 ||
      (support && !['skull', 'ice', 'portal', 'lava', ...ITEMS].includes(typeOf(support)));
    // A gap whose symbol meets its like would link at once and spoil the picture, so only the last
    // gap may do that.
    const links = neighbours(place(at)).some((next) => board[next] && linksAs(board[next]) === pattern[at]);
    if (!rests || (links && gaps.length > 1)) return false;
    // Goes on with a copy of the board, so a failed order leaves nothing behind for the next one.
    return canClose(
      gaps.filter((other) => other !== at),
      pattern,
      { ...board, [at]: pattern[at] },
    );
  });
}

/** Every fault of the campaign, one line each. */
export function campaignFaults({ worlds, cells }: Campaign): string[] {
  // Faults are collected rather than thrown, so one run shows them all, each with its world and
  // level.
  const faults: string[] = [];
  for (const world of worlds) {
    const ids = new Set<string>();
    for (const level of world.levels) {
      const say: Say = (fault) => faults.push(`${world.key}, ${level.title.en}: ${fault}`);
      const board = cells[`${world.id}:${level.id}`];
      // Ids are made from the English titles, so "Big Fall" and "Big fall!" clash. Their boards
      // would share one key.
      if (ids.has(level.id)) say('title used twice');
      ids.add(level.id);
      checkSettings(level, say);
      checkGoals(level, level.missions, false, say);
      checkBoard(level, board, say);
      checkSecret(level, board, say);
      // The co-op level is the solo level with its own settings laid over it, so whatever co-op
      // doesn't mention is inherited, the secret included.
      const coop = { ...level, ...level.coopConfig };
      const sayCoop: Say = (fault) => say(`co-op: ${fault}`);
      checkGoals(coop, level.coopMissions ?? [], true, sayCoop);
      // Without settings of its own, co-op plays by what was checked above, and only its goals
      // were new.
      if (!level.coopConfig) continue;
      checkSettings(coop, sayCoop);
      // The solo board is checked again if co-op has none of its own: fewer symbols or a missing
      // clock can make the same cells wrong.
      checkBoard(coop, coop.cells ?? board, sayCoop);
      checkSecret(coop, coop.cells ?? board, sayCoop);
    }
    // The sample builder and the tests drop this fault by its last words, so a new wording must be
    // changed there too.
    if (world.levels.filter((level) => level.secret).length < 2)
      faults.push(`${world.key}: needs two secrets`);
  }
  return faults;
}
