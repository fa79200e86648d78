import type { Page } from 'playwright-core';
import type { Challenge } from '../app/scripts/rules/wire/challenge';
import type { VersusLobby } from '../app/scripts/versus/lobby/lobby-types';
import type { PlayerPage } from './online-game.fixture';
import { chooseMode, PATIENCE } from './played-game.fixture';

/** What a page publishes of its online play. */
export interface OnlineWindow {
  QuorravelVersusLobby: VersusLobby;
  QuorravelActiveChallenge: Challenge | null;
}

export const NOTICE = '#versus-challenge-notice';

/** The buttons of the rules tab for each kind of match. */
export const RULES = {
  race: ['[data-missions-mode="campaign"]', '[data-campaign-race-mode="full"]'],
  world: ['[data-missions-mode="campaign"]', '[data-campaign-race-mode="world"]'],
  deathmatch: ['[data-missions-mode="deathmatch"]'],
};

/** A notice slides and a page may draw slowly: the press doesn't wait for a control to stand still. */
export async function press(page: Page, selector: string): Promise<void> {
  // In the lobby, a control that can't be used yet stays enabled so that it keeps the focus.
  const usable = `${selector}:enabled:not([data-nav-disabled="true"]):visible`;
  await page.locator(usable).first().dispatchEvent('click', {}, PATIENCE);
}

export async function openLobby(page: Page): Promise<void> {
  await chooseMode(page, '6');
  await page.waitForSelector('#start-screen.versus-lobby-open .vs-player', PATIENCE);
}

export const rowOf = ({ sub }: PlayerPage): string => `.vs-player[data-uid="${sub}"]`;

export async function chooseRules(page: Page, buttons: readonly string[]): Promise<void> {
  await press(page, '[data-room-view="rules"]');
  for (const button of buttons) await press(page, button);
}

/** From the host's open lobby until the guest is in the room. */
export async function invite(host: PlayerPage, guest: PlayerPage): Promise<void> {
  await press(host.page, `${rowOf(guest)} [data-action="match-add"]`);
  await press(host.page, '[data-action="challenge-send"]');
  await press(guest.page, `${NOTICE} [data-action="accept"]`);
  await guest.page.waitForSelector(`${NOTICE}[data-view="room"]`, PATIENCE);
}

export const challengeOf = (page: Page): Promise<Challenge | null> =>
  page.evaluate(() => (window as unknown as OnlineWindow).QuorravelActiveChallenge);

/** Does what the page asks of its player, from the start of the challenge until a piece falls. */
export async function untilMatchRuns(page: Page): Promise<void> {
  for (;;) {
    const asked = await page.waitForFunction(
      () => {
        const { _runMode: mode, _gameBoard: board } = window.QuorravelTest.game;
        if (document.querySelector('.vs-world-confirm:enabled')) return 'world';
        if (document.querySelector('[id$="-intro-overlay"].active, #creator-level-hint-overlay.active'))
          return 'hint';
        return (mode.versus || mode.coop) && mode.running && board.current ? 'piece' : null;
      },
      null,
      { ...PATIENCE, polling: 100 },
    );
    const question = await asked.jsonValue();
    if (question === 'piece') break;
    if (question === 'world') await press(page, '.vs-world-confirm');
    else await page.keyboard.press('Enter');
  }
  // In a deathmatch every twelfth piece is a skull. Nobody steers, so the next one would land on it and die.
  await page.evaluate(() => {
    window.QuorravelTest.game._cardState.skullShieldCount = 1;
  });
}

export async function startMatch(host: PlayerPage, guest: PlayerPage): Promise<void> {
  await press(host.page, '[data-action="challenge-start"]');
  await Promise.all([untilMatchRuns(host.page), untilMatchRuns(guest.page)]);
}

/** A friend comes online, and the player follows the card in the corner to the lobby, by mouse. */
export async function followFriend(page: Page): Promise<void> {
  await page.evaluate(() =>
    (window as unknown as OnlineWindow).QuorravelVersusLobby.challenges.friendOnline({
      ...{ id: 'cai', name: 'Cai', avatar: '', elo: 300, status: 'available' },
      ...{ friendship: 'accepted', canInvite: true, invitationPolicy: 'always' },
    }),
  );
  for (const action of ['invite-online', 'invite-online-versus'])
    await page.click(`${NOTICE} [data-action="${action}"]`, PATIENCE);
  await page.waitForSelector('.versus-lobby-open', PATIENCE);
}

/** Waits for the server's last word, and reads the panel. */
export async function resultOf(page: Page) {
  await page.waitForFunction(
    () => (window as unknown as OnlineWindow).QuorravelActiveChallenge?.state === 'finished',
    null,
    PATIENCE,
  );
  const panel = page.locator('#versus-match-result');
  return { outcome: await panel.getAttribute('data-outcome'), text: await panel.innerText() };
}

/** Completes the level's missions, as a last link would, with little time left to be counted. */
export const winLevel = (page: Page): Promise<void> =>
  page.evaluate(() => {
    const { game } = window.QuorravelTest;
    for (const mission of game._missionState.currentMissions) mission.completed = mission.count;
    game._gameplayTiming.timeLeftMs = 2000;
    game.advanceLevelFromMissions();
  });
