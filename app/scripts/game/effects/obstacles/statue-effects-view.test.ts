/*
 * Runs the statue effects against a fake stage and a hand-driven clock, so that timeouts and
 * animation frames fire in a fixed order. The tests look at the three.js objects' poses, the
 * children left on the stage and the timers still waiting. Together these show that an effect
 * starts, ends and cleans up.
 */
import { Object3D, OrthographicCamera, Scene } from 'three';
import { expect, it } from 'vitest';
import { createCursedStatueEffectsView } from './statue-effects-view';

/** As much of an element as the effects touch. It has no animations, like one in a game without a layout. */
function createElement() {
  const children = new Set<unknown>();
  const element = {
    style: {},
    dataset: {},
    children,
    parent: null as Set<unknown> | null,
    setAttribute() {},
    append(...added: { parent: Set<unknown> }[]) {
      for (const child of added) {
        children.add(child);
        child.parent = children;
      }
    },
    remove: () => element.parent?.delete(element),
  };
  return element;
}

function setup(hasCamera = true) {
  const stage = createElement();
  const timers = new Map<number, { at: number; run(): void }>();
  const clock = { now: 0, last: 0 };
  // Timeouts and frames share one list, so an empty list proves that both kinds are gone. Ids
  // start at 1, which leaves 0 free to mean no timer in `cancel`.
  const later = (run: () => void, delayMs = 0) => {
    timers.set(++clock.last, { at: clock.now + delayMs, run });
    return clock.last;
  };
  const cancel = (timer: number | null | undefined) => void timers.delete(timer ?? 0);
  const view = createCursedStatueEffectsView({
    document: {
      getElementById: () => stage,
      createElement,
      createElementNS: createElement,
    } as unknown as Document,
    getCamera: () => (hasCamera ? new OrthographicCamera() : null),
    cellPos: (row, col) => ({ x: col, y: -row }),
    stagePointFromWorld: (x, y) => ({ x: 50 * x, y: -50 * y }),
    now: () => clock.now,
    requestFrame: (run) => later(() => run(clock.now), 10),
    cancelFrame: cancel,
    startTimeout: later,
    cancelTimeout: cancel,
  });
  const scene = new Scene();
  const statue = new Object3D();
  const block = new Object3D();
  // The objects need a parent, because a pose is dropped as soon as its object has left the scene.
  scene.add(statue, block);
  const pose = ({ scale, rotation, position }: Object3D) => [scale.x, rotation.z, position.y];
  return {
    view,
    stage,
    timers,
    statue,
    block,
    pose,
    play(ms: number) {
      for (const end = clock.now + ms; clock.now < end; ) {
        clock.now += 10;
        // A frame requested by `run` joins the map during this loop but is due 10 ms later, so it
        // waits for the next step.
        for (const [timer, { at, run }] of timers) {
          if (at > clock.now) continue;
          timers.delete(timer);
          run();
        }
      }
    },
  };
}

it('a curse shakes both blocks and leaves nothing behind', () => {
  const { view, stage, timers, statue, block, pose, play } = setup();
  // In the same place there is no direction; it still shows.
  view.infection(1, 1, 1, 1, statue, block);
  play(300);
  expect(stage.children.size).toBe(1);
  expect([pose(statue), pose(block)]).not.toContainEqual([1, 0, 0]);
  // This reaches 1100 ms, past the 1050 ms for which the curse is shown.
  play(800);
  expect([pose(statue), pose(block)]).toEqual([
    [1, 0, 0],
    [1, 0, 0],
  ]);
  expect([stage.children.size, timers.size]).toEqual([0, 0]);
});

it('a new statue springs up, even where the stage can not be seen', () => {
  const { view, stage, statue, pose, play } = setup(false);
  statue.position.y = 3;
  statue.scale.setScalar(2);
  view.emergence(statue, 1, 1);
  // At t = 0 the scale is held at 0.12 of its rest value, 2 * 0.12 = 0.24, and the height is 3 -
  // 0.22 = 2.78.
  expect(pose(statue)).toEqual([0.24, 0, 2.78]);
  play(400);
  // At 400 of 520 ms the spring has overshot its rest size.
  expect(statue.scale.x).toBeGreaterThan(2);
  play(150);
  expect(pose(statue)).toEqual([2, 0, 3]);
  view.infection(1, 1, 1, 2, statue, null);
  expect(stage.children.size).toBe(0);
});

it('everything can be called off', () => {
  const { view, stage, timers, statue, block, pose, play } = setup();
  view.infection(1, 1, 1, 2, statue, block);
  // Replaces the block's running pose; its rest values have to survive that.
  view.emergence(block, 1, 2);
  play(200);
  view.clear();
  expect([stage.children.size, timers.size]).toEqual([0, 0]);
  expect([pose(statue), pose(block)]).toEqual([
    [1, 0, 0],
    [1, 0, 0],
  ]);
});
