import { BOARD_ROWS } from './board-tuning';

export const HALF_HEIGHT = BOARD_ROWS / 2;

// The centre of a slot in scene units, as `cellPos` gives it, but without making an object:
// the questions that every frame asks of every cell go through these two.

export const slotX = (col: number, cols: number): number => col - cols / 2 + 0.5;

export const slotY = (row: number): number => HALF_HEIGHT - row - 0.5;
