import type { Vector3 } from 'three';
import type { BoardCell, GridSlot, SceneObject } from '../../board/types';

export const IMPACT_DURATION_SECONDS = 0.52;
/** How deep the support and the anvils on it sink, in cells. */
export const IMPACT_DROP = 0.2;
/** When the blow takes effect, as a share of the whole time. The sinking ends there, too. */
export const DAMAGE_PROGRESS = 0.32;

const REBOUND_AMPLITUDE = 0.18;
const REBOUND_FREQUENCY = 4.5 * Math.PI;
const REBOUND_DECAY = 4.2;

export interface AnvilImpactOptions {
  /** Takes a hit off the brick below. */
  applyDamage?: boolean;
  breakSupport?: boolean;
  anvilObj?: SceneObject | null;
  /** Anvils that sink together; goes before `anvilObj`. */
  anvilObjs?: readonly (SceneObject | null | undefined)[] | null;
}

/** One blow of an anvil while it is shown. Without damage or break the anvil just bounces. */
export interface AnvilImpact {
  readonly support: BoardCell;
  readonly row: number;
  readonly col: number;
  elapsed: number;
  readonly duration: number;
  readonly applyDamage: boolean;
  readonly breakSupport: boolean;
  damageApplied: boolean;
  /** The support's object, null once it is broken. */
  obj: SceneObject | null;
  readonly basePosition: Vector3;
  readonly baseScale: Vector3;
  readonly anvilObjs: readonly SceneObject[];
  readonly anvilBasePositions: readonly Vector3[];
  /** The support broke: the anvil falls on. */
  continueFalling: boolean;
}

export interface AnvilImpactViewDeps {
  getCell(row: number, col: number): GridSlot | undefined;
  breakSoftCell(row: number, col: number): unknown;
  damageResistantCell(row: number, col: number, cell: BoardCell): unknown;
}

export interface AnvilImpactView {
  /** Null when the support can't be shown: the caller then acts as if the blow were over. */
  create(support: BoardCell, row: number, col: number, options?: AnvilImpactOptions): AnvilImpact | null;
  /** Answers whether the blow is over. */
  update(impact: AnvilImpact | null | undefined, delta: number): boolean;
}

/** How far the support is pressed down, from 0 to 1. */
export function impactOffset(progress: number): number {
  const p = Math.min(1, Math.max(0, progress));
  if (p <= DAMAGE_PROGRESS) return 1 - (1 - p / DAMAGE_PROGRESS) ** 3;
  const rebound = (p - DAMAGE_PROGRESS) / (1 - DAMAGE_PROGRESS);
  const wobble = Math.sin(REBOUND_FREQUENCY * rebound) * Math.exp(-REBOUND_DECAY * rebound);
  return Math.max(0, (1 - rebound) * (1 + REBOUND_AMPLITUDE * wobble));
}

/** For a blow that ends early. A support that stays marked never falls again. */
export function releaseAnvilImpact(impact: AnvilImpact | null | undefined): void {
  if (impact) impact.support._anvilImpactFxActive = undefined;
}

export function createAnvilImpactView(deps: AnvilImpactViewDeps): AnvilImpactView {
  function takeEffect(impact: AnvilImpact): void {
    impact.damageApplied = true;
    const { support, row, col } = impact;
    if (deps.getCell(row, col) !== support) return;
    if (impact.breakSupport) {
      releaseAnvilImpact(impact);
      deps.breakSoftCell(row, col);
      impact.obj = null;
      impact.continueFalling = true;
      return;
    }
    deps.damageResistantCell(row, col, support);
    const obj = deps.getCell(row, col)?.obj ?? null;
    if (obj && obj !== impact.obj) {
      impact.basePosition.copy(obj.position);
      impact.baseScale.copy(obj.scale);
    }
    impact.obj = obj;
  }

  function sink({ obj, basePosition, anvilObjs, anvilBasePositions }: AnvilImpact, depth: number): void {
    if (obj) {
      obj.position.copy(basePosition);
      obj.position.y -= depth;
    }
    for (let at = 0; at < anvilObjs.length; at++) {
      anvilObjs[at].position.copy(anvilBasePositions[at]);
      anvilObjs[at].position.y -= depth;
    }
  }

  return {
    create(support, row, col, options = {}) {
      const { applyDamage = false, breakSupport = false, anvilObj = null, anvilObjs } = options;
      const { obj } = support;
      if (!obj) return null;
      support._anvilImpactFxActive = true;
      const sinking = (anvilObjs ?? [anvilObj]).filter((anvil) => anvil != null);
      return {
        support,
        row,
        col,
        elapsed: 0,
        duration: IMPACT_DURATION_SECONDS,
        applyDamage,
        breakSupport,
        damageApplied: false,
        obj,
        basePosition: obj.position.clone(),
        baseScale: obj.scale.clone(),
        anvilObjs: sinking,
        anvilBasePositions: sinking.map((anvil) => anvil.position.clone()),
        continueFalling: false,
      };
    },
    update(impact, delta) {
      if (!impact) return true;
      impact.elapsed += Math.max(0, delta);
      const progress = Math.min(1, impact.elapsed / Math.max(0.001, impact.duration));
      const hasEffect = impact.applyDamage || impact.breakSupport;
      if (hasEffect && !impact.damageApplied && progress >= DAMAGE_PROGRESS) takeEffect(impact);

      const shown = impact.breakSupport ? Math.min(progress, DAMAGE_PROGRESS) : progress;
      sink(impact, IMPACT_DROP * impactOffset(shown));
      if (impact.continueFalling) return true;
      if (progress < 1) return false;

      sink(impact, 0);
      impact.obj?.scale.copy(impact.baseScale);
      releaseAnvilImpact(impact);
      return true;
    },
  };
}
