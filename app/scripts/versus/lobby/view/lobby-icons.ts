/** The lobby's line drawings, on a 24 × 24 grid. */
import { CROWN_PATH, REPLY_ICONS, STATUS_ICONS } from '../../challenges/challenge-icons';

/**
 * The outline goes into the attribute unescaped, so pass only constant path data that has no
 * quotes.
 */
const path = (outline: string) => `<path d="${outline}"/>`;

/** Stands to the left, to leave room for a sign. */
const BUST = `<circle cx="8.5" cy="8" r="3.7"/>${path('M2 20.5a6.5 6.2 0 0 1 13 0')}`;

/**
 * A Map, unlike a plain object, finds nothing for a name such as "constructor", and icon() relies
 * on that for its empty fallback. The values are finished markup, built once when the module
 * loads. A new drawing has to fit coordinates from 0 to 24. One that adds a sign to BUST has to
 * stay to the right of it: the shoulders run from x = 2 to 2 + 13 = 15, and the plus of "add"
 * starts at 15.5.
 */
const DRAWINGS = new Map<string, string>(
  Object.entries({
    back: path('M20 12H4m7-7-7 7 7 7'),
    search: `<circle cx="10.5" cy="10.5" r="6.5"/>${path('m15.5 15.5 5 5')}`,
    add: BUST + path('M19 7.5v7M15.5 11h7'),
    check: path(REPLY_ICONS.accept),
    close: path(REPLY_ICONS.decline),
    at: `<circle cx="12" cy="12" r="4"/>${path('M16 8v5a2.8 2.8 0 0 0 5.5 0v-1a9.5 9.5 0 1 0-3.8 7.6')}`,
    player: `<circle cx="12" cy="7.5" r="4.2"/>${path('M4.5 21a7.5 6.8 0 0 1 15 0')}`,
    plus: path('M12 5v14M5 12h14'),
    match: path(
      'M13 8H7a4 4 0 0 0-3.9 3.2l-1.3 6.3a2.6 2.6 0 0 0 4.5 2.2L8.6 17h4.8l2.3 2.7a2.6 2.6 0 0 0 4.5-2.2l-.9-4.5M7.5 11v3M6 12.5h3M14.5 13h.01M19 2.5v7M15.5 6h7',
    ),
    friend: BUST + path('m15.5 11 2.5 2.5 4.5-5'),
    pendingFriend: `${BUST}<g class="vs-pending-friend-clock"><circle cx="18.5" cy="10" r="4.3"/><path class="vs-pending-friend-hands" d="M18.5 7.8V10h1.7"/></g>`,
    sliders: path('M6 19v-8M12 19V5M18 19v-5'),
    crown: path(CROWN_PATH),
    accepted: path(STATUS_ICONS.accepted),
    ready: path(STATUS_ICONS.ready),
    declined: path(STATUS_ICONS.declined),
    left: path(STATUS_ICONS.left),
  }),
);

/** Markup that holds nothing of its argument: an unknown name draws nothing. */
export const icon = (name: string): string =>
  `<svg class="vs-icon" viewBox="0 0 24 24" aria-hidden="true">${DRAWINGS.get(name) ?? ''}</svg>`;
