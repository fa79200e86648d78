/*
 * Writes the player's chip and the start footer into elements that the page already holds. One
 * render call reads an identity, decides once whether the player counts as signed in, and sets
 * classes, name and picture from that. Nothing is kept between calls except on the elements
 * themselves, so a render has to undo what an earlier one left there, the picture's error handler
 * included.
 */
import type { PlayerRecord, SteamPlayer } from '../auth/identity-types';

/** Whom the chip shows. */
export interface UserChipIdentity {
  /** The signed-in player; despite its name also one of Steam. */
  googleUser: PlayerRecord | null;
  /**
   * Lends its name to the chip, but doesn't by itself make the player signed in.
   */
  steamUser: SteamPlayer | null;
  credentialUsable: boolean;
  /** Empty when there is no picture. */
  avatarUrl: string;
  steamSessionActive: boolean;
}

export interface UserChipViewDeps {
  document: Pick<Document, 'getElementById'>;
  translate(key: string): string;
  setMenuItemVisible(item: HTMLElement | null, isVisible: boolean): void;
}

export interface UserChipView {
  /** True for a signed-in player; null when the menu isn't mounted: then nothing is written. */
  render(identity: UserChipIdentity): boolean | null;
}

const FOOTER_KEY = 'start.editorLogin';

/**
 * "Ann Lee" gives "Ann". A Steam player without a name falls back to the e-mail of googleUser, not
 * to that one's name.
 */
function firstNameOf({ googleUser, steamUser }: UserChipIdentity): string {
  const name = (steamUser ?? googleUser)?.name?.trim();
  return name?.split(/\s/)[0] || googleUser?.email || '';
}

export function createUserChipView(deps: UserChipViewDeps): UserChipView {
  const { document, translate } = deps;

  function writeFooter(isSignedIn: boolean): void {
    const footer = document.getElementById('start-footer');
    if (!footer) return;
    footer.dataset.i18n = FOOTER_KEY;
    footer.textContent = translate(FOOTER_KEY);
    footer.classList.toggle('hidden', isSignedIn);
  }

  return {
    render(identity) {
      const chip = document.getElementById('user-chip');
      if (!chip) return null;
      const name = document.getElementById('user-chip-name')!;
      const initials = document.getElementById('user-chip-initials')!;
      const avatar = document.getElementById('user-chip-avatar') as HTMLImageElement;

      function showInitials(text: string): void {
        // A picture set earlier that fails late would otherwise write its old initial over this
        // text.
        avatar.onerror = null;
        avatar.style.display = 'none';
        initials.textContent = text;
        initials.style.display = '';
      }

      const isSignedIn = identity.googleUser !== null && identity.credentialUsable;
      deps.setMenuItemVisible(document.getElementById('btn-level-editor'), true);
      writeFooter(isSignedIn);
      chip.classList.toggle('login-mode', !isSignedIn);
      // During a Steam session a signed-in player's chip gets neither class.
      chip.classList.toggle('visible', isSignedIn && !identity.steamSessionActive);

      if (!isSignedIn) {
        name.textContent = translate('auth.signIn');
        showInitials('→');
        return false;
      }

      const firstName = firstNameOf(identity);
      // Destructuring takes a whole character, so one of two code units isn't cut in half. An
      // empty name gives an empty initial.
      const [initial = ''] = firstName.toUpperCase();
      name.textContent = firstName;
      if (!identity.avatarUrl) {
        showInitials(initial);
        return true;
      }
      avatar.onerror = () => showInitials(initial);
      avatar.src = identity.avatarUrl;
      avatar.style.display = '';
      initials.style.display = 'none';
      return true;
    },
  };
}
