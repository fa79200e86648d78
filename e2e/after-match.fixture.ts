import { createVersusSessionRuntimeComposition } from '../app/scripts/app/assemblies/versus/session/session-assembly';
import type { GamePorts } from '../app/scripts/app/ports/game-ports';
import { normalizeVersusRules } from '../app/scripts/rules/versus/versus-rules';
import type { Challenge, ChallengeGameMode, PlayerCard } from '../app/scripts/rules/wire/challenge';
import type { ClientMessage } from '../app/scripts/rules/wire/socket';
import { extendPorts } from '../app/scripts/runtime/extend-ports';
import { PAD_BUTTON } from '../app/scripts/runtime/gamepad-layout';
import { activeChallenge, publishedLobby } from '../app/scripts/runtime/lobby-window';
import {
  beatBoss,
  find,
  LEVEL,
  type Mode,
  open,
  pass,
  pieceFalls,
  STRIKES,
  screenOf,
  seat,
  start,
  until,
  untilPieceFalls,
  winLevel,
} from './solo-wire.fixture';

// Runs in the page: a whole game that nobody sees, with the lobby of a player, before a service that does as it is
// told. Ben invites Ana again and again, whatever she plays.

const LAUNCH_MS = 300;
const POINTS = 5000;
const ROSTER = ['ben', 'ana'];
export const NOTICE = '#versus-challenge-notice';

/** The last invitation, its room and its match. */
export let challenge: Challenge | null = null;
let matches = 0;
let socket: Socket | undefined;
let isSignedIn = true;
/** The service knows the page since its player signed in. */
let isKnown = false;

class Socket {
  readyState = 1;
  onopen: (() => void) | null = null;
  onmessage: ((event: { data: string }) => void) | null = null;

  constructor() {
    socket = this;
    queueMicrotask(() => this.onopen?.());
  }
  hear(message: object): void {
    queueMicrotask(() => this.onmessage?.({ data: JSON.stringify(message) }));
  }
  send(text: string): void {
    const message: ClientMessage = JSON.parse(text);
    if (message.action === 'ping') this.hear({ type: 'pong' });
    if (message.action === 'match.event') this.answerPartner(message);
  }
  close(): void {}

  /** In co-op, Ben is ready as soon as Ana is, and begins the level for both. */
  private answerPartner({ targetId, payload, ...event }: ClientMessage & { action: 'match.event' }): void {
    const packet = payload as { op?: string };
    if (packet.op !== 'intro_ready') return;
    const begin = { ...packet, op: 'intro_finish', id: crypto.randomUUID(), eventId: crypto.randomUUID() };
    this.hear({ ...event, type: 'match.event', from: targetId, payload: begin });
  }
}

const card = (id: string): PlayerCard => ({ id, name: id, avatar: '', elo: 300, piece: 'pawn' });

function tell(next: Challenge): void {
  challenge = next;
  socket?.hear({ type: 'challenge.changed' });
}

export const revise = (change: Partial<Challenge>): void =>
  tell({ ...challenge!, ...change, revision: challenge!.revision + 1 });

export const invite = (gameMode: ChallengeGameMode): void =>
  tell({
    id: `match-${++matches}`,
    revision: 1,
    state: 'waiting',
    gameMode,
    createdAt: seat.clock.now,
    host: card('ben'),
    participants: [{ ...card('ana'), status: 'pending', bot: false }],
    roster: [],
    rules: normalizeVersusRules({ missionsMode: 'deathmatch' }),
    content: null,
    preflight: true,
  });

function startMatch(): void {
  const record = {
    status: 'alive',
    score: 0,
    finishedLevels: 0,
    completedLevels: 0,
    eloAtStart: 300,
  } as const;
  const isCoop = challenge!.gameMode === 'coop';
  revise({
    state: 'started',
    roster: ROSTER,
    match: {
      pieceSeed: 1,
      controlsGuide: { required: false, closed: false },
      players: ROSTER.map((id) => ({ id, name: id, ...record })),
      world: {
        round: 1,
        phase: 'preparing',
        ...(isCoop ? { id: 1 } : { id: 'deathmatch', mode: 'deathmatch' }),
        readyIds: [],
        completed: [],
      },
    },
  });
}

function launchWorld(): void {
  const match = structuredClone(challenge!.match!);
  match.world.phase = 'playing';
  revise({ match, launchAt: seat.clock.now + LAUNCH_MS });
}

export function finishMatch(loserId: string): void {
  const match = structuredClone(challenge!.match!);
  const loser = match.players.find(({ id }) => id === loserId)!;
  Object.assign(loser, { status: 'eliminated', reason: 'abandon', eliminationOrder: 1 });
  const cooperative = challenge!.gameMode === 'coop';
  const winnerId = cooperative ? undefined : ROSTER.find((id) => id !== loserId);
  match.result = { winnerId, cooperative, rated: false, finishedAt: seat.clock.now, standings: [] };
  revise({ state: 'finished', match });
}

/** What Ana's page may tell the service. */
export const ACTIONS: Record<string, () => void> = {
  accept: () => revise({ participants: [{ ...card('ana'), status: 'accepted', bot: false }] }),
  ready_world: launchWorld,
  eliminate: () => finishMatch('ana'),
  forfeit: () => finishMatch('ana'),
};

function answer(url: string, method: string, action = ''): object {
  const serverTimeMs = seat.clock.now;
  if (url.endsWith('/realtime')) return { available: true, url: 'ws://localhost/' };
  if (!url.endsWith('/challenges')) return { users: [], relationships: {} };
  if (method === 'GET') return { hosted: null, incoming: challenge ? [challenge] : [], serverTimeMs };
  if (action === 'reset') {
    isKnown = true;
    return { ignoredIds: challenge ? [challenge.id] : [], serverTimeMs };
  }
  if (challenge?.state !== 'finished') ACTIONS[action]?.();
  return { challenge, serverTimeMs };
}

export async function signIn(): Promise<void> {
  isSignedIn = true;
  await until(seat, () => isKnown && publishedLobby(seat.game.window)?.connected?.());
}

/** A game that nobody sees has a bot's lobby. This one gets a player's. */
export async function goOnline(): Promise<void> {
  await open();
  const { game } = seat;
  publishedLobby(game.window)?.release?.();
  game.window.WebSocket = Socket as unknown as typeof WebSocket;
  const own = {
    get _authDomain() {
      return { online: { state: isSignedIn ? 'authenticated' : 'signed-out' } };
    },
    _botRunnerMode: false,
    _isVersusOnlineAuthenticated: () => isSignedIn,
    async _editorFetch(url: string, { method = 'GET', body }: RequestInit = {}) {
      const { action } = JSON.parse(String(body ?? '{}'));
      // A real response would take the page's time, and not the game's.
      return { ok: true, json: async () => structuredClone(answer(url, method, action)) };
    },
  };
  const session = createVersusSessionRuntimeComposition(extendPorts(game, own) as unknown as GamePorts);
  Object.defineProperties(game, Object.getOwnPropertyDescriptors(session));
  // Online play begins behind the title.
  game.showStartScreen();
  await publishedLobby(game.window)?.syncSession?.(true);
  await signIn();
}

export const shows = (selector: string) => until(seat, () => find(seat, selector));
export const click = async (selector: string) => (await shows(selector)).click();

async function enterRoom(gameMode: ChallengeGameMode): Promise<void> {
  invite(gameMode);
  await click(`${NOTICE} [data-action="accept"]`);
  await shows(`${NOTICE}[data-view="room"]`);
}

/** Up to the moment before the first world. */
async function prepareMatch(): Promise<void> {
  await enterRoom('versus');
  startMatch();
  await shows(`${NOTICE}[data-view="preparing"]`);
}

export async function playMatch(gameMode: ChallengeGameMode): Promise<void> {
  const { _runMode: mode } = seat.game;
  await enterRoom(gameMode);
  startMatch();
  await until(seat, () => (mode.versus || mode.coop) && pieceFalls(seat));
}

export async function winMatch(): Promise<void> {
  await playMatch('versus');
  finishMatch('ben');
  await shows('#versus-match-result.is-visible');
}

async function signOut(): Promise<void> {
  const { match } = publishedLobby(seat.game.window)!.challenges!;
  isSignedIn = isKnown = false;
  await until(seat, () => !match.canPlay(challenge!.id) && !match.visible());
}

async function quit(): Promise<void> {
  seat.game.showPauseMenu();
  await click('#pause-overlay.active [data-pause-action="menu-principal"]');
}

export const ENDS = {
  'a result': winMatch,
  async 'giving up'() {
    await playMatch('versus');
    await quit();
  },
  async 'a start that is called off'() {
    await prepareMatch();
    revise({ state: 'cancelled' });
  },
  async 'a rematch that is called off'() {
    await winMatch();
    await prepareMatch();
    revise({ state: 'cancelled' });
  },
  async 'a lost co-op game'() {
    await playMatch('coop');
    seat.game.triggerGameOver();
  },
  async 'giving up a co-op game'() {
    await playMatch('coop');
    await quit();
  },
  async "the partner's leaving"() {
    await playMatch('coop');
    finishMatch('ben');
  },
  async 'signing out before the first world'() {
    await prepareMatch();
    await signOut();
  },
  async 'signing out before the result'() {
    await winMatch();
    await signOut();
  },
  async 'signing out in the middle'() {
    await playMatch('versus');
    await signOut();
  },
} satisfies Record<string, () => Promise<void>>;
export type MatchEnd = keyof typeof ENDS;

/** Whose game it is, and how it stands. */
function lookAtGame() {
  const { game } = seat;
  const { practice, survival, inferno } = game._runMode;
  return {
    modes: { practice, survival, inferno, playtest: game._editorMode.playtest },
    match: activeChallenge(game.window),
    world: game._worldRunContent.onlineWorld?.name,
    level: game._runProgress.level,
    score: game._runProgress.score,
    wonCampaign: game._runProgress.wonCampaign,
    hints: game._gameplayHelperSession.snapshot().presented,
    board: game._gameBoard.grid.map((row) => row.map((cell) => cell?.type)),
  };
}

const WON_CAMPAIGN = {
  score: 3_000_000,
  record: { world: 8, level: 9, cause: null, durationSeconds: 9000, worldId: 'campaign' },
};

/** The game that came back from the last match, and so serves for the next. */
let played: Mode | null = null;

/** A match takes the place of that game, and ends. Answers how the game stood before, and how it came back. */
async function interrupt(mode: Mode, end: MatchEnd) {
  const { game } = seat;
  // The game would go on meanwhile.
  if (!isSignedIn) played = null;
  await signIn();
  if (played !== mode) {
    await start(mode);
    game.applyScoreGain(POINTS);
    if (mode === 'the boss') game._runProgress.wonCampaign = WON_CAMPAIGN;
  }
  played = null;
  // None is to land before the match begins.
  game.clearCurrent();
  game.spawnBlock();
  game._gameplayHelperSession.markPresented('a hint of this game');
  const before = lookAtGame();
  await ENDS[end]();
  const { _runMode: runMode, _challengePauseSession: pause } = game;
  await until(
    seat,
    () => !runMode.versus && !runMode.coop && !pause.isRoomActive() && (runMode.paused || pieceFalls(seat)),
    () => 'Enter',
  );
  const after = lookAtGame();
  if (runMode.paused) game.hidePauseMenu();
  await untilPieceFalls(seat);
  played = mode;
  return { before, after };
}

export async function openSettingsFromPause(): Promise<void> {
  seat.game.showPauseMenu();
  await click('#pause-overlay.active [data-pause-action="ajustes"]');
}

async function openCreditsFromPause(): Promise<void> {
  await openSettingsFromPause();
  await click('#btn-settings-credits');
}

/** A controller holds the quick messages open when the menu beside the match opens. Answers whether they were, and are. */
async function openMenuOverWheel(): Promise<boolean[]> {
  const { game } = seat;
  const wheel = game._versusQuickMessageInput;
  const buttons = Array.from({ length: 17 }, (_, index) => ({ pressed: index === PAD_BUTTON.r1 }));
  await signIn();
  await playMatch('versus');
  const isOpen = await until(seat, () =>
    wheel.handleGamepad({ buttons, axes: [0, 0] } as unknown as Gamepad),
  );
  game.showPauseMenu();
  const staysOpen = wheel.source() !== '';
  await quit();
  return [isOpen, staysOpen];
}

/** How a player comes to a moment at which nothing is played, and what he sees then. */
const MOMENTS = {
  'the banner of a won level': [winLevel, '#level-complete-banner.show'],
  'the map behind it': [winLevel, '.campaign-worlds-open'],
  'the settings over a paused game': [openSettingsFromPause, '.settings-open'],
  'the credits over those': [openCreditsFromPause, '.credits-open'],
  'the last moment of a game': [() => seat.game.triggerGameOver(), '.death-announcement, .active-overlay'],
  'its picture': [() => seat.game.triggerGameOver(), '#gameover-img-overlay.active-overlay'],
} satisfies Record<string, [come: () => unknown, sight: string]>;
export type Moment = keyof typeof MOMENTS;

/** A match takes the screen at that moment. Answers what the player comes to after it, with his own points. */
async function outliveMatch(moment: Moment) {
  const { game } = seat;
  const [come, sight] = MOMENTS[moment];
  await signIn();
  await start('the campaign');
  game.applyScoreGain(POINTS);
  await come();
  await until(
    seat,
    () => find(seat, sight),
    () => 'Enter',
  );
  await winMatch();
  return until(
    seat,
    () => {
      if (game._runProgress.score < POINTS) return null;
      if (game._highscorePrompt.gameData) return 'record';
      const isPaused = find(seat, '#pause-overlay.active') !== null;
      // It may have come just before the match.
      if (game._runProgress.level > LEVEL) return (isPaused || pieceFalls(seat)) && 'next level';
      return isPaused && (screenOf(seat) || 'pause menu');
    },
    () => 'Enter',
  );
}

/**
 * A solo game waits since it made way for a co-op game, and the next invitation is accepted at the question for that
 * one's record. Answers which record is still asked for, once the solo game is over as well.
 */
async function keepQuestion() {
  const { game } = seat;
  const question = () => game._highscorePrompt.gameData;
  await signIn();
  await start('a practice');
  await playMatch('coop');
  game.applyScoreGain(POINTS);
  game.triggerGameOver();
  await until(seat, question, () => 'Enter');
  await winMatch();
  await until(
    seat,
    () => game._runMode.practice && game._runMode.paused,
    () => 'Enter',
  );
  const meanwhile = question();
  await quit();
  const { worldId, score } = await until(seat, question);
  game.closeHsModal();
  return { meanwhile, worldId, score };
}

export const FRIEND = {
  id: 'cai',
  name: 'Cai',
  avatar: '',
  elo: 300,
  status: 'available',
  friendship: 'accepted',
  canInvite: true,
  invitationPolicy: 'always',
} as const;

const GAME_ENDS = {
  'the skull pulses': () => seat.game.triggerSkullGameOver(seat.game._gameBoard.current!.obj),
  'the death is announced': () => seat.game.triggerGameOver(),
  async 'the picture shows'() {
    seat.game.triggerGameOver();
    await shows('#gameover-img-overlay.active-overlay');
  },
  'the boss is beaten': beatBoss,
  async 'a won campaign is lost to him'() {
    seat.game._runProgress.wonCampaign = WON_CAMPAIGN;
    await GAME_ENDS['the picture shows']();
  },
  async 'a campaign is won'() {
    seat.game._worldRunContent.onlineWorld!.isCommunityCampaign = true;
    seat.game._runProgress.level = 3;
    winLevel();
    await shows('#overlay-card.active-overlay');
  },
} satisfies Record<string, () => unknown>;
export type GameEnd = keyof typeof GAME_ENDS;

async function followCard(): Promise<void> {
  publishedLobby(seat.game.window)!.challenges!.friendOnline!(FRIEND);
  for (const action of ['invite-online', 'invite-online-versus'])
    await click(`${NOTICE} [data-action="${action}"]`);
  await shows('.versus-lobby-open');
}

/**
 * At the end of a game, the player follows a friend's card to the lobby, and comes back to the menu. Answers the board
 * whose record is asked for there, and whether the ended game is still saved.
 */
async function followFriend(mode: Mode, end: GameEnd) {
  const { game } = seat;
  const { close } = publishedLobby(game.window)!;
  const isSaved = () => game.persistentStore.getItem('qv_solo_save_v1_campaign') !== null;
  await signIn();
  await start(mode);
  game.applyScoreGain(POINTS);
  if (mode === 'the campaign') await until(seat, isSaved);
  await GAME_ENDS[end]();
  await followCard();
  close!();
  await pass(seat, 1000);
  // Its place may still be looked up.
  const ask = game._putRecordAside();
  ask?.();
  const record = ask && (await until(seat, () => game._highscorePrompt.gameData));
  game.closeHsModal();
  return { board: record?.worldId ?? null, isSaved: isSaved() };
}

/** What the player still waits for when something else takes the screen. Each answers how the service's answer comes. */
const ERRANDS = {
  'whether to ask for a rating'() {
    const { _communityRating: rating, openRatingModal, openCommunityRankings } = seat.game;
    let answer = (_mayAsk: boolean) => {};
    rating.savePending('garden', 'Garden');
    Object.assign(rating.pending!, { check: new Promise<boolean>((resolve) => (answer = resolve)) });
    openRatingModal(() => openCommunityRankings('garden', 'Garden'));
    return () => answer(false);
  },
  async 'whether a picture is accepted'() {
    const tell = () => seat.game.showImageModerationDialog({ strikeCount: 1 });
    // Shown once before: the dialog's code comes by the browser's own time.
    await tell();
    seat.game._editorGlobalDialogs.dispose();
    return tell;
  },
} satisfies Record<string, () => unknown>;
export type Errand = keyof typeof ERRANDS;

const TAKEOVERS = {
  async 'the lobby'() {
    await followCard();
    return () => publishedLobby(seat.game.window)!.close!();
  },
  async 'a match'() {
    await playMatch('versus');
    return async () => {
      finishMatch('ben');
      await until(
        seat,
        () => !activeChallenge(seat.game.window),
        () => 'Enter',
      );
    };
  },
} satisfies Record<string, () => Promise<() => unknown>>;
export type Takeover = keyof typeof TAKEOVERS;

/** Answers what has opened over the lobby or the match, and what the player finds after it. */
async function answerLate(errand: Errand, takeover: Takeover) {
  const look = () => {
    const screens = screenOf(seat).replace('versus-lobby-open', '').trim();
    return [screens, find(seat, '[role="dialog"].open, #rating-modal.active')?.id].filter(Boolean).join();
  };
  await signIn();
  seat.game.showStartScreen();
  const answer = await ERRANDS[errand]();
  const leave = await TAKEOVERS[takeover]();
  let isSettled = false;
  void Promise.resolve(answer()).then(() => {
    isSettled = true;
  });
  await pass(seat, 3000);
  const meanwhile = look();
  await leave();
  await until(seat, () => isSettled);
  await pass(seat, 3000);
  const afterwards = look();
  seat.game._editorGlobalDialogs.dispose();
  return { meanwhile, afterwards };
}

/** Whether the player had the achievement for the first co-op game before, and has it as soon as one is lost. */
async function loseCoopGame(): Promise<[before: boolean, after: boolean]> {
  const { game } = seat;
  const hasAchievement = () =>
    game.persistentStore.getItem('qv_achievements_v1:ana')?.includes('COOP_FIRST_GAME') ?? false;
  const before = hasAchievement();
  await signIn();
  await playMatch('coop');
  game.triggerGameOver();
  const after = hasAchievement();
  await until(
    seat,
    () => !game._runMode.coop,
    () => 'Enter',
  );
  return [before, after];
}

/** Ben goes while Ana is on the map between two levels. Answers whether the next one still began, and whether the map stays. */
async function winOnMap() {
  const { game } = seat;
  let begun = false;
  await signIn();
  await playMatch('versus');
  // As a race does, which shows its map only to a player who is seen.
  game._levelCompletionState.advancingThroughMap = true;
  game.openCampaignWorldsScreen({
    selectedGlobalLevel: 1,
    transitionToGlobalLevel: 2,
    autoContinue: true,
    onStart() {
      begun = true;
    },
  });
  await shows('.campaign-worlds-open');
  finishMatch('ben');
  await shows('#versus-match-result.is-visible');
  await pass(seat, 10_000);
  const seen = { begun, map: find(seat, '.campaign-worlds-open') !== null };
  await until(
    seat,
    () => !game._runMode.versus,
    () => 'Enter',
  );
  return seen;
}

/** A match takes the place of a survival run. Answers whether its hazard is at work before, in and after the match. */
async function leaveHazard(cardId: string): Promise<boolean[]> {
  const { game } = seat;
  const isAtWork = () => Boolean(STRIKES[cardId](game));
  await signIn();
  await start('survival');
  // Parasites want a block to sit on.
  const { current } = game._gameBoard;
  game.hardDrop();
  await until(seat, () => pieceFalls(seat) && game._gameBoard.current !== current);
  game._survivalHazards.restore({ pendingId: cardId });
  await until(seat, () => game._applyPendingSurvivalHazard() || isAtWork());
  const seen = [isAtWork()];
  await playMatch('versus');
  seen.push(isAtWork());
  finishMatch('ben');
  await until(
    seat,
    () => game._runMode.survival && game._runMode.paused,
    () => 'Enter',
  );
  return [...seen, isAtWork()];
}

const UNDER_ROOM = {
  "a level's guide": [
    () => void seat.game._showControlsIntro({ force: true }),
    () => seat.game._controlsIntro.active(),
  ],
  "the boss's words": [
    () => seat.game._infernoIntro.show(() => seat.game._infernoIntro.cancel()),
    () => seat.game._infernoIntro.active,
  ],
} satisfies Record<string, [open: () => void, isOpen: () => boolean]>;
export type UnderRoom = keyof typeof UNDER_ROOM;

/** Presses every button of a controller, again and again. */
function pressPad(): void {
  const { game, clock } = seat;
  const hold = (held: number | null) => {
    const buttons = Array.from({ length: 17 }, (_, index) => ({ pressed: index === held }));
    const pad = { index: 0, id: 'pad', connected: true, buttons, axes: [0, 0, 0, 0] };
    Object.defineProperty(navigator, 'getGamepads', { value: () => [pad], configurable: true });
    game.updateGamepadInput(clock.now);
  };
  for (let press = 0; press < 60; press++) {
    // A would leave the room.
    hold(1 + (press % 15));
    hold(null);
  }
  Object.defineProperty(navigator, 'getGamepads', { value: () => [], configurable: true });
}

/** Answers whether it is still there after the room has closed. */
async function pressOverRoom(what: UnderRoom): Promise<boolean> {
  const [open, isOpen] = UNDER_ROOM[what];
  await signIn();
  await start('the campaign');
  open();
  await enterRoom('versus');
  pressPad();
  const outlived = isOpen();
  revise({ state: 'cancelled' });
  await until(seat, () => !seat.game._challengePauseSession.isRoomActive());
  pressPad();
  return outlived && !isOpen();
}

const afterMatchBench = {
  goOnline,
  interrupt,
  outliveMatch,
  keepQuestion,
  followFriend,
  answerLate,
  loseCoopGame,
  winOnMap,
  pressOverRoom,
  openMenuOverWheel,
  leaveHazard,
};
export type AfterMatchBench = typeof afterMatchBench;

Object.assign(window, { afterMatchBench });
