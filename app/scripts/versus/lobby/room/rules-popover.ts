/*
 * Opens, places and closes the panel of finer mode settings, and turns input in it into rule
 * changes. The anchor button doubles as the open state: it is null exactly while the panel is
 * closed. Input events, drags and the exported change functions all end in one place, which checks
 * the lock, changes the draft and redraws. Two thumbs share a paired track, so a press there is
 * handled by hand: it picks the nearer bound and keeps it until the pointer is released.
 */
import { clamp } from '../../../rules/numbers';
import type { VersusRules } from '../../../rules/versus/versus-rules';
import type { LobbyContext } from '../lobby-context';
import { renderDuelRangeView } from '../rules/duel-range-view';
import { all, logicalBox, scaleOf, targetOf } from '../screen/screen-parts';
import { renderCompetitiveLevel } from './rule-controls';
import {
  boundChange,
  nearerBound,
  type PairedRange,
  pairedRangeOf,
  settingChange,
  timeChange,
} from './slider-values';

const EDGE_PX = 12;
const ANCHOR_GAP_PX = 16;
const ARROW_INSET_PX = 18;
const TRACK_INSET_PX = 12;

type SliderValue = number | string;

/** The finer settings of a mode, above its button. */
export interface RulesPopover {
  /** Null while closed. */
  anchor(): HTMLElement | null;
  open(anchor: HTMLElement): void;
  close(restoreFocus?: boolean): void;
  position(): void;
  render(): void;
  changeDuelBound(slider: HTMLInputElement, value: SliderValue): void;
  changeDeathmatchSpeedBound(slider: HTMLInputElement, value: SliderValue): void;
  changeDeathmatchSetting(slider: HTMLInputElement, value: SliderValue): void;
  changeVersusTime(position: SliderValue): void;
  /** Until the signal fires. */
  listen(popover: HTMLElement, signal: AbortSignal): void;
}

/**
 * The slider is settled at the press and kept, so a drag that reaches the other thumb does not
 * switch to it.
 */
interface Drag {
  track: HTMLElement;
  slider: HTMLInputElement;
  range: PairedRange;
  pointerId: number;
}

/**
 * Undefined for a slider that is no end of a range, which is how the input handler tells the kinds
 * apart.
 */
const boundKey = ({ dataset }: HTMLElement) => dataset.duelBound ?? dataset.deathmatchSpeedBound;

function valueUnderPointer(track: HTMLElement, { min, max }: PairedRange, clientX: number): number {
  const { left, width } = track.getBoundingClientRect();
  const scale = scaleOf(track);
  // The pointer is measured in screen pixels and the inset in unscaled ones, hence the division.
  // With left 100, width 424, scale 2 and the pointer at 312, the share is (106 - 12) / 188 = 0.5,
  // and a range of 10 to 30 gives 20. The lower limit of 1 prevents division by zero on a track
  // without width.
  const share = ((clientX - left) / scale - TRACK_INSET_PX) / Math.max(1, width / scale - 2 * TRACK_INSET_PX);
  return min + clamp(share, 0, 1) * (max - min);
}

export function createRulesPopover(lobby: LobbyContext): RulesPopover {
  const { bridge, state, draft } = lobby;
  let duelAnchor: HTMLElement | null = null;
  let duelDrag: Drag | null = null;

  function endDrag(): void {
    const drag = duelDrag;
    // Forgotten before the release, so that the lostpointercapture event it causes finds no drag
    // to end.
    duelDrag = null;
    if (drag?.track.hasPointerCapture(drag.pointerId)) drag.track.releasePointerCapture(drag.pointerId);
  }

  function close(restoreFocus = false): void {
    const anchor = duelAnchor;
    duelAnchor = null;
    endDrag();
    if (state.screen) state.screen.duelPopover.hidden = true;
    anchor?.setAttribute('aria-expanded', 'false');
    if (restoreFocus && lobby.focus.enabled(anchor)) lobby.focus.focusControl(anchor);
  }

  function position(): void {
    if (!state.screen || !duelAnchor) return;
    const { root, duelPopover } = state.screen;
    const { offsetWidth: width, offsetHeight: height, style } = duelPopover;
    const anchor = logicalBox(duelAnchor, root);
    const centre = anchor.left + anchor.width / 2;
    // Centred on the anchor but kept inside the root, while the arrow still points at the anchor.
    // In a root 800 wide, a popover 300 wide with its anchor centred at 100 would start at -50; it
    // is moved to 12, and the arrow stands at 88.
    const left = clamp(centre - width / 2, EDGE_PX, root.offsetWidth - width - EDGE_PX);
    style.left = `${left}px`;
    style.top = `${Math.max(EDGE_PX, anchor.top - height - ANCHOR_GAP_PX)}px`;
    style.setProperty('--vs-arrow-x', `${clamp(centre - left, ARROW_INSET_PX, width - ARROW_INSET_PX)}px`);
  }

  function render(): void {
    if (!state.screen) return;
    renderDuelRangeView({
      duelPopover: state.screen.duelPopover,
      rulesLocked: lobby.rules.locked,
      roomView: state.roomView,
      closeDuelPopover: close,
      draftRules: draft.rules,
      translate: lobby.t,
      language: () => bridge.language(),
      positionDuelPopover: position,
    });
  }

  function apply(change: Partial<VersusRules> | null): void {
    // The lock can arrive while the popover is open; the input is then discarded and the popover
    // closes.
    if (lobby.rules.locked()) close();
    else if (change) {
      lobby.rules.change(change);
      // Changing the draft stores it but draws nothing, so the popover and the competitive level,
      // which depends on these rules, are drawn here.
      render();
      renderCompetitiveLevel(lobby, lobby.rules.contentRules());
    }
  }

  const changeBound = (slider: HTMLInputElement, value: SliderValue) =>
    apply(boundChange(draft.rules, boundKey(slider), Number(value)));
  const changeDeathmatchSetting = (slider: HTMLInputElement, value: SliderValue) =>
    apply(settingChange(slider.dataset.deathmatchSetting, Number(value)));
  const changeVersusTime = (place: SliderValue) => apply(timeChange(Number(place)));

  function onInput(event: Event): void {
    const slider = targetOf(event)?.closest('input');
    if (!slider) return;
    if (boundKey(slider)) changeBound(slider, slider.value);
    else if (slider.matches('[data-versus-time]')) changeVersusTime(slider.value);
    else changeDeathmatchSetting(slider, slider.value);
  }

  function startDrag(event: PointerEvent): void {
    const track = targetOf(event)?.closest<HTMLElement>('.vs-duel-track, [data-deathmatch-speed-track]');
    if (!track || event.button !== 0 || lobby.rules.locked()) return;
    const sliders = all<HTMLInputElement>(track, 'input');
    // The first thumb's key is enough to find the pair, as both belong to the same range.
    const range = pairedRangeOf(sliders.map(boundKey)[0]);
    if (!range) return;
    const value = valueUnderPointer(track, range, event.clientX);
    const key = nearerBound(draft.rules, range, value);
    const slider = sliders.find((thumb) => boundKey(thumb) === key);
    if (!slider) return;
    // Keeps the browser from starting its own drag of whichever thumb lies on top. That also
    // suppresses the usual focus, which is why the slider is focused below.
    event.preventDefault();
    event.stopImmediatePropagation();
    duelDrag = { track, slider, range, pointerId: event.pointerId };
    // With the capture, moves keep arriving when the pointer leaves the track.
    track.setPointerCapture(event.pointerId);
    slider.focus({ preventScroll: true });
    changeBound(slider, value);
  }

  function drag({ pointerId, clientX }: PointerEvent): void {
    // Moves of a second finger, or without a drag, are ignored.
    if (duelDrag?.pointerId !== pointerId) return;
    changeBound(duelDrag.slider, valueUnderPointer(duelDrag.track, duelDrag.range, clientX));
  }

  function closeOnPressOutside(event: Event): void {
    // The listed buttons handle the popover themselves. Closing it here would clear the anchor
    // before an objective button could see that it was open, and the press would open it again.
    const keeps = '.vs-duel-popover, [data-duel-objective], [data-missions-mode="deathmatch"]';
    if (duelAnchor && !targetOf(event)?.closest(keeps)) close();
  }

  return {
    anchor: () => duelAnchor,
    close,
    position,
    render,
    changeDuelBound: changeBound,
    changeDeathmatchSpeedBound: changeBound,
    changeDeathmatchSetting,
    changeVersusTime,

    open(anchor) {
      if (!state.screen) return;
      const { duelPopover } = state.screen;
      duelAnchor = anchor;
      // Shown before it is drawn, because a hidden element has no size to place it by.
      duelPopover.hidden = false;
      lobby.tooltip.show(null);
      anchor.setAttribute('aria-expanded', 'true');
      render();
      const slider = lobby.focus.controls(duelPopover).find((node) => node.matches('input'));
      if (slider && bridge.gamepad()) lobby.focus.focusControl(slider);
      else slider?.focus({ preventScroll: true });
    },

    listen(popover, signal) {
      // Listening in the capture phase sees the press even if an element further down stops it.
      bridge.environment.window.addEventListener('pointerdown', closeOnPressOutside, {
        signal,
        capture: true,
      });
      popover.addEventListener('input', onInput, { signal });
      popover.addEventListener('pointerdown', startDrag, { signal });
      popover.addEventListener('pointermove', drag, { signal });
      // A drag can end by release, by cancellation or by losing the capture; whichever comes first
      // ends it, and later ones find nothing.
      for (const type of ['pointerup', 'pointercancel', 'lostpointercapture'] as const) {
        popover.addEventListener(type, ({ pointerId }) => duelDrag?.pointerId === pointerId && endDrag(), {
          signal,
        });
      }
    },
  };
}
