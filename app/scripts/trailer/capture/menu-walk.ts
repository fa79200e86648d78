/*
 * Clicks through the main menu to the campaign's map, with a pause before each click and a check
 * after each pause that the capture still runs. Waiting for the page is done by polling every
 * STEP_MS.
 */
import { hasEnd, lookFor, pause, STEP_MS } from '../pacing';
import type { TourContext } from '../trailer-types';

/**
 * Endless animations are left out by hasEnd, otherwise the menu would count as moving for ever.
 */
const isMoving = (menu: HTMLElement): boolean =>
  (menu.getAnimations?.({ subtree: true }) ?? []).some(
    (move) => hasEnd(move) && (move.pending || move.playState === 'running'),
  );

export const isMapOpen = (document: Document): boolean =>
  document.querySelector('#start-screen.campaign-worlds-open') !== null;

const isMapShown = (document: Document): boolean =>
  isMapOpen(document) &&
  document.querySelector(
    '#campaign-worlds-screen:not(.is-loading-art, .is-campaign-entry) .campaign-world-card[data-world-id="1"]',
  ) !== null;

/** From the main menu to the campaign's map, at a player's pace. False when it didn't get there. */
export async function walkMenuToCampaign(document: Document, context: TourContext): Promise<boolean> {
  const menu = document.getElementById('start-menu');
  const play = menu?.querySelector<HTMLElement>('[data-action="play"]');
  const campaign = menu?.querySelector<HTMLElement>('[data-action="comenzar"]');
  if (!menu || !play || !campaign) return false;

  if (menu.classList.contains('play-modes-open')) {
    play.click();
    if (!(await pause(context, 800))) return false;
  }
  if (!(await pause(context, 500))) return false;
  play.click();
  if (!(await pause(context, 700))) return false;
  // The result is ignored: if the menu still moves when the patience is used up, the walk goes on.
  await lookFor(context, () => !isMoving(menu), STEP_MS);
  if (!context.isCurrent() || !(await pause(context, 500))) return false;
  campaign.click();
  if (!(await lookFor(context, () => isMapOpen(document), STEP_MS))) return false;
  // Whoever leaves the map on the way has other plans than a film.
  await lookFor(context, () => isMapShown(document) || !isMapOpen(document), STEP_MS);
  // The look before this also ends when the map closes or the patience runs out, so both
  // conditions are checked afresh.
  return context.isCurrent() && isMapShown(document);
}
