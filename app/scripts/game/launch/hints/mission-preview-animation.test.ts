/*
 * Runs the real animation on a fake canvas and a fake page, and reads each picture as a list of
 * strings. Drawing a block notes its id and place, a breaking block notes `break` and its place,
 * and labels and owners leave notes of their own. `createStage` keeps at most one requested frame
 * waiting, and `frame` plays it by hand, so time moves only when a test asks for it. The tests
 * compare these notes at chosen moments.
 */
import { expect, test, vi } from 'vitest';
import {
  BLOCK_DEFS,
  blockIdToIndex,
  configuredStandardTypes,
  NORMAL_BLOCK_COUNT,
} from '../../../rules/block-table';
import { createMissionPreviewAnimation } from './mission-preview-animation';
import type { MissionPreviewState } from './mission-preview-types';

/** A canvas of the hint's size whose page draws a frame when told to. It notes what each frame shows. */
function createStage() {
  let shown: string[] = [];
  let at = { x: 0, y: 0 };
  let waiting: ((nowMs: number) => void) | null = null;
  let nowMs = 0;
  const context = {
    clearRect() {
      shown = [];
    },
    save() {},
    restore() {},
    translate(x: number, y: number) {
      // Overwrites the last position and doesn't add to it, so it fits code that calls `translate`
      // once for each block.
      at = { x, y };
    },
    scale() {},
    beginPath() {},
    roundRect() {},
    fill() {
      // The canvas sees only a colour, so the block is found again by the colour it is filled
      // with.
      const def = BLOCK_DEFS.find(
        ({ color }) => `#${color.toString(16).padStart(6, '0')}` === this.fillStyle,
      );
      // Subtracts 23.5, half of the 47 between the two blocks of a pair, to get from a block's
      // centre to its corner: 130.5 becomes 107. The height is rounded, because a falling block
      // has fractions.
      shown.push(`${def?.id} ${at.x - 23.5},${Math.round(at.y - 23.5)}`);
    },
    fillRect() {},
    fillText: (text: string) => void shown.push(text),
    measureText: () => ({ width: 0 }),
    fillStyle: '',
  };
  const page = {
    requestAnimationFrame(callback: typeof waiting) {
      waiting = callback;
      return 1;
    },
    cancelAnimationFrame() {
      waiting = null;
    },
  };
  const canvas = { width: 260, height: 270, getContext: () => context, ownerDocument: { defaultView: page } };
  const animation = createMissionPreviewAnimation({
    BLOCK_DEFS,
    MATCH_BREAK_DURATION_MS: 620,
    NORMAL_BLOCK_COUNT,
    blockIdToIndex,
    configuredStandardTypes,
    blockPreviewURLs: {},
    _coopOwnerGlowTexture(_, owner) {
      shown.push(`owner ${owner}`);
      return null;
    },
    _drawVersusOpponentMatch: () => void shown.push(`break ${at.x - 23.5},${at.y - 23.5}`),
    _missionComboTargetLabel: (size) => `COMBO x${size}+`,
    _missionTeamComboTargetLabel: (size) => `TEAM x${size}+`,
  });

  function frame(): string[] {
    // Takes the callback out before calling it, since the callback may request the next frame. If
    // nothing is waiting, the last picture is returned again.
    const callback = waiting;
    waiting = null;
    // 20 ms is above the animation's smallest step, so no frame is skipped, and below its largest,
    // so no time is cut off.
    nowMs += 20;
    callback?.(nowMs);
    return shown;
  }
  return {
    animation,
    frame,
    render: (state: MissionPreviewState) => animation.render(canvas as unknown as HTMLCanvasElement, state),
    isPlaying: () => waiting !== null,
    /** Plays on until something in the picture fits. */
    playUntil(sought: RegExp): string[] {
      // 400 frames are 8 seconds of play; after that the sought picture counts as missing.
      for (let count = 0; count < 400; count++) if (frame().some((text) => sought.test(text))) return shown;
      throw new Error(`Never shown: ${sought}`);
    },
  };
}

test.each<[MissionPreviewState, string[]]>([
  [{}, ['107,201', '107,154']],
  [{ linkSize: 'any' }, ['107,201', '107,154']],
  [{ linkSize: 'double' }, ['81,201', '133,149', '81,149']],
  [{ linkSize: 'triple' }, ['55,149', '107,201', '159,149', '107,149']],
  [{ linkSize: 'air' }, ['83,130', '130,130']],
])('%o breaks the blocks at %o', (state, places) => {
  const { render, playUntil } = createStage();
  render(state);
  const broken = playUntil(/break/).filter((text) => text.startsWith('break'));
  expect(broken).toEqual(places.map((place) => `break ${place}`));
});

test('a block falls all the way into its place', () => {
  const { render, frame } = createStage();
  render({ linkSize: 'triple' });
  const tops: number[] = [];
  // Follows the diamond that falls in the middle column until the link breaks. The one at height
  // 201 is already lying there and is left out.
  for (let shown = frame(); !shown.some((text) => text.startsWith('break')); shown = frame()) {
    tops.push(
      Math.max(
        ...shown
          .filter((text) => text.startsWith('diamond 107,') && !text.endsWith(',201'))
          .map((text) => Number(text.split(',')[1])),
      ),
    );
  }
  const steps = tops.slice(1).map((top, index) => top - tops[index]!);
  // It starts at -47, just above the canvas, and ends at 149. Steps below 7 for each frame of 20
  // ms prove that it doesn't jump.
  expect([tops[0], tops.at(-1)]).toEqual([-47, 149]);
  expect(Math.max(...steps)).toBeLessThan(7);
});

test.each<[MissionPreviewState, string, string[]]>([
  [{ type: 'block', blockId: 'heart', linkSize: 'triple' }, 'heart', ['cross', 'diamond']],
  [{ type: 'block', blockId: 'diamond', linkSize: 'triple' }, 'diamond', ['circle', 'cross']],
  [{ type: 'block', blockId: 'nothing', linkSize: 'triple' }, 'diamond', ['circle', 'cross']],
  [{ type: 'block', blockId: 'skull', linkSize: 'triple' }, 'skull', ['cross', 'diamond']],
])('%o links %s beside %o', (state, linked, others) => {
  const { render, frame, playUntil } = createStage();
  render(state);
  const ids = (texts: string[]) => [...new Set(texts.map((text) => text.split(' ')[0]!))].sort();
  expect(ids(frame())).toEqual([linked, ...others].sort());
  // The linked blocks are now drawn as breaking, so only their neighbours still appear as ordinary
  // blocks.
  expect(ids(playUntil(/break/).filter((text) => !text.startsWith('break')))).toEqual(others);
});

test('tells where the link breaks, and ends when asked to', () => {
  const { render, frame, isPlaying } = createStage();
  const onMatch = vi.fn();
  // Runs inside the last step, when no further frame may have been requested.
  const onComplete = vi.fn(() => expect(isPlaying()).toBe(false));
  render({ linkSize: 'triple', onMatch, onComplete });
  while (isPlaying()) frame();
  // The mean of the four breaking blocks' centres: their heights are 172.5 three times and 224.5
  // once, which makes 742 / 4 = 185.5.
  expect(onMatch.mock.calls).toEqual([[{ x: 130.5, y: 185.5 }]]);
  expect(onComplete).toHaveBeenCalledOnce();
});

test('a callback may end the animation or begin the next', () => {
  const { render, frame, isPlaying, animation } = createStage();
  // Stopping from within a step must keep that same step from requesting another frame, or this
  // loop would never end.
  render({ onMatch: animation.stop });
  while (isPlaying()) frame();
  render({ onComplete: () => render({ linkSize: 'double' }) });
  // Another 4 seconds. The second animation has no `onComplete`, so it has to start over whenever
  // it ends.
  for (let count = 0; count < 200; count++) frame();
  expect(isPlaying()).toBe(true);
});

test('a combo plays for ever and names its size; both players own a part of a team link', () => {
  const { render, playUntil, frame } = createStage();
  render({ type: 'combo', comboSize: 3 });
  expect(frame()).toHaveLength(4);
  // Label, cross, label again: the combo goes on after its text has been shown.
  playUntil(/COMBO x3\+/);
  playUntil(/cross/);
  playUntil(/COMBO x3\+/);
  render({ type: 'combo', comboSize: 3, teamCombo: true });
  expect(frame().filter((text) => text.startsWith('owner'))).toEqual(['owner 0', 'owner 1', 'owner 1']);
  playUntil(/TEAM x3\+/);
  render({ teamLink: true });
  expect(frame().filter((text) => text.startsWith('owner'))).toEqual(['owner 0', 'owner 1']);
});
