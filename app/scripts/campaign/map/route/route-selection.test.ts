/*
 * Runs focus, motion and drag together on one fixture page, to check that they agree about where
 * the route stands. The focus cases change the session, ask for a focus or a layout, and compare
 * the offset, the selection mark and the drift class. The pointer cases send events to the map and
 * look at the selections recorded and the glide started. Time is faked, so frames, slides and the
 * span in which a click is swallowed pass only when a test advances them.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { createMapPage } from '../map-page.fixture';
import { createCampaignRouteDrag } from './route-drag';
import { createCampaignRouteFocus } from './route-focus';
import { createCampaignRouteMotion } from './route-motion';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * Practice is fixed for the whole page, and the motion and the focus ask the same function, so
 * they can't disagree about it.
 */
function setup({ practice = false, worlds = 8 } = {}) {
  const page = createMapPage();
  const isPracticeMode = () => practice;
  const routeMotion = createCampaignRouteMotion({ ...page.time, isPracticeMode });
  const focus = createCampaignRouteFocus({
    ...page.time,
    document: page.document,
    session: page.session,
    routeMotion,
    isCampaignPracticeMode: isPracticeMode,
    // An array with empty places is enough, because the focus reads only its length.
    getCampaignJourneyWorlds: () => Array(worlds),
  });
  return { ...page, focus, routeMotion };
}

describe('bringing the selection into view', () => {
  it('places the first step left of the middle and drifts on over the worlds', async () => {
    const { focus, offset, route, card } = setup();
    await focus.focusCampaignRouteOnSelected();
    // The first step would be centred at 50 and rests 96 further left.
    expect(offset()).toBe(-46);
    expect(card(1).classList.contains('is-selected')).toBe(true);
    expect(route.classList.contains('is-idle-scroll')).toBe(true);
    const drift = ['route-selected', 'route-scroll'].map((name) =>
      route.style.getPropertyValue(`--campaign-${name}`),
    );
    // The drift begins where the focus has put the route and ends with the last card in the
    // middle. Eight worlds at 2.5 s each make 20 s.
    expect([...drift, route.style.getPropertyValue('--campaign-scroll-duration')]).toEqual([
      '-46px',
      '-750px',
      '20s',
    ]);
  });

  // Three worlds would take 7.5 s and are raised to the minimum of 16 s; nine take 9 * 2.5 = 22.5
  // s.
  it.each([
    [3, '16s'],
    [9, '22.5s'],
  ])('drifts over %i worlds in %s', async (worlds, duration) => {
    const { focus, route } = setup({ worlds });
    await focus.focusCampaignRouteOnSelected();
    expect(route.style.getPropertyValue('--campaign-scroll-duration')).toBe(duration);
  });

  it('slides on the campaign map, as long as the way is', async () => {
    const { focus, session, animations, offset, route } = setup();
    session.selectedWorldId = 2;
    const arrival = focus.focusCampaignRouteOnSelected({ animate: true });
    // The way from 0 to -750 gives 675 ms, which lies between the bounds of 480 and 980 and so
    // isn't clamped.
    expect(animations[0]!.timing.duration).toBe(360 + 0.42 * 750);
    // While the slide runs the drift must be off; it comes back only after the arrival.
    expect(route.classList.contains('is-idle-scroll')).toBe(false);
    animations[0]!.finish();
    await arrival;
    expect([offset(), route.classList.contains('is-idle-scroll')]).toEqual([-750, true]);
  });

  it('chases the selected step in practice, without a drift', async () => {
    const { focus, session, step, card, offset, route } = setup({ practice: true });
    Object.assign(session, { practiceSelectionKind: 'level', practiceSelectedGlobalLevel: 4 });
    session.selectedWorldId = 2;
    // Marks the card by hand, so that the last expectation proves that the mark is taken away when
    // a step is selected instead.
    card(2).classList.add('is-selected');
    await focus.focusCampaignRouteOnSelected({ animate: true });
    // In practice the promise resolves once the chase has been requested, before the route has
    // moved.
    expect(offset()).toBe(0);
    vi.advanceTimersByTime(4000);
    // The route is centred on step 4, not on the card of the selected world.
    expect([offset(), route.classList.contains('is-idle-scroll')]).toEqual([-1550, false]);
    expect([step(4), card(2)].map(({ classList }) => classList.contains('is-selected'))).toEqual([
      true,
      false,
    ]);
  });

  it('lays out once a frame, keeps a preserved place, and leaves a route that is under way alone', () => {
    const { focus, session, offset, moveTo, route } = setup();
    moveTo(-700);
    route.dataset.preservePosition = 'true';
    focus.scheduleCampaignRouteLayout();
    focus.scheduleCampaignRouteLayout();
    // The second request cancels the frame of the first, so one timer is left.
    expect(vi.getTimerCount()).toBe(1);
    vi.advanceTimersByTime(16);
    expect([offset(), session.routeLayoutRaf]).toEqual([-700, 0]);

    // The layout before has written -700 inline. With a selection under way, that existing place
    // is enough for the route to be left alone, even without the flag.
    delete route.dataset.preservePosition;
    session.selecting = true;
    focus.scheduleCampaignRouteLayout();
    vi.advanceTimersByTime(16);
    expect(offset()).toBe(-700);
  });

  it('shows the finished level while a card keeps the pawn from leaving it', () => {
    const { focus, session, offset } = setup();
    Object.assign(session, { selecting: true, selectedGlobalLevel: 2 });
    focus.scheduleCampaignRouteLayout();
    vi.advanceTimersByTime(16);
    // This route has no inline offset yet, so level 2 is put in the middle. The shift of the first
    // step plays no part here.
    expect(offset()).toBe(-350);
  });
});

describe('a pointer on the route', () => {
  function setupDrag(canNavigateLevels = true) {
    const page = setup({ practice: true });
    const selected: unknown[] = [];
    const drag = createCampaignRouteDrag({
      document: page.document,
      now: () => performance.now(),
      canNavigateLevels: () => canNavigateLevels,
      setCampaignPracticeInputMode() {},
      campaignLevelDotFromPointerEvent: ({ target }) =>
        (target as HTMLElement).closest<HTMLElement>('.campaign-level-dot'),
      // The push returns the new length, which is above zero, so each recorded selection also
      // reports success.
      selectCampaignPracticeDot: (dot, options) => selected.push(dot, options?.lockedNudge) > 0,
      selectCampaignPracticeWorldCard: (card, options) => selected.push(card, options?.lockedNudge) > 0,
      freezeCampaignRouteTransform: page.routeMotion.freeze,
    });
    drag.bind();
    // Every event goes to the map, as the drag listens there, while the target property is
    // overridden to name what was pressed. Pointer 1 and the main button are the defaults.
    const send = (type: string, clientX: number, target: HTMLElement = page.map, more: object = {}) => {
      const event = Object.assign(new Event(type), { clientX, pointerId: 1, button: 0, ...more });
      Object.defineProperty(event, 'target', { value: target });
      page.map.dispatchEvent(event);
    };
    // The event has to be cancelable, or defaultPrevented would stay false whatever the drag does.
    // The pair tells whether the click was consumed and whether its default was prevented.
    const click = () => {
      const event = new Event('click', { cancelable: true });
      return [drag.consumeClick(event), event.defaultPrevented];
    };
    return { ...page, drag, send, click, selected };
  }

  it('selects what is pressed without a drag, and swallows the click of the press', () => {
    const { send, click, selected, step, card } = setupDrag();
    // The lock is what makes the recorded lockedNudge true; the card pressed later has none and
    // records false.
    step(3).classList.add('is-locked');
    send('pointerdown', 100, step(3));
    // A movement of 2 px still counts as a press.
    send('pointermove', 102, step(3));
    send('pointerup', 102, step(3));
    expect(selected).toEqual([step(3), true]);
    expect(click()).toEqual([true, true]);
    // After 160 ms the press no longer swallows a click, so a later, separate one gets through.
    vi.advanceTimersByTime(160);
    expect(click()).toEqual([false, false]);
    send('pointerdown', 100, card(2));
    send('pointerup', 100, card(2));
    expect(selected.slice(2)).toEqual([card(2), false]);
  });

  it('pulls the route and lets it glide; a press stops it there and selects nothing', () => {
    const { send, click, selected, step, offset, moveTo, animations, map } = setupDrag();
    moveTo(-1000);
    send('pointerdown', 600);
    expect(map.classList.contains('is-dragging')).toBe(true);
    vi.advanceTimersByTime(10);
    // A second pointer must not pull the route while the first one holds it.
    send('pointermove', 100, map, { pointerId: 2 });
    expect(offset()).toBe(-1000);
    send('pointermove', 590);
    // The map is shown at half its size, so 10 px on the screen are 20 px of the route.
    expect(offset()).toBe(-1020);
    send('pointerup', 590);
    const [glide] = animations;
    expect([map.classList.contains('is-dragging'), click()[0]]).toEqual([false, true]);
    // The glide goes on 520 px beyond the release at -1020, in the direction of the pull, and
    // takes 220 + 286 = 506 ms.
    expect(glide!.keyframes.at(-1)).toEqual({ transform: 'translateX(-1540px)' });
    expect(glide!.timing.duration).toBe(220 + 0.55 * 520);

    // Puts the route midway in the glide; the press must hold it there, neither at the glide's
    // start nor at its end.
    moveTo(-1200);
    send('pointerdown', 300, step(2));
    expect([glide!.running, offset()]).toEqual([false, -1200]);
    send('pointerup', 300, step(2));
    vi.advanceTimersByTime(340);
    // The press that stopped the glide selects nothing, and its click is still swallowed after 340
    // ms, longer than the 160 ms after which a plain press has let go.
    expect([selected, click()[0]]).toEqual([[], true]);
  });

  it('rests when the pointer rested', () => {
    const { send, animations, offset } = setupDrag();
    send('pointerdown', 600);
    vi.advanceTimersByTime(10);
    send('pointermove', 500);
    // The pull was quick, but the pause before the release takes its speed away: no glide starts,
    // and the route stays at -200, twice the 100 px pulled.
    vi.advanceTimersByTime(400);
    send('pointerup', 500);
    expect([animations, offset()]).toEqual([[], -200]);
  });

  it.each([
    ['where no level can be chosen', false, {}],
    ['by a second button', true, { button: 2 }],
  ])('does nothing %s', (_, canNavigate, more) => {
    const { send, offset, map } = setupDrag(canNavigate);
    send('pointerdown', 600, map, more);
    send('pointermove', 400);
    // Neither the press nor the later movement may leave a trace, so both the offset and the
    // dragging class are checked.
    expect([offset(), map.classList.contains('is-dragging')]).toEqual([0, false]);
  });

  // Each row ends the drag without a pointerup. The movement that follows must find no drag to
  // continue, and the map must have lost its dragging class.
  it.each<[string, (page: ReturnType<typeof setupDrag>) => void]>([
    ['the map has closed', ({ drag }) => drag.reset()],
    ['the system has taken the pointer away', ({ send }) => send('lostpointercapture', 600)],
  ])('pulls nothing once %s', (_, end) => {
    const page = setupDrag();
    page.send('pointerdown', 600);
    end(page);
    page.send('pointermove', 400);
    expect([page.offset(), page.map.classList.contains('is-dragging')]).toEqual([0, false]);
  });
});
