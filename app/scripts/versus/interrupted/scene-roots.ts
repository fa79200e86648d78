/*
 * Searches chosen snapshot fields for three.js objects and climbs from each to the direct child of
 * the scene that contains it. One set of visited values is shared by all fields, which ends
 * cycles, and the roots come back in the order in which they are first reached.
 */
import type { Object3D } from 'three';

const FIELDS_WITH_OBJECTS = [
  'grid',
  'current',
  'ghostObj',
  'bombBlastObjs',
  'dyingBlocks',
  'secretRevealFx',
  'closingPortals',
  'jokerTransforms',
  'gearRotationAnims',
  'gearIndicatorAnims',
  'mysteryReveals',
  'lavaSizzleFx',
  'iceFrostTrailFx',
  'materialConversionFx',
  'anvilSequences',
  'orientationMismatchShakeAnims',
] as const;

type ObjectHolder = { readonly [Field in (typeof FIELDS_WITH_OBJECTS)[number]]?: unknown } & {
  readonly state: Readonly<Record<string, unknown>>;
};

const isSceneObject = (value: object): value is Object3D => 'isObject3D' in value;

function membersOf(value: object): Iterable<unknown> {
  // Flattens the entries by one level, so keys are searched as well as values.
  if (value instanceof Map) return [...value].flat();
  if (value instanceof Set) return value;
  return ArrayBuffer.isView(value) ? [] : Object.values(value);
}

/** The scene's own children that a snapshot reaches, however deep it holds them or a part of them. */
export function collectVersusSnapshotSceneRoots(snapshot: ObjectHolder, scene: Object3D): Object3D[] {
  const roots = new Set<Object3D>();
  const seen = new Set<object>();

  function visit(value: unknown): void {
    if (!value || (typeof value !== 'object' && typeof value !== 'function') || seen.has(value)) return;
    seen.add(value);
    if (isSceneObject(value)) {
      let top = value;
      // Stops just below the scene, so a part inside a block's group leads to that group. The
      // scene itself or a loose object ends without a parent and is not added.
      while (top.parent && top.parent !== scene) top = top.parent;
      if (top.parent) roots.add(top);
    } else {
      for (const member of membersOf(value)) visit(member);
    }
  }

  for (const field of FIELDS_WITH_OBJECTS) visit(snapshot[field]);
  visit(snapshot.state.jackpotState);
  visit(snapshot.state.jackpotSequence);
  return [...roots];
}
