// Reads the campaign's level sources (app/scripts/campaign/levels/*.txt). The form is described in the
// README beside them; this file only turns it into the records that the game loads.
import type {
  Board,
  Cell,
  CellDetails,
  CoopConfig,
  Falls,
  Goal,
  Level,
  Localized,
  Pattern,
  Secret,
  Settings,
  World,
} from './campaign-types.ts';

/**
 * Rows are numbered 0 to 13 from the top, and drawings are placed from the bottom up.
 */
export const ROWS = 14;
/**
 * Also the order in which a source writes its translations.
 */
export const LANGUAGES = ['en', 'es', 'zh-CN'] as const;

/** Board letters of the standard symbols, in the order in which a level's symbol count enables them. */
const SYMBOL_CODES = {
  d: 'diamond',
  x: 'cross',
  o: 'circle',
  e: 'emerald',
  w: 'drop',
  v: 'oval_v',
  h: 'heart',
  n: 'doughnut',
  u: 'oval_h',
  s: 'star5',
  g: 'octagon',
  r: 'rhombus',
  c: 'clover',
  f: 'ghost',
  q: 'square',
  t: 'star8',
  m: 'moon',
  a: 'triangle',
  k: 'crown',
  p: 'pacman',
  y: 'triangle_invert',
};

/**
 * Capitals and signs, so that none clashes with the small letters of the symbols. A dot can't be
 * used, because it draws an empty cell, and digits belong to each level's own legend.
 */
const OTHER_CODES = {
  K: 'skull',
  B: 'bomb',
  I: 'ice',
  A: 'anvil',
  P: 'portal',
  H: 'hook',
  J: 'joker',
  M: 'mistery',
  D: 'sand',
  T: 'metal',
  F: 'board_flip',
  '#': 'brick',
  '%': 'brick_damaged',
  '=': 'steel',
  '~': 'lava',
  '+': 'woodencrate',
  '&': 'cursed_statue',
  '*': 'steampunk_gear',
  '@': 'black_hole',
  $: 'goldbag',
  '?': 'random_standard',
};

/**
 * The order comes from the order of the keys above, so moving a line there changes which symbols a
 * level enables.
 */
export const STANDARD_ORDER = Object.values(SYMBOL_CODES);
export const CELL_CODES: Record<string, string> = { ...SYMBOL_CODES, ...OTHER_CODES };

class SourceError extends Error {
  constructor(place: string, message: string) {
    super(`${place}: ${message}`);
  }
}

/**
 * "Twins' Room!" becomes "twins-room-" and then "twins-room". The result is the level's id and
 * part of its board's key, so a changed English title changes both.
 */
const slug = (title: string) =>
  title
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '');

/**
 * An empty text gives one empty phrase, not an empty list, so "goals" with nothing after it is
 * refused as an unknown goal.
 */
const list = (text: string) => text.split(',').map((part) => part.trim());

function localized(text: string, place: string): Localized {
  const parts = text.split('|').map((part) => part.trim());
  // Exactly three parts, none of them blank: a missing translation stops the build instead of
  // showing up as an empty title.
  if (parts.length !== LANGUAGES.length || parts.some((part) => !part)) {
    throw new SourceError(place, `needs ${LANGUAGES.join(' | ')}: ${text}`);
  }
  const [en, es, chinese] = parts;
  return { en, es, 'zh-CN': chinese };
}

/** What the words of "play" set, each with what it reads. */
const SETTINGS: [form: RegExp, read: (found: string[]) => Partial<Settings>][] = [
  [/^(\d+) columns$/, ([, count]) => ({ cols: Number(count) })],
  [/^(\d+) symbols$/, ([, count]) => ({ maxTypes: Number(count) })],
  [/^fall (\d+)$/, ([, ms]) => ({ fallMs: Number(ms) })],
  [
    /^time (\d+):([0-5]\d)$/,
    ([, minutes, seconds]) => ({ timeMs: (Number(minutes) * 60 + Number(seconds)) * 1000 }),
  ],
  [/^no clock$/, () => ({ timeMs: null })],
];

/** "8 columns, 5 symbols, fall 420, time 3:00", "no clock" */
function readSettings(text: string, place: string): Partial<Settings> {
  const settings = {};
  for (const phrase of list(text)) {
    const setting = SETTINGS.find(([form]) => form.test(phrase));
    if (!setting) throw new SourceError(place, `unknown setting "${phrase}"`);
    const [form, read] = setting;
    // The form has just matched this phrase, so exec can't give null. "time 3:30" adds timeMs (3 ×
    // 60 + 30) × 1000 = 210000. A phrase of the same kind later in the list replaces the earlier
    // value.
    Object.assign(settings, read(form.exec(phrase)!));
  }
  return settings;
}

/** "bomb 4, skull 2.5": what falls beside the symbols, in percent of all pieces. */
function readFalls(text: string, place: string): Falls {
  const percents: Record<string, number> = {};
  // "nothing" stands for an empty list; readLevel also uses it to get the defaults.
  for (const phrase of text === 'nothing' ? [] : list(text)) {
    const m = /^(\w+) ([\d.]+)$/.exec(phrase);
    if (!m) throw new SourceError(place, `unknown fall "${phrase}"`);
    // The pattern lets "1.2.3" through, which becomes NaN; campaignFaults reports it, as it does
    // ids that don't fall.
    percents[m[1]] = Number(m[2]);
  }
  // The game lets bombs and skulls fall unless a level says no.
  const allowedSpecials: Record<string, boolean> = { bomb: false, skull: false };
  // "bomb 4" alone gives bomb true and skull false.
  for (const id of Object.keys(percents)) allowedSpecials[id] = true;
  return { allowedSpecials, specialSpawnPercents: percents };
}

/** "8 simple, 2 double of heart, 1 combo 3", in co-op also "3 air", "2 triple together", "4 any by guest" */
function readGoals(text: string, place: string): Goal[] {
  // "2 double of heart" becomes kind "block" with blockIdx "heart", linkSize "double" and count 2;
  // "1 combo 3" keeps "combo" as its kind. Parts that aren't written leave no key at all. Only the
  // form is judged here: whether such a goal exists is for campaignFaults.
  return list(text).map((phrase) => {
    // "together" and "by" exclude each other, so a goal can't belong to the team and to one
    // player.
    const m = /^(\d+) (\w+)(?: (\d+))?(?: of (\w+))?(?: (together)| by (host|guest))?$/.exec(phrase);
    if (!m) throw new SourceError(place, `unknown goal "${phrase}"`);
    const [, count, kind, comboSize, block, together, assignee] = m;
    return {
      ...(block ? { kind: 'block', blockIdx: block, linkSize: kind } : { kind }),
      ...(comboSize && { comboSize: Number(comboSize) }),
      ...(together && { team: true }),
      ...(assignee && { assignee }),
      count: Number(count),
    };
  });
}

/** "1 = brick, hides chest_gold, colour navy" */
function readCellDetails(text: string, place: string): Cell {
  const [type, ...details] = list(text);
  const cell: CellDetails = { type };
  for (const detail of details) {
    const [word, value] = detail.split(' ');
    if (word === 'hides') cell.hiddenReward = value;
    else if (word === 'becomes') cell.mysteryTarget = value;
    else if (word === 'colour') cell.brickColor = value;
    else if (word === 'every') cell.boardFlipIntervalMs = Number(value) * 1000;
    else throw new SourceError(place, `unknown detail "${detail}"`);
  }
  // A cell without details stays a bare id, the same form that the shared codes give.
  return details.length ? cell : type;
}

/** A drawing stands on the floor: its last line is the board's bottom row. Blanks between cells don't count. */
function readDrawing<Drawn extends Cell>(
  lines: string[],
  cols: number,
  legend: Record<string, Drawn>,
  place: string,
) {
  const cells: Record<string, Drawn | string> = {};
  // Blanks are taken out before counting, so "d . x" and "d.x" are both three cells.
  const rows = lines.map((line) => [...line.replace(/\s/g, '')]);
  rows.forEach((codes, k) => {
    if (codes.length !== cols) {
      throw new SourceError(place, `"${lines[k].trim()}" has ${codes.length} cells, not ${cols}`);
    }
    // With two lines of 14 rows, the first gets 14 - 2 + 0 = 12 and the last 13, the floor.
    const row = ROWS - rows.length + k;
    codes.forEach((code, col) => {
      if (code === '.') return;
      // The level's own legend comes before the shared codes. A code found in neither is an error,
      // not an empty cell.
      const cell = legend[code] ?? CELL_CODES[code];
      if (!cell) throw new SourceError(place, `unknown cell "${code}"`);
      cells[`${row},${col}`] = cell;
    });
  });
  return cells;
}

const isBrick = (type: string) => type === 'brick' || type === 'brick_damaged';

/**
 * Gives the colour to bricks that have none; a brick with its own colour keeps it. The cells
 * passed in are not changed, but without a colour the same object is returned, not a copy.
 */
function paintBricks(cells: Board, brickColor?: string): Board {
  if (!brickColor) return cells;
  return Object.fromEntries(
    Object.entries(cells).map(([at, cell]) => {
      const record: CellDetails = typeof cell === 'string' ? { type: cell } : cell;
      return [at, isBrick(record.type) && !record.brickColor ? { ...record, brickColor } : cell];
    }),
  );
}

/**
 * Makes a new map with each column shifted: by 2, "13,0" becomes "13,2". Nothing checks here that
 * the result still fits the board.
 */
const moveRight = <Drawn>(cells: Record<string, Drawn>, by: number): Record<string, Drawn> =>
  Object.fromEntries(
    Object.entries(cells).map(([at, cell]) => {
      const [row, col] = at.split(',').map(Number);
      return [`${row},${col + by}`, cell];
    }),
  );

const WORDS = ['play', 'falls', 'goals', 'hint', 'bricks', 'board', 'secret'];

interface Statement {
  /** What follows the first word. */
  rest: string;
  /**
   * Lines as they stand in the source; empty for words that take no drawing.
   */
  drawing: string[];
}

/** What a level says for one player, or for two, by first word. */
type Side = Partial<Record<string, Statement>>;

/** The lines of one level, told apart by their first word; a drawing follows "board" and "secret". */
function readStatements(lines: string[], place: string) {
  // Goes through the lines with one piece of state: drawing is null outside a drawing and a list
  // inside one. The legend is shared, so digits mean the same on the solo and the co-op board.
  const statements: { solo: Side; coop: Side } = { solo: {}, coop: {} };
  const legend: Record<string, Cell> = {};
  let drawing: string[] | null = null;
  for (const line of lines) {
    const text = line.trim();
    // Only a blank line ends a drawing. A statement right below one would be read as a row of
    // cells.
    if (!text) {
      drawing = null;
      continue;
    }
    if (drawing) {
      drawing.push(line);
      continue;
    }
    const cellDetails = /^(\d) = (.+)$/.exec(text);
    if (cellDetails) {
      legend[cellDetails[1]] = readCellDetails(cellDetails[2], place);
      continue;
    }
    // The text isn't empty, so the pattern matches and the result can't be null. "co-op goals 3
    // air" gives the word "goals" on the co-op side.
    const [, coop, word, rest = ''] = /^(co-op )?(\S+)(?: +(.*))?$/.exec(text)!;
    const side = coop ? statements.coop : statements.solo;
    if (!WORDS.includes(word)) {
      throw new SourceError(place, `unknown line "${text}"`);
    }
    // Solo and co-op are looked up apart, so each may have its own "goals".
    if (word in side) throw new SourceError(place, `"${word}" stands there twice`);
    if (word === 'board' || word === 'secret') drawing = [];
    // Keeps the list itself, and the lines that follow are pushed into it afterwards. For other
    // words drawing is null here, because lines inside a drawing don't get this far.
    side[word] = { rest, drawing: drawing ?? [] };
  }
  return { ...statements, legend };
}

function readSecret({ rest, drawing }: Statement, cols: number, place: string): Secret {
  const rewards: Record<string, string> = {};
  for (const phrase of list(rest)) {
    const [column, id] = phrase.split(' ');
    rewards[column] = id;
  }
  // The empty legend means that digits are refused in a secret: its pattern holds plain ids,
  // without details.
  const pattern: Pattern = readDrawing<string>(drawing, cols, {}, place);
  return { pattern, rewards };
}

/**
 * Sets a key only for a word that was written. The caller lays the result over other settings, and
 * a key with undefined would wipe out an inherited value.
 */
function readSide(side: Side, cols: number, legend: Record<string, Cell>, place: string): CoopConfig {
  return {
    ...(side.play && readSettings(side.play.rest, place)),
    ...(side.falls && readFalls(side.falls.rest, place)),
    ...(side.hint && { hint: localized(side.hint.rest, place) }),
    ...(side.secret && { secret: readSecret(side.secret, cols, place) }),
    ...(side.board && { cells: readDrawing(side.board.drawing, cols, legend, place) }),
  };
}

function readLevel(titleText: string, lines: string[], worldKey: string, worldBricks?: string) {
  const place = `${worldKey}, ${titleText.split('|')[0].trim()}`;
  const title = localized(titleText, place);
  const { solo, coop, legend } = readStatements(lines, place);
  if (!solo.play || !solo.goals) throw new SourceError(place, 'needs "play" and "goals"');

  // The width is read ahead of the rest because drawings are checked against it; without one it is
  // 8.
  const cols = readSettings(solo.play.rest, place).cols ?? 8;
  const { cells = {}, ...settings } = readSide(solo, cols, legend, place);
  // The level's own brick colour goes before the world's.
  const board = paintBricks(cells, solo.bricks?.rest ?? worldBricks);
  // Order matters: the fall defaults come before the settings, so that a "falls" line replaces
  // them. A level without one gets no specials at all.
  const level: Level = {
    id: slug(title.en),
    title,
    cols,
    ...readFalls('nothing', place),
    ...settings,
    missions: readGoals(solo.goals.rest, place),
  };

  if (coop.goals) level.coopMissions = readGoals(coop.goals.rest, place);
  // A level that has only other goals in co-op gets no coopConfig and shares everything else.
  if (Object.keys(coop).some((word) => word !== 'goals')) {
    const coopCols = (coop.play && readSettings(coop.play.rest, place).cols) ?? cols;
    const config = readSide(coop, coopCols, legend, place);
    if (config.cells) {
      config.cells = paintBricks(config.cells, solo.bricks?.rest ?? worldBricks);
      // The secret belongs to the board it was drawn for.
      config.secret ??= null;
    } else if (coopCols !== cols) {
      // The same board with more room on both sides.
      const by = Math.floor((coopCols - cols) / 2);
      // From 8 to 12 columns, by is 2, so column 0 becomes 2 and two free columns stand on each
      // side. The board has its brick colours already.
      config.cells = moveRight(board, by);
      if (level.secret) {
        // The columns are keys and therefore text: without Number, "3" + 2 would give "32". The
        // rewards must move as far as the pattern.
        const rewards = Object.entries(level.secret.rewards).map(([col, id]) => [Number(col) + by, id]);
        config.secret = {
          pattern: moveRight(level.secret.pattern, by),
          rewards: Object.fromEntries(rewards),
        };
      }
    }
    level.coopConfig = config;
  }
  return { level, board };
}

/** One world's source text to its world entry and the boards of its levels. */
export function readWorld(source: string): { world: World; cells: Record<string, Board> } {
  // Comment lines go first, so they may stand above the head or inside a drawing. Blank lines
  // stay, because they end drawings.
  const lines = source.split('\n').filter((line) => !line.startsWith('//'));
  // The first line left must be the head; the brick colour in it is optional, as in "world 1
  // forest, bricks navy | …".
  const head = /^world (\d+) (\w+)(?:, bricks (\w+))? \| (.+)$/.exec(lines.shift() ?? '');
  if (!head)
    throw new SourceError('level source', 'must begin with "world 1 key | English | Spanish | Chinese"');
  const [, id, key, bricks, name] = head;

  const blocks: { title: string; lines: string[] }[] = [];
  for (const line of lines) {
    // Each "== " line opens a level, and the lines up to the next one belong to it. Before the
    // first, only blank lines are allowed.
    if (line.startsWith('== ')) blocks.push({ title: line.slice(3), lines: [] });
    else if (blocks.length) blocks.at(-1)!.lines.push(line);
    else if (line.trim()) throw new SourceError(key, `"${line}" stands before the first level`);
  }
  const levels = blocks.map((block) => readLevel(block.title, block.lines, key, bricks));
  // Boards are returned beside the world, not inside its levels, under keys such as "1:test", by
  // which campaignFaults finds them. If two levels have the same id, the later board replaces the
  // earlier.
  return {
    world: {
      id: Number(id),
      key,
      name: localized(name, key),
      userId: 'campaign',
      levels: levels.map(({ level }) => level),
    },
    cells: Object.fromEntries(levels.map(({ level, board }) => [`${id}:${level.id}`, board])),
  };
}
