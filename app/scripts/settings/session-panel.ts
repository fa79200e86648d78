/*
 * Draws the session row of the settings from what its deps report at that moment. Each update()
 * looks the elements up by id, works out whether the player is signed in and whether the name is
 * being edited, and derives the texts, tooltips and hidden buttons from those two facts. No state
 * is kept in variables between calls, so update() has to run again after a change of player, name
 * or language. It also disables the online rows of the same screen for a player who isn't signed
 * in.
 */
import type { PlayerRecord } from '../auth/identity-types';

export interface SessionPanelDeps {
  document: Document;
  translate(key: string): string;
  getGoogleUser(): PlayerRecord | null;
  isCredentialUsable(): boolean;
  /** A Steam player can't sign out. */
  isSteamSessionActive(): boolean;
  currentPublicName(): string;
  isPublicNameEditing(): boolean;
  /** Empty without a picture. */
  currentAvatarUrl(): string;
}

/** Shows in the settings screen who plays, and what they can do about it. */
export interface SettingsSessionPanel {
  update(): void;
}

const BARS =
  '<svg viewBox="0 0 24 24" aria-hidden="true"><path d="M5 20v-7M12 20V4M19 20V9" stroke-width="4"/></svg>';

const PART_IDS = {
  label: 'settings-session-label',
  user: 'settings-session-user',
  initials: 'settings-session-initials',
  name: 'settings-session-name',
  edit: 'settings-public-name-info',
  session: 'settings-session-btn',
  signOut: 'settings-signout-btn',
  confirm: 'settings-public-name-confirm',
  cancel: 'settings-public-name-cancel',
} as const;

type Parts = Record<keyof typeof PART_IDS, HTMLElement>;

export function createSettingsSessionPanel(deps: SessionPanelDeps): SettingsSessionPanel {
  const { document, translate } = deps;

  function findParts(): Parts | null {
    const parts = Object.entries(PART_IDS).map(([name, id]) => [name, document.getElementById(id)]);
    // All or nothing: one missing id gives null, and update() then changes nothing at all. The
    // avatar isn't in the list because the panel can do without it.
    return parts.every(([, element]) => element) ? Object.fromEntries(parts) : null;
  }

  function label(element: HTMLElement, key: string, tooltipKey = ''): void {
    element.setAttribute('aria-label', translate(key));
    // Without a tooltip key the old tooltip has to go: the session button has one while signed in
    // and none when it says connect.
    if (tooltipKey) element.dataset.tooltip = translate(tooltipKey);
    else delete element.dataset.tooltip;
  }

  function updateOnlineOptions(isSignedIn: boolean): void {
    const buttons = document.querySelectorAll<HTMLButtonElement>(
      '.settings-row-visibility button, .settings-row-invitations button',
    );
    for (const button of buttons) {
      button.disabled = !isSignedIn;
      // The button's own key stays in `data-i18n-tooltip`, so signing in brings back the tooltip
      // that the hint to connect had replaced.
      const key = isSignedIn ? button.dataset.i18nTooltip : 'settings.connectForOnline';
      if (key) button.dataset.tooltip = translate(key);
      else delete button.dataset.tooltip;
    }
  }

  function updateSessionButton(button: HTMLElement, isSignedIn: boolean): void {
    // Its text isn't the page's to translate while it shows a picture.
    button.toggleAttribute('data-i18n', false);
    if (isSignedIn) {
      label(button, 'settings.statsTitle', 'settings.statsTitle');
      button.innerHTML = BARS;
    } else {
      label(button, 'settings.connect');
      button.textContent = translate('settings.connect');
    }
  }

  function updateAvatar(initials: HTMLElement, url: string): void {
    const avatar = document.getElementById(`settings-session-avatar`) as HTMLImageElement | null;
    const show = (isShown: boolean) => {
      if (avatar) avatar.hidden = !isShown;
      // The initials give way only to a picture element that exists; without one they stay.
      initials.hidden = isShown && avatar !== null;
    };
    show(url !== '');
    if (!avatar) return;
    // A property, not a listener, so that repeated updates replace the handler instead of piling
    // up. It is set before `src`, ready for a load that fails.
    avatar.onerror = () => show(false);
    // The attribute is compared because the `src` property returns the resolved address. An
    // unchanged picture isn't loaded again at each update.
    if (!url) avatar.removeAttribute('src');
    else if (avatar.getAttribute('src') !== url) avatar.src = url;
    // A picture that has failed before won't fail again by itself.
    else if (avatar.complete && avatar.naturalWidth === 0) show(false);
  }

  return {
    update() {
      const parts = findParts();
      if (!parts) return;
      const isSignedIn = Boolean(deps.getGoogleUser() && deps.isCredentialUsable());
      // Editing counts only while signed in, so a credential that lapses midway also takes away
      // the confirm and cancel buttons.
      const isEditing = isSignedIn && deps.isPublicNameEditing();
      updateOnlineOptions(isSignedIn);

      parts.session.classList.toggle('signed-in', isSignedIn);
      parts.user.parentElement?.classList.toggle('signed-in', isSignedIn);
      const title = isSignedIn ? 'settings.activeSession' : 'settings.session';
      parts.label.dataset.i18n = title;
      parts.label.textContent = translate(title);

      label(parts.edit, 'settings.editPublicName', 'settings.publicNameHint');
      label(parts.confirm, 'settings.savePublicName');
      label(parts.cancel, 'settings.cancelPublicName');
      label(parts.signOut, 'auth.signOut', 'auth.signOut');
      // Signed out, only the session button shows; signed in, edit and sign-out join it, the
      // latter not for Steam; while editing, only confirm and cancel remain.
      parts.edit.hidden = !isSignedIn || isEditing;
      parts.session.hidden = isEditing;
      parts.signOut.hidden = !isSignedIn || isEditing || deps.isSteamSessionActive();
      parts.confirm.hidden = !isEditing;
      parts.cancel.hidden = !isEditing;
      updateSessionButton(parts.session, isSignedIn);

      parts.user.hidden = false;
      const name = isSignedIn ? deps.currentPublicName() : translate('community.anonymous');
      // During editing this element is the input field, and writing to it would overwrite what the
      // player types.
      if (!isEditing) parts.name.textContent = name;
      // Spreading splits by code point, so a first character made of two UTF-16 units stays whole.
      // A blank name gives '?'.
      parts.initials.textContent = ([...name.trim()][0] ?? '?').toUpperCase();
      updateAvatar(parts.initials, isSignedIn ? deps.currentAvatarUrl() : '');
    },
  };
}
