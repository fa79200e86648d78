/*
 * Plays through the choice of cards on the bench: choosing, skipping, failing, rerolling, and
 * sharing the choice between two players. A fake clock drives the dialog, so the waits spell out
 * its phases: 420 ms from a full bar to the opening, 620 ms for the cards to land, 780 ms until a
 * chosen card takes effect. Checks on either side of such a moment pin down the order of events.
 * In the shared tests an action counts only once it is played back through applyShared.
 */
import { afterEach, beforeEach, describe, expect, it, test, vi } from 'vitest';
import { cardsOf, createChoiceBench } from './card-choice.fixture';

// The clock is replaced before a bench is built, so that no timer of the dialog runs in real time.
beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/**
 * Shared by many tests, so it must not be changed in place. Where a card has to differ, a copy is
 * spread.
 */
const THREE = cardsOf('a', 'b', 'c');

describe('a choice of cards', () => {
  it('can be made once the cards have landed', async () => {
    const bench = createChoiceBench();
    bench.dialog.open(THREE);
    // The cards are still landing, so choosing, skipping and rerolling must all have no effect,
    // and no button can be pressed.
    bench.dialog.select(0, bench.card(0));
    bench.dialog.close();
    expect(await bench.reroll.reroll()).toBe(false);
    expect(bench.stage()).toBe('open');
    expect(bench.dialog.actionButtons()).toEqual([]);
    await bench.wait(620);
    // Once landed, the focus starts on the middle card, index 1 of three.
    expect(bench.focused()).toBe('b');

    bench.dialog.select(0, bench.card(0));
    // One millisecond short of the 780 at which the card is applied. The next wait begins with the
    // missing 1 and then covers the closing.
    await bench.wait(779);
    expect(bench.applied).toEqual([]);
    await bench.wait(1 + 460 + 500);
    expect(bench.applied).toEqual(['a']);
    expect(bench.stage()).toBe('idle');
    expect(bench.takeLog()).toEqual(['play']);
  });

  it('can be skipped', async () => {
    const bench = createChoiceBench();
    bench.progress.add(1000);
    // The full bar opens the choice after 420 ms, and the cards need another 620 to land.
    await bench.wait(420 + 620);
    bench.dialog.close();
    await bench.wait(360 + 500);
    expect(bench.applied).toEqual([]);
    expect(bench.state.value).toBe(0);
    // The bar has to be emptied before play resumes, and the log keeps that order.
    expect(bench.takeLog()).toEqual(['bar emptied', 'play']);
  });

  it.each([
    [cardsOf('a', 'b', 'c', 'd'), ['a', 'b', 'c', 'd'], true],
    [THREE, ['a', 'b', 'c'], false],
    [[], ['own 1', 'own 2', 'own 3'], false],
  ])('shows the hand it is given', (hand, faces, isWide) => {
    // The rows cover a hand of four, which widens the dialog, a hand of three, and an empty hand,
    // for which the dialog draws its own.
    const bench = createChoiceBench();
    bench.dialog.open(hand);
    expect(bench.faces()).toEqual(faces);
    expect(String(bench.find('#xp-modal').className).includes('has-extra-choice')).toBe(isWide);
  });

  it('moves its focus around the cards, and along the buttons', async () => {
    const bench = createChoiceBench();
    await bench.open(THREE);
    const walk = (...indexes: number[]) =>
      indexes.map((index) => {
        bench.dialog.setKeyboardIndex(index);
        return bench.focused();
      });
    // With three cards, index 3 comes round to 0, which is 'a', and -1 to 2, which is 'c'.
    expect(walk(3, -1)).toEqual(['a', 'c']);
    bench.dialog.setActionFocus('xp-reroll');
    expect(bench.focused()).toBe('Reroll');
    bench.dialog.moveActionFocus(1);
    expect(bench.focused()).toBe('Skip');
    // Skip is the last button, so one more step comes round to Reroll.
    bench.dialog.moveActionFocus(1);
    expect(bench.focused()).toBe('Reroll');
    // The index stayed at 2 while the buttons had the focus. Setting it again takes the focus back
    // to that card.
    expect(walk(bench.state.kbIdx)).toEqual(['c']);
  });

  it('gives nothing when the match ends while the card is on its way', async () => {
    const bench = createChoiceBench();
    await bench.open(THREE);
    bench.dialog.select(1, bench.card(1));
    // Well before the 780 ms at which the card would be applied.
    await bench.wait(400);
    bench.lifecycle.abortForMatchEnd();
    // Long enough for each remaining timer to fire, had the abort left one running.
    await bench.wait(5000);
    expect(bench.applied).toEqual([]);
    expect(bench.log).toEqual([]);
    expect(bench.find('#xp-modal')).toBeNull();
  });

  it.each([
    ['is refused', () => false],
    [
      'fails',
      () => {
        throw new Error('no board');
      },
    ],
  ])('is offered again when the card %s', async (_, applyCard) => {
    // Keeps the expected error out of the output and records that it was reported, for a refusal
    // as well as for an exception.
    const report = vi.spyOn(console, 'error').mockImplementation(() => {});
    const bench = createChoiceBench({ applyCard });
    bench.progress.add(1000);
    await bench.wait(420 + 620);
    bench.dialog.select(0, bench.card(0));
    await bench.wait(780);
    expect(report).toHaveBeenCalled();
    expect(bench.stage()).toBe('idle');
    // The choice comes back by itself after the recovery, and the bar still holds its 1000, so the
    // player has lost nothing.
    await bench.wait(120 + 420);
    expect(bench.stage()).toBe('open');
    expect(bench.state.value).toBe(1000);
  });

  it('saves a creature at once, and waits until it is saved', async () => {
    // Replaced by the resolver of the promise below, which lets the test decide when saving ends.
    let finishSaving = (_: boolean): void => {};
    const captureSelectedCollectible = vi.fn(
      () =>
        new Promise<boolean>((resolve) => {
          finishSaving = resolve;
        }),
    );
    const bench = createChoiceBench({ captureSelectedCollectible });
    await bench.open([{ ...THREE[0]!, collectible: true }]);
    bench.dialog.select(0, bench.card(0));
    // Checked without moving the clock: saving starts with the choice, not after the animation.
    expect(captureSelectedCollectible).toHaveBeenCalledOnce();
    await bench.wait(3000);
    // By now an ordinary card would have been applied and the dialog closed, so only the pending
    // save holds it open.
    expect(bench.stage()).toBe('closing');
    finishSaving(true);
    await bench.wait(460);
    expect(bench.stage()).toBe('idle');
    // A creature goes to the profile and must not pass through applyCard as well.
    expect(bench.applied).toEqual([]);
  });
});

describe('a reroll', () => {
  test.each([
    [1, 'Reroll'],
    [3, 'Reroll ×3'],
  ])('%i of them read so on the button', async (count, label) => {
    const bench = createChoiceBench({ activeRerollCount: () => count });
    await bench.open(THREE);
    // A single reroll shows the bare label, and the number appears from two on.
    expect(bench.dialog.actionButtons().map(({ textContent }) => textContent)).toEqual([label, 'Skip']);
  });

  it('deals a new hand, as often as there is one left', async () => {
    const bench = createChoiceBench();
    await bench.open(THREE);
    bench.dialog.setActionFocus('xp-reroll');
    expect(await bench.reroll.reroll()).toBe(true);
    expect(bench.faces()).toEqual(['new 1', 'new 2', 'new 3']);
    // A new hand puts the focus back on its middle card, although the reroll button had it before.
    expect(bench.focused()).toBe('new 2');
    // The only reroll is spent, so its button is hidden and no longer counts as one that can be
    // pressed.
    expect(bench.dialog.actionButtons().map(({ textContent }) => textContent)).toEqual(['Skip']);
    expect(await bench.reroll.reroll()).toBe(false);
  });

  it('touches nothing more when the match ends meanwhile', async () => {
    const bench = createChoiceBench();
    await bench.open(THREE);
    // Not awaited yet, so that the match ends while the reroll is still under way.
    const rerolled = bench.reroll.reroll();
    bench.lifecycle.abortForMatchEnd();
    expect(await rerolled).toBe(false);
    // The hand cleared by the abort must stay empty. A late reroll that stored its cards would
    // show up here.
    expect(bench.cardState.pendingCardRoll).toEqual([]);
  });

  it('by an administrator brings a creature that he lacks', async () => {
    const bench = createChoiceBench();
    await bench.open(THREE);
    expect(bench.reroll.forceLegendaryForAdmin()).toBe(true);
    expect(bench.faces()).toEqual(['a', 'missing', 'b']);
    // The forced hand costs no reroll.
    expect(bench.state.rerollsRemaining).toBe(1);
    expect(bench.reroll.takeForcedLegendaryOffer()).toBe('missing');
    // Taking the offer uses it up, so the second call no longer gets the creature.
    expect(bench.reroll.takeForcedLegendaryOffer()).toBe('');
  });
});

describe('a choice that two players see', () => {
  // Opens one player's side of a shared choice, with both pointers on the middle card. What this
  // side sends is only recorded; a test passes it on itself.
  async function share(spectator: boolean, hand = THREE) {
    const sharedAction = vi.fn();
    const sharedPointers = vi.fn();
    const bench = createChoiceBench({ sharedAction, sharedPointers });
    const onReady = vi.fn();
    await bench.open(hand, { spectator, rerolls: 2, pointers: [1, 1], onReady });
    expect(onReady).toHaveBeenCalledOnce();
    return { ...bench, sharedAction, pointers: () => sharedPointers.mock.lastCall };
  }

  it('lets the partner only point', async () => {
    const { dialog, state, card, sharedAction, pointers, focused } = await share(true);
    dialog.select(0, card(0));
    dialog.close();
    expect(dialog.actionButtons()).toEqual([]);
    expect(sharedAction).not.toHaveBeenCalled();

    // Three steps to the left lead once around the hand: the index goes from 1 to 0, then to 2,
    // and back to 1. Each suggestion is fed back as coming from player 1, and only that player's
    // pointer moves.
    for (let press = 0; press < 3; press++) {
      dialog.setKeyboardIndex(state.kbIdx - 1);
      const [action, options] = sharedAction.mock.lastCall!;
      expect(options).toEqual({ suggestion: true });
      dialog.applyShared(action, 1, true);
      if (press === 0) expect(pointers()).toEqual([1, 0]);
    }
    expect(pointers()).toEqual([1, 1]);

    dialog.applyShared({ op: 'focus', index: 2 }, 0);
    expect(focused()).toBe('c');
    expect(pointers()).toEqual([2, 1]);
    // The chooser's focus moves the mark on the partner's screen, but the partner's own index
    // stays where it was.
    expect(state.kbIdx).toBe(1);

    // The chooser thinks about skipping, and the partner goes on pointing.
    dialog.applyShared({ op: 'focusAction', action: 'xp-skip' }, 0);
    // For the partner a step along the buttons moves the pointer over the cards instead: from 1 by
    // -1 to 0.
    dialog.moveActionFocus(-1);
    expect(sharedAction).toHaveBeenLastCalledWith({ op: 'focus', index: 0 }, { suggestion: true });
  });

  it('tells in the language of now who chooses', async () => {
    let language = 'en';
    let told = '';
    const bench = createChoiceBench({
      sharedPointers() {
        told = language;
      },
    });
    await bench.open(THREE, { spectator: true, rerolls: 0, pointers: [1, 1], onReady() {} });
    language = 'es';
    // Rewording must report the pointers again, as the text about the partner is written along
    // with them.
    bench.dialog.reword();
    expect(told).toBe('es');
  });

  it('gives the card to the one who has chosen it', async () => {
    const owner = await share(false);
    const partner = await share(true);
    owner.dialog.select(2, owner.card(2));
    // Choosing only sends the action. The dialog stays open until the action comes back, so both
    // sides start closing from the same message.
    expect(owner.stage()).toBe('open');
    for (const { dialog } of [owner, partner]) dialog.applyShared(owner.sharedAction.mock.lastCall![0], 0);
    // Both benches run on the same fake clock, so one advance moves the two sides together.
    await vi.advanceTimersByTimeAsync(780);
    expect(owner.applied).toEqual(['c']);
    // The partner's dialog closes as well, but an ordinary card takes effect only for the player
    // who chose it.
    expect(partner.applied).toEqual([]);
    expect(partner.stage()).toBe('closing');
  });

  it('gives a card that tames the board to both, since they share it', async () => {
    const hand = cardsOf('lava_resist_perm', 'bull_1');
    const players = [await share(false, hand), await share(true, hand)];
    for (const { dialog } of players) dialog.applyShared({ op: 'select', index: 0 }, 0);
    await vi.advanceTimersByTimeAsync(780);
    // Unlike 'c' above, this card is applied on both sides, although only player 0 selected it.
    expect(players.map(({ applied }) => applied)).toEqual([['lava_resist_perm'], ['lava_resist_perm']]);
  });
});
