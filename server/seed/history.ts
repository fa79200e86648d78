// What players leave behind: scores, votes, level counters and error reports.
import type { LevelEntry } from '../../app/scripts/campaign/campaign-data-types';
import type { Db } from '../database/database';
import { CAMPAIGN_BOARD_PREFIX, FIXED_BOARDS, fileScore } from '../scores/boards';
import { newestCampaigns, toCampaigns } from '../worlds/campaign-rows';
import type { Dice } from './dice';
import type { Cast } from './players';

const FIXED_BOARD_ROWS = 120;
const ERROR_REPORTS = 60;
const BEST_SCORE = 400_000;

/** A board, and the number of levels in each world of the run behind it. */
interface Course {
  boardId: string;
  levelCounts: number[];
}

/**
 * Counts levels through the whole run. With worlds of 3 and 2 levels, a share of 0.5 gives level 3
 * in world 1, and a share of 1 gives level 5 in world 2. A course without levels gives level 1 in
 * world 1.
 */
function placeAt({ levelCounts }: Course, share: number) {
  const worldOfLevel = levelCounts.flatMap((count, index) => Array<number>(count).fill(index + 1));
  const level = Math.max(1, Math.ceil(share * worldOfLevel.length));
  return { level, world: worldOfLevel[level - 1] ?? 1 };
}

/**
 * Files rows from the best down to the last. Everything random comes from the dice, so the order
 * of the draws is part of the result: one more draw changes all that follow.
 */
async function fillBoard(tx: Db, dice: Dice, cast: Cast, course: Course, rows: number): Promise<void> {
  const { administrator, regulars, everybody } = cast;
  const { boardId } = course;
  for (let rank = 0; rank < rows; rank++) {
    // The administrator leads the campaign, which gives him the queen and the king, and is third elsewhere.
    const player =
      rank === (boardId === 'campaign' ? 0 : 2) ? administrator : dice.pick(rank < 20 ? regulars : everybody);
    // Leaves the player out, so that nobody is his own partner.
    const partner = dice.pick(regulars.filter((other) => other !== player));
    // Falls from 1 for the first row to `1 / rows` for the last. At rank 60 of 120 it is 0.5,
    // which gives a score of 100,000 plus 10 to 200, and 1560 seconds.
    const share = (rows - rank) / rows;
    const record = {
      worldId: boardId,
      userSub: player.sub,
      name: player.name,
      score: Math.round(BEST_SCORE * share ** 2) + dice.between(1, 20) * 10,
      ...placeAt(course, share),
      cause: rank === 0 && boardId !== 'survival' ? 'complete' : dice.pick(['overflow', 'timeout', 'skull']),
      durationSeconds: Math.round(60 + 3000 * share),
      ...(boardId === 'coop' && { coopPlayers: [{ userSub: player.sub }, { userSub: partner.sub }] }),
      createdAt: dice.time(),
    };
    await fileScore(tx, record, '', dice.uuid());
  }
}

/**
 * Takes the voters from the end of the cast, so passers-by come first and each player votes once.
 * The count must be at least 1, because `slice(-0)` would return everybody.
 */
async function castVotes(
  tx: Db,
  dice: Dice,
  { everybody }: Cast,
  contentId: string,
  count: number,
): Promise<void> {
  // The chance of an up vote in percent, drawn once for the board so that ratings differ from
  // board to board.
  const liking = dice.between(40, 100);
  const votes = everybody.slice(-count).map(({ sub }) => ({
    sub,
    contentId,
    playCount: dice.between(1, 9),
    vote: dice.between(1, 100) <= liking ? ('up' as const) : ('down' as const),
  }));
  await tx.insertInto('content_play').values(votes).execute();
}

async function countLevels(tx: Db, dice: Dice, levelKeys: string[]): Promise<void> {
  // Both numbers are multiples of the same draw, so completions stay between 5 and 95 percent of
  // the plays. With 7 and 12 drawn, 84 of 140 plays were completed.
  const counters = levelKeys.map((levelKey) => {
    const twenties = dice.between(1, 20);
    return { levelKey, timesPlayed: 20 * twenties, timesCompleted: dice.between(1, 19) * twenties };
  });
  const wholeRun = { levelKey: 'campaign:g0', timesPlayed: 200, timesCompleted: 12 };
  await tx
    .insertInto('level_stat')
    .values([...counters, wholeRun])
    .execute();
}

/**
 * Needs the players, worlds and campaigns to be in the database already, as it reads the last two
 * back and gives each approved world and listed campaign a board.
 */
export async function seedHistory(tx: Db, dice: Dice, cast: Cast): Promise<void> {
  // The fixed order makes the same draws fall to the same worlds on every run.
  const all = await tx
    .selectFrom('world')
    .select(['worldId', 'userId', 'official', 'approved', 'levelCount', 'levels'])
    .orderBy('worldId')
    .execute();
  const official = all.filter((world) => world.official).map(({ levelCount }) => levelCount);
  const worlds = all.filter(({ approved }) => approved);
  const campaigns = await toCampaigns(tx, await newestCampaigns(tx).execute());
  // A world that is not approved counts as 0 levels and so adds nothing to its campaign's course.
  const levelCountOf = (id: string) => worlds.find(({ worldId }) => worldId === id)?.levelCount ?? 0;

  for (const boardId of FIXED_BOARDS) {
    // The campaign and co-op boards run through all official worlds. The other fixed boards get a
    // single world of 20 levels.
    const levelCounts = boardId === 'campaign' || boardId === 'coop' ? official : [20];
    await fillBoard(tx, dice, cast, { boardId, levelCounts }, FIXED_BOARD_ROWS);
  }
  const courses: Course[] = [
    ...worlds.map(({ worldId, levelCount }) => ({ boardId: worldId, levelCounts: [levelCount] })),
    ...campaigns.map(({ campaignId, worldIds = [] }) => ({
      boardId: CAMPAIGN_BOARD_PREFIX + campaignId,
      levelCounts: worldIds.map(levelCountOf),
    })),
  ];
  for (const [index, course] of courses.entries()) {
    await fillBoard(tx, dice, cast, course, dice.between(5, 20));
    // Half have many votes, a quarter a few, the rest none.
    if (index % 2 === 0) await castVotes(tx, dice, cast, course.boardId, dice.between(11, 40));
    else if (index % 4 === 1) await castVotes(tx, dice, cast, course.boardId, dice.between(1, 5));
  }

  // Official levels are numbered through from 1 across all worlds, which leaves `g0` free for the
  // whole run.
  const officialLevels = official.reduce((sum, count) => sum + count, 0);
  await countLevels(tx, dice, [
    ...Array.from({ length: officialLevels }, (_, index) => `campaign:g${index + 1}`),
    ...worlds.flatMap(({ userId, worldId, levels }) =>
      JSON.parse(levels).map(({ id }: LevelEntry) => `user:${userId}:${worldId}:${id}`),
    ),
    ...campaigns.map(({ campaignId }) => `user:${CAMPAIGN_BOARD_PREFIX}${campaignId}:g0`),
  ]);
}

/** With markup in every text, which the log must show as text. */
export async function seedErrorReports(tx: Db, dice: Dice, { regulars }: Cast): Promise<void> {
  const rows = Array.from({ length: ERROR_REPORTS }, (_, index) => {
    // Drawn once, so that the row and the report inside it name the same moment.
    const receivedAt = dice.time();
    const report = {
      eventType: 'client_error',
      source: dice.pick(['window.error', 'unhandledrejection']),
      occurredAt: new Date(receivedAt).toISOString(),
      version: '0.1.0',
      platform: dice.pick(['web', 'desktop']),
      message: `Sample ${index + 1}: <img src=x onerror="alert(1)"> & <b>bold</b>`,
      stack: 'TypeError: </pre><script>alert(2)</script>\n    at land (<anonymous>:1:1)',
      location: `main.js:${dice.between(1, 900)}`,
      userId: dice.pick(regulars).sub,
      mode: dice.pick(['campaign', 'survival', 'versus']),
      world: '<i>forest</i>',
      level: dice.between(1, 10),
      playSeconds: dice.between(1, 900),
      score: dice.between(0, 9000),
    };
    return { id: dice.uuid(), receivedAt, report: JSON.stringify(report) };
  });
  await tx.insertInto('client_error').values(rows).execute();
}
