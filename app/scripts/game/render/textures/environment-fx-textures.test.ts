/*
 * Checks that one texture per effect name is drawn and reused, that a release disposes it, and
 * that an unknown name throws.
 */
import { Texture } from 'three';
import { expect, it } from 'vitest';
import { createCanvasMakerDouble } from './canvas.fixture';
import { createEnvironmentFxTextures, type EnvironmentFxName } from './environment-fx-textures';

it('effect pictures are shared until they are released', () => {
  const textures = createEnvironmentFxTextures({
    document: createCanvasMakerDouble(),
    // Each call gives a fresh texture, so a different object later on proves that the picture was
    // drawn again.
    textureFromCanvas: () => new Texture(),
  });
  const first = textures.get('lavaSizzle');
  let disposed = 0;
  first.addEventListener('dispose', () => {
    disposed += 1;
  });
  expect([textures.get('lavaSizzle'), textures.size]).toEqual([first, 1]);
  textures.release();
  expect([disposed, textures.size]).toEqual([1, 0]);
  expect(textures.get('lavaSizzle')).not.toBe(first);
  expect(() => textures.get('lavaFog' as EnvironmentFxName)).toThrow(
    'Unknown environment effect texture: lavaFog',
  );
});
