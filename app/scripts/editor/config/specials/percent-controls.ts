/*
 * Works out and shows the percentages of the special tiles, which it stores on the tiles
 * themselves. A step or a snap goes through one function, which clamps the wanted value between
 * the mission minimum and what the other active tiles leave of 100, writes it, refreshes the
 * display and then has the panel read and marked dirty. Refreshing adds up the total again and
 * sets the locks and the disabled buttons from it. Writing a single tile, or giving it its
 * default, doesn't refresh, so the caller has to see to that afterwards.
 */
import type { AuthoredMission } from '../../../game/outcome/types';
import { initialSpecialPercent } from '../model';
import { directionOf, isActiveTile, percentButtons, specialIdOf, specialTiles, tilePercent } from './tiles';

const MAX_TOTAL = 100;
/** Sums of tenths are never exact. */
const TOLERANCE = 0.0001;
/**
 * The badge carries one of these at a time. A tone must be in this list to be taken off again when
 * the total changes.
 */
const TOTAL_TONES = ['is-red', 'is-orange', 'is-purple'] as const;

export interface SpecialPercentControlsPorts {
  document: Document;
  step: number;
  translate(key: string): string;
  roundPercent(value: unknown): number;
  formatPercent(value: number): string;
  isReadOnly(): boolean;
  // Without missions, those of every mode in the edit scope count.
  missionRequiredIds(missions?: AuthoredMission[]): ReadonlySet<string>;
  secretRequiredIds(): ReadonlySet<string>;
  minimumForMission(specialId: string, missions?: AuthoredMission[]): number;
  hideBlockTooltip(options: { immediate: boolean }): void;
  getPortalTarget(): Element | null | undefined;
  showPortalTooltip(target: HTMLElement): unknown;
  hidePortalTooltip(): void;
  updateVarietyLabel(): void;
  updateSliderWarnings(): void;
  syncSecretPalette(): void;
  readConfigPanel(): void;
  markDirty(): void;
}

/** The percentages of the active specials: never above 100 in all, never 0 for one that is needed. */
export interface SpecialPercentControls {
  activeTotal(): number;
  setTile(tile: HTMLElement, percent: unknown): void;
  /** Brings the total, the locks and the buttons up to date. */
  refresh(missions?: AuthoredMission[]): void;
  /** The tile that was activated last gives first. */
  clampToMaximum(): void;
  setNewActiveDefault(tile: HTMLElement): void;
  /** Answers whether the percentage changed. */
  adjust(tile: HTMLElement, delta: number, activeZone: HTMLElement): boolean;
  /** To the next whole percentage in that direction; answers whether it changed. */
  snapToInteger(tile: HTMLElement, direction: number, activeZone: HTMLElement): boolean;
}

/**
 * Both ranges include their bounds, widened by the tolerance: 9.9 is red, 10 and 19.9 are orange,
 * 20 to 40 is purple, 40.1 is orange again and 50.1 red.
 */
export function totalTone(total: number): (typeof TOTAL_TONES)[number] {
  const outside = (low: number, high: number) => total < low - TOLERANCE || total > high + TOLERANCE;
  if (outside(10, 50)) return 'is-red';
  return outside(20, 40) ? 'is-orange' : 'is-purple';
}

/**
 * Null means that nothing requires the special, and its lock is then hidden or never made.
 */
function lockReasonKey(byMission: boolean, bySecret: boolean): string | null {
  if (bySecret) return byMission ? 'editor.specialRequiredByBoth' : 'editor.specialRequiredBySecret';
  return byMission ? 'editor.specialRequiredByMission' : null;
}

export function createSpecialPercentControls(ports: SpecialPercentControlsPorts): SpecialPercentControls {
  const { document, roundPercent } = ports;

  const activeTiles = (): HTMLElement[] => specialTiles(document).filter(isActiveTile);
  // Inactive tiles don't count, whatever percentage they carry. With no active tile the sum is 0.
  const activeTotal = (): number => activeTiles().reduce((sum, tile) => sum + tilePercent(tile), 0);

  // The stored text has one decimal, so 3 becomes "3.0"; the label is for display and may be
  // absent. The total and the buttons stay as they were until refresh runs.
  function setTile(tile: HTMLElement, value: unknown): void {
    const percent = roundPercent(value);
    tile.dataset.spawnPercent = percent.toFixed(1);
    const label = tile.querySelector('.cfg-special-prob-value');
    if (label) label.textContent = ports.formatPercent(percent);
  }

  function showTotal(total: number): void {
    const badge = document.getElementById('cfg-special-total-value');
    if (!badge) return;
    badge.textContent = ports.formatPercent(total);
    badge.title = `${ports.translate('editor.specialTotalProbability')}: ${badge.textContent}`;
    badge.setAttribute('aria-label', badge.title);
    // Toggling with a condition also removes the tone of the previous total.
    for (const tone of TOTAL_TONES) badge.classList.toggle(tone, tone === totalTone(total));
  }

  function addLock(tile: HTMLElement): HTMLElement {
    const lock = tile.appendChild(document.createElement('span'));
    lock.className = 'cfg-special-lock-tooltip editor-level-action-tooltip';
    // A span takes no focus by itself; this lets the keyboard reach the lock.
    lock.tabIndex = 0;
    lock.setAttribute('role', 'img');
    // Its tooltip is drawn: the browser's own, from the tile's title, would lie over it.
    lock.title = '';
    // Otherwise the press would bubble to the tile, whose own pointerdown listener could begin a
    // drag.
    lock.addEventListener('pointerdown', (event) => event.stopPropagation());
    lock.addEventListener('pointerover', () => ports.hideBlockTooltip({ immediate: true }));
    return lock;
  }

  function showLock(tile: HTMLElement, reasonKey: string | null): void {
    const required = reasonKey !== null;
    tile.classList.toggle('is-mission-required', required);
    tile.title = required ? ports.translate(reasonKey) : '';

    // A lock is made when first needed, then hidden and reused, so its listeners are attached
    // once. A tile that was never required gives false here and has nothing more to update.
    const lock = tile.querySelector<HTMLElement>('.cfg-special-lock-tooltip') ?? (required && addLock(tile));
    if (!lock) return;
    lock.hidden = !required;
    lock.setAttribute('aria-label', tile.title);
    // A tooltip open on this lock is shown again with the new reason, or closed. One that belongs
    // to another element is left alone.
    if (ports.getPortalTarget() !== lock) return;
    if (required) ports.showPortalTooltip(lock);
    else ports.hidePortalTooltip();
  }

  function refreshNeighbours(): void {
    ports.updateVarietyLabel();
    ports.updateSliderWarnings();
    ports.syncSecretPalette();
  }

  function refresh(missions?: AuthoredMission[]): void {
    const total = activeTotal();
    // One more step has to fit. With a step of 0.1, a total of 99.9 still allows +, while 100
    // disables it on the active tiles.
    const isFull = total + ports.step > MAX_TOTAL + TOLERANCE;
    const readOnly = ports.isReadOnly();
    const byMissions = ports.missionRequiredIds(missions);
    const bySecret = ports.secretRequiredIds();

    showTotal(total);
    for (const tile of specialTiles(document)) {
      const id = specialIdOf(tile);
      showLock(tile, lockReasonKey(byMissions.has(id), bySecret.has(id)));
      // Uses the same mission list as the locks above, so a tile's lock and its minimum can't
      // disagree about which missions count.
      const isAtMinimum = () => tilePercent(tile) <= ports.minimumForMission(id, missions) + TOLERANCE;
      for (const button of percentButtons(tile)) {
        // An inactive tile has both buttons off. On an active one − stops at its own minimum,
        // while + depends on the total of all.
        button.disabled =
          readOnly || !isActiveTile(tile) || (directionOf(button) < 0 ? isAtMinimum() : isFull);
      }
    }
    refreshNeighbours();
  }

  // The common path of adjust and snapToInteger. It checks the read-only state and the zone
  // itself, because a key press or a running hold can get here without looking at the button.
  function change(tile: HTMLElement, wanted: number, activeZone: HTMLElement): boolean {
    if (ports.isReadOnly() || tile.parentElement !== activeZone) return false;
    const current = tilePercent(tile);
    // What the other active tiles leave. With 2 here and 95.5 elsewhere it is 4.5, so a wanted 5
    // ends as 4.5.
    const maximum = MAX_TOTAL - (activeTotal() - current);
    // The maximum is applied last, so it wins if the minimum should ever lie above it.
    const percent = roundPercent(
      Math.min(maximum, Math.max(ports.minimumForMission(specialIdOf(tile)), wanted)),
    );
    // The false ends a running hold, and an unchanged value doesn't mark the level dirty.
    if (Math.abs(percent - current) < TOLERANCE) return false;
    // Written before the refresh, which adds up the total from the tiles.
    setTile(tile, percent);
    refresh();
    ports.readConfigPanel();
    ports.markDirty();
    return true;
  }

  return {
    activeTotal,
    setTile,
    refresh,
    clampToMaximum() {
      // Rounded, so that the tiny error in a sum of tenths doesn't pass for an overflow.
      let overflow = roundPercent(activeTotal() - MAX_TOTAL);
      for (const tile of activeTiles().reverse()) {
        if (overflow <= 0) break;
        // A tile gives no more than it has above its minimum. With 60 and then 50, and no minimum,
        // the overflow is 10 and the second tile drops to 40. If no tile has anything to spare,
        // the total stays above 100.
        const spare = Math.max(0, tilePercent(tile) - ports.minimumForMission(specialIdOf(tile)));
        const taken = Math.min(spare, overflow);
        setTile(tile, tilePercent(tile) - taken);
        overflow = roundPercent(overflow - taken);
      }
      refresh();
    },
    setNewActiveDefault(tile) {
      // With 90 and 7 taken, 3 remain. A tile that already stands in the active zone is part of
      // the total, with the percentage it still carries.
      const remaining = roundPercent(MAX_TOTAL - activeTotal());
      setTile(tile, Math.min(initialSpecialPercent(specialIdOf(tile)), remaining));
    },
    adjust: (tile, delta, activeZone) => change(tile, roundPercent(tilePercent(tile) + delta), activeZone),
    snapToInteger(tile, direction, activeZone) {
      const current = tilePercent(tile);
      // Moves on even from a whole number: up from 2.7 gives 3 and from 3 gives 4, down from 2.7
      // gives 2 and from 2 gives 1.
      return change(tile, direction > 0 ? Math.floor(current) + 1 : Math.ceil(current) - 1, activeZone);
    },
  };
}
