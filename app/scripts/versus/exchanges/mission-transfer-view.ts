/*
 * Draws mission progress flying across the page between the player's mission row and the other
 * side, as a signed number with or without orbs. A duel transfer marks the row as the flight
 * starts. A parasite transfer first sets the row back to its old progress, then calls onImpact and
 * marks the row when the flight's time is up. Both place their elements, animations and timers in
 * one shared set of page effects and record marked rows, so that clear can end everything
 * together.
 */
import { type Camera, type Object3D, Vector3 } from 'three';
import { pointsText } from '../../game/effects/points-text';
import type { Mission } from '../../game/outcome/types';
import { clamp } from '../../rules/numbers';
import type { BodyPoint, EdgeRect } from '../../runtime/logical-viewport';
import type { DuelTransferDirection, DuelTransferKind } from '../match/duel-mission-transfer';
import { wholeOf } from '../stream/wire-values';
import {
  bodyRectOf,
  centerOf,
  createPageEffects,
  type EffectPage,
  glow,
  pose,
  restartClass,
} from './page-effects';

const LOST_CLASS = 'versus-mission-progress-stolen';
const GAINED_CLASS = 'versus-mission-progress-gained';
/**
 * Used only when no mission is given; the first element that matches stands for the row.
 */
const ROW_OF_KIND = { score: '.mission-score', combo: '.mission-duel-combo' } as const;
const MINUS = '−';
const ORBS = 10;

type ShownMission = Pick<Mission, '_uid' | 'count'>;

export interface VersusMissionTransferViewDeps extends EffectPage {
  locale(): string;
  playSound(direction: DuelTransferDirection): void;
  getCamera(): Camera | null;
  /** Moves on with every transfer of experience, which drops a parasite's impact. */
  getVisualGeneration(): number;
  missionDurationMs: number;
  parasiteDurationMs: number;
}

export interface ParasiteMissionTransfer {
  mission?: ShownMission | null;
  amount: number;
  /** The mission's progress before; its row shows that until the impact. */
  before: number;
  /**
   * Anything but 'gained', undefined included, is treated as a loss.
   */
  direction?: DuelTransferDirection;
  /** Of a loss: what each parasite took. */
  transfers?: readonly { entry: { waitSprite: Object3D }; amount: number }[];
  onImpact?(): void;
}

/** A duel's progress on its way between two players. Changes no mission. */
export interface VersusMissionTransferView {
  /** False when there is nowhere to fly from or to. */
  animateDuel(
    kind: DuelTransferKind,
    amount: number,
    direction?: DuelTransferDirection,
    mission?: ShownMission | null,
  ): boolean;
  /** False when the impact has come at once. */
  animateParasite(transfer: ParasiteMissionTransfer): boolean;
  clear(): void;
}

interface Source {
  point: BodyPoint;
  amount: number;
}

const stolenValueFlight = (dx: number, dy: number): Keyframe[] => [
  { transform: pose(0, 0, 0.45), filter: glow(2.2, 3), opacity: 0 },
  { transform: pose(0, 0, 1.22), filter: glow(1.2), opacity: 1, offset: 0.18 },
  { transform: pose(0.72 * dx, 0.58 * dy - 18, 0.9), opacity: 1, offset: 0.72 },
  { transform: pose(dx, dy, 0.42), filter: glow(1), opacity: 0 },
];

function orbFlight(index: number, dx: number, dy: number): Keyframe[] {
  // Fans the orbs out evenly around the start: index 0 gives -4.5 * 7 = -31.5 px and index 9 gives
  // 31.5 px.
  const spread = (index - (ORBS - 1) / 2) * 7;
  // Even orbs bend to the right and odd ones to the left, each wider than the one before: 18, -20,
  // 22 and so on to -36 px.
  const curve = (18 + 2 * index) * (index % 2 ? -1 : 1);
  return [
    { transform: pose(0.25 * spread, 0, 0.25), opacity: 0 },
    { transform: pose(spread, -(18 + 5 * (index % 3)), 1.15), opacity: 1, offset: 0.2 },
    { transform: pose(0.58 * dx + curve, 0.42 * dy - 22, 0.8), opacity: 0.95, offset: 0.66 },
    { transform: pose(dx, dy, 0.18), opacity: 0 },
  ];
}

const drainedValueFlight = (dx: number, dy: number, arc: number): Keyframe[] => [
  { transform: pose(0, 0, 0.32), filter: glow(2.2, 3), opacity: 0 },
  { transform: pose(0, 0, 1.25), filter: glow(1.2), opacity: 1, offset: 0.17 },
  { transform: pose(0.58 * dx, 0.38 * dy + arc, 0.92), opacity: 1, offset: 0.63 },
  { transform: pose(dx, dy, 0.38), filter: glow(1), opacity: 0 },
];

export function createVersusMissionTransferView(
  deps: VersusMissionTransferViewDeps,
): VersusMissionTransferView {
  const { document, missionDurationMs, parasiteDurationMs } = deps;
  const effects = createPageEffects(deps);
  // Rows that carry a mark now. Releasing the effects cancels the timers that would unmark them,
  // so clear needs this list.
  const markedRows = new Set<Element>();

  const miniature = () => document.getElementById('versus-opponent');
  const grouped = (value: number): string => pointsText(wholeOf(value), deps.locale());

  function rowOf(kind: DuelTransferKind, mission?: ShownMission | null): Element | null {
    // With a mission the kind plays no part: the row is found by its uid, compared as a string
    // because dataset holds strings. A mission without a row gives null, not the row of another
    // mission.
    if (!mission) return document.querySelector(ROW_OF_KIND[kind]);
    const rows = [...document.querySelectorAll<HTMLElement>('.mission-item')];
    return rows.find((row) => row.dataset.uid === String(mission._uid)) ?? null;
  }

  function unmark(row: Element): void {
    row.classList.remove(LOST_CLASS, GAINED_CLASS);
    markedRows.delete(row);
  }

  function markRow(row: Element | null, gained: boolean): void {
    if (!row) return;
    // Takes off both classes first, so a row that has just lost progress and now gains some never
    // shows the two marks at once.
    unmark(row);
    restartClass(row, gained ? GAINED_CLASS : LOST_CLASS);
    markedRows.add(row);
    effects.after(missionDurationMs, () => unmark(row));
  }

  function showValue(className: string, digits: string, gained: boolean, at: BodyPoint): HTMLElement {
    const value = effects.place(document.createElement('span'), at);
    value.className = gained ? `${className} is-gain` : className;
    value.textContent = (gained ? '+' : MINUS) + digits;
    return value;
  }

  function flyStolen(
    kind: DuelTransferKind,
    amount: number,
    gained: boolean,
    from: BodyPoint,
    to: BodyPoint,
  ) {
    const dx = to.x - from.x;
    const dy = to.y - from.y;
    // Scores are grouped for the locale, while combos are shown as plain whole numbers.
    const digits = kind === 'score' ? grouped(amount) : String(wholeOf(amount));
    void effects.playOnce(
      showValue('versus-mission-steal-value', digits, gained, from),
      stolenValueFlight(dx, dy),
      {
        duration: missionDurationMs,
        easing: 'cubic-bezier(.22,.72,.18,1)',
      },
    );
    // The orbs start 24 ms apart and each flies 80 ms shorter than the number. Orb 0 thus lands 80
    // ms before the number, and orb 9, delayed by 216 ms, lands 136 ms after it.
    for (let index = 0; index < ORBS; index++) {
      const orb = effects.place(document.createElement('span'), from);
      orb.className = kind === 'combo' ? 'versus-mission-steal-orb is-combo' : 'versus-mission-steal-orb';
      void effects.playOnce(orb, orbFlight(index, dx, dy), {
        duration: missionDurationMs - 80,
        delay: 24 * index,
        easing: 'cubic-bezier(.24,.64,.2,1)',
      });
    }
  }

  function rewind(row: Element, before: number, count: number): void {
    const fill = row.querySelector<HTMLElement>('.mission-fill');
    // A count of 0, as when there is no mission, would divide by zero, so the bar then keeps its
    // width and only the label changes.
    if (fill && count > 0) {
      const { transition } = fill.style;
      // Without this the bar would slide back to the old progress instead of jumping there.
      fill.style.transition = 'none';
      // 30 of 40 gives 75%; 50 of 40 would give 125% and is held at 100%.
      fill.style.width = `${clamp((before / count) * 100, 0, 100)}%`;
      // The width must have been seen before the transition is back.
      fill.getBoundingClientRect();
      fill.style.transition = transition;
    }
    const label = row.querySelector('.mission-count');
    if (label) label.textContent = `${grouped(before)}/${grouped(count)}`;
  }

  function rivalSource(amount: number, bar: EdgeRect): Source[] {
    const rival = miniature();
    // Falls back to the mission bar itself when the rival's grid or miniature can't be measured,
    // so a gain has a source in every case.
    const rect = bodyRectOf(deps, rival?.querySelector('.versus-opponent-grid') ?? rival) ?? bar;
    return [{ point: { x: centerOf(rect).x, y: rect.top + 0.46 * rect.height }, amount }];
  }

  function parasiteSources(transfers: ParasiteMissionTransfer['transfers'] = []): Source[] {
    const canvas = bodyRectOf(deps, document.getElementById('game-canvas'));
    const camera = deps.getCamera();
    if (!canvas || !camera) return [];
    // Skips parasites that took nothing and sprites that no longer hang in a scene, whose position
    // would mean nothing on screen.
    return transfers
      .filter(({ entry, amount }) => amount > 0 && entry.waitSprite.parent)
      .map(({ entry, amount }) => {
        // Projection gives coordinates from -1 to 1 with y pointing up, while the page's y points
        // down, hence 1 - y. On a 400 by 800 canvas, x = 0.5 and y = 0.5 land 300 px from the left
        // and 200 px from the top.
        const { x, y } = entry.waitSprite.getWorldPosition(new Vector3()).project(camera);
        return {
          point: {
            x: canvas.left + ((x + 1) / 2) * canvas.width,
            y: canvas.top + ((1 - y) / 2) * canvas.height,
          },
          amount,
        };
      });
  }

  function flyDrained(sources: readonly Source[], gained: boolean, to: BodyPoint): void {
    // Losses start 12 ms apart with arcs of -22, -29 and -36 px in turn, so that numbers from
    // neighbouring parasites don't cover each other. Each flight is 90 ms shorter than the wait
    // for the impact: the eighth, delayed by 84 ms, still lands 6 ms before it.
    sources.forEach(({ point, amount }, index) => {
      void effects.playOnce(
        showValue('versus-parasite-mission-value', grouped(amount), gained, point),
        drainedValueFlight(to.x - point.x, to.y - point.y, gained ? -34 : -22 - 7 * (index % 3)),
        {
          duration: parasiteDurationMs - 90,
          delay: gained ? 0 : 12 * index,
          easing: 'cubic-bezier(.2,.7,.18,1)',
        },
      );
    });
  }

  return {
    animateDuel(kind, amount, direction = 'lost', mission = null) {
      const gained = direction === 'gained';
      const row = rowOf(kind, mission);
      // Where the progress ends up: the player's own row for a gain, otherwise the attack popover
      // if there is one, or else the opponent's miniature.
      const thief = gained ? row : (document.querySelector('.versus-attack-popover') ?? miniature());
      const from = bodyRectOf(deps, gained ? miniature() : row);
      const to = bodyRectOf(deps, thief);
      if (from && to) {
        markRow(row, gained);
        flyStolen(kind, amount, gained, centerOf(from), centerOf(to));
      }
      // Sounds even when an end is missing and nothing flies.
      deps.playSound(direction);
      return Boolean(from && to);
    },

    animateParasite({ mission, amount, before, direction, transfers, onImpact }) {
      // Remembered at the start, so that an impact arriving after the generation has moved on does
      // nothing: neither onImpact nor the mark.
      const generation = deps.getVisualGeneration();
      const gained = direction === 'gained';
      function impact(): void {
        if (generation !== deps.getVisualGeneration()) return;
        onImpact?.();
        // The row is looked up again after onImpact, so a row that was replaced there still gets
        // its mark.
        markRow(rowOf('score', mission), gained);
      }

      const row = rowOf('score', mission);
      // With nothing to show there is no bar either, which leads straight to the impact below.
      const bar = wholeOf(amount) > 0 ? bodyRectOf(deps, row?.querySelector('.mission-bar')) : null;
      if (row && bar) {
        rewind(row, wholeOf(before), mission?.count ?? 0);
        const sources = gained ? rivalSource(amount, bar) : parasiteSources(transfers);
        if (sources.length > 0) {
          flyDrained(sources, gained, centerOf(bar));
          if (gained) deps.playSound('gained');
          // A clear before this time cancels the timer, and onImpact is then not called.
          effects.after(parasiteDurationMs, impact);
          return true;
        }
      }
      // Reached when the row, its bar or a source is missing. The caller's onImpact still has to
      // run, only without a flight.
      impact();
      return false;
    },

    clear() {
      effects.release();
      // Unmarking deletes from the set during the loop, which a JavaScript Set allows.
      for (const row of markedRows) unmark(row);
    },
  };
}
