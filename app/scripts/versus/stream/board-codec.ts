/*
 * Packs board frames into small packets for a watcher and reads such packets back under strict
 * checks. A full packet carries all entities; a delta names the sequence it builds on and carries
 * new, changed and removed ones. The encoder returns the state the watcher will hold, not the
 * exact frame, and the next call needs that state as `previous`. Both ends use the same field
 * masks and take an entity's position from its anchor time and velocity, so a change to either has
 * to be made on both sides.
 */
import { isRecord } from '../../rules/is-record';
import {
  type BoardEntity,
  type BoardFrame,
  type BoardMeta,
  type BoardPacket,
  type BoardStreamState,
  ENTITY,
  type EntityPatch,
  FULL_OPACITY,
  MAX_ENTITIES,
  META,
  SPRITE_PATTERN,
  STREAM_VERSION,
} from './board-frame';
import { isFiniteNumber, isList, isSafeInteger } from './wire-values';

/** How far an entity may stray from where its velocity puts it before its position is sent again. */
const MOTION_TOLERANCE = 6;

const ENTITY_LENGTH = 10;
/**
 * The short form leaves out both velocities, which then count as zero.
 */
const STILL_ENTITY_LENGTH = 8;
/**
 * A meta tuple may end early, but only at these lengths; one of 8 values is refused.
 */
const META_LENGTHS = [5, 7, 9, 10, 11];

/** The fields that a patch can change, in the order of their bits. */
const PATCH_FIELDS = Object.values(ENTITY).filter((field) => field !== ENTITY.id);
/**
 * Field 1 gets bit 1, field 2 bit 2, field 3 bit 4, so mask 6 stands for x and y.
 */
const bitOf = (field: number): number => 1 << (field - 1);
const ALL_BITS = 2 ** PATCH_FIELDS.length - 1;
const POSITION_BITS = bitOf(ENTITY.x) | bitOf(ENTITY.y);
const VELOCITY_BITS = bitOf(ENTITY.velocityX) | bitOf(ENTITY.velocityY);
const MOTION_BITS = POSITION_BITS | VELOCITY_BITS;
/**
 * Gives the order in which patch values are written and read; encoder and decoder both depend on
 * it.
 */
const fieldsOf = (mask: number) => PATCH_FIELDS.filter((field) => mask & bitOf(field));

/**
 * The limit holds on both sides of zero, and NaN and infinities fail the finite test.
 */
const isWithin = (value: unknown, limit: number): value is number =>
  isFiniteNumber(value) && Math.abs(value) <= limit;
const isWhole = (value: unknown, least: number, most = Number.MAX_SAFE_INTEGER): value is number =>
  isSafeInteger(value) && value >= least && value <= most;

function isEntity(tuple: readonly unknown[]): tuple is BoardEntity {
  const [id, sprite, x, y, angle, scaleX, scaleY, opacity, velocityX, velocityY] = tuple;
  return (
    tuple.length === ENTITY_LENGTH &&
    isWhole(id, 1) &&
    typeof sprite === 'string' &&
    SPRITE_PATTERN.test(sprite) &&
    isWithin(x, 8192) &&
    isWithin(y, 8192) &&
    isWithin(angle, 1e6) &&
    isWithin(scaleX, 2048) &&
    isWithin(scaleY, 2048) &&
    isWithin(opacity, FULL_OPACITY) &&
    opacity >= 0 &&
    isWithin(velocityX, 16384) &&
    isWithin(velocityY, 16384)
  );
}

function readEntity(value: unknown): BoardEntity | null {
  if (!isList(value)) return null;
  // Padded to full length here, so the code after it can read the velocities without asking which
  // form came in.
  const tuple = value.length === STILL_ENTITY_LENGTH ? [...value, 0, 0] : value;
  return isEntity(tuple) ? tuple : null;
}

export const validEntity = (entity: unknown): boolean => readEntity(entity) !== null;

function isMeta(meta: unknown): meta is BoardMeta {
  if (!isList(meta) || !META_LENGTHS.includes(meta.length)) return false;
  if (!meta.every((value) => isWithin(value, 1e9))) return false;
  // A field beyond the end of a short tuple passes; one that is there must be a whole number in
  // its range.
  const holds = (field: number, least: number, most?: number) =>
    field >= meta.length || isWhole(meta[field], least, most);
  return (
    holds(META.cols, 1, 32) &&
    holds(META.rows, 1, 32) &&
    holds(META.xpMax, 1) &&
    holds(META.xp, 0, meta[META.xpMax]) &&
    holds(META.timeLeftMs, 0) &&
    holds(META.timeLimitMs, 0) &&
    holds(META.hallucinating, 0, 1) &&
    holds(META.rotation, -1e7, 1e7)
  );
}

/** The fields in which a watcher, who moves `held` along its velocity, would be wrong about `entity`. */
function changeMask(held: BoardEntity, entity: BoardEntity, seconds: number): number {
  let mask = 0;
  for (const field of PATCH_FIELDS) if (held[field] !== entity[field]) mask |= bitOf(field);

  // The watcher fades a burst by its own clock.
  if (!(mask & bitOf(ENTITY.sprite)) && entity[ENTITY.sprite].startsWith('match:'))
    mask &= ~bitOf(ENTITY.opacity);

  // A prediction is only worth comparing while the velocity is unchanged. Held y 0 at speed -100
  // gives -100 after a second: an actual -106 is near enough and clears the bit, -107 does not. A
  // new velocity sends the position along with it.
  if (!(mask & VELOCITY_BITS)) {
    const offX = held[ENTITY.x] + held[ENTITY.velocityX] * seconds - entity[ENTITY.x];
    const offY = held[ENTITY.y] + held[ENTITY.velocityY] * seconds - entity[ENTITY.y];
    if (Math.abs(offX) <= MOTION_TOLERANCE) mask &= ~bitOf(ENTITY.x);
    if (Math.abs(offY) <= MOTION_TOLERANCE) mask &= ~bitOf(ENTITY.y);
  }
  // Both coordinates share one anchor.
  return mask & MOTION_BITS ? mask | POSITION_BITS : mask;
}

/** `held` with the masked fields of `entity`. */
function merged(held: BoardEntity, entity: BoardEntity, mask: number): BoardEntity {
  // Returns the held tuple itself, so small drift that was not sent does not slip into the state.
  if (!mask) return held;
  const next: [...BoardEntity] = [...held];
  const source: [...BoardEntity] = [...entity];
  const take = <Field extends (typeof PATCH_FIELDS)[number]>(field: Field) => {
    next[field] = source[field];
  };
  fieldsOf(mask).forEach(take);
  return next;
}

const sameMeta = (a: BoardMeta, b: BoardMeta): boolean =>
  a.length === b.length && a.every((value, field) => value === b[field]);

/** The packet for a watcher who holds `previous`, and what that watcher holds after it. Null when there is no news. */
export function encodeBoard(
  frame: BoardFrame,
  previous: BoardStreamState | null,
  sequence: number,
  full = false,
): { packet: BoardPacket; state: BoardStreamState } | null {
  // Rounded before any use, so the encoder predicts with the same time that the packet carries.
  const time = Math.round(frame.time);
  const entities = new Map<number, BoardEntity>();
  const entityTimes = new Map<number, number>();
  for (const entity of frame.entities) {
    entities.set(entity[ENTITY.id], entity.length === STILL_ENTITY_LENGTH ? [...entity, 0, 0] : entity);
    entityTimes.set(entity[ENTITY.id], time);
  }
  const packet: BoardPacket = { v: STREAM_VERSION, s: sequence, t: time };
  const state = { entities, entityTimes, meta: frame.meta, sequence, time };
  // Names no base, so a watcher can read it without holding the state before it.
  if (full || !previous) return { packet: { ...packet, full: [...entities.values()], m: frame.meta }, state };

  const patches: (BoardEntity | EntityPatch)[] = [];
  for (const [id, entity] of entities) {
    const held = previous.entities.get(id);
    if (!held) {
      patches.push(entity);
      continue;
    }
    // Time runs from when this entity's motion was last sent, not from the last packet, because
    // that is where the watcher's prediction starts.
    const anchor = previous.entityTimes.get(id) ?? previous.time;
    const mask = changeMask(held, entity, Math.max(0, time - anchor) / 1000);
    if (mask) patches.push([id, mask, ...fieldsOf(mask).map((field) => entity[field])]);
    // Stores what the watcher will have. Storing the true entity instead would hide errors below
    // the tolerance and let them add up.
    entities.set(id, merged(held, entity, mask));
    // No motion was sent, so the old position keeps its old anchor; the new time would shift the
    // prediction.
    if (!(mask & MOTION_BITS)) entityTimes.set(id, anchor);
  }
  const removed = [...previous.entities.keys()].filter((id) => !entities.has(id));

  packet.b = previous.sequence;
  if (patches.length) packet.p = patches;
  if (removed.length) packet.d = removed;
  if (!sameMeta(frame.meta, previous.meta)) packet.m = frame.meta;
  // With null, `previous` still describes what the watcher holds.
  return packet.p || packet.d || packet.m ? { packet, state } : null;
}

interface EntityTables {
  entities: Map<number, BoardEntity>;
  entityTimes: Map<number, number>;
}

const isBoundedList = (value: unknown): value is readonly unknown[] =>
  isList(value) && value.length <= MAX_ENTITIES;

function readFull(tuples: unknown, time: number): EntityTables | null {
  if (!isBoundedList(tuples)) return null;
  const tables: EntityTables = { entities: new Map(), entityTimes: new Map() };
  for (const tuple of tuples) {
    const entity = readEntity(tuple);
    // One bad or repeated entity rejects the whole packet.
    if (!entity || tables.entities.has(entity[ENTITY.id])) return null;
    tables.entities.set(entity[ENTITY.id], entity);
    tables.entityTimes.set(entity[ENTITY.id], time);
  }
  return tables;
}

function readPatch(
  patch: unknown,
  { entities }: EntityTables,
): { entity: BoardEntity; anchored: boolean } | null {
  if (!isList(patch)) return null;
  const [id, mask] = patch;
  // The second value tells the forms apart: a sprite string means a whole entity, a number means a
  // mask for one already held.
  if (typeof mask === 'string') {
    const entity = readEntity(patch);
    return entity && { entity, anchored: true };
  }
  const held = isSafeInteger(id) && entities.get(id);
  // Mask 0 would change nothing and is refused, as is a bit beyond the known fields.
  if (!held || !isWhole(mask, 1, ALL_BITS)) return null;
  const fields = fieldsOf(mask);
  // The length must match exactly: mask 262 names three fields, so the patch has five values.
  if (patch.length !== 2 + fields.length) return null;
  // Kept as unknown values until `isEntity` has checked the finished tuple, so a patch meets the
  // same limits as a whole entity.
  const entity: unknown[] = [...held];
  for (const [index, field] of fields.entries()) entity[field] = patch[2 + index];
  return isEntity(entity) ? { entity, anchored: (mask & MOTION_BITS) !== 0 } : null;
}

function readDelta(
  packet: Record<string, unknown>,
  previous: BoardStreamState | null,
  time: number,
): EntityTables | null {
  const patches = packet.p ?? [];
  const removed = packet.d ?? [];
  if (!previous || packet.b !== previous.sequence || !isBoundedList(patches) || !isBoundedList(removed))
    return null;

  // Works on copies, so a packet that fails halfway leaves `previous` as it was.
  const tables = { entities: new Map(previous.entities), entityTimes: new Map(previous.entityTimes) };
  for (const patch of patches) {
    // Reads from the copies, so a second patch for the same id builds on the first.
    const change = readPatch(patch, tables);
    if (!change) return null;
    const id = change.entity[ENTITY.id];
    tables.entities.set(id, change.entity);
    if (change.anchored) tables.entityTimes.set(id, time);
  }
  // Comes after the patches, so an id that is in both lists ends up removed. Ids that are not held
  // are ignored.
  for (const id of removed.filter(isSafeInteger)) {
    tables.entities.delete(id);
    tables.entityTimes.delete(id);
  }
  // Counted after the removals, so a full board can swap entities within one packet.
  return tables.entities.size <= MAX_ENTITIES ? tables : null;
}

/** The state after a rival's packet, or null when it breaks any rule. `previous` is never changed. */
export function decodeBoard(packet: unknown, previous: BoardStreamState | null): BoardStreamState | null {
  if (!isRecord(packet) || packet.v !== STREAM_VERSION) return null;
  const { s: sequence, t: time } = packet;
  // The sequence must rise, and starts at 1 or more when nothing is held. Gaps are allowed here; a
  // delta still has to name the held sequence as its base.
  if (!isWhole(sequence, (previous?.sequence ?? 0) + 1) || !isWithin(time, 1e12)) return null;

  const tables = isList(packet.full) ? readFull(packet.full, time) : readDelta(packet, previous, time);
  // Meta left out means unchanged. With none held either, `isMeta` fails and the packet is
  // refused.
  const meta = packet.m ?? previous?.meta;
  return tables && isMeta(meta) ? { ...tables, meta, sequence, time } : null;
}
