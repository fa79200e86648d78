/*
 * Turns one error report into a card with its message, facts, optional stack trace and two action
 * buttons. The buttons hold their own state in classes and labels, and reach the clipboard and the
 * backend only through `deps`. The card never removes itself: after a successful deletion it stays
 * as it is until the owner of the list drops it.
 */
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import type { ErrorLogTexts } from './client-error-log-texts';
import type { ClientErrorReport } from './client-error-log-types';

export interface ErrorCardDeps extends Pick<RuntimeEnvironment, 'document' | 'startTimeout'> {
  texts: ErrorLogTexts;
  /** The locale for dates. */
  language: string;
  copyText(text: string): Promise<void>;
  /** Fails when the report is still there. */
  deleteReport(report: ClientErrorReport): Promise<void>;
}

const COPIED_MS = 1600;
const MISSING = '—';

const icon = (path: string): string =>
  `<svg viewBox="0 0 24 24" aria-hidden="true"><path d="${path}"/></svg>`;
const COPY_ICON = icon('M9 9h11v11H9zM15 9V4H4v11h5');
const DELETE_ICON = icon('M4 7h16M9 7V4h6v3M6 7l1 13h10l1-13M10 11v5M14 11v5');
const DONE_ICON = icon('M4 13l5 5L20 6');

function dateText(value: string | number | undefined, language: string): string {
  // Undefined, an empty string and 0 all give the dash. A value that `Date` can't parse is shown
  // as it came, so a malformed report still tells something.
  if (!value) return MISSING;
  const date = new Date(value);
  return Number.isNaN(date.getTime()) ? String(value) : date.toLocaleString(language);
}

/** One report with its buttons. What it says comes from players' games: it is text, never markup. */
export function createErrorCard(report: ClientErrorReport, deps: ErrorCardDeps): HTMLElement {
  const { document, texts } = deps;

  function createPart(tag: string, className: string, text = ''): HTMLElement {
    const part = document.createElement(tag);
    if (className) part.className = className;
    part.textContent = text;
    return part;
  }

  function createFacts(): HTMLElement {
    const facts = createPart('div', 'client-error-log-facts');
    // The unit is dropped beside a dash: 42 play seconds end in ": 42s", a missing value in ": —".
    const fact = (label: string, value: unknown, unit = '') =>
      createPart('span', 'client-error-log-chip', `${label}: ${value}${value === MISSING ? '' : unit}`);
    // Play time and score fall back only on null or undefined, so a score of 0 is shown as 0.
    facts.append(
      createPart(
        'time',
        'client-error-log-date',
        dateText(report.occurredAt || report.receivedAt, deps.language),
      ),
      fact(texts.user, report.userId || MISSING),
      fact(texts.world, report.world || MISSING),
      fact(texts.level, report.level || MISSING),
      fact(texts.play, report.playSeconds ?? MISSING, 's'),
      fact(texts.score, report.score ?? MISSING),
    );
    return facts;
  }

  function createAction(name: string, markup: string, label: string): HTMLButtonElement {
    const button = createPart('button', `client-error-log-action client-error-log-${name}`);
    // Only the fixed icon goes through `innerHTML`. The empty span has to be there before
    // `setLabel` looks for it.
    button.innerHTML = `${markup}<span></span>`;
    setLabel(button as HTMLButtonElement, label);
    return button as HTMLButtonElement;
  }

  function setLabel(button: HTMLButtonElement, label: string): void {
    button.type = 'button';
    button.title = label;
    button.setAttribute('aria-label', label);
    button.querySelector('span')!.textContent = label;
  }

  function createCopyButton(): HTMLButtonElement {
    const button = createAction('copy', COPY_ICON, texts.copy);
    const show = (isCopied: boolean): void => {
      button.classList.toggle('is-copied', isCopied);
      // This replaces the svg node itself, so it is looked up anew on each call and must not be
      // kept in a variable.
      button.querySelector('svg')!.outerHTML = isCopied ? DONE_ICON : COPY_ICON;
      setLabel(button, isCopied ? texts.copied : texts.copy);
    };
    // Numbers the copies so that only the last one's timer turns the button back. With clicks at 0
    // and 1000 ms, the timer at 1600 finds 1 against 2 and does nothing; the one at 2600 restores
    // the label.
    let copies = 0;
    button.addEventListener('click', async () => {
      try {
        await deps.copyText(report.stack || report.message || '');
      } catch {
        button.title = texts.failed;
        return;
      }
      copies += 1;
      const copy = copies;
      show(true);
      deps.startTimeout(() => copy === copies && show(false), COPIED_MS);
    });
    return button;
  }

  function createDeleteButton(): HTMLButtonElement {
    const button = createAction('delete', DELETE_ICON, report.id ? texts.delete : texts.legacy);
    // The deletion address is built from the id, so a report without one gets a disabled button
    // whose label says why.
    button.disabled = !report.id;
    button.addEventListener('click', async () => {
      // The first click only arms the button and asks for confirmation; the second one deletes. No
      // timer disarms it.
      if (!button.classList.contains('awaiting-confirm')) {
        button.classList.add('awaiting-confirm');
        setLabel(button, texts.confirmDelete);
        return;
      }
      // Disabled before the wait, so further clicks can't send a second request. After a failure
      // the button is enabled but no longer armed, and a retry takes two clicks again.
      button.disabled = true;
      try {
        await deps.deleteReport(report);
      } catch {
        button.classList.remove('awaiting-confirm');
        button.disabled = false;
        setLabel(button, texts.deleteFailed);
      }
    });
    return button;
  }

  const card = createPart('article', 'client-error-log-entry');
  card.append(createPart('h3', '', report.message || 'Error'), createFacts());
  if (report.stack) {
    card.append(
      createPart('p', 'client-error-log-stack-title', `${texts.stack}:`),
      createPart('pre', '', report.stack),
    );
  }
  const actions = createPart('div', 'client-error-log-actions');
  actions.append(createCopyButton(), createDeleteButton());
  card.append(actions);
  return card;
}
