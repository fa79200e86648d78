/** What the notice's views are put together from. */
import { formatElo } from '../../../rules/versus/elo-format';
import { normalizeVersusRules } from '../../../rules/versus/versus-rules';
import type { Challenge, ChallengeGameMode, PlayerCard } from '../../../rules/wire/challenge';
import { node } from '../../../runtime/node';
import { lineIcon } from '../challenge-icons';
import type { ChallengeContext } from '../challenge-state';
import { formatCount } from '../challenge-text';
import { renderChallengeRuleSummary } from '../rule-summary';

export type NoticeView =
  | 'launching'
  | 'preparing'
  | 'selecting'
  | 'room'
  | 'invitation'
  | 'outgoing'
  | 'message'
  | 'friend'
  | 'friend-mode'
  | 'none';

export const isFriendView = (view: NoticeView): boolean => view === 'friend' || view === 'friend-mode';

type Person = Pick<PlayerCard, 'name' | 'avatar' | 'elo'>;
/**
 * The empty values let a caller write `condition && element` in the list of children.
 */
type Child = Node | string | false | null | undefined;

export interface NoticeParts {
  text(className: string, text: string): HTMLElement;
  box(className: string, ...children: Child[]): HTMLElement;
  /** A line that is read out when it changes. */
  status(text: string): HTMLElement;
  button(action: string, label: string, disabled?: boolean): HTMLButtonElement;
  iconButton(
    action: string,
    label: string,
    icon: string,
    options?: { key?: string; disabled?: boolean },
  ): HTMLButtonElement;
  icon(outline: string): SVGElement;
  picture(className: string, source: string): HTMLImageElement;
  modeIcon(mode: ChallengeGameMode): HTMLElement;
  avatar(person: Person): HTMLElement;
  identity(person: Person, options: { line?: string; rated: boolean }): HTMLElement;
  rules(challenge: Challenge, compact: boolean): HTMLElement;
  content(challenge: Challenge): HTMLElement | null;
}

export function createNoticeParts(context: ChallengeContext): NoticeParts {
  const { bridge, t } = context;
  const { environment } = bridge;
  const { document } = environment;

  const text = (className: string, words: string) => node(document, 'div', className, words);
  const icon = (outline: string) => lineIcon(document, outline);

  function box(className: string, ...children: Child[]): HTMLElement {
    const element = node(document, 'div', className);
    // Skips false, null, undefined and an empty string. Other strings are appended as text nodes,
    // so markup in a player's name stays plain text.
    for (const child of children) if (child) element.append(child);
    return element;
  }

  function button(action: string, label: string, disabled = false): HTMLButtonElement {
    const element = node(document, 'button', 'challenge-button', label);
    // A button's default type is submit, which would send a surrounding form.
    element.type = 'button';
    // The keyboard, the controller and the focus find a button by this name. Renaming an action
    // here or at a caller means renaming it in `notice-input.ts` and `notice-focus.ts` too.
    element.dataset.action = action;
    element.disabled = disabled;
    return element;
  }

  function picture(className: string, source: string): HTMLImageElement {
    const image = node(document, 'img', className);
    // An empty alternative text marks the picture as decoration, which screen readers pass over.
    // What it shows has to be said by a text beside it.
    image.alt = '';
    image.draggable = false;
    // The server that holds the picture isn't told which page asked for it.
    image.referrerPolicy = 'no-referrer';
    // Registered before `src` starts the loading. A picture that fails takes itself out, and the
    // box around it stays with its other children.
    image.addEventListener('error', () => image.remove());
    image.src = source;
    return image;
  }

  return {
    text,
    box,
    button,
    icon,
    picture,
    status(words) {
      const line = text('challenge-status', words);
      // This role makes the line a polite live region: a screen reader reads a change when it is
      // next idle, without interrupting.
      line.setAttribute('role', 'status');
      return line;
    },
    iconButton(action, label, outline, { key, disabled } = {}) {
      // The button gets no visible label, so its name goes into the tooltip and the aria label.
      // `disabled` may be undefined here, and the default of `button` then makes it false.
      const element = button(action, '', disabled);
      element.classList.add('is-round');
      element.title = label;
      element.setAttribute('aria-label', label);
      if (key) element.setAttribute('aria-keyshortcuts', key);
      element.append(icon(outline));
      return element;
    },
    // Any mode other than co-op gets the versus picture.
    modeIcon: (mode) =>
      picture('challenge-mode-icon', `assets/mainmenu/play_${mode === 'coop' ? 'coop' : 'versus'}.png`),
    // The picture lies over the initial, and goes when it can't be loaded.
    avatar: ({ name, avatar }) =>
      box('challenge-avatar', [...(name || '?')][0], avatar && picture('', avatar)),
    // `line` and the rating are optional: what is undefined or false is dropped by `box`. The
    // rating is written in the player's language.
    identity: ({ name, elo }, { line, rated }) =>
      box(
        'challenge-identity',
        text('challenge-name', name),
        line && text('challenge-line', line),
        rated && text('challenge-elo', `ELO ${formatElo(elo, bridge.language())}`),
      ),
    // The summary compares the rules with what it stored in `ruleVisuals` at the drawing before.
    // That map therefore has to come from the account and outlive the single drawing; a new one
    // each time would never light a badge.
    rules: (challenge, compact) =>
      renderChallengeRuleSummary({
        environment,
        challenge,
        compact,
        t,
        language: () => bridge.language(),
        // Formats the normalized figure, the same one that the summary compares to find a change,
        // so text and highlight go together.
        formatXP: ({ rules }) => formatCount(normalizeVersusRules(rules).xpPerUpgrade, bridge.language()),
        competitiveLevel: context.competitiveLevel,
        ruleVisuals: context.account().ruleVisuals,
        // The handler is looked up when it is called, and a bridge without one is passed over.
        onRulesUpdated: () => bridge.onRulesUpdated?.(),
      }),
    // Null when the challenge has no content. `box` skips it, and the room view chooses the style
    // of its title by it.
    content: ({ content }) => (content ? bridge.contentSummary(content) : null),
  };
}
