import type { SceneObject, ScenePoint } from '../../board/types';
import { advanceBurst, createBurst, finishBurst, type MaterialBurst } from './sand-metal-burst';
import { disposeEffectGroup, type PouredMaterial } from './sand-metal-materials';
import { advancePour, createPour, type Pour } from './sand-metal-pour';

export interface MaterialConversionDeps {
  /** Null where nothing is drawn. */
  scene(): SceneObject | null;
  cellPos(row: number, col: number): ScenePoint;
  removeSceneObject(obj: SceneObject): void;
}

export interface PourOptions {
  /** The block that turned into the obstacle. */
  coveredObj?: SceneObject | null;
  /** Called once when the pour has ended by itself. */
  onComplete?(): void;
}

export type SpawnPour = (
  sourceRow: number,
  targetRow: number,
  col: number,
  sourceObj?: SceneObject | null,
  targetObj?: SceneObject | null,
  options?: PourOptions,
) => boolean;

export type MaterialEffect = Pour | MaterialBurst;

/**
 * Shows how sand or metal turns a block into an obstacle. The board has changed by then; the view owns the
 * objects it is handed until the pour ends.
 */
export interface MaterialConversionFx {
  /** False when the pour can't be shown; then nothing was touched. */
  spawnSand: SpawnPour;
  spawnMetal: SpawnPour;
  /** A short burst over one cell. */
  spawnLegacy(
    row: number,
    col: number,
    kind: string,
    targetObj?: SceneObject | null,
    options?: { converted?: boolean },
  ): void;
  /** Once per gameplay frame; `delta` in seconds. */
  update(delta?: number): void;
  /** Ends every effect at once, without its callback. */
  clear(): void;
  /** The live list. */
  snapshot(): readonly MaterialEffect[];
  /** Forgets the effects and leaves the scene alone. */
  detach(): void;
  restore(list: unknown): void;
  active(): boolean;
  /** Gravity and the solo save wait for pours. */
  hasPour(): boolean;
}

const isPour = (effect: MaterialEffect): effect is Pour => 'sourceCropMeshes' in effect;

export function createMaterialConversionFx(deps: MaterialConversionDeps): MaterialConversionFx {
  let effects: MaterialEffect[] = [];

  const spawner =
    (kind: PouredMaterial): SpawnPour =>
    (sourceRow, targetRow, col, sourceObj = null, targetObj = null, options = {}) => {
      const scene = deps.scene();
      if (!scene || ![sourceRow, targetRow, col].every(Number.isInteger)) return false;
      const pour = createPour(kind, {
        center: deps.cellPos(targetRow, col),
        flowsDown: targetRow > sourceRow,
        sourceObj,
        targetObj,
        coveredObj: options.coveredObj ?? null,
        onComplete: options.onComplete,
      });
      scene.add(pour.group);
      effects.push(pour);
      return true;
    };

  function finishPour(pour: Pour): void {
    const { coveredObj, targetObj, targetStartPosition, sourceObj, sourceCropMeshes, group } = pour;
    if (coveredObj) deps.removeSceneObject(coveredObj);
    if (targetObj) {
      targetObj.visible = true;
      if (targetStartPosition) targetObj.position.copy(targetStartPosition);
      targetObj.scale.setScalar(1);
    }
    for (const { mesh } of sourceCropMeshes) mesh.geometry.dispose();
    if (sourceObj) deps.removeSceneObject(sourceObj);
    disposeEffectGroup(group);
  }

  function finish(effect: MaterialEffect): void {
    if (isPour(effect)) finishPour(effect);
    else finishBurst(effect);
  }

  return {
    spawnSand: spawner('sand'),
    spawnMetal: spawner('metal'),
    spawnLegacy(row, col, kind, targetObj = null, { converted = true } = {}) {
      const scene = deps.scene();
      if (!scene || !Number.isInteger(row) || !Number.isInteger(col)) return;
      const material = kind === 'sand' ? 'sand' : 'metal';
      const burst = createBurst(material, deps.cellPos(row, col), targetObj, converted);
      scene.add(burst.group);
      effects.push(burst);
    },
    update(delta = 0) {
      for (let index = effects.length - 1; index >= 0; index--) {
        const effect = effects[index];
        const isOver = isPour(effect)
          ? advancePour(effect, delta, deps.removeSceneObject)
          : advanceBurst(effect, delta);
        if (!isOver) continue;
        effects.splice(index, 1);
        finish(effect);
        if (isPour(effect)) effect.onComplete?.();
      }
    },
    clear() {
      const ended = effects;
      effects = [];
      ended.forEach(finish);
    },
    snapshot: () => effects,
    detach() {
      effects = [];
    },
    restore(list) {
      effects = Array.isArray(list) ? list.filter((effect) => effect?.group) : [];
    },
    active: () => effects.length > 0,
    hasPour: () => effects.some(isPour),
  };
}
