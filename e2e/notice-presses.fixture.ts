/*
 * Puts one game into a named state, lets a card come, sends a single press and reports what
 * changed. STATES and CARDS are tables of steps, and their keys are the names that the tests pass
 * in. The function answer joins them: it starts the campaign, runs one entry of each table, and
 * compares the texts of look and lookAtCard from before the press with those after it. Before
 * that, sitDown has to go online and put in the controller, whose buttons follow the shared
 * variable held. At the end clearCards empties the corner, so that the next answer begins without
 * a card.
 */
import { GAME_OVERLAYS, isOverlayOpen } from '../app/scripts/input/overlay-presence';
import { blockIdToIndex } from '../app/scripts/rules/block-table';
import { lobbyChallenges } from '../app/scripts/runtime/lobby-window';
import {
  ACTIONS,
  challenge,
  click,
  ENDS,
  FRIEND,
  goOnline,
  invite,
  NOTICE,
  openSettingsFromPause,
  playMatch,
  revise,
  shows,
  signIn,
  winMatch,
} from './after-match.fixture';
import { find, LEVEL, pieceFalls, screenOf, seat, start, until, winLevel } from './solo-wire.fixture';

// Runs in the page: a whole game that nobody sees waits for a press, and a card comes up in its corner.

/** Until then, a dialog that has just opened takes no answer. */
const READY_MS = 2500;
/** Longer than a card needs to come. */
const CARD_MS = 500;
/** Only the map takes so long, while it brings up the next level. */
const EFFECT_MS = 60_000;

/**
 * Measures by the game's own clock, with the end fixed before the wait begins: called at 10,000
 * with 2500, it is over at the first look that reads 12,500 or more.
 */
const pass = (ms: number) => {
  const end = seat.clock.now + ms;
  return until(seat, () => seat.clock.now >= end);
};
const comeTo = (selector: string) =>
  until(
    seat,
    () => find(seat, selector),
    () => 'Enter',
  );
/**
 * Unlike comeTo, this hands over no Enter, because Enter is what answers the banner and would take
 * it away again.
 */
const comeToBanner = () => until(seat, () => find(seat, '#level-complete-banner.show'));

/** Ana is out, and the others play on. */
function loseAmongMany(): void {
  // The copy is deep, so the running match stays as it was until revise hands over the changed
  // one. There must be a challenge with a match and a player "ana" in it, or this throws.
  const match = structuredClone(challenge!.match!);
  const own = match.players.find(({ id }) => id === 'ana')!;
  Object.assign(own, { status: 'eliminated', reason: 'overflow', eliminationOrder: 1 });
  revise({ match });
}

/**
 * Each entry starts from the fresh campaign that answer has begun. An entry that has to wait
 * returns a promise which ends when its state is reached, since the card and the press follow
 * directly.
 */
const STATES = {
  async 'the banner of a won level'() {
    winLevel();
    await comeToBanner();
  },
  async 'the map to the next level'() {
    winLevel();
    await comeTo('.campaign-worlds-open');
    await until(seat, () => !find(seat, '.is-loading-art'));
  },
  'the pause menu': () => seat.game.showPauseMenu(),
  'the settings over a paused game': openSettingsFromPause,
  async 'the question before signing out'() {
    await openSettingsFromPause();
    await click('#settings-signout-btn');
  },
  async 'a choice of cards'() {
    // Adds the whole threshold at once, then waits for the dialog itself, as it need not open
    // within the call.
    seat.game._addToXP(seat.game._xpState.threshold);
    await until(seat, () => seat.game._xpState.dialogOpen);
    await pass(READY_MS);
  },
  async "the practice's cards"() {
    // The result isn't awaited: the entry is done as soon as the modal is active, while the dialog
    // still waits for its answer.
    void seat.game.showPracticeUpgradesDialog(LEVEL);
    await until(seat, () => find(seat, '#practice-upgrades-modal.active'));
  },
  'the guide to the controls': () => void seat.game._showControlsIntro({ force: true }),
  async 'a hint'() {
    // Tips are on for this one call alone. They are off again while the hint stands there and for
    // the states that follow.
    seat.game._languagePreferences.tipsEnabled = true;
    seat.game._showSpecialIntro(blockIdToIndex('bomb'), { force: true });
    seat.game._languagePreferences.tipsEnabled = false;
    await pass(READY_MS);
  },
  async 'a jackpot'() {
    const { game } = seat;
    const cascade = game._newCascadeState(0);
    cascade.jackpotTargets.push(blockIdToIndex('circle'));
    game._maybeStartJackpotSequence(cascade, () => game.resumeGameplayIfNotPaused());
    await until(seat, () => game._jackpotRuntimeState.round);
    await pass(READY_MS);
  },
  async "the boss's words"() {
    await start('the boss');
    // Taken after the second start, so that both belong to the boss's level and not to the
    // campaign that answer began.
    const { _inferno: boss, _infernoIntro: story } = seat.game;
    // The blow is reckoned from the present health: at 10,000 it would be 6000, so the entry
    // doesn't depend on how much the boss begins with.
    boss.damage(boss.health - 4000);
    await until(seat, () => story.active);
    await pass(READY_MS);
  },
  "a campaign's last pages": () =>
    seat.game._infernoVictoryView.showEndgame(() => {}, {
      ...{ score: 0, rank: null, completionPercent: null, runDurationSeconds: null, totalPlaySeconds: null },
      ...{ items: [], cards: [], worldMaps: [], locale: 'en' },
      stats: seat.game._campaignEndgameStats.snapshot(),
    }),
  async 'the picture of a lost game'() {
    seat.game.triggerGameOver();
    await comeTo('#gameover-img-overlay.active-overlay');
  },
  async "a record's name"() {
    seat.game.applyScoreGain(5000);
    seat.game.triggerGameOver();
    await comeTo('#hs-modal.active');
    await pass(READY_MS);
  },
  async 'the banner of a co-op level'() {
    await playMatch('coop');
    winLevel();
    await comeToBanner();
  },
  async 'a match that others play on'() {
    // ACTIONS is shared with other states. The replacement has to be there when the game ends, so
    // that Ana goes out without ending the match, and the first function goes back once the notice
    // has come.
    const finish = ACTIONS.eliminate;
    ACTIONS.eliminate = loseAmongMany;
    await playMatch('versus');
    seat.game.triggerGameOver();
    await until(seat, () => find(seat, '.vs-out-notice'));
    ACTIONS.eliminate = finish;
  },
  'the result of a match': winMatch,
  'a falling piece': () => {},
  'a piece that can be turned'() {
    // Turned once, it shows that this board's pieces can be.
    seat.game._gameBoard.current!._rotation = 90;
  },
  async 'the on-screen keyboard'() {
    // The keyboard writes into the name field, so the dialog that holds this field has to be open
    // first.
    await STATES["a record's name"]();
    seat.game._openVirtualKeyboard(find(seat, '#hs-name-input')!);
  },
  'the menu': () => seat.game.showStartScreen(),
  "a screen of the menu's"() {
    seat.game.showStartScreen();
    seat.game.openInventoryScreen();
  },
  async 'the map from the menu'() {
    seat.game.showStartScreen();
    seat.game.openCampaignWorldsScreen({ selectedWorldId: 1, centerOnOpen: true, allowBackToMain: true });
    await until(seat, () => find(seat, '.campaign-worlds-open') && !find(seat, '.is-loading-art'));
    await pass(READY_MS);
  },
  async 'the menu after a won level'() {
    winLevel();
    await comeToBanner();
    seat.game.showStartScreen();
  },
  async 'the menu after a lost game'() {
    seat.game.triggerGameOver();
    await comeTo('#gameover-img-overlay.active-overlay');
    await comeTo('.rankings-open');
    seat.game.showStartScreen();
  },
  async 'the menu after a match'() {
    await winMatch();
    seat.game.showStartScreen();
  },
  async 'the menu after signing out of a match that begins'() {
    // This ending leaves nobody signed in, so the player signs in again before the menu opens and
    // a card comes.
    await ENDS['signing out before the first world']();
    await signIn();
    seat.game.showStartScreen();
  },
} satisfies Record<string, () => unknown>;
/**
 * The names stay literal because the table is checked with "satisfies", so a misspelt state in a
 * test's row doesn't compile.
 */
export type State = keyof typeof STATES;

/**
 * An entry just sets its card going, and answer then waits for it. Without a lobby that listens
 * for friends, "friend" does nothing and the corner stays empty.
 */
const CARDS = {
  none() {},
  friend: () => void lobbyChallenges(seat.game.window)?.friendOnline?.(FRIEND),
  invitation: () => invite('versus'),
};
export type Card = keyof typeof CARDS;

/**
 * Places in the button list of the standard gamepad layout.
 */
const PAD_BUTTONS = { A: 0, B: 1, Y: 3 };
/**
 * The place of the button that is down; -1 matches none.
 */
let held = -1;

/** In a window, whoever listens there is asked first. This document stands in none. */
function pressKey(key: string): void {
  const { window, document } = seat.game;
  const event = () => new KeyboardEvent('keydown', { key, code: key, bubbles: true, cancelable: true });
  // The result is false once a listener has prevented the default, so a press that is taken at the
  // window never reaches the body. Otherwise a new event goes from the body up to the document.
  if (window.dispatchEvent(event())) document.body.dispatchEvent(event());
}

function press(button: string): void {
  const index = PAD_BUTTONS[button as keyof typeof PAD_BUTTONS];
  // Compared with undefined because A has the place 0, which a plain truth test would take for a
  // key.
  if (index === undefined) {
    pressKey(button);
    return;
  }
  // The loop writes to the shared variable, and the game reads the pad after each step. For B that
  // is -1, 1, -1: released, pressed, released, which makes one whole press and leaves nothing held
  // for the next.
  for (held of [-1, index, -1]) seat.game.updateGamepadInput(seat.clock.now);
}

/** What the player has before him. */
function look(): string {
  const { game } = seat;
  const { running, paused } = game._runMode;
  const { round } = game._jackpotRuntimeState;
  // A name counts if its value is truthy, and some names carry a value themselves, so that a
  // change shows even when both values are truthy: "turned by 90" becomes "turned by 180". All
  // names are built, even those that don't count, hence the optional chaining.
  const shown = {
    [`menu ${screenOf(seat)}`]: find(seat, '#start-screen')!.style.display !== 'none',
    running,
    paused,
    banner: find(seat, '#level-complete-banner.show'),
    [`tally ${game._bonusSequence.phase}`]: game._bonusSequence.phase,
    guide: game._controlsIntro.active(),
    hint: game._specialIntroSession.active && !game._specialIntroSession.closing,
    'card chosen': game._xpState.cardSelected,
    [`${round?.reels.filter(({ stopping }) => stopping).length} reels`]: round,
    [find(seat, '.inferno-intro-overlay')?.textContent ?? '']: game._infernoIntro.active,
    [`page ${find(seat, '.inferno-endgame-content')?.dataset.page}`]: game._infernoVictoryView.active,
    out: find(seat, '.vs-out-notice'),
    [`level ${game._runProgress.level}`]: true,
    piece: pieceFalls(seat),
    [`turned by ${game._gameBoard.current?._rotation}`]: game._gameBoard.current?._rotation,
    [`"${game._virtualKeyboardState.value}"`]: game._virtualKeyboardState.active,
  };
  return [
    ...GAME_OVERLAYS.map(([id]) => id).filter((id) => isOverlayOpen(game.document, id)),
    ...Object.keys(shown).filter((name) => shown[name as keyof typeof shown]),
  ].join(', ');
}

function lookAtCard(): string | null {
  const { hidden, dataset, classList } = find(seat, NOTICE)!;
  return hidden ? null : `${dataset.view}${classList.contains('is-active') ? ', in focus' : ''}`;
}

async function clearCards(): Promise<void> {
  // Dismissing comes first. An invitation or a room that is still there hangs on a challenge, so
  // that is cancelled as well.
  find(seat, `${NOTICE} [data-action="dismiss-online"]`)?.click();
  if (/invitation|room/.test(lookAtCard() ?? '')) revise({ state: 'cancelled' });
  await until(seat, () => lookAtCard() === null);
}

/** A card comes, then the press. Answers what is before the player, what comes next, and what became of the card. */
async function answer(state: State, button: string, card: Card) {
  await start('the campaign');
  await STATES[state]();
  // Reckoned from before the card is called, and waited for even with "none", so that runs with
  // and without a card are pressed after the same time.
  const end = seat.clock.now + CARD_MS;
  CARDS[card]();
  await until(seat, () => seat.clock.now >= end);
  const before = look();
  const shown = lookAtCard();
  // Read before the press, which may change the card and its hint.
  const namesButton = Boolean(find(seat, `${NOTICE} .challenge-hint:not([hidden])`));
  press(button);
  const later = seat.clock.now + EFFECT_MS;
  // Ends when the view or the card changes, or after EFFECT_MS. If nothing happens, or just the
  // card changes, next equals before. The view is never an empty text, as it always names the
  // level.
  const next = await until(seat, () => {
    const sight = look();
    return sight !== before || lookAtCard() !== shown || seat.clock.now >= later ? sight : null;
  });
  // Has to be read before clearCards, which hides the card.
  const left = lookAtCard();
  await clearCards();
  return { before, next, card: left, namesButton };
}

async function sitDown(): Promise<void> {
  await goOnline();
  // Built anew at each call, so it shows the button that is down at that moment: with held at 1,
  // the second of the 17 is pressed.
  const pad = () => ({
    index: 0,
    id: 'pad',
    connected: true,
    buttons: Array.from({ length: 17 }, (_, index) => ({ pressed: index === held })),
    axes: [0, 0, 0, 0],
  });
  // Covers the browser's own method. A property defined like this can't be defined again with
  // another function, so sitDown runs once for each page.
  Object.defineProperty(navigator, 'getGamepads', { value: () => [pad()] });
}

/** Each dialog opens in turn over an invitation in the menu. Answers those under which the card still hears Enter. */
async function findOpenEars(): Promise<string[]> {
  const { document, window } = seat.game;
  seat.game.showStartScreen();
  invite('versus');
  // Without this wait an empty list would prove nothing, as there might be no card to hear the
  // key.
  await shows(`${NOTICE}[data-view="invitation"]`);
  const ears = GAME_OVERLAYS.filter(([id, openClass]) => {
    const present = document.getElementById(id);
    // An overlay that has no element yet gets an empty one with its id, which is removed
    // afterwards. One that exists just loses its class again, so each dialog is tried alone.
    const dialog = present ?? document.body.appendChild(Object.assign(document.createElement('div'), { id }));
    dialog.classList.add(openClass);
    // False means that a listener has taken the key although the dialog is open.
    const isFree = window.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', cancelable: true }));
    if (present) present.classList.remove(openClass);
    else dialog.remove();
    return !isFree;
  });
  await clearCards();
  return ears.map(([id]) => id);
}

const noticePressesBench = { sitDown, answer, findOpenEars };
export type NoticePressesBench = typeof noticePressesBench;

Object.assign(window, { noticePressesBench });
