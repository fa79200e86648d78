/*
 * Builds the banner about friends who are online and returns its elements with a write function
 * that fills them. The elements are created once, and each write replaces their text, icons and
 * state from the given content. One name turns the two mode buttons into invitations; any other
 * number makes them lead to the mode. Clicks and visibility are left to the caller.
 */
import '../../../styles/versus/friends-banner.css';
import type { ChallengeGameMode } from '../../rules/wire/challenge';
import { node } from '../../runtime/node';
import { lineIcon, REPLY_ICONS } from '../challenges/challenge-icons';
import { fillText, textLanguage } from '../challenges/challenge-text';
import { BANNER_TEXTS } from './banner-texts';

const PEOPLE =
  'M9 11a3.5 3.5 0 1 0 0-7 3.5 3.5 0 0 0 0 7zM2.5 20v-1a5 5 0 0 1 5-5h3a5 5 0 0 1 5 5v1M16 4.3a3.5 3.5 0 0 1 0 6.4M18.5 14.4a5 5 0 0 1 3 4.6v1';
const PLUS = 'M12 5v14M5 12h14';
const CHEVRON = 'm9 5 7 7-7 7';

export interface BannerContent {
  language: string;
  names: string[];
  /** Why the only friend can't be invited; null when nothing is in the way. */
  blockedHint: string | null;
}

export interface BannerView {
  element: HTMLElement;
  actions: Record<ChallengeGameMode, HTMLButtonElement>;
  dismiss: HTMLButtonElement;
  write(content: BannerContent): void;
}

export function createBannerView(document: Document): BannerView {
  function button(className: string, action: string): HTMLButtonElement {
    const element = node(document, 'button', className);
    // A button's default type would submit a surrounding form.
    element.type = 'button';
    element.dataset.action = action;
    return element;
  }

  const icon = node(document, 'span', 'online-friends-icon');
  icon.append(lineIcon(document, PEOPLE));
  const status = node(document, 'p', 'online-friends-status');
  status.setAttribute('role', 'status');
  status.setAttribute('aria-live', 'polite');
  // Has the whole sentence read out after a change, not just the part that differs.
  status.setAttribute('aria-atomic', 'true');
  const actions = {
    versus: button('online-friends-action', 'versus'),
    coop: button('online-friends-action', 'coop'),
  };
  const dismiss = button('online-friends-dismiss', 'dismiss');
  dismiss.append(lineIcon(document, REPLY_ICONS.decline));
  const element = node(document, 'aside', 'online-friends-banner');
  // Starts hidden, and write doesn't change that.
  element.hidden = true;
  element.append(icon, status, actions.versus, actions.coop, dismiss);

  function write({ language, names, blockedHint }: BannerContent): void {
    const texts = BANNER_TEXTS[textLanguage(language)];
    // An empty list takes the plural text with a count of 0.
    const single = names.length === 1;
    status.textContent = fillText(single ? texts.one : texts.many, {
      name: names[0] ?? '',
      count: names.length,
    });
    // Both choices offer the keys versus and coop, so the loop below can treat them alike.
    const labels = single ? { versus: texts.inviteVersus, coop: texts.inviteCoop } : texts;
    for (const mode of ['versus', 'coop'] as const) {
      const action = actions[mode];
      // Replaces the old label and icon, so repeated writes don't pile them up.
      action.replaceChildren(
        node(document, 'span', '', labels[mode]),
        lineIcon(document, single ? PLUS : CHEVRON),
      );
      // A hint blocks both modes and explains itself as the tooltip; null enables them and empties
      // the tooltip.
      action.disabled = blockedHint !== null;
      action.title = blockedHint ?? '';
    }
    dismiss.setAttribute('aria-label', texts.close);
  }

  return { element, actions, dismiss, write };
}
