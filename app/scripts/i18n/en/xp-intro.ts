/**
 * English introduction to experience points. It explains how links fill the bar, and the short
 * names label the kinds of match from a pair up to a skull quartet.
 */
export const xpIntro = {
  'xpIntro.kicker': 'Experience',
  'xpIntro.title': 'Earn XP and gain upgrades',
  'xpIntro.body':
    'XP is the experience you earn by linking matching blocks. Fill the bar to choose an upgrade card.',
  'xpIntro.advice': 'Matches of 3 or 4+ blocks earn more XP. Skulls are worth even more!',
  'xpIntro.simple': 'Pair',
  'xpIntro.double': 'Trio',
  'xpIntro.triple': 'Quartet',
  'xpIntro.skulls': 'Skull quartet',
} as const;
