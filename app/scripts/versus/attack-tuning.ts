/** How long a rival's answer to an attack is waited for. */
export const VERSUS_ATTACK_RESULT_TIMEOUT_MS = 12000;
export const VERSUS_INVENTORY_EXCHANGE_ITEM_MS = 300;
export const VERSUS_CARD_EXCHANGE_MAX_CARDS = 64;
export const VERSUS_CARD_EXCHANGE_STAGGER_MS = 105;
export const VERSUS_MISSION_COMBO_STEAL_AMOUNT = 5;
export const VERSUS_MISSION_SCORE_STEAL_AMOUNT = 5000;
/** What each accelerated fall and each time rush adds, as shares of the speed. */
export const VERSUS_FALL_SPEED_ATTACK_BONUS = 0.5;
export const VERSUS_TIME_SPEED_ATTACK_BONUS = 0.2;
