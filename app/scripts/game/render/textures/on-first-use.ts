// A level shows a few dozen of the game's many hundred pictures: painting all of them would double the start.
import { Texture } from 'three';
import { withTileSampling } from '../scene-primitives';

/** Makes its value when it is first asked for, and keeps it. */
export function once<Value>(make: () => Value): () => Value {
  let value: Value | undefined;
  return () => {
    value ??= make();
    return value;
  };
}

/** Gives a record an entry that is made when it is first read. From then on it is an entry like any other. */
export function setOnFirstUse<Value>(record: object, key: string, make: () => Value): void {
  const keep = (value: Value): Value => {
    Object.defineProperty(record, key, { value, writable: true, enumerable: true, configurable: true });
    return value;
  };
  Object.defineProperty(record, key, {
    enumerable: true,
    configurable: true,
    get: () => keep(make()),
    set: keep,
  });
}

/** A texture that is painted when its image is first read, as the renderer does. Disposing it paints nothing. */
export function textureOnFirstUse(paint: () => HTMLCanvasElement): Texture {
  const texture = withTileSampling(new Texture());
  setOnFirstUse(texture.source, 'data', paint);
  return texture;
}
