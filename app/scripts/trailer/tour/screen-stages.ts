/** The stages that only leaf through a screen. */
import { glide, insistOn, pause } from '../pacing';
import type { TourContext } from '../trailer-types';
import { TRAILER_VS_CARDS } from './match-script';
import type { ScreenStagePorts } from './tour-ports';
import { cut, markStage, overflowOf, scrollTo } from './tour-stage';

const CATALOGUE = { cards: 3, scrollShare: 0.85, scrollMs: 1000 };
const CARD_MS = 1000;
const RANKINGS = { pastAspirants: 180, pixelsPerSecond: 420, leastMs: 2200, mostMs: 6500 };

export async function playCommunity(api: ScreenStagePorts, context: TourContext): Promise<void> {
  markStage(api.document, 'community-loading');
  await api.openCommunity();
  if (!context.isCurrent()) return;
  const list = api.document.getElementById('online-body');
  if (!list) throw new Error('Trailer community catalog did not open');

  // Counts afresh on each call, because the cards arrive after the list has opened.
  const hasCards = () => list.querySelectorAll('.online-world-card.assets-ready').length >= CATALOGUE.cards;
  if (!(await insistOn(context, hasCards, 'Trailer community catalog did not load'))) return;

  markStage(api.document, 'community');
  // A list 600 pixels high scrolls by 510 at most; with an overflow of 300 it stops at 300.
  const distance = Math.min(overflowOf(list), CATALOGUE.scrollShare * list.clientHeight);
  // The curve starts and ends gently: a quarter of the time covers about 16% of the way, half the
  // time covers 50%.
  await glide(context, api.now, CATALOGUE.scrollMs, (p) => scrollTo(list, distance * p * p * (3 - 2 * p)));
}

export async function playInventory(api: ScreenStagePorts, context: TourContext): Promise<void> {
  const { document } = api;
  markStage(document, 'versus-cards');
  api.openInventory();
  // A closed editor is empty, and would fade out as a bare backdrop.
  cut(document);
  document.querySelector<HTMLElement>('[data-inventory-mode="versus-cards"]')?.click();
  for (const id of TRAILER_VS_CARDS) {
    const card = document.querySelector<HTMLElement>(`.inventory-card[data-card-id="${id}"]`);
    if (!card) throw new Error(`Trailer inventory card missing: ${id}`);
    // Instant, so that the card is in view when it is clicked; 'nearest' leaves a visible card
    // where it is.
    card.scrollIntoView({ block: 'nearest', behavior: 'instant' });
    card.click();
    // Five cards at one second each make this stage about five seconds long.
    if (!(await pause(context, CARD_MS))) return;
  }
}

/** In the body's own pixels, whatever the scale of the surface. */
function topWithin(body: HTMLElement, section: Element): number {
  const box = body.getBoundingClientRect();
  // The screen box includes any transform and offsetHeight doesn't, so their ratio is the scale.
  // At scale 0.5, a section 100 screen pixels down with 40 scrolled lies at 240. A body without
  // height gives NaN, which falls back to 1.
  const scale = box.height / body.offsetHeight || 1;
  return (section.getBoundingClientRect().top - box.top) / scale + body.scrollTop;
}

export async function playRankings(api: ScreenStagePorts, context: TourContext): Promise<void> {
  markStage(api.document, 'hall-of-fame');
  await api.openRankings();
  if (!context.isCurrent()) return;
  // The screen's own scrolling has to stop first, or it would pull against the glide below.
  api.stopRankingScroll();
  const body = api.document.getElementById('rankings-body');
  if (!body) return;

  const aspirants = body.querySelector('.rankings-aspirants-section');
  // Without that section the whole list is the goal; the next line limits either goal to what can
  // be scrolled.
  const wanted = aspirants ? topWithin(body, aspirants) + RANKINGS.pastAspirants : body.scrollHeight;
  const target = Math.min(overflowOf(body), wanted);
  const { leastMs, mostMs, pixelsPerSecond } = RANKINGS;
  // 1260 pixels take 3000 ms. 420 pixels would take 1000 and are stretched to 2200, while 4200
  // would take 10,000 and are cut to 6500.
  const duration = Math.max(leastMs, Math.min(mostMs, (target / pixelsPerSecond) * 1000));
  await glide(context, api.now, duration, (share) => scrollTo(body, target * share));
}
