/*
 * Checks the slots from both ends: a small counter session shows how a single slot makes, reaches
 * and drops its session, and the full runtime set shows what is answered before a visit and after
 * `releaseAll`. Factories that throw stand behind the idle set, so an unwanted session fails the
 * test by itself.
 */
import { expect, test, vi } from 'vitest';
import { createLazyEditorSessionSlot } from './lazy-slot';
import { createEditorRuntimeSlots } from './runtime-slots';

/**
 * Returning `never` lets it fit any factory or operation type.
 */
function fail(): never {
  throw new Error('failed');
}

const idleSlots = () =>
  createEditorRuntimeSlots({
    worldModalMedia: fail,
    missionModes: fail,
    saveProgress: fail,
    panelNavigation: fail,
  });

/**
 * Each session counts from zero, so a result of 1 after a new mount proves that the session is
 * new, and -1 proves that the fallback answered.
 */
function counterSlot({ mount = () => {}, release = () => {} } = {}) {
  return createLazyEditorSessionSlot(
    () => {
      let count = 0;
      return { mount, release, next: () => ++count };
    },
    { fallbackMethods: { next: () => -1 } },
  );
}

test('an operation that is kept reaches whichever session there is when it is called', () => {
  const slot = counterSlot();
  // Taken off the slot once: each is a closure that looks up the session when called.
  const { mount, next, release } = slot;
  expect(next()).toBe(-1);
  mount();
  expect([next(), next()]).toEqual([1, 2]);
  release();
  expect([next(), slot.mounted]).toEqual([-1, false]);
  mount();
  expect(next()).toBe(1);
});

test('a failing mount keeps its session, and a failing release still ends it', () => {
  const slot = counterSlot({ mount: fail, release: fail });
  expect(slot.mount).toThrow('failed');
  // The session is stored before its `mount` runs, so the throw leaves it in place to be released.
  expect(slot.mounted).toBe(true);
  expect(slot.release).toThrow('failed');
  expect(slot.mounted).toBe(false);
  expect(slot.release).not.toThrow();
});

test('a slot can be the result of a promise, and takes no undeclared value', async () => {
  const slot = counterSlot();
  expect((await slot).mounted).toBe(false);
  // The `set` trap returns false for an undeclared name, which `Object.assign` turns into a
  // TypeError.
  expect(() => Object.assign(slot, { next: () => 0 })).toThrow(TypeError);
});

test('before a visit the slots answer their defaults, and make nothing', () => {
  const { releaseAll, generation: _, ...slots } = idleSlots();
  slots.document.cells.lost = {};
  slots.interaction.brickColorByType[1] = '#fff';
  slots.document.dirty = false;
  // 8 is the resting value, so this write makes no session.
  slots.interaction.visibleCols = 8;
  slots.panelNavigation.currentLevel = null;
  releaseAll();

  expect([slots.document.cells, slots.interaction.brickColorByType]).toEqual([{}, {}]);
  expect(slots.document.capture()).toEqual({ world: null, cells: {} });
  expect(slots.missionModes.editScope).toBe('single');
  expect([slots.saveProgress.isSaving(), slots.panelNavigation.navigateLevel(1)]).toEqual([false, false]);
  expect(slots.worldsControllers.lifecycle).toBeNull();
  expect(Object.values(slots).some((slot) => slot.mounted)).toBe(false);
});

test('a real value makes the session, and releasing all ends it with its loads', () => {
  const slots = idleSlots();
  const abort = vi.fn();
  slots.generation.setWorldLoad({ abort });
  slots.document.dirty = true;
  slots.interaction.visibleCols = 10;
  expect([slots.document.dirty, slots.interaction.visibleCols]).toEqual([true, 10]);

  slots.releaseAll();
  expect([slots.document.dirty, slots.interaction.visibleCols]).toEqual([false, 8]);
  expect([slots.document.mounted, slots.interaction.mounted]).toEqual([false, false]);
  expect(abort).toHaveBeenCalledOnce();
});
