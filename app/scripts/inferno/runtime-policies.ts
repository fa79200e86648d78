import type { GamePorts } from '../app/ports/game-ports';
import { slotY } from '../rules/slot-center';
import type { InfernoAttackKind } from './attack-table';
import type { BossAttackCard } from './boss-view-types';
import type { InfernoVariety } from './variety';

const BOSS_NAME = 'ZIRAROZ';
const REFLECTED_DAMAGE = 250;
/** A piece above this row's middle is at least partly behind the boss's name and health. */
const FIRST_CLEAR_ROW = 2;

/** All of it is read when a policy is asked. */
export interface InfernoRuntimePoliciesDeps
  extends Pick<
    GamePorts,
    | '_gameBoard'
    | '_runProgress'
    | '_showVersusMagicMirrorReflection'
    | '_versusAttackCardPresentation'
    | '_versusMagicMirror'
    | 'playVersusMagicMirrorSound'
    | 'refreshNextDisplay'
    | 't'
  > {
  damageBoss(amount: number): void;
}

/** What the encounter changes in the rest of the game. */
export interface InfernoRuntimePolicies {
  /** Null for an attack that no card stands for. */
  attackPresentation(kind: InfernoAttackKind): BossAttackCard | null;
  /** Turns the attack against the boss when the player holds a mirror. */
  interceptAttack(): boolean;
  applyVariety(variety: InfernoVariety): void;
  /** A piece falls where the boss's name and health stand. */
  isPieceBehindHealth(): boolean;
}

export const createInfernoRuntimePolicies = (
  api: InfernoRuntimePoliciesDeps,
): Readonly<InfernoRuntimePolicies> =>
  Object.freeze({
    attackPresentation(kind: InfernoAttackKind) {
      const card = api._versusAttackCardPresentation(kind);
      return card ? { ...card, attribution: api.t('versus.attackFrom').replace('{name}', BOSS_NAME) } : null;
    },
    interceptAttack() {
      if (!api._versusMagicMirror.consume()) return false;
      api.playVersusMagicMirrorSound('activated');
      api._showVersusMagicMirrorReflection();
      api.damageBoss(REFLECTED_DAMAGE);
      return true;
    },
    applyVariety({ maxTypes, allowedSpecials, specialSpawnChance, specialSpawnPercents }: InfernoVariety) {
      Object.assign(api._runProgress.activeLevelConfig, {
        maxTypes,
        allowedSpecials,
        specialSpawnChance,
        specialSpawnPercents,
      });
      api.refreshNextDisplay();
    },
    isPieceBehindHealth: () =>
      (api._gameBoard.current?.vy ?? Number.NEGATIVE_INFINITY) > slotY(FIRST_CLEAR_ROW),
  });
