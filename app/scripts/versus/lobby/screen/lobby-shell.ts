/*
 * Takes the lobby screen through its life, from mounting to removal. A closed screen stays mounted
 * for a moment to fade, and opening again within that time reuses it. There are two ways in: open
 * shows the lobby at once, while openPreparing shows it under a waiting layer until
 * completePreparation either calls open or offers a retry. What is mounted, open or being prepared
 * is held in the shared lobby state, which drawing, input and focus read as well.
 */
import type { ChallengeGameMode, ContentSelection } from '../../../rules/wire/challenge';
import type { TimerHandle } from '../../../runtime/runtime-environment-types';
import { LOBBY_OPEN } from '../../../runtime/start-screen';
import type { LobbyContext } from '../lobby-context';
import type { LobbyOpenOptions, VersusLobby } from '../lobby-types';
import { isSocialView } from '../player-rules';
import { createVersusLobbyView } from '../view/lobby-view';
import { listenToScreen } from './lobby-input';
import { elementOf, part, setText } from './screen-parts';

/** Long enough for the screen to fade. */
const DETACH_MS = 500;
const RETRY = '[data-action="prepare-retry"]';

/** The screen's life: mounted, prepared, open, closed, and given back. */
export interface LobbyShell
  extends Pick<
    VersusLobby,
    'open' | 'close' | 'openPreparing' | 'completePreparation' | 'setPreparationFailureReason' | 'release'
  > {
  /** Only puts the screen up. */
  show(): void;
  retryPreparation(): Promise<void>;
  renderPreparation(): void;
  /** Whatever lies under a layer can't be used. */
  syncInert(): void;
}

/**
 * Two nulls count as the same, since both sides then compare undefined with undefined.
 */
const sameContent = (a: ContentSelection | null, b: ContentSelection | null) =>
  a?.type === b?.type && a?.id === b?.id;

export function createLobbyShell(lobby: LobbyContext): LobbyShell {
  const { bridge, state, t } = lobby;
  const { environment } = bridge;
  let listeners: AbortController | null = null;
  // The pending removal of a closed screen.
  let detach: TimerHandle | null = null;
  // Where closing leads back to. It outlives a close that starts a game, so a rematch in the same
  // room can still return there.
  let returnToContent: (() => void) | null = null;
  // Kept from openPreparing, because completePreparation and a retry open the lobby later without
  // being told the mode.
  let preparationMode: ChallengeGameMode = 'versus';
  let steamRefused = false;

  function mountView() {
    const screen = createVersusLobbyView({ createElement: lobby.createElement, icon: lobby.icon });
    listeners = new AbortController();
    listenToScreen(lobby, screen, listeners.signal);
    return screen;
  }

  function releaseView(): void {
    if (!state.screen) return;
    // Comes first, while the root is still in the document and can hold the focus.
    bridge.releaseFocusWithin(state.screen.root);
    listeners?.abort();
    state.screen.root.remove();
    // With the screen null, the next show mounts a new one with its own listeners.
    state.screen = state.press = listeners = null;
  }

  function setOpen(open: boolean): void {
    // Changes at each opening and closing, so a number read earlier no longer matches.
    state.lobbyRunEpoch++;
    state.open = open;
    state.press?.forget();
    // Stops a pending removal. A lobby closed and reopened 200 ms later would otherwise lose its
    // screen at 500 ms.
    environment.cancelTimeout(detach);
    state.screen?.root.toggleAttribute('inert', !open);
    state.screen?.root.setAttribute('aria-hidden', String(!open));
    bridge.host.classList.toggle(LOBBY_OPEN, open);
  }

  function show(): void {
    if (state.open) return;
    // A screen behind the lobby would hear its keys. A dialog that holds a text lies before it.
    bridge.host.querySelector<HTMLElement>(':scope > section :focus')?.blur();
    state.screen ??= mountView();
    // A screen that was still fading is already in the host and needn't be moved.
    if (state.screen.root.parentNode !== bridge.host) bridge.host.append(state.screen.root);
    setOpen(true);
    bridge.onOpen();
  }

  // The back button is blocked only by the two dialogs, so the player can still leave while the
  // lobby is being prepared.
  function syncInert(): void {
    if (!state.screen) return;
    const { root, back, emailLayer, exitLayer } = state.screen;
    const asking = !emailLayer.hidden || !exitLayer.hidden;
    part(root, '.vs-content').toggleAttribute('inert', asking || state.preparation !== 'none');
    back.toggleAttribute('inert', asking);
  }

  function renderPreparation(): void {
    if (!state.screen) return;
    const { root } = state.screen;
    const layer = part(root, '.vs-preparing-layer');
    const waiting = state.preparation === 'waiting';
    const failure = steamRefused ? 'prepareLobbySteamError' : 'prepareLobbyError';
    layer.hidden = state.preparation === 'none';
    root.setAttribute('aria-busy', String(waiting));
    part(layer, '.vs-preparing-spinner').hidden = !waiting;
    part(layer, RETRY).hidden = state.preparation !== 'failed';
    setText(layer, 'strong', t(waiting ? 'preparingLobby' : failure));
    setText(layer, RETRY, t('retry'));
    syncInert();
  }

  function beginPreparation(): void {
    state.preparation = 'waiting';
    steamRefused = false;
    renderPreparation();
  }

  // Returns false, with nothing changed, once released, without a login, or when a hosted
  // challenge has other content than the one asked for. Without content it opens on that of the
  // hosted challenge.
  function open({ mode, view, content = null, onClose }: LobbyOpenOptions = {}): boolean {
    if (state.released || !lobby.session.authenticated()) return false;
    const hosted = lobby.challenges.hosted();
    if (hosted && content && !sameContent(hosted.content, content)) return false;

    // Read before it is overwritten, as the comparison below decides what carries over from the
    // last visit.
    const previous = state.selectedContent;
    state.selectedContent = hosted?.content ?? content;
    const isSameRoom = sameContent(previous, state.selectedContent);
    // Without a new callback the earlier one holds only for the same room; for other content it
    // would lead back to the wrong place.
    returnToContent = onClose ?? (isSameRoom ? returnToContent : null);
    lobby.setExperienceMode(hosted?.gameMode ?? mode);
    show();
    if (isSocialView(view)) {
      state.view = view;
      lobby.list.reset();
    }
    state.preparation = 'none';
    // The kind of race chosen for a community campaign isn't stored, and holds for a rematch all the same.
    const { campaignRaceMode } = lobby.draft.rules;
    // Spread last, so it overrides the stored preference. For another room, or without content,
    // the value is false or null, and spreading that adds nothing.
    const keptRace = isSameRoom && state.selectedContent && { campaignRaceMode };
    lobby.rules.setRulePreferences({ ...bridge.rulePreferences(), ...keptRace });
    lobby.quick.reload();
    lobby.refreshLanguage();
    state.authRequired = false;
    void lobby.session.syncSession(true);
    lobby.list.search();
    lobby.focus.focusControl(state.screen?.input);
    return true;
  }

  function completePreparation(ready: boolean): boolean {
    // A result that arrives after the lobby was closed finds the preparation at 'none' and is
    // ignored, so it can't open the lobby again.
    if (state.preparation !== 'waiting' || !state.screen) return false;
    if (ready && lobby.session.authenticated()) return open({ mode: preparationMode });
    state.preparation = 'failed';
    renderPreparation();
    // Follows the drawing, because a button that is still hidden can't take the focus.
    lobby.focus.focusControl(part(state.screen.root, RETRY));
    return false;
  }

  // Shared by close and release. It works without a mounted screen too, and leaves the removal of
  // the screen to the caller.
  function putAway(): void {
    setOpen(false);
    state.preparation = 'none';
    renderPreparation();
    lobby.popover.close();
    lobby.exit.close(false);
    lobby.email.reset();
    lobby.toast.clear();
    lobby.focus.stopScrolling();
    lobby.focus.focusControl(null);
    lobby.statuses.cancel();
    lobby.list.reset();
  }

  function close({ startingGame = false } = {}): void {
    const { screen } = state;
    if (!state.open || !screen) return;
    putAway();
    for (const area of [screen.list, screen.roomSlots, screen.message]) area.replaceChildren();
    lobby.draft.retainSelectedProfiles(state.cache);
    const focused = elementOf(environment.document.activeElement);
    // The screen stays in the page while it fades, and a focused field would go on taking keys.
    if (screen.root.contains(focused)) focused?.blur();
    // Before the callbacks: one of them may open the lobby again.
    detach = environment.startTimeout(releaseView, DETACH_MS);
    bridge.onClose();
    // The way back is kept here, since the player is going into a match and not back.
    if (startingGame) return;
    bridge.onBack();
    const goBack = returnToContent;
    // Cleared before the call, so that a callback that opens the lobby again can set a new one
    // without losing it.
    returnToContent = null;
    goBack?.();
  }

  return {
    show,
    open,
    close,
    completePreparation,
    renderPreparation,
    syncInert,

    openPreparing({ mode } = {}) {
      if (state.released || !lobby.user()) return false;
      lobby.setExperienceMode(mode);
      // Read back from the state, because the mode passed in may be undefined.
      preparationMode = state.experienceMode;
      show();
      beginPreparation();
      lobby.refreshLanguage();
      lobby.focus.focusControl(state.screen?.back);
      return true;
    },

    setPreparationFailureReason(reason) {
      // Has to come before completePreparation, which ends the waiting. The reason only picks the
      // text of the failure, and a new attempt resets it.
      if (state.preparation === 'waiting') steamRefused = reason === 'steam';
    },

    async retryPreparation() {
      if (!state.screen) return;
      beginPreparation();
      // The lobby may close during the wait; completePreparation checks for that before it changes
      // anything.
      completePreparation(await lobby.session.authenticate(part(state.screen.root, RETRY)));
    },

    // Removes the screen at once, without the fade and without the callbacks of close. Putting it
    // away first also cancels a removal that is still pending.
    release() {
      putAway();
      releaseView();
    },
  };
}
