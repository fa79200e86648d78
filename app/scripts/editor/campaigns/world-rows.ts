/*
 * Builds the elements of the campaign picker's two lists and finds them again in the page through
 * their class and data attributes. Nothing is remembered between calls: a row's number and the
 * state of its buttons come from the `chosen` ids handed in, so they show the order as it was when
 * the row was built. The buttons get no handlers here; their `data-world-action` value says what a
 * click asks for, and the lookups lead from an event target back to the row, its list and its
 * world id.
 */
import { MAX_CAMPAIGN_WORLDS } from '../../rules/worlds/world-limits';
import { buildElement, buildPicture } from '../build-element';
import { closestOf, partsOf } from './elements';
import type { CampaignWorld, EditorCampaignsDeps } from './types';
import { DEFAULT_MAP, levelCountOf, namesOf, worldMapUrl } from './world-summaries';

const ROW = '.campaign-world-row';

export const rowsOf = (list: ParentNode) => partsOf(list, ROW);
export const rowAround = (target: EventTarget | null | undefined) => closestOf(target, ROW);
export const listAround = (target: EventTarget | null | undefined) =>
  closestOf(target, '[data-campaign-list]');
/**
 * A row without an id answers an empty string, so callers can compare ids without a null check.
 */
export const rowId = (row: HTMLElement): string => row.dataset.worldId ?? '';

/** The row of this world, else the one at this place, else the last. */
export const rowLike = (rows: HTMLElement[], id: string | null, index: number): HTMLElement | undefined =>
  rows.find((row) => rowId(row) === id) ?? rows[Math.min(index, rows.length - 1)];

/** The first enabled button in a row or list; with an action, the first of that action. */
export const enabledButton = (within: ParentNode | null | undefined, action?: string): HTMLElement | null =>
  within?.querySelector<HTMLElement>(
    `button${action ? `[data-world-action="${action}"]` : ''}:not([disabled])`,
  ) ?? null;

/**
 * The keys double as the `data-world-action` values of the row buttons, so renaming one also
 * changes what `enabledButton` and click handling have to look for. The `more` action is missing
 * because that button has visible text instead of a label made from a world's name.
 */
const ACTION_KEYS = {
  up: 'campaigns.up',
  down: 'campaigns.down',
  remove: 'campaigns.removeWorld',
  add: 'campaigns.addWorld',
};

export interface AvailableListState {
  /**
   * Nothing is listed as available. Together with `hasWorlds` this means that every world has been
   * chosen.
   */
  isEmpty: boolean;
  /** There are worlds, chosen ones included. */
  hasWorlds: boolean;
  isSearching: boolean;
  busy: boolean;
  failed: boolean;
  hasMore: boolean;
}

/**
 * The order of the checks is the order of importance: a failed load during a search reports the
 * failure, not a lack of matches. Only without both does `hasWorlds` tell "all chosen" from "none
 * exist".
 */
function emptyListKey({ failed, isSearching, hasWorlds }: AvailableListState): string {
  if (failed) return 'worlds.errorLoad';
  if (isSearching) return 'campaigns.noMatches';
  return hasWorlds ? 'campaigns.allSelected' : 'worlds.empty';
}

/** What the picker's two lists are made of. */
export interface CampaignWorldRows {
  /** `chosen` says which list the row is for, and where in it. */
  row(id: string, world: CampaignWorld | undefined, chosen: readonly string[]): HTMLElement;
  map(world: CampaignWorld | undefined): HTMLElement;
  /** The note and the button under the available worlds. */
  availableEnd(list: AvailableListState): HTMLElement[];
  emptyRoute(): HTMLElement;
}

export function createCampaignWorldRows(
  deps: Pick<EditorCampaignsDeps, 'document' | 'translate' | 'worldName' | 'mapUrl'>,
): CampaignWorldRows {
  const { document, translate } = deps;
  // Prefixes the class, so `part('row-name', name)` gives a div of class `campaign-row-name`.
  const part = (name: string, ...children: (Node | string)[]) =>
    buildElement(document, 'div', { class: `campaign-${name}` }, ...children);

  function map(world: CampaignWorld | undefined): HTMLElement {
    const picture = buildPicture(document, worldMapUrl(deps, world), { loading: 'lazy' });
    // Falls back once only. If the default map can't be loaded either, its own error finds no
    // listener, which prevents an endless loop of attempts.
    picture.addEventListener('error', () => picture.setAttribute('src', DEFAULT_MAP), { once: true });
    return picture;
  }

  function levelLine(world: CampaignWorld | undefined): string {
    const count = levelCountOf(world);
    // Only exactly 1 takes the singular text; 0, which also stands for an unknown world, takes the
    // other one.
    const levels = translate(count === 1 ? 'worlds.levelOne' : 'worlds.levelOther').replace(
      '{n}',
      String(count),
    );
    return world?.creatorName ? `${levels} · ${world.creatorName}` : levels;
  }

  function row(id: string, world: CampaignWorld | undefined, chosen: readonly string[]): HTMLElement {
    // Tries the translated name, then the first name the world has, then the id. A world that
    // isn't loaded therefore still gets a row that can be told apart and removed.
    const name = (world?.name && deps.worldName(world.name)) || namesOf(world)[0] || id;
    // Counts from 1, and 0 means not chosen. With `chosen` as a, b, c the row of c gets 3, while d
    // gets 0 and with it an add button and no order controls.
    const position = chosen.indexOf(id) + 1;
    const button = (action: keyof typeof ACTION_KEYS, disabled = false) =>
      buildElement(document, 'button', {
        type: 'button',
        'data-world-action': action,
        'aria-label': `${translate(ACTION_KEYS[action])}: ${name}`,
        title: action === 'add' && disabled && translate('campaigns.maximumWorlds'),
        disabled,
      });
    const element = buildElement(
      document,
      'div',
      {
        class: 'campaign-world-row',
        role: 'group',
        'data-world-id': id,
        'aria-label': position ? `${position}. ${name}` : name,
        'aria-keyshortcuts': position > 0 && 'Alt+ArrowUp Alt+ArrowDown',
      },
      part('world-icon', map(world)),
      part('world-text', part('row-name', name), part('row-levels', levelLine(world))),
      position ? button('remove') : button('add', chosen.length >= MAX_CAMPAIGN_WORLDS),
    );
    // Only chosen rows get the order controls, placed ahead of the icon. The first can't go up and
    // the last can't go down, so a single chosen world has both buttons disabled.
    if (position)
      element.prepend(
        part(
          'world-order',
          button('up', position === 1),
          part('world-number', String(position)),
          button('down', position === chosen.length),
        ),
      );
    return element;
  }

  function availableEnd(list: AvailableListState): HTMLElement[] {
    const { isEmpty, busy, failed, hasMore } = list;
    // While busy, the note and the button both read as loading, whatever text they would have had.
    const text = (key: string) => translate(busy ? 'campaigns.loadingWorlds' : key);
    const end: HTMLElement[] = [];
    if (isEmpty) end.push(part('list-note', text(emptyListKey(list))));
    // A failed load gets the button even when `hasMore` is false, because it then serves as the
    // retry. With worlds already listed, such a failure yields the button alone, without a note.
    if (hasMore || failed)
      end.push(
        buildElement(
          document,
          'button',
          { type: 'button', class: 'ed-btn campaign-load-more', 'data-world-action': 'more', disabled: busy },
          text(failed ? 'worlds.retry' : 'campaigns.loadMore'),
        ),
      );
    return end;
  }

  return {
    row,
    map,
    availableEnd,
    emptyRoute: () =>
      part(
        'empty-route',
        part('empty-stops', part('empty-stop'), part('empty-stop'), part('empty-stop')),
        buildElement(document, 'strong', {}, translate('campaigns.dropWorlds')),
        translate('campaigns.dragFromCommunity'),
      ),
  };
}
