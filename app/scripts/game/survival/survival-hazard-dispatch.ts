/** The attacks of versus, turned against the player's own board. A start answers whether it owns the board now. */
export interface SurvivalHazardAttacks {
  startPieceRain(): unknown;
  fallSpeed(): void;
  reverse(): void;
  flipBoard(): unknown;
  hallucinations(): unknown;
  stealXP(): unknown;
  newId(): string;
  /** The rows that a Rising Wall would raise now. */
  wallRows(): readonly (readonly string[])[];
  queueWall(attack: { id: string; wallRows: readonly (readonly string[])[] }): void;
  startWall(): boolean;
  queueShrinkZone(attack: { id: string; levelGeneration: number }): void;
  shrinkZoneGeneration(): number;
  startShrinkZone(): boolean;
  applyParasiteSwarm(id: string, source: string): void;
  /** Covers the queue of next pieces. */
  activateHideNext(): void;
  refreshNext(): void;
  playHideNextSound(): void;
  queueMess(attack: { id: string; levelGeneration: number }): void;
  messGeneration(): number;
  startMess(): boolean;
}

/** Lets a hazard strike. True when it owns the board, and with it the next piece. */
export function dispatchSurvivalHazard(cardId: string, attack: SurvivalHazardAttacks): boolean {
  switch (cardId) {
    case 'vs_piece_rain':
      attack.startPieceRain();
      return false;
    case 'vs_fallspeed':
      attack.fallSpeed();
      return false;
    case 'vs_reverse':
      attack.reverse();
      return false;
    case 'vs_board_flip':
      attack.flipBoard();
      return false;
    case 'vs_hallucinations':
      attack.hallucinations();
      return false;
    case 'vs_steal_xp':
      attack.stealXP();
      return false;
    case 'vs_parasite_swarm':
      attack.applyParasiteSwarm(attack.newId(), 'survival');
      return false;
    case 'vs_hidenext':
      attack.activateHideNext();
      attack.refreshNext();
      attack.playHideNextSound();
      return false;
    case 'vs_wallup': {
      const wallRows = attack.wallRows();
      if (wallRows.length === 0) return false;
      attack.queueWall({ id: attack.newId(), wallRows });
      return attack.startWall();
    }
    case 'vs_shrinkzone':
      attack.queueShrinkZone({ id: attack.newId(), levelGeneration: attack.shrinkZoneGeneration() });
      return attack.startShrinkZone();
    case 'vs_mess':
      attack.queueMess({ id: attack.newId(), levelGeneration: attack.messGeneration() });
      return attack.startMess();
    default:
      return false;
  }
}
