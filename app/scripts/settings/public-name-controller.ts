/*
 * Lets a signed-in player change the public name in place, and tells other code which name to
 * show. begin turns the name on the page into an editable field, save checks and sends it, and
 * finish, reached by way of save or cancel, turns the field back. A rejected name or a failed
 * request leaves the edit open with an error. The methods share isEditing and generation: a save
 * notes the generation at its start and ignores its answer if that edit is over.
 */
import type { AuthenticatedBackendClient } from '../auth/authenticated-backend-client';
import type { PlayerRecord, SteamPlayer } from '../auth/identity-types';
import type { ProfileState } from '../auth/profile-state';
import type { OnlineWorldRun } from '../game/stage/world-run-content';
import { isRecord } from '../rules/is-record';
import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';

export interface PublicNameControllerDeps extends Pick<RuntimeEnvironment, 'document' | 'window'> {
  translate(key: string): string;
  isGoogleCredentialUsable(): boolean;
  getGoogleUser(): PlayerRecord | null;
  getSteamUser(): SteamPlayer | null;
  getProfileState(): ProfileState | null;
  /** Takes over the player's profile as the backend has it. */
  adoptProfile(state: ProfileState, sub: string): void;
  /** The world of the community or the editor that is being played. */
  getOnlineWorld(): OnlineWorldRun | null;
  editorFetch: AuthenticatedBackendClient['request'];
  editorApi: string;
  profilePictureUrl(): string;
  playSelectionSound(): void;
  /** Marks the selected control of the settings screen anew. */
  syncKeyboardFocus(): void;
  updateSessionPanel(): void;
}

/** The name under which others see the player, and its editing in the settings screen. */
export interface PublicNameController {
  begin(): void;
  save(): Promise<void>;
  /** Puts the former name back; an answer that is still to come counts no more. */
  cancel(): void;
  /** Keeps what is typed on one line and short enough. */
  bindInput(section: HTMLElement): void;
  /** The name in the profile; empty without one. */
  profileName(): string;
  /** Never empty. */
  currentName(): string;
  isEditing(): boolean;
}

const SHORTEST_NAME = 3;
const LONGEST_NAME = 24;
const UNAUTHORIZED = 401;
const EDITING_MARK = 'is-editing-name';

const normalized = (name: unknown): string =>
  String(name ?? '')
    .replace(/\s+/g, ' ')
    .trim();

export function createPublicNameController(deps: PublicNameControllerDeps): PublicNameController {
  const { document, window, translate } = deps;
  let isEditing = false;
  let nameBefore = '';
  /** Another one for each edit: a save belongs to the one in which it started. */
  let generation = 0;
  let inputListeners: AbortController | null = null;

  const find = (id: string) => document.getElementById(id);
  // Empty while there is no usable credential or no user, which keeps both begin and save from
  // doing anything.
  const signedInSub = () => (deps.isGoogleCredentialUsable() && deps.getGoogleUser()?.sub) || '';

  function profileName(): string {
    const profile = deps.getProfileState()?.profile;
    // A publicName of blanks alone is normalized to nothing, so the profile's other name takes its
    // place.
    return normalized(profile?.publicName) || normalized(profile?.name);
  }

  function currentName(): string {
    const user = deps.getGoogleUser();
    return (
      profileName() ||
      normalized(deps.getSteamUser()?.name) ||
      normalized(user?.name) ||
      normalized(user?.email) ||
      translate('community.anonymous')
    );
  }

  function show(id: string, isShown: boolean): void {
    const element = find(id);
    if (element) element.hidden = !isShown;
  }

  function showError(key: string): void {
    const error = find('settings-public-name-error');
    if (error) error.textContent = key && translate(key);
  }

  function setButtonsEnabled(enabled: boolean): void {
    for (const id of ['settings-public-name-confirm', 'settings-public-name-cancel']) {
      const button = find(id) as HTMLButtonElement | null;
      if (button) button.disabled = !enabled;
    }
  }

  /** The line is as wide as the two buttons of the hints below it. */
  function sizeLine(user: HTMLElement): void {
    const [first, last] = ['tips-btn-on', 'tips-btn-off'].map((id) => find(id)?.getBoundingClientRect());
    const scale = user.getBoundingClientRect().width / user.offsetWidth;
    const width = first && last ? Math.round((last.right - first.left) / scale) : 0;
    if (Number.isFinite(width) && width > 0) user.style.setProperty('--public-name-width', `${width}px`);
  }

  function placeCursorAtEnd(field: HTMLElement): void {
    const range = document.createRange();
    range.selectNodeContents(field);
    range.collapse(false);
    const selection = window.getSelection();
    selection?.removeAllRanges();
    selection?.addRange(range);
  }

  const onNextFrame = (act: () => void): void => {
    // An edit that begins or is cancelled before the frame comes raises generation, and the
    // callback of the earlier one is dropped.
    const started = generation;
    window.requestAnimationFrame(() => {
      if (started === generation) act();
    });
  };

  function begin(): void {
    const user = find('settings-session-user');
    const field = find('settings-session-name');
    const parts = ['settings-session-btn', 'settings-public-name-confirm', 'settings-public-name-cancel'];
    // The parts are looked up before anything changes, so that an edit doesn't start without its
    // confirm and cancel buttons.
    if (!signedInSub() || isEditing || !user || !field || !parts.every(find)) return;
    deps.playSelectionSound();
    generation += 1;
    isEditing = true;
    nameBefore = currentName();
    showError('');
    sizeLine(user);
    user.classList.add(EDITING_MARK);
    field.textContent = nameBefore;
    field.setAttribute('contenteditable', 'plaintext-only');
    field.setAttribute('role', 'textbox');
    field.setAttribute('aria-label', translate('settings.publicName'));
    field.spellcheck = false;
    for (const id of ['settings-public-name-info', 'settings-session-btn', 'settings-signout-btn']) {
      show(id, false);
    }
    show('settings-public-name-confirm', true);
    show('settings-public-name-cancel', true);
    onNextFrame(() => {
      field.focus({ preventScroll: true });
      placeCursorAtEnd(field);
      deps.syncKeyboardFocus();
    });
  }

  // Undoes what begin did to the field. After a save it shows currentName, so the new profile must
  // have been adopted by then; with restore it shows the name from before the edit. It leaves
  // generation alone, as cancel raises that itself.
  function finish({ restore = false } = {}): void {
    isEditing = false;
    find('settings-session-user')?.classList.remove(EDITING_MARK);
    const field = find('settings-session-name');
    if (field) {
      for (const name of ['contenteditable', 'role', 'aria-label', 'spellcheck']) field.removeAttribute(name);
      field.blur();
      field.textContent = restore ? nameBefore : currentName();
    }
    show('settings-session-btn', true);
    show('settings-public-name-confirm', false);
    show('settings-public-name-cancel', false);
    setButtonsEnabled(true);
    showError('');
    deps.updateSessionPanel();
    onNextFrame(() => {
      // The edit may have ended because the whole screen closes.
      if (!find('start-screen')?.classList.contains('settings-open')) return;
      deps.syncKeyboardFocus();
      find('settings-public-name-info')?.focus({ preventScroll: true });
    });
  }

  function refuse(key: string): void {
    showError(key);
    find('settings-session-name')?.focus({ preventScroll: true });
  }

  /** The profile with the new name in it; nothing when the backend has refused it. */
  async function send(publicName: string): Promise<ProfileState | null> {
    const user = deps.getGoogleUser();
    const steam = deps.getSteamUser();
    // Built once, so a second attempt sends the same data. A Steam player takes precedence over
    // the account, and then the account's email stays out.
    const body = JSON.stringify({
      name: (steam ?? user)?.name ?? '',
      email: steam ? '' : (user?.email ?? ''),
      picture: deps.profilePictureUrl(),
      countryCode: (steam ? steam.country : user?.countryCode) ?? '',
      publicName,
    });
    const put = (authInteractive: boolean) =>
      deps.editorFetch(`${deps.editorApi}/user/profile`, {
        method: 'PUT',
        headers: { 'Content-Type': 'application/json' },
        authInteractive,
        // The name is for this player, whoever signs in meanwhile.
        sendWhile: () => deps.getGoogleUser()?.sub === user?.sub,
        body,
      });
    // The first attempt may not ask the player to sign in; a 401 leads to a second one that may.
    // Another 401 after that counts as a refusal.
    let response = await put(false);
    if (response.status === UNAUTHORIZED) response = await put(true);
    const answer: unknown = await response.json().catch(() => null);
    // An answer counts only if the status is ok and it has a state with a profile in it. A body
    // that isn't JSON has become null above and ends up as a refusal, too.
    const state = response.ok && isRecord(answer) && isRecord(answer.state) ? answer.state : null;
    return state && isRecord(state.profile) ? state : null;
  }

  function takeProfile(state: ProfileState, sub: string, name: string): void {
    deps.adoptProfile(state, sub);
    const world = deps.getOnlineWorld();
    // The run carries its creator's name itself, which changes only if the first world in it
    // belongs to this player.
    if (world?.data?.worlds[0]?.userId === sub) world.creatorName = name;
  }

  async function save(): Promise<void> {
    const sub = signedInSub();
    if (!sub || !isEditing) return;
    deps.playSelectionSound();
    const started = generation;
    const user = find('settings-session-user');
    const isSamePlayer = () => deps.getGoogleUser()?.sub === sub;
    const isCurrent = () => isEditing && generation === started && Boolean(user?.isConnected);

    const name = normalized(find('settings-session-name')?.textContent);
    // Spreading counts code points, so an emoji made of a surrogate pair is one character, not
    // two.
    const { length } = [...name];
    if (length < SHORTEST_NAME || length > LONGEST_NAME) {
      refuse('settings.publicNameInvalid');
      return;
    }
    showError('');
    setButtonsEnabled(false);
    const state = await send(name).catch(() => null);
    // The order matters. An answer for an ended edit must touch nothing, not even the buttons, as
    // a new edit may be using them. Then a change of player ends the edit without an error,
    // whatever the answer was.
    if (!isCurrent()) return;
    if (!isSamePlayer()) {
      finish();
      return;
    }
    if (!state) {
      setButtonsEnabled(true);
      refuse('settings.publicNameSaveError');
      return;
    }
    takeProfile(state, sub, name);
    finish();
  }

  function keepShort(field: HTMLElement): void {
    const typed = field.textContent ?? '';
    // Cuts by code points, so no surrogate pair is split. A run of line breaks becomes one blank:
    // 'Ann', two breaks and 'B' give 'Ann B'. Other blanks stay until save normalizes the name.
    const text = [...typed.replace(/[\r\n\u2028\u2029]+/g, ' ')].slice(0, LONGEST_NAME).join('');
    // Writing the text back would move the cursor, so an acceptable text is left alone.
    if (text === typed) return;
    field.textContent = text;
    placeCursorAtEnd(field);
  }

  return {
    begin,
    save,
    cancel() {
      if (!isEditing) return;
      // Raised before finish, whose frame callback notes the number: raised afterwards, it would
      // drop that callback along with the pending save.
      generation += 1;
      finish({ restore: true });
    },

    bindInput(section) {
      // Takes away the listeners of an earlier call, so that binding the same field again doesn't
      // handle its events twice.
      inputListeners?.abort();
      inputListeners = new AbortController();
      const { signal } = inputListeners;
      const field = section.querySelector<HTMLElement>('#settings-session-name');
      if (!field) return;
      const onChange = (event: Event) => {
        if (!isEditing) return;
        showError('');
        // A word that is still being composed must not be touched.
        if (!(event as InputEvent).isComposing) keepShort(field);
      };
      field.addEventListener('input', onChange, { signal });
      // Input events during a composition don't shorten the text, so its end has to.
      field.addEventListener('compositionend', onChange, { signal });
    },

    profileName,
    currentName,
    isEditing: () => isEditing,
  };
}
