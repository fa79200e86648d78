/*
 * Builds the achievements section as a detached element and hands out its parts together with the
 * functions that change it. `fill` does the main work: it writes the summary for the whole
 * catalogue, then replaces the list with one section per group, each made of cards. The view keeps
 * no selection, filter or achievement data of its own; the caller passes these in and reads the
 * cards back from the DOM.
 */
import { fillText } from '../i18n/fill-text';
import { setKeyedText } from '../i18n/keyed-text';
import { type AchievementEntry, achievementText } from './achievement-catalogue';
import { showAchievementIcon } from './achievement-icon';
import {
  type AchievementFilter,
  type AchievementSection,
  achievementProgress,
  achievementSections,
  FILTERS,
} from './achievement-list';
import type { AchievementSnapshot } from './achievement-service';

/**
 * The id is half of a pair: `markFilter` names the panel after the current tab through it, so both
 * must change together.
 */
const tab = (filter: AchievementFilter): string =>
  `<button type="button" class="achievements-tab" role="tab" id="achievements-tab-${filter}" data-filter="${filter}"
    aria-controls="achievements-panel" data-i18n="achievements.${filter}"></button>`;

/**
 * The texts are empty here and carry only their keys. They appear once the caller has run the
 * translation over the section.
 */
const MARKUP = `
<header class="achievements-head">
  <h1 class="achievements-title" data-i18n="achievements.title"></h1>
  <div class="achievements-tabs" role="tablist" data-i18n-aria="achievements.filter">${FILTERS.map(tab).join('')}</div>
  <button type="button" id="btn-logros-volver" data-i18n="nav.back" hidden></button>
</header>
<div id="achievements-panel" class="achievements-panel" role="tabpanel">
  <div class="achievements-summary">
    <span class="achievements-count"></span>
    <div class="achievements-bar" role="progressbar" aria-valuemin="0" data-i18n-aria="achievements.progress"><i></i></div>
    <span class="achievements-percent"></span>
  </div>
  <div class="achievements-list"></div>
  <p class="achievements-message" role="status"></p>
</div>
<footer class="achievements-back-hint" data-i18n-html="nav.esc"></footer>`;

export interface AchievementsViewDeps {
  document: Document;
  translate(key: string): string;
  language(): string;
}

/** The screen's markup, and how it shows what the player has achieved. */
export interface AchievementsView {
  section: HTMLElement;
  list: HTMLElement;
  back: HTMLElement;
  hint: HTMLElement;
  tabs: readonly HTMLButtonElement[];
  /**
   * Read from the DOM on each call, in display order. An array taken before `fill` holds removed
   * cards afterwards.
   */
  cards(): HTMLElement[];
  /** An empty key hides the line. */
  showMessage(key: string): void;
  markFilter(filter: AchievementFilter): void;
  /** Answers how many cards each group has. */
  fill(
    catalogue: readonly AchievementEntry[],
    snapshot: AchievementSnapshot,
    filter: AchievementFilter,
  ): number[];
}

export function createAchievementsView(deps: AchievementsViewDeps): AchievementsView {
  const { document, translate } = deps;
  const section = document.createElement('section');
  section.id = 'achievements-screen';
  // Lets a script focus the section, as the screen does on opening, without making it a stop for
  // the Tab key.
  section.tabIndex = -1;
  section.innerHTML = MARKUP;
  // Searches inside the section, so it works before the section is mounted. The selectors must
  // match `MARKUP`, as a missing element isn't checked for.
  const find = (selector: string) => section.querySelector<HTMLElement>(selector)!;
  const list = find('.achievements-list');
  const tabs = [...section.querySelectorAll<HTMLButtonElement>('[data-filter]')];

  function create(tag: string, className: string, text = ''): HTMLElement {
    const element = document.createElement(tag);
    element.className = className;
    element.textContent = text;
    return element;
  }

  const countText = (unlocked: number, total: number) =>
    fillText(translate('achievements.count'), { unlocked, total });

  // With a progress of 250 and a target of 1000, English shows "250 / 1,000" and the style gets
  // 0.25. A target of 0 gives a share of 0 instead of a division by zero.
  function progressLine(entry: AchievementEntry, snapshot: AchievementSnapshot): HTMLElement {
    const { target = 0 } = entry;
    const progress = achievementProgress(entry, snapshot);
    const format = (value: number) => value.toLocaleString(deps.language());
    const line = create('span', 'achievement-progress', `${format(progress)} / ${format(target)}`);
    line.style.setProperty('--progress', String(target ? progress / target : 0));
    return line;
  }

  // A hidden achievement shows placeholder texts and no progress line until it is unlocked, since
  // the numbers would hint at what it asks for. Being a key of `snapshot.unlocked` is what counts
  // as unlocked, whatever the value stored there.
  function card(entry: AchievementEntry, snapshot: AchievementSnapshot): HTMLElement {
    const isUnlocked = Object.hasOwn(snapshot.unlocked, entry.id);
    const isSecret = Boolean(entry.hidden) && !isUnlocked;
    const { name, description } = isSecret
      ? { name: translate('achievements.hidden'), description: translate('achievements.hiddenDescription') }
      : achievementText(entry, deps.language());
    const item = create('li', `achievement-card ${isUnlocked ? 'is-unlocked' : 'is-locked'}`);
    item.dataset.id = entry.id;
    // Every card starts outside the Tab order; the screen's `select` then lets in the selected
    // one.
    item.tabIndex = -1;
    const status = isUnlocked ? 'achievements.statusUnlocked' : 'achievements.statusLocked';
    item.setAttribute('aria-description', translate(status));
    const icon = document.createElement('img');
    icon.className = 'achievement-icon';
    // Empty on purpose: the name stands beside the icon, so a screen reader skips the picture.
    icon.alt = '';
    icon.draggable = false;
    showAchievementIcon(icon, entry, isUnlocked);
    const text = create('div', 'achievement-text');
    text.append(create('h3', 'achievement-name', name), create('p', 'achievement-description', description));
    if (entry.target && !isSecret) text.append(progressLine(entry, snapshot));
    item.append(icon, text);
    return item;
  }

  function groupSection(group: AchievementSection, snapshot: AchievementSnapshot): HTMLElement {
    const element = create('section', `achievement-group group-${group.group}`);
    const heading = create('h2', 'achievement-group-head');
    const count = create('span', 'achievement-group-count', `${group.unlocked} / ${group.total}`);
    // The role lets the label replace the bare "3 / 10", so a screen reader gets the translated
    // count instead.
    count.setAttribute('role', 'img');
    count.setAttribute('aria-label', countText(group.unlocked, group.total));
    heading.append(create('span', '', translate(`achievements.group.${group.group}`)), count);
    const cards = create('ol', 'achievement-cards');
    cards.append(...group.shown.map((entry) => card(entry, snapshot)));
    // The heading must stay directly before the card list, because the screen finds it as the
    // previous sibling of a card's parent.
    element.append(heading, cards);
    return element;
  }

  // With 3 of 8 unlocked the share is 0.375: the text is rounded to 38% in English, while the bar
  // keeps the exact value. An empty catalogue gives 0 and not NaN.
  function showSummary(unlocked: number, total: number): void {
    const share = total ? unlocked / total : 0;
    find('.achievements-count').textContent = countText(unlocked, total);
    find('.achievements-percent').textContent = share.toLocaleString(deps.language(), {
      style: 'percent',
      maximumFractionDigits: 0,
    });
    const bar = find('.achievements-bar');
    bar.setAttribute('aria-valuemax', String(total));
    bar.setAttribute('aria-valuenow', String(unlocked));
    bar.style.setProperty('--progress', String(share));
  }

  function showMessage(key: string): void {
    const line = find('.achievements-message');
    line.hidden = !key;
    setKeyedText(line, key, translate);
  }

  return {
    section,
    list,
    back: find('#btn-logros-volver'),
    hint: find('.achievements-back-hint'),
    tabs,
    cards: () => [...list.querySelectorAll<HTMLElement>('.achievement-card')],
    showMessage,

    // Marks one tab as selected and leaves only that one in the Tab order; the arrow keys reach
    // the others.
    markFilter(filter) {
      for (const button of tabs) {
        const isCurrent = button.dataset.filter === filter;
        button.setAttribute('aria-selected', String(isCurrent));
        button.tabIndex = isCurrent ? 0 : -1;
      }
      find('#achievements-panel').setAttribute('aria-labelledby', `achievements-tab-${filter}`);
    },

    fill(catalogue, snapshot, filter) {
      // Counts over the catalogue and not over the snapshot, so an unlocked id that the catalogue
      // lacks can't push the count above the total. The filter has no part in it.
      const unlocked = catalogue.filter(({ id }) => Object.hasOwn(snapshot.unlocked, id)).length;
      showSummary(unlocked, catalogue.length);
      const groups = achievementSections(catalogue, snapshot, filter);
      // Drops all old cards, and with them the focus and the selection mark. The caller has to
      // restore both.
      list.replaceChildren(...groups.map((group) => groupSection(group, snapshot)));
      showMessage(groups.length ? '' : 'achievements.empty');
      // Groups showing 3 and 5 cards give [3, 5], in the order of the list, so the sizes add up to
      // the length of `cards()`.
      return groups.map(({ shown }) => shown.length);
    },
  };
}
