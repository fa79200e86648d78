/**
 * Announces in English that Classic mode is open. The gamepad line contains markup, so its keycap
 * shows only when inserted as HTML.
 */
export const classicUnlock = {
  'classicUnlock.title': 'CLASSIC MODE UNLOCKED',
  'classicUnlock.body':
    'Your first world is complete. Your place in the Quorravel story has only just begun. This card opens the door to Classic: the original game from the 90s, where it all started. A little piece of our history, now part of yours.',
  'classicUnlock.continueGamepad': 'PRESS <span class="keycap">A</span> TO CONTINUE',
} as const;
