import { HALF_HEIGHT } from '../../../rules/slot-center';
import { BLOCK_COLLISION_EPS } from '../../board/piece-collision';

/** The row whose centre a piece at this height has reached last. */
export const rowAtY = (y: number): number => Math.floor(HALF_HEIGHT - y - 0.5 + BLOCK_COLLISION_EPS);
