/*
 * Runs the toolbar's menu for choosing a world's art pack. `sync` brings button, options and
 * selection in line with the open world, and asks for a repaint when the values that decide its
 * look have changed. `bind` wires the opening, the search and the choice; a choice writes the pack
 * into the world, marks it dirty and goes through the same sync. `watchSizes` keeps the menu's
 * tail under the button until `release`.
 */
import { setKeyedText } from '../../i18n/keyed-text';
import { normalizeCommunityAssetPack } from '../../rules/worlds/asset-packs';
import type { EdgeRect } from '../../runtime/logical-viewport';
import { closeAssetPicker } from '../controls/elements';
import type { EditorWorld } from '../document/types';

export interface AssetPickerDeps {
  document: Document;
  rectToBodyRect(rect: EdgeRect): EdgeRect;
  isReadOnly(): boolean;
  isCampaignMode(): boolean;
  currentWorld(): EditorWorld | null;
  communityAssetUrl(path: string): string;
  translate(key: string): string;
  renderWorldAssetOptions(
    container: HTMLElement,
    selected: string,
    options: { assetUrl(path: string): string; translate(key: string): string },
  ): void;
  selectWorldAssetOption(container: HTMLElement, selected: string): void;
  actions: { markDirty(): void; refreshWorldAppearance(): void };
}

/** The toolbar's choice of the open world's art pack. */
export interface AssetPicker {
  /** Follows the open world, and has the screen's art repainted when the world's has changed. */
  sync(): void;
  /** The listeners live and go with the section. */
  bind(section: HTMLElement): void;
  /** Keeps the menu pointing at its button until `release`. */
  watchSizes(): void;
  release(): void;
}

/**
 * Makes names and search words comparable: NFD splits accented letters, the combining marks are
 * dropped, then case and underscores go. "Año_Nuevo" becomes "ano nuevo".
 */
const searchable = (text: string): string =>
  text
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .toLowerCase()
    .replaceAll('_', ' ');

/**
 * All or nothing: if one part is missing the result is null, and the callers do without the
 * picker.
 */
function findParts(document: Document) {
  const picker = document.querySelector<HTMLDetailsElement>('#editor-asset-picker');
  const part = (selector: string) => picker?.querySelector<HTMLElement>(selector);
  const summary = part('summary');
  const menu = part('.editor-asset-menu');
  const group = part('#editor-asset-packs');
  const note = part('.editor-asset-empty');
  const search = picker?.querySelector('input');
  if (!picker || !summary || !menu || !group || !note || !search) return null;
  // Queried at each call, because the option buttons may be rendered only after the parts were
  // found.
  const options = () => [...group.querySelectorAll<HTMLButtonElement>('[data-asset-pack]')];
  return { picker, summary, menu, group, note, search, options };
}

type Parts = NonNullable<ReturnType<typeof findParts>>;

export function createAssetPicker(deps: AssetPickerDeps): AssetPicker {
  const { document } = deps;
  const translate = (key: string) => deps.translate(key);
  // The look at the last sync. It starts empty, so the first sync with an available world asks for
  // a repaint.
  let appearanceKey = '';
  // Not null while the sizes are being watched.
  let releaseAssetAnchor: (() => void) | null = null;

  function filterAssetOptions({ search, options, note }: Parts): void {
    // An empty search splits into one empty word, which every name includes, so all options show.
    // With several words each must occur in the translated name, in whatever order.
    const words = searchable(search.value).split(/\s+/);
    for (const option of options()) {
      const name = searchable(translate(`assetPack.${option.dataset.assetPack}`));
      option.hidden = !words.every((word) => name.includes(word));
    }
    // The note appears when no option is left visible.
    note.hidden = options().some((option) => !option.hidden);
  }

  function positionAssetTail({ picker, summary, menu }: Parts): void {
    // A closed or hidden menu has no box to measure.
    if (!picker.open || picker.hidden) return;
    const button = deps.rectToBodyRect(summary.getBoundingClientRect());
    // The tail's offset counts from inside the menu's border, hence `clientLeft`. A button at 100
    // with a width of 40 has its middle at 120; with the menu at 60 and a border of 2, the tail
    // goes to 120 - 62 = 58px.
    const inside = deps.rectToBodyRect(menu.getBoundingClientRect()).left + menu.clientLeft;
    menu.style.setProperty('--editor-asset-tail-x', `${button.left + button.width / 2 - inside}px`);
  }

  function syncAssetPicker(): void {
    const parts = findParts(document);
    if (!parts) return;
    const { picker, summary, group } = parts;
    const world = deps.currentWorld();
    const pack = normalizeCommunityAssetPack(world?.assetPack);
    const available = Boolean(world) && !deps.isCampaignMode();
    // Locked covers both a picker that is not offered at all and one that is shown for a read-only
    // level; in the latter case the button still names the pack.
    const locked = !available || deps.isReadOnly();

    picker.hidden = !available;
    summary.setAttribute('aria-disabled', String(locked));
    if (locked) picker.open = false;
    setKeyedText(document.getElementById('editor-asset-pack-name'), `assetPack.${pack}`, translate);
    // The options are rendered once, into the empty group. Later syncs change just the selection,
    // the disabled state and the filter.
    if (group.childElementCount === 0) {
      deps.renderWorldAssetOptions(group, pack, {
        assetUrl: (path) => deps.communityAssetUrl(path),
        translate,
      });
    }
    deps.selectWorldAssetOption(group, pack);
    for (const option of parts.options()) option.disabled = locked;
    // Repeated here because new options arrive unfiltered, and a change of language alters the
    // names that are searched.
    filterAssetOptions(parts);
    positionAssetTail(parts);

    const shownKey = appearanceKey;
    // The new key is stored before the repaint is asked for, so a sync that the repaint sets off
    // would find no difference and not ask again.
    appearanceKey = [world?.worldId, pack, world?.bgCustom, world?.bgTs, world?.mapCustom, world?.mapTs].join(
      '|',
    );
    if (available && appearanceKey !== shownKey) deps.actions.refreshWorldAppearance();
  }

  // Each opening starts with an empty search and the full list.
  function onOpened(parts: Parts): void {
    parts.search.value = '';
    filterAssetOptions(parts);
    positionAssetTail(parts);
    const byController = document.body.classList.contains('gamepad-active');
    // With a controller the focus goes to the first option that can be chosen; otherwise it goes
    // to the search field, ready for typing.
    const first = byController
      ? parts.options().find(({ disabled, hidden }) => !disabled && !hidden)
      : parts.search;
    first?.focus({ preventScroll: true });
  }

  function choose(parts: Parts, pack: string): void {
    const world = deps.currentWorld();
    // Checked again at the moment of choice, since the state may have changed while the menu was
    // open.
    if (!world || deps.isReadOnly() || deps.isCampaignMode()) return;
    // Choosing the current pack just closes the menu and does not mark the world dirty.
    if (pack !== normalizeCommunityAssetPack(world.assetPack)) {
      world.assetPack = pack;
      deps.actions.markDirty();
      // The changed pack alters the appearance key, so this sync is also what asks for the
      // repaint.
      syncAssetPicker();
    }
    closeAssetPicker(parts.picker);
  }

  return {
    sync: syncAssetPicker,

    bind(section) {
      const parts = findParts(document);
      if (!parts) return;
      const { picker, summary, search, group } = parts;
      // `aria-disabled` does not stop a click, so a locked picker is kept shut by cancelling the
      // default action, which would toggle the details element. The sync runs first, so the menu
      // opens with current contents.
      summary.addEventListener('click', (event) => {
        syncAssetPicker();
        if (deps.isReadOnly() || deps.isCampaignMode()) event.preventDefault();
      });
      // Fires on closing too, which needs no work.
      picker.addEventListener('toggle', () => {
        if (picker.open) onOpened(parts);
      });
      search.addEventListener('input', () => {
        filterAssetOptions(parts);
        // A shorter result list is shown from its top.
        group.scrollTop = 0;
      });
      group.addEventListener('click', (event) => {
        // A click may land on something inside the option's button, so the button is looked up
        // from there.
        const option = (event.target as Element).closest<HTMLElement>('[data-asset-pack]');
        if (option) choose(parts, normalizeCommunityAssetPack(option.dataset.assetPack));
      });
      // In the capture phase: the board and the drag handles keep their presses to themselves.
      section.addEventListener(
        'pointerdown',
        (event) => {
          if (!picker.contains(event.target as Node)) picker.open = false;
        },
        true,
      );
    },

    watchSizes() {
      const parts = findParts(document);
      const window = document.defaultView;
      // While a watch is running, a further call does nothing; a second observer would otherwise
      // replace the first one's release function.
      if (!parts || !window || releaseAssetAnchor) return;
      const place = () => positionAssetTail(parts);
      const observer = new window.ResizeObserver(place);
      // The toolbar is watched as well, since its resizing can move the button without changing
      // the button's own size.
      for (const element of [parts.summary, parts.picker.closest('#editor-board-toolbar')]) {
        if (element) observer.observe(element);
      }
      window.addEventListener('resize', place);
      releaseAssetAnchor = () => {
        observer.disconnect();
        window.removeEventListener('resize', place);
      };
    },

    release() {
      releaseAssetAnchor?.();
      releaseAssetAnchor = null;
      // Forgetting the key makes the next sync with an available world ask for a repaint, even for
      // the same world.
      appearanceKey = '';
    },
  };
}
