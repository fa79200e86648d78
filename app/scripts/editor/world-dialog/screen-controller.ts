/*
 * Runs the dialog's life on screen: it mounts the view, fills it from a stored world or for a new
 * one, places the focus, and takes everything down on close. The session's `generation` tells one
 * opening from the next; an action that has waited compares it before it touches the fields or the
 * focus. Clicks reach `viewActions`, which passes them on to the session, the media parts, the
 * policy or the injected actions, and after a save or a decision `stay` updates the remembered
 * texts and the focus. While a decision runs, the fields are inert and leaving is put off for a
 * limited time.
 */
import { followLanguage } from '../../i18n/follow-language';
import { setKeyedText } from '../../i18n/keyed-text';
import { isAnotherOverlayOpen } from '../../input/overlay-presence';
import { normalizeCommunityAssetPack } from '../../rules/worlds/asset-packs';
import { consumeKey } from '../../runtime/dialog-keys';
import { returnFocus as returnFocusTo } from '../../runtime/start-screen';
import { focusedElement } from '../dialogs/focus';
import { WORLD_DESCRIPTION_MAX_LENGTH, WORLD_NAME_MAX_LENGTH } from '../document/limits';
import type { EditorWorld } from '../document/types';
import { buttonById } from '../persistence/buttons';
import { bindWorldModalView, type OpenWorldFile, type WorldModalActions } from './bindings';
import { renderWorldAssetOptions, selectWorldAssetOption } from './choices/asset-options';
import { DEFAULT_WORLD_ACCENT } from './choices/color-palette';
import { type CarouselClock, createWorldOptionCarousel } from './choices/option-carousel';
import { fieldById, isWorldModalShown, PICKER_IDS, worldModal } from './elements';
import { createWorldModalPictures, type WorldModalPicturesDeps } from './pictures';
import { mountWorldModalView, releaseWorldModalView, retainWorldModalWhile } from './view';

export interface WorldModalScreenDeps
  extends WorldModalPicturesDeps,
    Pick<CarouselClock, 'requestFrame' | 'cancelFrame'> {
  communityAssetUrl(path: string): string;
  localizedWorldName(world: EditorWorld): string;
  localizedContentText(value: unknown): string;
  applyI18n(): void;
  usesController(): boolean;
  /** Makes the dialog the controller's, and gives one of its controls the controller's focus alone. */
  enterWithController(modal: HTMLElement, control: HTMLElement): void;
  leaveWithController(modal: HTMLElement): void;
  isBackKey(event: KeyboardEvent): boolean;
  hideControllerTooltip(options: { immediate: boolean }): void;
  openFile: OpenWorldFile;
  /**
   * May return a promise, as may `moderate`: the fields are held until it settles.
   */
  publishOrWithdraw(): unknown;
  moderate(approved: boolean): unknown;
  create(): unknown;
  /**
   * The last step of `close`, after the session has ended and the view has been released. It isn't
   * called when there was no dialog to close.
   */
  afterClose(): void;
}

export interface WorldModalScreenController {
  ensureView(): HTMLElement;
  openCreate(isCampaign: boolean): void;
  openEdit(world: EditorWorld): void;
  /**
   * Closes at once, even during a decision, and gives the focus back to nobody.
   */
  close(): void;
  /** For who stays on the screen behind: it gets the focus back. */
  closeAndReturn(): void;
  /**
   * Lets the view go without ending the session or calling `afterClose`.
   */
  releaseView(): void;
  /** Closes the colour palette, or else the dialog. */
  handleBack(event: KeyboardEvent): void;
  handleBackgroundFile(file: File | null | undefined): Promise<void>;
  handleMapFile(file: File | null | undefined): Promise<void>;
  /** Places the arrows and the help again after a resize. */
  syncResponsiveOverlays(): void;
  cancelResponsiveOverlays(): void;
}

/** A service that doesn't answer keeps the player for no longer than this, in ms from his first try to leave. */
const LEAVE_PATIENCE_MS = 30_000;

/** The chosen pack may be the fiftieth of its strip. */
function revealChoices(modal: HTMLElement): void {
  for (const strip of modal.querySelectorAll<HTMLElement>('#cw-asset-packs, #cw-music-grid')) {
    const chosen = strip.querySelector<HTMLElement>('.selected');
    // Centres the choice. At an offset of 600 and a width of 100 in a strip 400 wide, this scrolls
    // to 600 + (100 - 400) / 2 = 450: the strip then shows 450 to 850, and the middle of both is
    // 650. Without a choice it goes back to the start.
    strip.scrollLeft = chosen ? chosen.offsetLeft + (chosen.offsetWidth - strip.clientWidth) / 2 : 0;
  }
}

export function createWorldModalScreenController(deps: WorldModalScreenDeps): WorldModalScreenController {
  const { document, session, media, policy, translate } = deps;
  const pictures = createWorldModalPictures(deps);
  const handleBackgroundFile = (file: File | null | undefined) => pictures.take('background', file);
  const handleMapFile = (file: File | null | undefined) => pictures.take('map', file);
  let overlayFrames: number[] = [];
  /** The opening in which the world is being handed in, taken back or decided on. */
  let decidedIn: number | null = null;
  // From `Date.now()`. Null until the player tries to leave during a decision, and cleared when a
  // new decision begins.
  let firstTryToLeave: number | null = null;
  /** The stored texts as their fields show them. */
  const filled = new Map<string, string>();
  // Aborted at each opening and on close, so that no listener of an earlier opening rewrites the
  // fields of a later one.
  let following: AbortController | null = null;
  // What had the focus when the dialog came up. It is kept if another world is opened while the
  // dialog is already showing.
  let opener: HTMLElement | null = null;
  // The frame in which `returnFocus` looks again while another overlay is open. `close` cancels
  // it, so it can't pull the focus back to a closed dialog.
  let focusFrame = 0;

  const packStrip = () => document.getElementById('cw-asset-packs');
  const packsAreLocked = () => session.locked || deps.isCampaignMode();
  const packCarousel = createWorldOptionCarousel({
    document,
    requestFrame: deps.requestFrame,
    cancelFrame: deps.cancelFrame,
    gridId: 'cw-asset-packs',
    leftId: 'cw-assets-left',
    rightId: 'cw-assets-right',
    isLocked: packsAreLocked,
    onSelect: choosePack,
  });

  // The click may land on something inside an option, hence `closest`. False means that nothing
  // was chosen: the element belongs to no option, or the packs are locked. The session gets the
  // pack first, because the strip's mark is set from it.
  function choosePack(element: Element): boolean {
    const choice = element.closest<HTMLElement>('[data-asset-pack]');
    if (!choice || packsAreLocked()) return false;
    session.assetPack = normalizeCommunityAssetPack(choice.dataset.assetPack);
    selectWorldAssetOption(packStrip(), session.assetPack);
    pictures.followPack();
    return true;
  }

  function renderPacks(): void {
    const field = document.getElementById('cw-asset-pack-field');
    if (!field) return;
    field.hidden = deps.isCampaignMode();
    const settings = { disabled: session.locked, assetUrl: deps.communityAssetUrl, translate };
    renderWorldAssetOptions(packStrip(), session.assetPack, settings);
    packCarousel.scheduleUpdate();
  }

  /** What changed during a decision would be in none of its requests. Only the way out stays usable. */
  function holdFields(held: boolean): void {
    // Only direct children of the box are marked. The close button has to stay one of them, as
    // inside an inert parent it would be unusable too.
    for (const part of worldModal(document)?.querySelectorAll('.create-world-box > *') ?? [])
      part.toggleAttribute('inert', held && part.id !== 'btn-cw-close');
  }

  /** The player's way out. What is half published needs the dialog, whose fields are still to be stored. */
  function leave(): void {
    // A first try at 1,000 ms gives a difference of 0 and is refused, one at 20,000 gives 19,000
    // and is refused as well, and one at 31,000 gives 30,000 and closes. No timer does it: the
    // player has to try again. Outside a decision of this opening, the dialog closes on the first
    // try.
    if (decidedIn === session.generation) {
      firstTryToLeave ??= Date.now();
      if (Date.now() - firstTryToLeave < LEAVE_PATIENCE_MS) return;
    }
    closeAndReturn();
  }

  function closeAndReturn(): void {
    // Copied first, because `close` clears `opener`.
    const before = opener;
    close();
    returnFocusTo(before);
  }

  // Bound once for each fresh view, which may serve several openings. The actions therefore look
  // up `media` and the session when they run, not when they are bound.
  function viewActions(): WorldModalActions {
    const retained = (action: () => unknown) => () => retainWorldModalWhile(action, document);
    const decision = (buttonId: string, action: () => unknown) => async () => {
      // Taken before the wait, since the dialog may be closed and opened again until the action
      // ends.
      const { generation } = session;
      decidedIn = generation;
      firstTryToLeave = null;
      holdFields(true);
      try {
        await retained(action)();
      } finally {
        // A later opening may have begun a decision of its own, with its own generation in
        // `decidedIn`. The older one must not lift that hold. As this stands in `finally`, a
        // failed action gives the fields back too.
        if (decidedIn === generation) {
          decidedIn = null;
          holdFields(false);
        }
        stay(generation, buttonId);
      }
    };
    return {
      close: leave,
      delete: policy.deleteWorld,
      publish: decision('btn-cw-publish', deps.publishOrWithdraw),
      reject: decision('btn-cw-reject', () => deps.moderate(false)),
      approve: decision('btn-cw-approve', () => deps.moderate(true)),
      // Unlike a decision, a save leaves the fields usable. The save controller compares them
      // afterwards and keeps the dialog open for what was typed meanwhile.
      async create() {
        const { generation } = session;
        await retained(deps.create)();
        stay(generation, 'btn-cw-create');
      },
      back: handleBack,
      updateDescriptionCount: () => media.preview?.descriptionCount(),
      showAssetHelp: (button) => media.assetHelp?.show(button),
      hideAssetHelp: () => media.assetHelp?.hide(),
      showAssetHelpOnFocus(button) {
        if (!deps.usesController()) media.assetHelp?.show(button);
      },
      toggleColorPalette() {
        if (media.colorPalette?.isOpen()) media.colorPalette.close();
        else media.colorPalette?.open();
      },
      openFile: deps.openFile,
      handleBackgroundFile,
      handleMapFile,
      removeBackground() {
        pictures.removeBackground();
        focusOn(PICKER_IDS.background.preview);
        return translate('createWorld.bgPh');
      },
      refreshBackgroundPreview: policy.refreshFallbackPreview,
      removeMap() {
        pictures.removeMap();
        focusOn(PICKER_IDS.map.preview);
      },
      renderColorPalette: () => media.colorPalette?.render(),
    };
  }

  function ensureView(): HTMLElement {
    const { modal, fresh } = mountWorldModalView(document);
    // Only a fresh view is bound; binding the same one twice would run each action twice.
    if (fresh) {
      bindWorldModalView(modal, viewActions());
      deps.applyI18n();
    }
    // These two are bound at each opening, because `close` releases them even if the view itself
    // stays.
    media.musicSelector?.bind();
    packCarousel.bind();
    return modal;
  }

  // Cut to the same lengths as in the save controller's `isUntouched`. A stored name too long for
  // its field is thus recognised as left alone, and is sent back whole. Without a world, both
  // texts are empty.
  function storedTexts(world: EditorWorld | null): [field: HTMLInputElement | null, text: string][] {
    const name = world ? deps.localizedWorldName(world) : '';
    const description = deps.localizedContentText(world?.description ?? '');
    return [
      [fieldById(document, 'cw-name'), name.slice(0, WORLD_NAME_MAX_LENGTH)],
      [fieldById(document, 'cw-description'), description.slice(0, WORLD_DESCRIPTION_MAX_LENGTH)],
    ];
  }

  /** What has been typed stays. */
  function fillTexts(world: EditorWorld | null): void {
    for (const [field, text] of storedTexts(world)) {
      // Filled with "Forest" and still "Forest", a field takes the text of the new language;
      // changed to "Forest 2", it is left alone. A field not filled in this opening is compared
      // with itself, so it is always filled.
      if (!field || field.value !== (filled.get(field.id) ?? field.value)) continue;
      field.value = text;
      // Read back from the field rather than taken from `text`: browsers normalise line breaks in
      // a value, and the next comparison would otherwise mistake that for typing.
      filled.set(field.id, field.value);
    }
    media.preview?.descriptionCount();
  }

  /** After a save, what was typed is the stored text. */
  function followSavedTexts(): void {
    // Trimmed on both sides, as the save trims what it reads. A text that differs from the stored
    // one, such as after a refused save, still counts as typed and survives a change of language.
    for (const [field, text] of storedTexts(session.world))
      if (field?.value.trim() === text.trim()) filled.set(field.id, field.value);
  }

  /** A text left in the language before would be saved as a translation into the new one. */
  function followTexts(world: EditorWorld | null): void {
    following?.abort();
    following = new AbortController();
    // Emptied before the fill. With the entries of the opening before, a text typed there and then
    // given up would be kept for this world.
    filled.clear();
    fillTexts(world);
    const reword = () => {
      fillTexts(world);
      // Shown again at its present target, so that the help follows the new language too.
      media.assetHelp?.show(media.assetHelp.target);
    };
    followLanguage(deps, reword, following.signal);
  }

  function focusOn(id: string): void {
    const modal = worldModal(document);
    const control = document.getElementById(id);
    if (!modal || !control) return;
    // With a controller, the control loses the document's focus and gets the controller's instead.
    // Without one, it is focused as usual.
    if (deps.usesController()) {
      control.blur();
      deps.enterWithController(modal, control);
    } else control.focus();
  }

  /** What was held back has lost the focus. */
  function returnFocus(buttonId: string): void {
    // No save begins without a name.
    if (!fieldById(document, 'cw-name')?.value.trim()) focusOn('cw-name');
    else if (worldModal(document)?.contains(document.activeElement)) return;
    else if (!isAnotherOverlayOpen(document, 'create-world-modal')) focusOn(buttonId);
    // The keyboard's focus comes back once a notice has been read. The controller's finds its own way.
    else if (!deps.usesController()) focusFrame = deps.requestFrame(() => returnFocus(buttonId));
  }

  /** After an action that may have left the dialog open. */
  function stay(generation: number, buttonId: string): void {
    // The dialog has been closed or opened anew since, and its focus now belongs to somebody else.
    if (session.generation !== generation) return;
    // Otherwise two rounds of `returnFocus` could wait at once, each with its own button.
    deps.cancelFrame(focusFrame);
    followSavedTexts();
    returnFocus(buttonId);
  }

  /** Without a world, the dialog creates one. */
  function open(edited: EditorWorld | null): void {
    // The fields show the settings of a save that may still be on its way, while `beginEdit` below
    // gets the record itself.
    const world = edited && session.withSentSettings(edited);
    // Only from outside: once the dialog is showing, the focus may be on one of its own controls,
    // which is no place to return to after closing.
    if (!isWorldModalShown(document)) opener = focusedElement(document);
    const modal = ensureView();
    const musicTheme = world?.musicTheme || 'random';
    media.preview?.resetTransient();
    // Begun before the choices are rendered, because the pack strip takes its pack and its lock
    // from the session.
    if (edited) session.beginEdit(edited);
    else session.beginCreate();
    policy.setMode(world !== null, world);
    renderPacks();
    followTexts(world);
    // No refresh for the colour, as the next line puts up the stored pictures.
    media.colorPalette?.setAccent(world?.accent || DEFAULT_WORLD_ACCENT, { refreshPreview: false });
    pictures.showStored(world);
    media.musicSelector?.render(musicTheme);
    // Once more, for the choices that have just been rendered.
    policy.applyReadOnly();
    media.preview?.assetHoverLabels();
    modal.classList.add('active');
    // Measured after the class is set, since an element without layout reports offsets and widths
    // of 0.
    revealChoices(modal);
    media.musicSelector?.startPreview(musicTheme);
    // A locked dialog has nothing to type into, so the way out gets the focus.
    focusOn(session.locked ? 'btn-cw-close' : 'cw-name');
  }

  // A running save has disabled its button and taken its text key away, and its `end` does nothing
  // once the dialog is closed. So closing must restore the button itself, or the next opening
  // would find it disabled.
  function resetButton(id: string, key: string): void {
    const button = buttonById(document, id);
    if (button) button.disabled = false;
    button?.classList.remove('is-withdraw');
    setKeyedText(button, key, translate);
  }

  function close(): void {
    following?.abort();
    deps.cancelFrame(focusFrame);
    cancelResponsiveOverlays();
    packCarousel.release();
    const modal = worldModal(document);
    // What comes before this also stops when no view is mounted. The rest needs one, and a
    // repeated call without it ends here.
    if (!modal) return;
    media.preview?.resetTransient();
    media.preview?.clearImages();
    media.musicSelector?.release();
    media.assetHelp?.hide({ immediate: true });
    deps.hideControllerTooltip({ immediate: true });
    media.colorPalette?.close();
    media.musicSelector?.restorePreview();
    modal.classList.remove('active', 'edit-mode', 'readonly-mode');
    // A decision may still be running. Its generation can stay in `decidedIn`, as it no longer
    // matches that of the next opening.
    holdFields(false);
    deps.leaveWithController(modal);
    // The label depends on `worldId`, so this has to come before the session is closed.
    resetButton('btn-cw-create', session.worldId ? 'createWorld.save' : 'createWorld.create');
    resetButton('btn-cw-publish', 'worlds.publish');
    policy.applyReadOnly(false);
    session.close();
    opener = null;
    releaseWorldModalView(document);
    deps.afterClose();
  }

  function handleBack(event: KeyboardEvent): void {
    // Other keys, and a back key while the dialog is hidden, stay available to other listeners.
    // From here on the key is used up, even when `leave` refuses to close.
    if (!deps.isBackKey(event) || !isWorldModalShown(document)) return;
    consumeKey(event);
    if (media.colorPalette?.isOpen()) media.colorPalette.close({ returnFocus: deps.usesController() });
    else leave();
  }

  function cancelResponsiveOverlays(): void {
    for (const frame of overlayFrames) deps.cancelFrame(frame);
    overlayFrames = [];
  }

  function updateArrows(): void {
    media.musicSelector?.updateArrows();
    packCarousel.updateArrows();
  }

  return {
    ensureView,
    // The box is ticked after `open`, which mounts the view it belongs to. Its state is read again
    // when the new world is stored.
    openCreate(isCampaign) {
      open(null);
      const box = fieldById(document, 'cw-is-campaign');
      if (box) box.checked = isCampaign;
    },
    openEdit: open,
    close,
    closeAndReturn,
    releaseView() {
      following?.abort();
      packCarousel.release();
      releaseWorldModalView(document);
    },
    handleBack,
    handleBackgroundFile,
    handleMapFile,
    syncResponsiveOverlays() {
      // Resize events can come faster than frames. Dropping the pair before leaves one update of
      // the arrows and one of the help waiting, and none if the dialog has been hidden meanwhile.
      cancelResponsiveOverlays();
      if (!isWorldModalShown(document)) return;
      overlayFrames = [deps.requestFrame(updateArrows), deps.requestFrame(() => media.assetHelp?.position())];
    },
    cancelResponsiveOverlays,
  };
}
