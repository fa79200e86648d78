/** What the player of a board is doing. The values go over the wire in every frame. */
export const VERSUS_BOARD_ACTIVITY_PLAYING = 0;
export const VERSUS_BOARD_ACTIVITY_PAUSED = 1;
export const VERSUS_BOARD_ACTIVITY_CARD_DECK = 2;
export const VERSUS_BOARD_ACTIVITY_JACKPOT = 3;
export const VERSUS_BOARD_ACTIVITY_COMPLETED = 4;
/** In a campaign race: on the map between two levels. */
export const VERSUS_BOARD_ACTIVITY_MAP = 5;
/** In a campaign race: the next level is being prepared. */
export const VERSUS_BOARD_ACTIVITY_LEVEL = 6;
