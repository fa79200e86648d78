/*
 * Builds the mission chips of the configuration tab and keeps them current; each chip in the page
 * holds its own mission. Adding builds a chip, syncs it and appends it, while editing hands the
 * stored mission to the wizard and syncs the confirmed one into the same chip. Drags are only
 * relayed: the handle starts one through the ports, and the list and its chips pass on positions
 * and drops. Removing a chip or confirming an edit marks the level dirty, but adding one does not,
 * so a caller that adds for the user has to do that itself.
 */
import { normalizeMissionAssignee } from '../../game/outcome/missions/mission-records';
import type { AuthoredMission } from '../../game/outcome/types';
import { BLOCK_DEFS } from '../../rules/block-table';
import { MAX_LEVEL_MISSIONS } from '../../rules/worlds/world-limits';
import { node } from '../../runtime/node';
import type { ChipDragPorts } from '../panel/drag-runtime';
import { editorIcon } from '../panel/icons';
import { buttonById } from '../persistence/buttons';
import { chipsOf, DROP_AFTER, DROP_BEFORE, missionFromChip, missionList, storeInChip } from './chip-record';
import { picture } from './elements';
import { isTeamMission } from './level-lists';
import type { OpenMissionWizard } from './wizard/dialog';

export interface MissionChipViewPorts extends Omit<ChipDragPorts, 'openMissionWizard'> {
  document: Document;
  translate(key: string): string;
  isReadOnly(): boolean;
  openMissionWizard: OpenMissionWizard;
  /** Without the count. */
  missionLabel(mission: AuthoredMission): string;
  /** By block id; it fills while the game loads. */
  blockPreviewUrls: Readonly<Record<string, string | undefined>>;
  refreshAvailability(): void;
  markDirty(): void;
  /** The add button was brought up to date. */
  onAvailabilityChanged(): void;
}

/** The missions of the configuration tab, one chip each. */
export interface MissionChipView {
  /** Nothing happens when the list is full. */
  add(mission: AuthoredMission): void;
  sync(chip: HTMLElement, mission: AuthoredMission): void;
  read(chip: HTMLElement): AuthoredMission;
  updateAddButton(): void;
}

const CHIP_MARKUP = `
  <span class="chip-handle" title="Arrastrar para reordenar" draggable="false">⠿</span>
  <span class="chip-assignee" role="img"></span>
  <span class="chip-label"></span>
  <span class="chip-preview"></span>
  <span class="chip-count"></span>
  <button class="chip-edit" type="button">✎</button>
  <button class="chip-remove" type="button">✕</button>`;

const BADGE_KEYS = {
  host: 'wizard.assigneeHost',
  guest: 'wizard.assigneeGuest',
  team: 'mission.teamOwnership',
} as const;

/** A list may outlive its view, and keeps its listeners. */
const boundLists = new WeakSet<HTMLElement>();

/**
 * Throws instead of answering null: the callers rely on the parts that CHIP_MARKUP provides, so an
 * element without them was not built by buildChip.
 */
function part(chip: HTMLElement, name: string): HTMLElement {
  const found = chip.querySelector<HTMLElement>(`.chip-${name}`);
  if (!found) throw new Error(`Missing part of a mission chip: ${name}`);
  return found;
}

/**
 * The edit and remove buttons show only a glyph, so their name has to reach both the tooltip and
 * assistive technology.
 */
function setName(target: HTMLElement, name: string): void {
  target.title = name;
  target.setAttribute('aria-label', name);
}

export function createMissionChipView(ports: MissionChipViewPorts): MissionChipView {
  const { document } = ports;
  // Counted from the page on each call, so chips that a drag or other code moves or removes need
  // no bookkeeping here.
  const isFull = () => chipsOf(missionList(document)).length >= MAX_LEVEL_MISSIONS;
  // Null in read-only mode even if a drag is under way, which makes the drop handlers below leave
  // the event alone.
  const draggedChip = () => (ports.isReadOnly() ? null : ports.dragSource());

  function syncBadge(badge: HTMLElement, mission: AuthoredMission): void {
    // An assignee wins over team ownership: a mission with assignee host and team true gets the
    // host badge. With neither, the owner is empty and the badge is hidden.
    const owner = normalizeMissionAssignee(mission.assignee) || (isTeamMission(mission) ? 'team' : '');
    const name = owner && ports.translate(BADGE_KEYS[owner]);
    badge.hidden = !owner;
    badge.dataset.owner = owner;
    setName(badge, name);
    // Spreading the name in the other branch splits it by code points, so a first character made
    // of two UTF-16 units is not cut in half.
    if (owner === 'team') badge.innerHTML = editorIcon('link');
    else badge.textContent = [...name][0] ?? '';
  }

  // Another kind of mission, or a block that is not found by its id, gives an empty list, with
  // which sync also clears an older picture.
  function previewOf({ kind, blockIdx }: AuthoredMission): HTMLElement[] {
    const def = kind === 'block' && BLOCK_DEFS.find(({ id }) => id === blockIdx);
    // The URL is looked up at each sync, so a chip that was drawn with the fallback asset keeps it
    // until it is synced again.
    return def ? [picture(document, '', ports.blockPreviewUrls[def.id] || def.asset)] : [];
  }

  function sync(chip: HTMLElement, mission: AuthoredMission): void {
    // Comes first because the count below is read from the chip's stored data and not from the
    // mission, which may lack one.
    storeInChip(chip, mission);
    syncBadge(part(chip, 'assignee'), mission);
    part(chip, 'label').textContent = ports.missionLabel(mission);
    part(chip, 'preview').replaceChildren(...previewOf(mission));
    part(chip, 'count').textContent = `x${chip.dataset.count}`;
    setName(part(chip, 'edit'), ports.translate('editor.editMission'));
    setName(part(chip, 'remove'), ports.translate('editor.removeMission'));
  }

  function updateAddButton(): void {
    const button = buttonById(document, 'cfg-add-mission');
    if (button) {
      button.disabled = ports.isReadOnly() || isFull();
      button.setAttribute('aria-disabled', String(button.disabled));
    }
    // Told even when the page has no add button.
    ports.onAvailabilityChanged();
  }

  function edit(chip: HTMLElement): void {
    if (ports.isReadOnly()) return;
    // The chip under edit is left out, so that the wizard doesn't compare the mission with itself.
    const others = chipsOf(chip.parentElement).filter((other) => other !== chip);
    // Runs when the wizard confirms. The chip keeps its place and the number of chips stays the
    // same, so the add button needs no update.
    const onConfirm = (mission: AuthoredMission) => {
      sync(chip, mission);
      ports.refreshAvailability();
      ports.markDirty();
    };
    ports.openMissionWizard(onConfirm, missionFromChip(chip), {
      existingMissions: others.map(missionFromChip),
    });
  }

  function remove(chip: HTMLElement): void {
    if (ports.isReadOnly()) return;
    // Has to leave the page before the add button is updated, since isFull counts the chips there:
    // with a limit of five, the fifth must be gone for the button to open again.
    chip.remove();
    ports.refreshAvailability();
    updateAddButton();
    ports.markDirty();
  }

  function acceptDropsOnList(list: HTMLElement): void {
    // add calls this for each mission; without the guard, a list of three chips would commit one
    // drop three times.
    if (boundLists.has(list)) return;
    boundLists.add(list);
    list.addEventListener('dragover', (event) => {
      if (!draggedChip()) return;
      // Cancelling dragover is what makes the list a drop target; otherwise the browser would not
      // fire drop on it.
      event.preventDefault();
      ports.clearDropMarkers();
      ports.moveDragImage(event.clientX, event.clientY);
      ports.updateDragPlaceholder(list, event.clientY);
    });
    list.addEventListener('drop', (event) => {
      if (!draggedChip()) return;
      event.preventDefault();
      ports.commitDrag();
    });
  }

  function acceptDropsOnChip(chip: HTMLElement): void {
    /** Takes the event away from the list while another chip is dragged, and answers that chip. */
    function claim(event: DragEvent): HTMLElement | null {
      const source = draggedChip();
      // A chip is no target for itself. The event is then left to bubble, and the list handles it.
      if (!source || source === chip) return null;
      event.preventDefault();
      // Otherwise the list's listener would run too, clearing the marker just set on dragover and
      // committing a second time on drop.
      event.stopPropagation();
      return source;
    }
    chip.addEventListener('dragover', (event) => {
      if (!claim(event)) return;
      const { top, height } = chip.getBoundingClientRect();
      // The upper half means before: with top 100 and height 40 the middle is 120, so a pointer at
      // 119 gives before and one at 120 gives after.
      const before = event.clientY < top + height / 2;
      ports.clearDropMarkers();
      chip.classList.add(before ? DROP_BEFORE : DROP_AFTER);
      ports.moveDragImage(event.clientX, event.clientY);
      ports.moveDragPlaceholder(chip, before);
    });
    chip.addEventListener('dragleave', () => chip.classList.remove(DROP_BEFORE, DROP_AFTER));
    chip.addEventListener('drop', (event) => {
      const source = claim(event);
      // When commitDrag answers true nothing is left to do. Otherwise the dragged chip is placed
      // by the marker of the last dragover, which must be read before the markers are cleared.
      if (!source || ports.commitDrag()) return;
      if (chip.classList.contains(DROP_BEFORE)) chip.before(source);
      else chip.after(source);
      ports.clearDropMarkers();
      ports.markDirty();
    });
  }

  // Wires a chip that is still outside the page and empty; add fills it through sync before
  // appending it.
  function buildChip(list: HTMLElement): HTMLElement {
    const chip = node(document, 'div', 'cfg-mission-chip');
    chip.innerHTML = CHIP_MARKUP;
    part(chip, 'edit').addEventListener('click', () => edit(chip));
    part(chip, 'remove').addEventListener('click', () => remove(chip));
    const handle = part(chip, 'handle');
    handle.addEventListener('pointerdown', (event) => {
      if (event.button === 0 && !ports.isReadOnly()) ports.startPointerDrag(event, list, chip, handle);
    });
    // A native drag starting at the handle would cancel the pointer events that the pointer drag
    // depends on.
    handle.addEventListener('dragstart', (event) => event.preventDefault());
    acceptDropsOnChip(chip);
    return chip;
  }

  function add(mission: AuthoredMission): void {
    const list = missionList(document);
    if (!list) return;
    acceptDropsOnList(list);
    // Checked again here, since callers may add several missions in a row without looking at the
    // button.
    if (isFull()) return;
    const chip = buildChip(list);
    sync(chip, mission);
    list.append(chip);
    ports.refreshAvailability();
    updateAddButton();
  }

  return { add, sync, read: missionFromChip, updateAddButton };
}
