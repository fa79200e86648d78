import { isRecord } from '../../../rules/is-record';

/** Whether a stored value is of the kind that its field holds. */
export type Shape = (value: unknown) => boolean;

export const number: Shape = Number.isFinite;
export const whole: Shape = Number.isInteger;
export const flag: Shape = (value) => typeof value === 'boolean';
export const text: Shape = (value) => typeof value === 'string';
export const positive: Shape = (value) => number(value) && (value as number) > 0;

export const oneOf =
  (...allowed: readonly unknown[]): Shape =>
  (value) =>
    allowed.includes(value);

export const either =
  (...shapes: readonly Shape[]): Shape =>
  (value) =>
    shapes.some((shape) => shape(value));

export const orNull = (shape: Shape): Shape => either(oneOf(null), shape);

export const listOf =
  (entry: Shape): Shape =>
  (value) =>
    Array.isArray(value) && value.every((item) => entry(item));

export const tableOf =
  (entry: Shape): Shape =>
  (value) =>
    isRecord(value) && Object.values(value).every((item) => entry(item));

type Fields = Readonly<Record<string, Shape>>;

/** A record that has all of `required`. Those of `optional` may be missing, as they are in older saves. */
export function record(required: Fields, optional: Fields = {}): Shape {
  const needed = Object.entries(required);
  const others = Object.entries(optional);
  return (value) =>
    isRecord(value) &&
    needed.every(([name, shape]) => shape(value[name])) &&
    others.every(([name, shape]) => value[name] === undefined || shape(value[name]));
}

export const partial = (optional: Fields): Shape => record({}, optional);

/** Fields of one shape. */
export const all = (shape: Shape, names: readonly string[]): Fields =>
  Object.fromEntries(names.map((name) => [name, shape]));
