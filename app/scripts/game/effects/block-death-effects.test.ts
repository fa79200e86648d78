/*
 * Lets blocks die in a test scene and follows their bursts until they are gone, both on the board
 * and in the picture sent to rivals. The clock and the microtask queue are in the test's hands:
 * deaths happen at 1000, later moments are passed in as numbers, and queued work runs only when a
 * test calls it.
 */
import { expect, it, vi } from 'vitest';
import { BLOCK_DEFS, STEEL_BLOCK_TYPE } from '../../rules/block-table';
import type { RuntimeWindow } from '../../runtime/runtime-environment-types';
import { createBlockSceneBench } from '../render/block-scene.fixture';
import { createBlockDeathEffects } from './block-death-effects';

function setup({ versus = false } = {}) {
  const bench = createBlockSceneBench();
  const clock = { now: 1000 };
  // Held back instead of run, so a test can see how many captures a wave of deaths asks for.
  const microtasks: (() => void)[] = [];
  const captureNow = vi.fn();
  const effects = createBlockDeathEffects({
    createBlockGroup: bench.visuals.createBlockGroup,
    removeSceneObject: bench.materials.removeSceneObject,
    sharedMaterials: bench.materials.sharedMaterials,
    _destroyVersusParasitesForHostObject() {},
    scene: bench.scene,
    isVersusMode: () => versus,
    isCoopMode: () => false,
    window: { QuorravelVersusLobby: { stream: { captureNow } } } as unknown as RuntimeWindow,
    performance: { now: () => clock.now },
    enqueueMicrotask: (callback) => void microtasks.push(callback),
  });
  const block = (type: number) => {
    const obj = bench.visuals.createBlockGroup(type);
    obj.position.set(2, 3, 0);
    bench.scene.add(obj);
    return obj;
  };
  return { ...bench, effects, block, clock, microtasks, captureNow };
}

it('a destroyed block bursts in its place and leaves nothing behind', () => {
  const { scene, effects, block, countDisposals, materials } = setup();
  const obj = block(3);
  // Shared by other blocks, as the shard geometry is by other bursts; neither may be disposed when
  // one burst ends, unlike the material of a single shard.
  const shared = countDisposals(materials.depthCardMaterial);
  const geometry = countDisposals(effects.SHARD_GEO);
  effects.killBlock(obj, { artBurst: true });
  const [burst] = effects.dyingBlocks;
  expect([scene.children, burst.group.position.toArray()]).toEqual([[burst.group], [2, 3, 0]]);
  expect([burst.shards.length, burst.burstArtMaterials.length]).toEqual([14, 2]);
  const shard = countDisposals(burst.shards[0].mesh.material);

  // A burst lasts 620 ms, so 1310 is its midpoint, where the opacity is 1 − 0.5 ** 1.35, about
  // 0.61. At 1620 it leaves the scene.
  effects.updateDyingBlocks(1310);
  expect(burst.shards[0].mesh.material.opacity).toBeCloseTo(1 - 0.5 ** 1.35);
  effects.updateDyingBlocks(1620);
  expect([scene.children, effects.dyingBlocks]).toEqual([[], []]);
  expect([shard.disposed, shared.disposed, geometry.disposed]).toEqual([1, 0, 0]);
});

it('shows the colour of what broke', () => {
  const { effects, block } = setup();
  const unnamed = block(4);
  // A block without a type takes the colour of type 0, whereas −1 has a grey of its own.
  unnamed.userData.typeIdx = undefined;
  for (const obj of [block(5), block(STEEL_BLOCK_TYPE), block(-1), unnamed]) effects.killBlock(obj);
  const sprite = (color: number) => `match:${color.toString(16).padStart(6, '0')}`;
  expect(effects.dyingBlocks.map(({ versusSprite }) => versusSprite)).toEqual([
    sprite(BLOCK_DEFS[5].color),
    'match:b8c2cc',
    'match:9ea8b4',
    sprite(BLOCK_DEFS[0].color),
  ]);
});

it('rivals get one picture of a whole wave, and the bursts that a new level cut short', () => {
  const { effects, block, clock, microtasks, captureNow } = setup({ versus: true });
  const { matchCaptureEffects } = effects;
  matchCaptureEffects.begin({ versus: true });
  effects.killBlock(block(1));
  effects.killBlock(block(2));
  // The second death finds a capture already asked for and adds none. The picture is stamped with
  // the time at which the microtask runs, 1001, not with that of the deaths.
  expect(microtasks).toHaveLength(1);
  clock.now = 1001;
  microtasks[0]();
  expect(captureNow.mock.calls).toEqual([[1001]]);

  // Clears the bursts from the scene, but the capture side keeps its own record of them, and
  // beginning with continuation carries it into the next level.
  effects.releaseSceneEffects();
  expect(effects.dyingBlocks).toEqual([]);
  matchCaptureEffects.begin({ versus: true, continuation: true });
  const opacities: number[] = [];
  matchCaptureEffects.forEachActive(1310, (_, opacity) => opacities.push(opacity));
  // The same fade as on the board, on a scale of 255: 0.608 × 255 rounds to 155, once for each of
  // the two blocks.
  expect(opacities).toEqual([155, 155]);
  // At the end of their time the bursts are dropped without a call, so the list of opacities stays
  // at two entries.
  matchCaptureEffects.forEachActive(1620, () => opacities.push(0));
  expect([opacities.length, matchCaptureEffects.size()]).toEqual([2, 0]);
});
