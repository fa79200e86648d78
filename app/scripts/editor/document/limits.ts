import { BOARD_ROWS } from '../../rules/board-tuning';

export {
  EDITOR_MAX_WORLD_LEVELS,
  EDITOR_MIN_WORLD_LEVELS,
  WORLD_DESCRIPTION_MAX_LENGTH,
  WORLD_NAME_MAX_LENGTH,
} from '../../rules/worlds/world-limits';

export const EDITOR_NEW_WORLD_LEVELS = 5;

/** The highest row on which a block may be placed. */
export const EDITOR_MIN_PLACE_ROW = BOARD_ROWS - 10;
/** The highest row of a secret pattern. */
export const EDITOR_SECRET_MIN_ROW = BOARD_ROWS - 12;
/** The row of the secret grid on which the rewards are painted. */
export const EDITOR_SECRET_REWARD_ROW = 0;
