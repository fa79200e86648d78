import type { Mission } from '../types';

/** Missions for two are explained to both. */
export const needsBothPlayers = (mission: Mission | undefined): boolean =>
  mission?.team === true || mission?.kind === 'air' || mission?.linkSize === 'air';
