/*
 * Drives the whole picker through its keyboard, pointer and dialog calls and checks the answer,
 * the page and the timers left over. The first group covers choosing, opening and closing,
 * including openings that overlap or fail. The second covers scrolling by page, wheel and drag.
 * Tests wait in fake milliseconds, and a wait of 0 lets pending promises settle before the result
 * is read.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { createPickerBench } from './upgrade-picker.fixture';

beforeEach(() => {
  // Must come before the bench is used, whose frames and clock rely on it.
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

describe('a choice of upgrades', () => {
  it('answers every copy, in the order in which the cards were chosen', async () => {
    const bench = createPickerBench();
    const opening = await bench.open(5);
    // The cursor starts on "one": right and Space choose "two", then left and two ups add two
    // copies of "one".
    for (const key of ['ArrowRight', ' ', 'ArrowLeft', 'ArrowUp', 'ArrowUp']) bench.press(key);
    expect(bench.find('#practice-upgrades-grid').textContent).toBe('one×2twothreerefused');
    // A repeated Enter comes from a key held down and must not confirm.
    bench.press('Enter', { repeat: true });
    expect(opening.result).toBeUndefined();
    bench.press('Enter');
    await bench.wait(0);
    expect(opening.result).toEqual(['two', 'one', 'one']);
  });

  // Cancelling answers null, while confirming with nothing chosen answers an empty list. Callers
  // can tell the two apart.
  it.each([
    ['Escape', null],
    ['Enter', []],
  ])('ends with %s as %o', async (key, result) => {
    const bench = createPickerBench();
    const opening = await bench.open();
    bench.press(key);
    await bench.wait(0);
    expect(opening.result).toEqual(result);
  });

  it("turns its help to the keyboard at a key, unless that is a controller's", async () => {
    const modes: string[] = [];
    const bench = createPickerBench({ setControlInputMode: (mode) => void modes.push(mode) });
    await bench.open();
    // The flag marks a key press made from a controller, so the input mode stays as it is.
    bench.press('ArrowRight', { _qvGamepadSynthetic: true } as Partial<KeyboardEvent>);
    expect(modes).toEqual([]);
    bench.press('ArrowRight');
    expect(modes).toEqual(['keyboard']);
  });

  it('keeps every key from the rest of the page, until it is closed', async () => {
    const bench = createPickerBench();
    await bench.open();
    // "r" has no action in the picker, yet it is still swallowed.
    expect(bench.press('r').defaultPrevented).toBe(true);
    bench.dialog.cancel();
    expect(bench.press('r').defaultPrevented).toBe(false);
  });

  it('starts from the last choice, as far as it can still be had', async () => {
    const bench = createPickerBench();
    // "gone" is not on offer, "refused" cannot be applied, and the four copies of "three" are cut
    // to its limit of 3.
    bench.memory.rememberPractice(5, ['gone', 'refused', 'three', 'three', 'three', 'three', 'two']);
    await bench.open(5);
    expect(bench.selection.selectedIds()).toEqual(['three', 'three', 'three', 'two']);
    // The cursor is on "two", the leftmost chosen card, although "three" comes first in the list.
    expect(bench.selection.keyboardIndex()).toBe(1);
    bench.dialog.cancel();
    // An empty list is a choice too, and overrides what was remembered.
    await bench.open(5, { initialSelectedIds: [] });
    expect(bench.selection.selectedIds()).toEqual([]);
  });

  it('shakes the badge of a card that is at its limit', async () => {
    const bench = createPickerBench();
    await bench.open(1, { initialSelectedIds: ['three', 'three', 'three'] });
    const shaking = () => bench.count('.limit-feedback');
    bench.press('ArrowUp');
    // The refused copy logs "limit" and no "more".
    expect([bench.takeLog(), shaking()]).toEqual([['limit'], 1]);
    await bench.wait(380);
    expect(shaking()).toBe(0);
    // Space removes all three copies at once, hence a single "less". The arrow after it finds
    // nothing to remove and stays silent.
    bench.press(' ');
    bench.press('ArrowDown');
    expect([bench.takeLog(), bench.selection.selectedIds()]).toEqual([['less'], []]);
  });

  it('gives way to the next one, at any time', async () => {
    // Collects one resolver per opening, so the test decides when the pictures arrive.
    const loads: (() => void)[] = [];
    const warmAssets = () => new Promise<void>((loaded) => void loads.push(loaded));
    const bench = createPickerBench({ warmAssets });
    const [first, second] = [await bench.open(1), await bench.open(2)];
    // Both openings still wait for pictures: the first has no answer yet, and nothing is shown.
    expect([first.result, bench.isShown()]).toEqual([undefined, false]);
    for (const loaded of loads) loaded();
    await bench.wait(0);
    // Once loaded, the first finds itself replaced and answers null; the second appears.
    expect([first.result, second.result, bench.isShown()]).toEqual([null, undefined, true]);

    const third = await bench.open(3);
    // A picker already on show gives way at once, before the third one's pictures are there.
    expect(second.result).toBeNull();
    bench.dialog.cancel();
    // Pictures that arrive after the cancel must not bring the dialog back.
    loads.at(-1)!();
    await bench.wait(0);
    expect([third.result, bench.isShown()]).toEqual([null, false]);
  });

  it.each(['dialog', 'menu'])('calls nobody back from a %s that came before its pictures', async (next) => {
    let isDialogOpen = false;
    let arrive = () => {};
    const bench = createPickerBench({
      warmAssets: () =>
        new Promise<void>((loaded) => {
          // Set when the picker asks for its pictures, so arrive() does nothing before open().
          arrive = loaded;
        }),
      hasBlockingOverlayOpen: () => isDialogOpen,
    });
    const { document } = bench;
    const opening = await bench.open(1);
    // Two things can take the page in the meantime: a blocking overlay, or a start screen in the
    // document. Either one ends the opening with null.
    if (next === 'dialog') isDialogOpen = true;
    else document.body.append(Object.assign(document.createElement('div'), { id: 'start-screen' }));
    arrive();
    await bench.wait(0);
    expect([opening.result, bench.isShown()]).toEqual([null, false]);
  });

  it('fails together with its pictures, and leaves nothing behind', async () => {
    const bench = createPickerBench({ warmAssets: () => Promise.reject(new Error('offline')) });
    await expect(bench.dialog.show()).rejects.toThrow('offline');
    // The length of the fade, after which the modal leaves the page.
    await bench.wait(160);
    expect(bench.count('#practice-upgrades-modal')).toBe(0);
  });

  it('uses its dialog again when it is reopened at once', async () => {
    const bench = createPickerBench();
    const showing = () => bench.count('#practice-upgrades-modal');
    await bench.open();
    bench.dialog.cancel();
    // Less than the fade of 160 ms, so the old modal is still in the page.
    await bench.wait(100);
    void bench.dialog.show();
    // Goes past the time of the first removal, which would have left no modal if it had not been
    // called off. No "translate" in the log shows that the modal was reused.
    await bench.wait(200);
    expect([showing(), bench.takeLog().includes('translate')]).toEqual([1, false]);
    bench.dialog.cancel();
    await bench.wait(160);
    expect([showing(), vi.getTimerCount()]).toEqual([0, 0]);
  });
});

describe('the strip', () => {
  const arrows = ({ find }: ReturnType<typeof createPickerBench>) =>
    ['left', 'right'].filter((side) =>
      String(find(`#practice-upgrades-${side}`).className).includes('visible'),
    );

  it('pages, takes the cursor along, and shows where there is more', async () => {
    const bench = createPickerBench();
    await bench.open();
    expect(arrows(bench)).toEqual(['right']);
    bench.carousel.scrollPage(1);
    await bench.wait(1000);
    expect(bench.strip().scrollLeft).toBe(720);
    // At 720 the middle of the view is 720 + 500 = 1220, which lies in the third card, from 1014
    // to 1364.
    expect(bench.selection.keyboardIndex()).toBe(2);
    expect(arrows(bench)).toEqual(['left', 'right']);
    bench.carousel.setScrollTarget(9999);
    await bench.wait(1000);
    // 9999 is cut to the furthest position, 3000 - 1000.
    expect(bench.strip().scrollLeft).toBe(2000);
    expect(arrows(bench)).toEqual(['left']);
  });

  it('arrives on a page that rounds its offsets', async () => {
    const bench = createPickerBench();
    await bench.open();
    let offset = 0;
    // Rounds down as a page may do. An animation that adds less than a pixel to the value it reads
    // back would stand still for good; the timer count of 0 shows that this one ends.
    Object.defineProperty(bench.strip(), 'scrollLeft', {
      get: () => offset,
      set(next: number) {
        offset = Math.floor(next);
      },
    });
    bench.carousel.setScrollTarget(103);
    await bench.wait(2000);
    expect([offset, vi.getTimerCount()]).toEqual([103, 0]);
  });

  // Three lines make 102 px, so a line is 34 px; a page is the strip's width of 1000. In the last
  // case the larger sideways turn counts and the 5 is ignored.
  it.each([
    [{ deltaY: 3, deltaMode: 1 }, 102],
    [{ deltaY: 1, deltaMode: 2 }, 1000],
    [{ deltaX: 40, deltaY: 5, deltaMode: 0 }, 40],
  ])('follows the wheel: %o', async (turn, offset) => {
    const bench = createPickerBench();
    await bench.open();
    const event = Object.assign(new Event('wheel', { cancelable: true }), { deltaX: 0, ...turn });
    bench.carousel.wheel(event as unknown as WheelEvent);
    // Read without a wait: the wheel moves the strip at once, with no animation.
    expect([bench.strip().scrollLeft, event.defaultPrevented]).toEqual([offset, true]);
  });

  it('is thrown with the speed of the pointer', async () => {
    const bench = createPickerBench();
    await bench.open();
    bench.pointer('startDrag', 500);
    await bench.wait(16);
    bench.pointer('moveDrag', 400);
    // A second finger must not move a drag that belongs to pointer 1.
    bench.pointer('moveDrag', 0, { pointerId: 2 });
    expect(bench.strip().scrollLeft).toBe(100);
    bench.pointer('endDrag', 400);
    await bench.wait(3000);
    // The drag itself gave 100; the rest comes from the speed of 100 px in 16 ms.
    expect(bench.strip().scrollLeft).toBeGreaterThan(1000);
    // Letting go after a drag does not toggle a card.
    expect(bench.selection.selectedIds()).toEqual([]);
    expect(vi.getTimerCount()).toBe(0);
  });

  it('toggles the card under a press once, whatever click follows', async () => {
    const bench = createPickerBench();
    await bench.open();
    const card = bench.strip().querySelectorAll<HTMLElement>('.xp-card')[1]!;
    // Only the primary button starts a press, so this release chooses nothing.
    bench.pointer('startDrag', 500, { button: 2 });
    bench.pointer('endDrag', 500);
    expect(bench.selection.selectedIds()).toEqual([]);

    // An undispatched event has no target, so the proxy supplies one. Any property other than
    // these four reads as undefined.
    const press = new Proxy(new Event('pointerdown'), {
      get: (_, name) => ({ target: card, pointerId: 1, button: 0, clientX: 500 })[name as 'target'],
    });
    bench.carousel.startDrag(press as unknown as PointerEvent);
    // A shift of 3 px still counts as a press. The release and the click right after it toggle the
    // card once between them.
    bench.pointer('endDrag', 503);
    card.click();
    expect(bench.selection.selectedIds()).toEqual(['two']);
    // After this pause a click counts by itself again and takes the card back out.
    await bench.wait(240);
    card.click();
    expect(bench.selection.selectedIds()).toEqual([]);
  });
});
