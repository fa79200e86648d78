/*
 * Draws the player's life as a single item that replaces whatever the mission list held. The
 * returned render function finds its item by the data-deathmatch-health attribute, or builds it
 * when there is none, then reads mission and health through the deps and writes the texts, the bar
 * width and the heart's level. The last health shown is stored on the element itself, so a list
 * that was emptied starts over with a fresh item and no pulse.
 */
import type { PanelMission } from '../stage/mission-panel/mission-panel-types';
import { isCriticalHealth } from './deathmatch-tuning';

export interface DeathmatchHudViewDeps {
  document: Document;
  getHealth(): number;
  getMaxHealth(): number;
  /** The life in the clothes of a mission. */
  getMission(): PanelMission;
  missionLabel(mission: PanelMission): string;
  missionProgressText(mission: PanelMission): string;
}

/**
 * Used three times below, as clip shape, glass and rim, so the blood stays within the outline.
 */
const HEART_PATH =
  'M50 90C22 68 6 51 6 31 6 16 17 7 29 7c9 0 17 5 21 14 4-9 12-14 21-14 12 0 23 9 23 24 0 20-16 37-44 59Z';

/** A glass heart that holds as much as the player has left. */
const LIFE_MARKUP = `
  <div class="mission-block-img" aria-hidden="true">
    <svg class="deathmatch-heart" viewBox="0 0 100 96">
      <defs>
        <clipPath id="deathmatch-heart-shape"><path d="${HEART_PATH}" /></clipPath>
        <linearGradient id="deathmatch-heart-blood" x1="0" y1="0" x2="0" y2="1">
          <stop offset="0" stop-color="#ff7d8c" /><stop offset="0.35" stop-color="#ef2f4f" />
          <stop offset="1" stop-color="#8f0724" />
        </linearGradient>
      </defs>
      <path class="deathmatch-heart-glass" d="${HEART_PATH}" />
      <g clip-path="url(#deathmatch-heart-shape)">
        <g class="deathmatch-heart-level">
          <path
            class="deathmatch-heart-blood"
            fill="url(#deathmatch-heart-blood)"
            d="M-100 4q12.5-7 25 0t25 0 25 0 25 0 25 0 25 0 25 0 25 0V110H-100Z"
          />
        </g>
      </g>
      <path class="deathmatch-heart-shine" d="M19 36c-2-10 3-18 12-19" />
      <path class="deathmatch-heart-rim" d="${HEART_PATH}" />
    </svg>
  </div>
  <span class="mission-count"></span>
  <span class="mission-label"></span>
  <div class="mission-bar"><div class="mission-fill"></div></div>`;

/** Shows the player's life in place of the missions. */
export function createDeathmatchHudView(deps: DeathmatchHudViewDeps): (list: HTMLElement) => void {
  const { document } = deps;

  function buildItem(list: HTMLElement): HTMLElement {
    const item = document.createElement('div');
    item.className = 'mission-item mission-deathmatch-health';
    item.setAttribute('data-deathmatch-health', '');
    item.innerHTML = LIFE_MARKUP;
    const heart = item.querySelector('.deathmatch-heart');
    // The event bubbles, so an animation that ends on a part inside the heart must not cut the
    // pulse short.
    heart?.addEventListener('animationend', ({ target }) => {
      if (target === heart) heart.classList.remove('is-pulsing');
    });
    list.replaceChildren(item);
    return item;
  }

  // Restarts the animation even while the previous pulse is still running, as after two hits in
  // quick succession.
  function pulse(item: HTMLElement): void {
    const heart = item.querySelector<SVGElement>('.deathmatch-heart')!;
    heart.classList.remove('is-pulsing');
    // Only a style that was computed without the class lets the animation begin anew.
    void heart.getBoundingClientRect();
    heart.classList.add('is-pulsing');
  }

  return (list) => {
    const item = list.querySelector<HTMLElement>('[data-deathmatch-health]') ?? buildItem(list);
    const mission = deps.getMission();
    const health = deps.getHealth();
    const maxHealth = deps.getMaxHealth();
    // A new item has no stored value, which becomes NaN and keeps the first render from pulsing.
    // After that, gains and losses both pulse, while an unchanged value does not.
    const before = Number(item.dataset.healthValue ?? Number.NaN);
    if (Number.isFinite(before) && before !== health) pulse(item);
    item.dataset.healthValue = String(health);
    item.classList.toggle('is-critical-health', isCriticalHealth(health, maxHealth));

    // Keeps the bar within 0 to 100 and avoids dividing by a maximum of 0. With 15000 of 20000 the
    // width is 75% and --life is 0.75.
    const percent = maxHealth > 0 ? Math.min(100, Math.max(0, (health / maxHealth) * 100)) : 0;
    item.querySelector('.mission-label')!.textContent = deps.missionLabel(mission);
    item.querySelector('.mission-count')!.textContent = deps.missionProgressText(mission);
    item.querySelector<HTMLElement>('.mission-fill')!.style.width = `${percent}%`;
    item.style.setProperty('--life', String(percent / 100));
  };
}
