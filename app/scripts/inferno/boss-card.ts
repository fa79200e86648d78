/** What a player keeps of the boss. */
export const BOSS_CARD_ID = 'legendary_ziraroz';
