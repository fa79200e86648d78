/*
 * Runs the spawn rules, the next-piece choices and the bot forecast together, as one game wires
 * them, and checks what comes out. A bench joins the forecast and the spawn composition over
 * shared, mutable plain objects, so a test changes the level, the mode or the card lists and the
 * next call sees it. Without a shared sequence the draws are random, so those tests compare shares
 * over many draws; the versus tests fix a seed and compare whole sequences between two benches.
 */
import { describe, expect, it } from 'vitest';
import type { SpawnRuntimeCompositionPorts } from '../../../app/ports/spawn-runtime';
import {
  BOARD_FLIP_TYPE,
  BRICK_BLOCK_TYPE,
  BRICK_DAMAGED_BLOCK_TYPE,
  configuredStandardTypes,
  MISTERY_TYPE,
  SKULL_TYPE,
} from '../../../rules/block-table';
import { createBombDroughtSession } from '../../blocks/bomb/drought';
import { drawnBoard } from '../../board/board-drawing.fixture';
import type { NextPieceChoice } from '../types';
import { createAdminBotForecastSession } from './next-piece-forecast';
import { createSpawnRuntimeComposition } from './spawn-runtime-composition';

/**
 * What a test may vary; each field left out falls back to a plain game on one empty row.
 */
interface Options {
  board?: string;
  /** Chance of each special, in percent. */
  specials?: Record<string, number>;
  versus?: boolean;
  survival?: boolean;
  luckCount?: number;
  botPlays?: boolean;
}

/** The choice of pieces as the game wires it. */
function spawnBench({ board = '. . . .', specials = {}, luckCount = 0, ...modes }: Options = {}) {
  // The forecast counts these lists and the composition gets the same object, so a pushed choice
  // shortens at once what a bot still has to draw.
  const cards = {
    luckCount,
    lookaheadQueue: [] as number[],
    lookaheadLuckyQueue: [] as boolean[],
    lookaheadDetailsQueue: [] as object[],
  };
  // Kept mutable on purpose: the forecast builds its level key from this object at every call, so
  // setting the level to 2 makes earlier draws stale.
  const config = {
    worldKey: 'forest',
    globalLevel: 5,
    level: 1,
    maxTypes: 4,
    specialSpawnChance: 0,
    specialSpawnPercents: specials,
    allowedSpecials: Object.fromEntries(Object.keys(specials).map((id) => [id, true])),
  };
  const gameBoard = { grid: drawnBoard(board), current: null };
  const runMode = { versus: false, survival: false, ...modes };
  // The forecast and the composition need each other. The ports name a constant that is assigned
  // only further down, which works because creating the session calls none of them; a port called
  // before that assignment would throw.
  const forecast = createAdminBotForecastSession({
    config: () => config as never,
    level: () => 1,
    active: () => Boolean(modes.botPlays),
    // Leaves 4 - 1 - visibleCount pieces for the forecast to draw: 3 with an empty Oracle list, 1
    // with two entries in it.
    limit: () => 4,
    visibleCount: () => cards.lookaheadQueue.length,
    normalize: (choice) => pieces._normalizeSpawnChoice(choice),
    randomNextType: () => pieces.randomNextType(),
    previewCovered: () => false,
    visibleChoices: () => [{ type: pieces._nextPieceChoices.type, lucky: false }],
  });
  const bombDrought = createBombDroughtSession({ start: 12, strong: 18, bonus: 1.5, strongBonus: 3 });
  // Only part of the real ports is filled in, hence the cast: a port that the composition starts
  // to use must be added here by hand. The reward chooser can give just null or 27, which the
  // brick test relies on.
  const api = {
    _gameBoard: gameBoard,
    _runMode: runMode,
    _cardState: cards,
    _runProgress: { activeLevelConfig: config },
    _boardDimensions: { cols: gameBoard.grid[0].length },
    _bombDrought: bombDrought,
    _missionState: { currentMissions: [] },
    _survivalProgress: { level: 1 },
    _coopPeerPieceSession: { piece: null },
    _hiddenRewardCells: { chooseBrickHiddenRewardType: (value: number) => (value < 0.5 ? null : 27) },
    _adminBotForecast: forecast,
    _isDeathmatchMode: () => false,
    _experienceChoiceCount: () => 3,
    _rollXPCards: () => [],
    anchoredMatchGroup: () => null,
    localeForLang: () => 'es-ES',
  } as unknown as SpawnRuntimeCompositionPorts;
  const pieces = createSpawnRuntimeComposition(api);
  return { pieces, cards, config, gameBoard, forecast, bombDrought, runMode };
}

/**
 * Takes bare functions, called without their object, so what is passed in must not depend on its
 * receiver.
 */
const draw = (count: number, next: () => NextPieceChoice): NextPieceChoice[] =>
  Array.from({ length: count }, next);

describe('the next piece', () => {
  it('is one of the level’s symbols, or a special at its chance', () => {
    const plain = spawnBench();
    // With four symbols equally likely, 200 draws miss one of them practically never. Both sides
    // go through the same default sort, which orders numbers as text; only the equal order
    // matters.
    const symbols = new Set(draw(200, plain.pieces.randomNextType).map(({ type }) => type));
    expect([...symbols].sort()).toEqual([...configuredStandardTypes(4)].sort());

    const { pieces } = spawnBench({ specials: { skull: 30 } });
    const skulls = draw(4000, pieces.randomNextType).filter(({ type }) => type === SKULL_TYPE).length;
    // One digit of precision accepts a distance below 0.05. The share of 4000 draws strays by
    // about 0.007 on average, so a chance failure is out of the question in practice.
    expect(skulls / 4000).toBeCloseTo(0.3, 1);
  });

  it('carries the details that its type needs', () => {
    const { pieces } = spawnBench();
    const choices = pieces._nextPieceChoices;
    // A bare number becomes a choice without details, so the colour and the reward seen below were
    // drawn while the choice was prepared.
    pieces._setNextChoice(BRICK_BLOCK_TYPE);
    const { details } = choices;
    expect(details.brickColor).toMatch(/^[a-z_]+$/);
    expect(details.brickColor).not.toBe('random');
    expect([null, 27]).toContain(details.hiddenRewardType);
    // The same type without details keeps the present ones. They pass through preparation again,
    // which must not redraw what is already set.
    choices.setNextType(BRICK_BLOCK_TYPE);
    expect(choices.details).toEqual(details);

    // A null reward is a decided value, not a gap: it gets through normalization and no reward is
    // drawn in its place.
    pieces._setNextChoice({ type: BRICK_BLOCK_TYPE, brickColor: 'green', hiddenRewardType: null });
    expect(choices.details).toEqual({ brickColor: 'green', hiddenRewardType: null });
    // The interval of 45000 is an integer and passes normalization, yet preparation replaces it
    // with one of the three allowed ones.
    pieces._setNextChoice({ type: BOARD_FLIP_TYPE, boardFlipIntervalMs: 45000 });
    expect([30000, 60000, 90000]).toContain(choices.details.boardFlipIntervalMs);
    pieces._setNextChoice({ type: MISTERY_TYPE, mysteryTargetType: 2 });
    expect(choices.details.mysteryTargetType).toBe(2);
    // The details are rebuilt from the new choice alone, so nothing of the previous piece sticks
    // to a plain symbol.
    pieces._setNextChoice(3);
    expect([choices.type, choices.lucky, choices.details]).toEqual([3, false, {}]);
  });

  it('lets nothing else into a choice', () => {
    const { pieces } = spawnBench();
    // The fraction is no integer and becomes type 0, the numeric colour is dropped for not being a
    // string, and the unknown field is never copied.
    expect(pieces._normalizeSpawnChoice({ type: 1.5, brickColor: 7, admin: true } as never)).toEqual({
      type: 0,
      lucky: false,
    });
  });

  it('never turns the board twice', () => {
    const specials = { board_flip: 100 };
    const flips = ({ pieces }: ReturnType<typeof spawnBench>) =>
      draw(20, pieces.randomNextType).filter(({ type }) => type === BOARD_FLIP_TYPE).length;
    const free = spawnBench({ specials });
    // Drawing does not make a piece the next one, so twenty flips in a row do not block each
    // other.
    expect(flips(free)).toBe(20);
    // One flip waiting in the forecast is enough to keep it out of the level draws.
    free.pieces._pushLookaheadChoice(BOARD_FLIP_TYPE);
    expect(flips(free)).toBe(0);
    // Draws from a given pool heed only a flip that is in play, not one that is still to come.
    expect(free.pieces.randomTypeFromPool([BOARD_FLIP_TYPE])).toBe(BOARD_FLIP_TYPE);
    // Here the flip lies on the board, which blocks both ways of drawing: the pool of two shrinks
    // to the symbol 2.
    const lying = spawnBench({ specials, board: 'Fl . . .' });
    expect(flips(lying)).toBe(0);
    expect(lying.pieces.randomTypeFromPool([BOARD_FLIP_TYPE, 2])).toBe(2);
  });

  it('is more often a damaged brick than a whole one in survival, which counts the pieces without a bomb', () => {
    const { pieces, bombDrought } = spawnBench({ survival: true, specials: { brick: 100 } });
    const bricks = draw(2000, pieces.randomNextType).map(({ type }) => type);
    expect(new Set(bricks)).toEqual(new Set([BRICK_BLOCK_TYPE, BRICK_DAMAGED_BLOCK_TYPE]));
    const damaged = bricks.filter((type) => type === BRICK_DAMAGED_BLOCK_TYPE).length;
    expect(damaged / 2000).toBeCloseTo(0.6, 1);
    // No draw was a bomb, so the drought has grown by one for each of the 2000 pieces.
    expect(bombDrought.count).toBe(2000);
  });

  it('falls back to a symbol when every one is excluded', () => {
    const { pieces } = spawnBench();
    const all = configuredStandardTypes(4);
    // With nothing left to choose from, the first configured symbol comes back, and an empty pool
    // gives type 0, so callers get a type in both cases.
    expect(pieces.randomConfiguredStandardType({ excludeTypes: all })).toBe(all[0]);
    expect(pieces.randomTypeFromPool([])).toBe(0);
  });
});

describe('players of one match', () => {
  // Builds one player of a match. Each has a bench of their own, and the common seed is all that
  // ties them together; the seed has to be set before the level's sequence is started from it.
  const player = (options: Options) => {
    const bench = spawnBench({
      versus: true,
      specials: { skull: 20, brick: 20, mistery: 20 },
      board: 'a a b b\na a b b\na a b b',
      ...options,
    });
    bench.pieces._configureVersusPieceSequence({ versusSeed: 12345 });
    bench.pieces._resetVersusPieceSequenceForLevel();
    return bench;
  };
  const strip = (choices: NextPieceChoice[]) => choices.map(({ lucky, ...rest }) => rest);

  it('get the same pieces, whatever else each of them draws', () => {
    const one = player({});
    const other = player({ botPlays: true });
    // Upsets the second player in two ways: a draw for something other than pieces, and three
    // pieces drawn early. Neither may shift the sequence, since early pieces are handed out first
    // and in order.
    other.pieces._versusNextGameplayRandom('random-item');
    other.forecast.ensure();
    const pieces = draw(40, one.forecast.consume);
    expect(draw(40, other.forecast.consume)).toEqual(pieces);
    // The level has four symbols, so more than four kinds prove that specials were compared as
    // well.
    expect(new Set(pieces.map(({ type }) => type)).size).toBeGreaterThan(4);
  });

  it('stay in step when one of them is lucky', () => {
    const plain = strip(draw(60, player({}).forecast.consume));
    const lucky = draw(60, player({ luckCount: 3 }).forecast.consume);
    expect(lucky.some((choice) => choice.lucky)).toBe(true);
    // A lucky piece may differ in type, so only the places without luck are compared. If luck took
    // more or fewer numbers from the shared stream, all places after the first lucky one would
    // drift apart.
    const shared = lucky.flatMap((choice, index) => (choice.lucky ? [] : [index]));
    const types = (choices: { type: number }[]) => shared.map((index) => choices[index].type);
    expect(types(lucky)).toEqual(types(plain));
  });

  it('lose nothing when the Oracle sees less', () => {
    const { pieces, forecast, cards } = player({});
    pieces._pushLookaheadChoice({
      type: BRICK_BLOCK_TYPE,
      lucky: true,
      brickColor: 'red',
      hiddenRewardType: 3,
    });
    // In versus the popped choice goes to the front of the hidden draws, so the next one consumed
    // is that very piece, with its luck and details.
    pieces._popLookaheadChoice();
    expect([cards.lookaheadQueue, cards.lookaheadDetailsQueue]).toEqual([[], []]);
    expect(forecast.consume()).toEqual({
      type: BRICK_BLOCK_TYPE,
      lucky: true,
      brickColor: 'red',
      hiddenRewardType: 3,
    });
  });

  it('start each level with a sequence of its own; other games keep their forecast', () => {
    const { pieces, config, cards, runMode } = player({});
    const first = draw(20, pieces.randomNextType);
    pieces._pushLookaheadChoice(1);
    // The level has to change before the reset, so that the new sequence belongs to level 2.
    config.level = 2;
    pieces._resetVersusPieceSequenceForLevel();
    expect(cards.lookaheadQueue).toEqual([]);
    expect(draw(20, pieces.randomNextType)).not.toEqual(first);
    // The composition holds this same object, so the running game leaves versus here and the reset
    // no longer empties the Oracle's list.
    runMode.versus = false;
    pieces._pushLookaheadChoice(1);
    pieces._resetVersusPieceSequenceForLevel();
    expect(cards.lookaheadQueue).toEqual([1]);
  });
});

describe('the forecast', () => {
  it('draws ahead only for a bot, no further than it thinks', () => {
    const bot = spawnBench({ botPlays: true });
    bot.forecast.ensure();
    expect(bot.forecast.pendingChoices()).toHaveLength(3);
    bot.cards.lookaheadQueue.push(1, 2);
    // Drawing ahead only adds and never trims, so without this reset the three earlier pieces
    // would still be there.
    bot.forecast.reset();
    bot.forecast.ensure();
    expect(bot.forecast.pendingChoices()).toHaveLength(1);
    const player = spawnBench();
    player.forecast.ensure();
    expect(player.forecast.pendingChoices()).toEqual([]);
  });

  it('hands out what it drew, forgets it with the level, and comes back with a saved game', () => {
    const { forecast, config } = spawnBench({ botPlays: true });
    forecast.ensure();
    // These are copies, so consuming a piece below does not alter them.
    const [first, ...rest] = forecast.pendingChoices();
    expect(forecast.consume()).toEqual(first);
    const saved = forecast.snapshot();
    expect(saved.choices).toEqual(rest);
    config.level = 2;
    forecast.discardStale();
    expect(forecast.pendingChoices()).toEqual([]);
    forecast.restore(saved);
    // The restored choices carry the key of level 1. Were the level still 2, the next check would
    // take them for stale and drop them.
    config.level = 1;
    forecast.discardStale();
    expect(forecast.pendingChoices()).toEqual(rest);
  });
});

describe('numbers of the spawn rules', () => {
  // One bench serves the whole block, as the functions tested here just turn numbers into numbers
  // or text.
  const { pieces } = spawnBench();

  it.each([
    [1, 500],
    [2, 490],
    [10, 417],
    [50, 186],
    [104, 63],
    ['x', 500],
  ])('survival level %s falls at %d ms a cell', (level, ms) =>
    expect(pieces._survivalFallMs(level)).toBe(ms),
  );

  it('reads and writes chances', () => {
    // 12.6 is rounded, 150 is cut to the upper limit, and text that is no number gives the default
    // of 10.
    expect([12.6, 150, 'x'].map(pieces.clampSpecialSpawnChancePercent)).toEqual([13, 100, 10]);
    expect(pieces.roundSpecialSpawnPercent(2.46)).toBe(2.5);
    expect(pieces.formatSpawnPercent(33.3333)).toBe('33,33%');
  });
});
