export const MIN_BOARD_COLS = 3;
export const MAX_BOARD_COLS = 12;
export const BOARD_ROWS = 14;

/** A link of this many cells of one standard symbol makes the symbol a jackpot target. */
export const JACKPOT_TRIGGER_LINK_SIZE = 4;

export const HOOK_STEAL_CHARGE_MS = 2000;
export const HOOK_STEAL_DRAIN_MS = 100;
export const HOOK_STEAL_COOLDOWN_MS = 10000;

export const LAVA_HEAT_INTERVAL_MS = 5000;
export const LAVA_HEAT_STANDARD_PULSES_TO_BURN = 6;
export const LAVA_HEAT_ICE_PULSES_TO_BURN = 3;
export const LAVA_HEAT_BOMB_PULSES_TO_BURN = 2;

/** Per second: a frame of Δt seconds covers 1 − e^(−8Δt) of the sideways distance that is left. */
export const BOARD_HORIZONTAL_LERP = 8;

export const FAST_DROP_CELLS_PER_SECOND = BOARD_ROWS / 0.5;
export const FORCE_DROP_CELLS_PER_SECOND = BOARD_ROWS / 0.1;

/** How much faster the cells of the board fall than the piece. */
export const BOARD_GRAVITY_VISUAL_SPEED_MULT = 2.4;
/** How long the board must rest before it counts as settled. */
export const BOARD_GRAVITY_SETTLE_DELAY_MS = 110;

export const BOARD_PUSH_FALL_MIN_CELLS_PER_SECOND = 8;
/** Sideways travel, in cells, after which a pushed cell no longer holds up what stood on it. */
export const PUSH_SUPPORT_RELEASE_DISTANCE = 0.78;
export const PUSH_BLOCKED_TILT_RAD = Math.PI / 18;
export const PUSH_BLOCKED_TILT_MS = 160;
export const PUSH_BLOCKED_TILT_COOLDOWN_MS = 130;

/** How long the falling piece may rest on its support before it lands. */
export const CURRENT_LANDING_GRACE_SECONDS = 0.3;
