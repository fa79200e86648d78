/*
 * Sets up the Hall of Fame, the prompt for a new record and the window with a world's scores in a
 * page without a game or a server. Scores and answers are made up here, and most of what the three
 * ask of their surroundings is either a fixed value or a line in a shared list of calls. A test
 * creates the bench through the window, steers it by changing the boards and the pressed button,
 * and then reads and empties the list.
 */
import { escapeMarkup } from '../app/scripts/community/social-markup';
import { createRankingsRuntimeDomain } from '../app/scripts/rankings/hall-of-fame/rankings-runtime-domain';
import { createHighscorePromptController } from '../app/scripts/rankings/highscore-prompt';
import type { ScoreRow } from '../app/scripts/rankings/record-types';
import { createWorldScoresModal } from '../app/scripts/rankings/world-scores-modal';
import { BLOCK_DEFS, configuredStandardTypes } from '../app/scripts/rules/block-table';
import { rankMedalForRank } from '../app/scripts/rules/rank-medal';
import type { RuntimeWindow } from '../app/scripts/runtime/runtime-environment-types';

/** Runs in the page: the Hall of Fame over an empty menu. What it asks of the game is written down. */
function createHallOfFameBench() {
  const calls: string[] = [];
  const note =
    (name: string) =>
    (...values: unknown[]): void => {
      // Callbacks among the arguments are left out, the rest is joined by spaces: a call with w1
      // becomes "returnToCommunity w1", one without arguments just the name.
      calls.push([name, ...values.filter((value) => typeof value !== 'function')].join(' '));
    };
  // Scores fall as the index rises, so the rows are already in order of rank: s1 has 899, s20 has
  // 880.
  const row = (index: number): ScoreRow => ({
    scoreId: `s${index}`,
    name: `Player ${index}`,
    score: 900 - index,
  });
  const rowsOf = (count: number) => Array.from({ length: count }, (_, index) => row(index + 1));
  /** How many records each board has; null for one that can't be had. */
  const boards: Record<string, number | null> = { campaign: 40, survival: 0, coop: null, classic: 2, w1: 12 };
  // Only the campaign can be shown from the cache; other boards have to be fetched.
  const cached = new Set(['campaign']);
  const pad = { pressed: null as number | null };

  const timers = {
    startTimeout: (run: () => void, ms?: number) => window.setTimeout(run, ms),
    cancelTimeout: (timer?: number | null) => window.clearTimeout(timer ?? undefined),
    startInterval: (run: () => void, ms?: number) => window.setInterval(run, ms),
    cancelInterval: (timer?: number | null) => window.clearInterval(timer ?? undefined),
    requestFrame: (run: (time: number) => void) => window.requestAnimationFrame(run),
    cancelFrame: (frame: number) => window.cancelAnimationFrame(frame),
  };
  // The page's language is put behind the key, so a test sees both: "-es" turns rankings.elite
  // into rankings.elite-es. With no language set the key comes back bare.
  const translate = (key: string) => key + document.documentElement.lang;
  // Answers by path alone, whatever the host. An unknown path still gets a plain ok, since
  // spreading undefined adds nothing.
  const request = async (address: string | URL | Request): Promise<Response> => {
    const { pathname, searchParams } = new URL(String(address), 'https://backend.example');
    const answers: Record<string, object> = {
      '/worlds/public': {
        worlds: Array.from({ length: 12 }, (_, i) => ({ worldId: `w${i + 1}`, name: `World ${i + 1}` })),
      },
      '/campaigns/public': { campaigns: [] },
      '/highscores/top': { scores: [{ userSub: 'ann', scoreId: searchParams.get('worldId') }] },
      '/social/leaderboard': { players: [{ id: 'ann', name: 'Ann', elo: 1500 }] },
    };
    return Response.json({ ok: true, ...answers[pathname] });
  };
  const fetchTop = async (worldId = 'campaign') => {
    const count = boards[worldId];
    // Both null and a board that isn't listed fail here, while 0 passes and gives an empty list.
    // That keeps "no records" apart from "can't be had".
    if (typeof count !== 'number') throw new Error('highscores-load-failed');
    return rowsOf(count);
  };
  // The count is read at each call, so a test that changes a board changes its cached rows too.
  const readCache = (worldId: string) => (cached.has(worldId) ? rowsOf(boards[worldId] ?? 0) : null);
  const attractor = {
    fromRankings: false,
    stop: note('attractor.stop'),
    schedule: note('attractor.schedule'),
    tick() {},
  };

  const hall = createRankingsRuntimeDomain({
    ...timers,
    window: window as unknown as RuntimeWindow,
    document,
    persistentStore: { getItem: () => null } as unknown as Storage,
    fetch: request,
    fetchUser: request,
    editorApi: '',
    scoresApi: '',
    // The same id stands in the answers for scores and players, which makes those entries the
    // signed-in player's own.
    getUser: () => ({ sub: 'ann' }),
    getUserSub: () => 'ann',
    isOnline: () => false,
    isAdminModeActive: () => false,
    isVideoRecording: () => false,
    recentWorldIds: () => Array.from({ length: 12 }, (_, i) => `w${i + 1}`),
    recentCampaignIds: () => [],
    onGoldStatusChange() {},
    readHighscoresCache: readCache,
    isHighscoresCacheFresh: () => true,
    fetchHighscoresTop: fetchTop,
    // A failed refresh ends as null and not as a rejection.
    refreshHighscoresInBackground: ({ worldId } = {}) => fetchTop(worldId).catch(() => null),
    readModeScores: () => null,
    rankingSeconds: () => 60,
    formatMinutes: () => '1 min',
    formatSurvival: () => '1:00',
    // Marks the row of rank 20 as the player's latest, which the tests look for on the campaign
    // board.
    isLastSubmittedHighscore: ({ scoreId }) => scoreId === 's20',
    translate,
    language: () => 'en',
    locale: () => 'en-US',
    localizedContentText: String,
    applyI18n() {},
    formatElo: String,
    configuredStandardTypes,
    blockDefs: BLOCK_DEFS,
    blockAssetUrl: () => '',
    blockBaseAsset: '',
    communityAssetUrl: () => '',
    communityMapUrl: () => '',
    assetUrl: (path) => path,
    attractor,
    attractorRankingsMs: 10_000,
    attractorMainIdleMs: 5000,
    loadingBar: () => '<i class="qv-loading-bar"></i>',
    escHtml: escapeMarkup,
    returnToCommunity: note('returnToCommunity'),
    showStartScreen: note('showStartScreen'),
    closeInventoryScreen() {},
    playMenuConfirmSound: note('confirm'),
    // With null no button matches, so nothing counts as pressed.
    buttonEdge: (_, index) => index === pad.pressed,
    dispatchKey: note('key'),
    deadZone: 0.42,
  });

  const prompt = createHighscorePromptController({
    ...timers,
    document,
    translate,
    rankMedal: rankMedalForRank,
    signedIn: () => true,
    currentPublicName: () => 'Ann',
    onSubmit: note('submit'),
    onSkip: note('skip'),
  });
  // Needs the hall built first, because its rows are drawn by the hall's renderer.
  const worldScores = createWorldScoresModal({
    ...timers,
    document,
    t: translate,
    cssAssetUrl: (path) => path,
    loadingBar: () => '',
    readCache,
    fetchTop,
    renderScores: hall.renderer.renderWorldScores,
  });

  // The boards and the pad are handed out as the live objects, so changes from outside take effect
  // here. Taking the calls also empties the list, and each check sees only what came since the
  // last one.
  return { hall, prompt, worldScores, attractor, boards, pad, take: () => calls.splice(0) };
}

export type HallOfFameBench = ReturnType<typeof createHallOfFameBench>;

Object.assign(window, { createHallOfFameBench });
