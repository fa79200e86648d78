/** Fields that hang on scene objects, or that their views make anew. */
const SKIPPED_KEYS: ReadonlySet<string> = new Set([
  'obj',
  '_blackHoleOwner',
  '__proto__',
  'constructor',
  'prototype',
  '_lavaHeatOriginals',
  '_lavaHeatTintOverlays',
  '_lavaHeatSmoke',
  '_lavaHeatCombustionFx',
  '_hookStealCycle',
  '_hookStealWaiting',
  '_hookStealEpoch',
  '_hookShieldElapsedMs',
]);

/**
 * True for a record made with {} or Object.create(null), whose prototype chain ends after at most
 * one step. A class instance or a Map has a longer chain and is refused, so copyObject drops it
 * instead of flattening it.
 */
function isPlainRecord(value: object): value is Record<string, unknown> {
  const prototype = Object.getPrototypeOf(value);
  return prototype === null || Object.getPrototypeOf(prototype) === null;
}

const isSceneResource = (value: { isObject3D?: unknown; isTexture?: unknown }): boolean =>
  Boolean(value.isObject3D || value.isTexture);

/** The plain data in a value, ready for a store. Undefined when there is none. */
export function cloneSoloData(value: unknown): unknown {
  // Holds just the objects between the root and the value being copied. A loop is cut there, while
  // an object reached by two separate keys is copied twice.
  const path = new Set<object>();

  function copyObject(source: object): unknown {
    // An entry with no data becomes null, so later entries keep their index: [1, someFunction, 3]
    // gives [1, null, 3]. A record drops the key instead.
    if (Array.isArray(source)) return source.map((entry) => copy(entry) ?? null);
    if (!isPlainRecord(source)) return undefined;
    const result: Record<string, unknown> = {};
    for (const [key, entry] of Object.entries(source)) {
      if (SKIPPED_KEYS.has(key)) continue;
      const copied = copy(entry);
      if (copied !== undefined) result[key] = copied;
    }
    return result;
  }

  function copy(source: unknown): unknown {
    if (source === null || typeof source === 'string' || typeof source === 'boolean') return source;
    // JSON has no NaN or Infinity, so both turn into null here.
    if (typeof source === 'number') return Number.isFinite(source) ? source : null;
    if (typeof source !== 'object' || isSceneResource(source) || path.has(source)) return undefined;
    path.add(source);
    const result = copyObject(source);
    path.delete(source);
    return result;
  }

  return copy(value);
}
