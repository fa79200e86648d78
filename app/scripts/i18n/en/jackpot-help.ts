/**
 * English rules of the jackpot. The percentages and the ×10 are written out in the text, so they
 * must change together with the scoring.
 */
export const jackpotHelp = {
  'jackpotHelp.kicker': 'HOW TO PLAY',
  'jackpotHelp.body':
    'Line up three matching symbols. If you miss, you keep the original link score; a set different from the block above adds points, while matching it awards ×10. One Skull steals 5% of your score, two Skulls steal 10%, and three Skulls award +10%. Active Luck can prevent Skull penalties.',
} as const;
