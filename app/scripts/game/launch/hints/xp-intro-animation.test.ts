import { expect, test } from 'vitest';
import { createStagePage } from '../../stage/stage-page.fixture';
import type { MissionPreviewAnimation } from './mission-preview-animation';
import type { MissionPreviewState } from './mission-preview-types';
import { renderXPIntro } from './special-intro-content';
import { createXPIntroAnimation } from './xp-intro-animation';

const STEPS = [
  { blockId: 'heart', linkSize: 'simple' as const, label: 'Pair', points: 50 },
  { blockId: 'skull', linkSize: 'triple' as const, label: 'Skulls', points: 1500 },
];

function createDemonstration() {
  // The content has to be rendered before the next lines, because the bar elements they look up
  // and equip come from it.
  const { document, find } = createStagePage('<div id="overlay"><div id="card"></div></div>');
  const card = find('#card') as unknown as HTMLElement;
  renderXPIntro(card, { kicker: '', title: '', desc: '', advice: '', actions: '', maxXp: 1500 });
  const flights = new Set<{ onfinish?: () => void; cancel(): void }>();
  // The bar's own animations stay out of flights, so that set counts just the flying labels.
  for (const name of ['.xp-bar-fill', '.xp-bar-wrap']) find(name).animate = () => ({ cancel() {} });
  const createElement = document.createElement.bind(document);
  document.createElement = ((tag: string) =>
    Object.assign(createElement(tag), {
      animate() {
        // Cancelling takes the flight out of the set, which lets a test see from the size whether
        // something is still in the air.
        const flight = { cancel: () => void flights.delete(flight) };
        flights.add(flight);
        return flight;
      },
    })) as typeof document.createElement;

  const played: MissionPreviewState[] = [];
  const state = { isOpen: true };
  const animation = createXPIntroAnimation({
    document,
    getPreview: () =>
      ({
        render: (_, step) => void played.push(step!),
        stop() {},
      }) as Partial<MissionPreviewAnimation> as MissionPreviewAnimation,
    getSteps: () => STEPS,
    getMaxXp: () => 1500,
    isOverlayActive: () => state.isOpen,
  });
  return {
    card,
    animation,
    played,
    state,
    flights,
    land() {
      // A finished flight deletes itself during this loop, which a Set allows. What it starts next
      // runs on the bar and adds no flight.
      for (const flight of flights) flight.onfinish?.();
    },
    get shown() {
      const text = (name: string) => find(name).textContent;
      return `${text('.xp-intro-step-name')} ${text('.xp-intro-step-count')}: ${text('.xp-intro-value')}, ${find('.xp-bar-fill').style.width}`;
    },
    gain: () => find('.xp-intro-gain')?.textContent,
  };
}

test('every link sends its points into the bar, which empties before the first', () => {
  const show = createDemonstration();
  show.animation.start(show.card);
  expect(show.shown).toBe('Pair 1 / 2: 0 / 1500, 0%');
  show.played[0]!.onMatch!({ x: 10, y: 10 });
  // The label is in the air, but the total waits for its landing.
  expect([show.gain(), show.shown]).toEqual(['+50 XP', 'Pair 1 / 2: 0 / 1500, 0%']);
  show.land();
  expect(show.gain()).toBeUndefined();
  show.played[0]!.onComplete!();
  show.played[1]!.onMatch!({ x: 10, y: 10 });
  show.land();
  // 50 + 1500 gives 1550: the text shows the true sum, while the width stops at 100%.
  expect(show.shown).toBe('Skulls 2 / 2: 1550 / 1500, 100%');
  expect(show.played).toMatchObject([{ pauseSeconds: 1 }, { pauseSeconds: 1.6, blockId: 'skull' }]);
  show.played[1]!.onComplete!();
  expect(show.shown).toBe('Pair 1 / 2: 0 / 1500, 0%');
});

test('nothing goes on once it is stopped or the dialog closes', () => {
  const show = createDemonstration();
  show.animation.start(show.card);
  show.played[0]!.onMatch!({ x: 10, y: 10 });
  show.animation.stop();
  expect([show.gain(), show.flights.size]).toEqual([undefined, 0]);
  // This callback belongs to the stopped run and must not play a second step.
  show.played[0]!.onComplete!();
  expect(show.played).toHaveLength(1);
  show.animation.start(show.card);
  show.state.isOpen = false;
  show.played[1]!.onComplete!();
  // With the dialog closed, start gives up before it renders, so played stays at two.
  show.animation.start(show.card);
  expect(show.played).toHaveLength(2);
});
