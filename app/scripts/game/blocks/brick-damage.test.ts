/*
 * Checks the swap of a whole brick for a cracked one on a bare scene, with stubs in place of the
 * drawing code.
 */
import { Object3D } from 'three';
import { expect, it } from 'vitest';
import { drawnCell } from '../board/board-drawing.fixture';
import { crackBrick } from './brick-damage';

it('a brick keeps its colour and its place when it cracks', () => {
  const scene = new Object3D();
  const brick = Object.assign(drawnCell('#'), { brickColor: 'navy' });
  brick.obj.position.set(2, 3, 0);
  scene.add(brick.obj);
  crackBrick(brick, 1, {
    removeSceneObject: (obj) => void obj.removeFromParent(),
    createDamagedBrick: ({ brickColor = '' }) => Object.assign(new Object3D(), { name: brickColor }),
    addToScene: (obj) => void scene.add(obj),
    syncBrickRewardOverlay: () => {},
  });
  // One child means that the old object has left the scene; the stub keeps the colour it was given
  // as the new object's name.
  expect(scene.children).toEqual([brick.obj]);
  expect([brick.obj.name, brick.obj.position.toArray(), brick.resistance]).toEqual(['navy', [2, 3, 0], 1]);
});
