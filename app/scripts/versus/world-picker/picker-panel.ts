/** The picker's panel, built whole from a scene. */
import type { MatchPlayer, PlayerCard } from '../../rules/wire/challenge';
import { node } from '../../runtime/node';
import { lineIcon, REPLY_ICONS } from '../challenges/challenge-icons';
import { formatCount } from '../challenges/challenge-text';
import { circularOffset, positionCard } from './carousel';
import {
  type MatchSnapshot,
  type PickerMode,
  randomLevelsOption,
  VERSUS_ACCENT,
  type WorldOption,
} from './picker-rules';
import { type PickerTextKey, pickerTexts } from './picker-texts';

/**
 * The overlay names itself by this id through `aria-labelledby`, so the heading of each panel must
 * carry it.
 */
export const TITLE_ID = 'vs-world-title';

/**
 * For the card of a world without an accent of its own; the launch view falls back to
 * `VERSUS_ACCENT`.
 */
const PLAIN_ACCENT = '#bce6ef';
const ARROWS = { previous: 'm15 5-7 7 7 7', next: 'm9 5 7 7-7 7' } as const;

/** Everything that the overlay shows at one moment. */
export interface PickerScene {
  mode: PickerMode;
  snapshot: MatchSnapshot;
  /**
   * A function, so the list is made only for a view that needs it: the launch of random levels
   * never calls it.
   */
  options(): readonly WorldOption[];
  selection: number;
  /**
   * Disables the buttons while it is true, except the cards, which are only marked with
   * `aria-disabled`.
   */
  busy: boolean;
  error: PickerTextKey | null;
  language: string;
  /** Left of the choice, or to the launch. */
  seconds: number;
}

/**
 * They come in document order, which is the order of the options, and `showSelection` takes a
 * card's index for its place in the circle.
 */
export const worldCards = (root: Element): HTMLElement[] => [
  ...root.querySelectorAll<HTMLElement>('[data-world-id]'),
];

/** Turns the cards that are there to the selection. */
export function showSelection(panel: Element, { selection, busy, snapshot }: PickerScene): void {
  const cards = worldCards(panel);
  // This is -1 when no card has the selected id. The first card then stands in the middle, but
  // none is marked as selected.
  const selected = cards.findIndex((card) => Number(card.dataset.worldId) === selection);
  cards.forEach((card, index) => {
    // The circle closes: with five cards and the first selected, the last has offset 4, more than
    // half of 5, and so stands at -1, just to the left.
    positionCard(card, circularOffset(index, Math.max(0, selected), cards.length));
    card.classList.toggle('is-selected', index === selected);
    card.setAttribute('aria-pressed', String(index === selected));
    // Tab stops at the selected card alone; the picker's own Tab handling skips buttons with -1 as
    // well.
    card.tabIndex = index === selected ? 0 : -1;
  });
  const confirm = panel.querySelector<HTMLButtonElement>('.vs-world-confirm');
  // Sets the button anew at each turn, since one world may be completed and the next one not.
  if (confirm) confirm.disabled = busy || snapshot.match.world.completed.includes(selection);
}

/**
 * Builds the panel off the page and leaves the scene as it is. The helpers below are closures over
 * this one scene, so another scene needs another panel. The seconds stay empty for the overlay to
 * fill in.
 */
export function buildPanel(document: Document, scene: PickerScene): HTMLElement {
  const { mode, snapshot, busy, language } = scene;
  const { world, players } = snapshot.match;
  const t = pickerTexts(snapshot, language);
  const alive = players.filter(({ status }) => status === 'alive');
  // Undefined for an id that belongs to neither the host nor a participant; callers must allow for
  // that.
  const cardOf = (playerId?: string) =>
    [snapshot.host, ...snapshot.participants].find(({ id }) => id === playerId);
  const text = (className: string, words: string) => node(document, 'span', className, words);

  function box(className: string, ...children: (Node | false | null)[]): HTMLElement {
    const element = node(document, 'div', className);
    // Skipping false and null lets callers write a part as `condition && element`.
    for (const child of children) if (child) element.append(child);
    return element;
  }

  function picture(source: string): HTMLImageElement {
    const image = node(document, 'img');
    image.alt = '';
    image.draggable = false;
    image.referrerPolicy = 'no-referrer';
    // Attached before `src` is set, so that a failed load can't be missed. The broken picture
    // takes itself away and leaves the text around it.
    image.addEventListener('error', () => image.remove());
    image.src = source;
    return image;
  }

  function button(action: string, className: string, label: string, ...content: (Node | string)[]) {
    const element = node(document, 'button', className);
    element.type = 'button';
    element.dataset.action = action;
    element.disabled = busy;
    element.setAttribute('aria-label', label);
    element.append(...content);
    return element;
  }

  function roundButton(action: string, label: string, outline: string): HTMLElement {
    const element = button(action, 'vs-world-round', label, lineIcon(document, outline));
    element.title = label;
    return element;
  }

  function heading(): HTMLElement {
    const titles = {
      choose: t(world.round === 0 ? 'choose' : 'next'),
      watch: t('choosing', { name: cardOf(world.chooserId)?.name ?? '' }),
      preparing: t('preparing'),
      countdown: t('countdown'),
    };
    // The opening round shows `hint` below the title, and later rounds show `rule`, to the chooser
    // and the watchers alike.
    const advice = world.round === 0 ? 'hint' : 'rule';
    const subtitles = {
      choose: advice,
      watch: advice,
      preparing: 'preparing',
      countdown: 'beginsIn',
    } as const;
    const title = node(document, 'h2', 'vs-world-title', titles[mode]);
    title.id = TITLE_ID;
    return box(
      'vs-world-heading',
      text('vs-world-eyebrow', t('mode')),
      title,
      text('vs-world-subtitle', t(subtitles[mode])),
    );
  }

  function launchStatus(): HTMLElement {
    const status = box('vs-world-status');
    status.setAttribute('role', 'status');
    if (mode === 'countdown') {
      // The overlay appends the numbers here. They are hidden from screen readers because the
      // label on the status around them already says the seconds.
      status.appendChild(box('vs-world-numbers')).setAttribute('aria-hidden', 'true');
      return status;
    }
    // Counts only players still alive, on both sides: with three alive and two of them ready it
    // reads 2/3, even if an eliminated player is listed as ready.
    const ready = alive.filter(({ id }) => world.readyIds.includes(id));
    status.textContent = `${t('preparing')} ${ready.length}/${alive.length}`;
    status.setAttribute('aria-label', status.textContent);
    return status;
  }

  function launchBlock(): HTMLElement {
    // Undefined when the world isn't among the options. The block then has no picture or name,
    // only the status and the fallback accent.
    const played =
      world.mode === 'random'
        ? randomLevelsOption(snapshot, language)
        : scene.options().find(({ id }) => id === world.id);
    const hero = played ? [picture(played.image), text('vs-world-name', played.name)] : [];
    const block = box('vs-world-launch', ...hero, launchStatus());
    block.style.setProperty('--world-accent', played?.accent || VERSUS_ACCENT);
    return block;
  }

  // A description is plain text or a table by language. For `de-AT` the key is `de`, then `en` is
  // tried, and the number of levels stands in when both are missing or blank.
  function describe({ description, levelCount }: WorldOption): string {
    const words =
      typeof description === 'object' ? description?.[language.slice(0, 2)] || description?.en : description;
    return words || t('levels', { n: levelCount });
  }

  function worldCard(option: WorldOption): HTMLElement {
    const completed = world.completed.includes(option.id);
    const detail = completed ? `✓ ${t('completed')}` : describe(option);
    const card = button(`world-${option.id}`, 'vs-world-card', `${option.name}, ${detail}`);
    card.append(picture(option.image), text('vs-world-name', option.name), text('vs-world-detail', detail));
    // A card keeps the focus while it can't be chosen.
    card.disabled = false;
    // Tells screen readers what `disabled` no longer does. Clicks aren't blocked by it, so the
    // click handler asks `canChoose` itself.
    card.setAttribute('aria-disabled', String(completed || busy || mode === 'watch'));
    card.dataset.worldId = String(option.id);
    card.classList.toggle('is-completed', completed);
    card.style.setProperty('--world-accent', option.accent || PLAIN_ACCENT);
    return card;
  }

  const carousel = () =>
    box(
      'vs-world-stage',
      mode === 'choose' && roundButton('previous', t('previous'), ARROWS.previous),
      box('vs-world-carousel', ...scene.options().map(worldCard)),
      mode === 'choose' && roundButton('next', t('following'), ARROWS.next),
    );

  // `choose` and `random` are also the action names that the arrow keys look for, so they must
  // stay in step with the key handling.
  const navigation = () =>
    box(
      'vs-world-navigation',
      button('choose', 'vs-world-confirm', t('play'), t('play')),
      button('random', 'vs-world-random', ''),
    );

  function standing({ score, completedLevels }: MatchPlayer, { name, avatar }: PlayerCard): HTMLElement {
    const points = `${formatCount(score, language)} ${t('points')}`;
    // Spreading splits by code point, so a name that begins with an emoji isn't cut through a
    // surrogate pair. An empty name gives an empty face.
    const face = text('vs-world-avatar', [...name][0] ?? '');
    // The initial stays beneath, so it is still there if the picture fails and removes itself.
    if (avatar) face.append(picture(avatar));
    const row = box(
      'vs-world-player',
      face,
      text('vs-world-player-name', name),
      text('vs-world-score', points),
    );
    const spoken = [name, points];
    const { levelCount = 0 } = world;
    // A level count that is missing, zero or not whole gives no mark. Otherwise 3 of 5 levels
    // shows 3/5, and 5 of 5 a tick.
    if (Number.isInteger(levelCount) && levelCount > 0) {
      const done = completedLevels === levelCount;
      row.append(text('vs-world-mark', done ? '✓' : `${completedLevels}/${levelCount}`));
      row.classList.toggle('is-done', done);
      spoken.push(t(done ? 'done' : 'playing'));
    }
    row.setAttribute('role', 'listitem');
    row.setAttribute('aria-label', spoken.join(', '));
    return row;
  }

  function standings(): HTMLElement {
    const list = box('vs-world-standings');
    list.setAttribute('role', 'list');
    // Sorts a copy, highest score first, and leaves `alive` in match order. Equal scores keep that
    // order, as the sort is stable.
    for (const player of [...alive].sort((one, other) => other.score - one.score)) {
      const card = cardOf(player.id);
      // A player without a card is left out of the list.
      if (card) list.append(standing(player, card));
    }
    return list;
  }

  function alertLine(key: PickerTextKey): HTMLElement {
    const line = text('vs-world-error', t(key));
    line.setAttribute('role', 'alert');
    return line;
  }

  const selecting = mode === 'choose' || mode === 'watch';
  const panel = box(
    'vs-world-panel',
    selecting && roundButton('back', t('exitSelection'), REPLY_ICONS.decline),
    heading(),
    selecting ? carousel() : launchBlock(),
    mode === 'choose' && navigation(),
    mode !== 'countdown' && standings(),
    scene.error && alertLine(scene.error),
  );
  // Done before the panel reaches the page, so the cards are in their places from the start.
  showSelection(panel, scene);
  return panel;
}
