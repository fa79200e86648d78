import type { Sprite } from 'three';

/** Takes a sprite off the scene for good. Its picture is shared. */
export function disposeSprite(sprite: Sprite): void {
  sprite.removeFromParent();
  sprite.material.dispose();
}
