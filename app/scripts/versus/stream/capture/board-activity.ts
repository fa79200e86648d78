/*
 * Reduces the flags of a board to the one activity code that is sent for it. The basic function
 * tests its flags in order of precedence and returns at the first that is set. The campaign
 * variant puts two more states in front, and falls back to the same tests when neither applies.
 */
import {
  VERSUS_BOARD_ACTIVITY_CARD_DECK,
  VERSUS_BOARD_ACTIVITY_COMPLETED,
  VERSUS_BOARD_ACTIVITY_JACKPOT,
  VERSUS_BOARD_ACTIVITY_LEVEL,
  VERSUS_BOARD_ACTIVITY_MAP,
  VERSUS_BOARD_ACTIVITY_PAUSED,
  VERSUS_BOARD_ACTIVITY_PLAYING,
} from '../../../rules/versus/board-activity';

export interface BoardActivityState {
  jackpotActive: boolean;
  xpDialogVisible: boolean;
  levelComplete: boolean;
  paused: boolean;
}

export interface LocalBoardActivityState extends BoardActivityState {
  campaignRace: boolean;
  mapOpen: boolean;
  running: boolean;
  pendingAdvance: boolean;
  transitionStarted: boolean;
}

export function boardActivity(state: BoardActivityState): number {
  if (state.jackpotActive) return VERSUS_BOARD_ACTIVITY_JACKPOT;
  if (state.xpDialogVisible) return VERSUS_BOARD_ACTIVITY_CARD_DECK;
  if (state.levelComplete) return VERSUS_BOARD_ACTIVITY_COMPLETED;
  return state.paused ? VERSUS_BOARD_ACTIVITY_PAUSED : VERSUS_BOARD_ACTIVITY_PLAYING;
}

/** The activity with the two states between the levels of a campaign race. A reward dialog wins over those. */
export function resolveVersusLocalBoardActivity(state: LocalBoardActivityState): number {
  if (state.campaignRace && !state.jackpotActive && !state.xpDialogVisible) {
    if (state.mapOpen) return VERSUS_BOARD_ACTIVITY_MAP;
    // The map is closed here. A pending advance or a started transition goes on to the basic
    // tests, where a finished level can still read as completed.
    if (!state.running && !state.pendingAdvance && !state.transitionStarted)
      return VERSUS_BOARD_ACTIVITY_LEVEL;
  }
  return boardActivity(state);
}
