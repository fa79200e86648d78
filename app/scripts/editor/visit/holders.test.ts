// @vitest-environment happy-dom
import { describe, expect, it, vi } from 'vitest';
import { openDocument } from '../document/document.fixture';
import { createEditorLevelBoardControllers } from './board-controllers';
import { createEditorInteractionState } from './interaction-state';
import { createEditorLevelInteractionViews } from './interaction-views';

describe("a visit's holders", () => {
  it('make a controller once, and anew after the release', () => {
    const holder = createEditorLevelBoardControllers();
    const { history } = openDocument();
    const release = vi.fn();
    // Each call gives a new object, so `toBe` can tell a kept controller from one made again. The
    // mock takes the place of the history's own `release`.
    const make = vi.fn(() => ({ ...history, release }));

    const first = holder.ensure('boardHistory', make);
    expect(holder.ensure('boardHistory', make)).toBe(first);
    holder.release();
    // Finds the place empty, so the count below stays at one.
    holder.release();
    expect(release).toHaveBeenCalledOnce();
    expect(holder.boardHistory).toBeNull();
    expect(holder.ensure('boardHistory', make)).not.toBe(first);
  });

  // Plain objects inherit 'constructor', so a lookup that follows the prototype would take it for
  // a known name.
  it('refuse a name that they lack', () => {
    // @ts-expect-error: not a view
    expect(() => createEditorLevelInteractionViews().clear('constructor')).toThrow(
      'Unknown editor view: constructor',
    );
  });

  it('forget the colours of the bricks', () => {
    const state = createEditorInteractionState();
    state.brickColorByType[30] = '#ff0000';
    // Differs from the resting value of 8, so the reset shows.
    state.visibleCols = 12;
    state.release();
    expect([Object.keys(state.brickColorByType), state.visibleCols]).toEqual([[], 8]);
  });
});
