/** The selected action of an open page: one of its left column, or a practice button of its list. */
import type { NavigationScroll } from '../../runtime/navigation-scroll';
import type { CommunityDetailState } from '../catalog-types';

const PRACTICE = '.online-level-practice';

export interface DetailNavigationDeps {
  document: Document;
  scroll: NavigationScroll;
  isDisplayed(element: Element): boolean;
  getDetailState(): CommunityDetailState | null;
  playAdvance(): void;
  playConfirm(): void;
}

export interface DetailNavigation {
  index: number;
  /** Follows the focus, and marks the action and its row. */
  sync(): void;
  /** By an arrow key. */
  move(key: string): void;
  press(): void;
}

const isPractice = (action: Element): boolean => action.matches(PRACTICE);

function neighbour(actions: HTMLElement[], current: HTMLElement, key: string): HTMLElement | undefined {
  // Gives undefined when the page has no practice button, and move then leaves everything as it
  // is.
  if (key === 'ArrowRight' && !isPractice(current)) return actions.find(isPractice);
  if (key === 'ArrowLeft' && isPractice(current)) return actions[0];
  // Up and down stay within the group of the current action and stop at its ends. Left and right
  // do the same where they do not change groups.
  const group = actions.filter((action) => isPractice(action) === isPractice(current));
  const step = key === 'ArrowUp' || key === 'ArrowLeft' ? -1 : 1;
  return group[group.indexOf(current) + step] ?? current;
}

export function createDetailNavigation(deps: DetailNavigationDeps): DetailNavigation {
  const { document, scroll, getDetailState } = deps;
  const inBody = (selector: string) => [
    ...(document.getElementById('online-body')?.querySelectorAll<HTMLElement>(selector) ?? []),
  ];

  function detailActions(): HTMLElement[] {
    if (!getDetailState()) return [];
    const all = inBody(`.online-detail-actions button, ${PRACTICE}`);
    return all.filter((action) => !action.hasAttribute('disabled') && deps.isDisplayed(action));
  }

  /** Tab has left the page's actions for the way back. */
  const isOnBack = () => document.querySelector('#btn-online-volver:focus-visible') !== null;

  // Returns the selected action even while the way back has the focus and no mark is shown, so
  // move can return to it.
  function sync(): HTMLElement | undefined {
    const actions = detailActions();
    if (!actions.length) return;
    const focused = actions.indexOf(document.activeElement as HTMLElement);
    // The focus decides where it can. Otherwise the old index is kept within range, as actions may
    // have gone: index 5 among 3 actions becomes 2.
    navigation.index = focused < 0 ? Math.max(0, Math.min(navigation.index, actions.length - 1)) : focused;
    const selected = actions[navigation.index];
    const shown = isOnBack() ? undefined : selected;
    // Also from an action that has been disabled since.
    for (const marked of inBody('button.kb-selected'))
      marked.classList.toggle('kb-selected', marked === shown);
    shown?.classList.add('kb-selected');
    for (const row of inBody('.online-level-row'))
      row.classList.toggle('is-practice-selected', row.contains(shown ?? null));
    return selected;
  }

  const navigation: DetailNavigation = {
    index: 0,
    sync,
    move(key) {
      const state = getDetailState();
      const actions = detailActions();
      const current = sync();
      // From the way back, an arrow first returns to the selected action instead of stepping past
      // it.
      const target = current && (isOnBack() ? current : neighbour(actions, current, key));
      if (!state || !target) return;
      navigation.index = actions.indexOf(target);
      target.focus({ preventScroll: true });
      if (isPractice(target)) {
        // Keeps the chosen level in the page's state, taken from the button's data attribute.
        state.selectedLevel = Number(target.dataset.practiceLevel);
        scroll.to(target.closest('.online-level-row'), target.closest<HTMLElement>('.online-level-list'), {
          center: true,
          // Ties the scrolling to this page's state object; another page, or none, makes it
          // outdated.
          isCurrent: () => getDetailState() === state,
        });
      } else scroll.stop();
      // The first sync ran before the focus moved, so the marks are set again for the target.
      sync();
      if (target !== current) deps.playAdvance();
    },
    press() {
      // Picks the action anew, since the one at the old index may have been disabled or hidden;
      // with no action left, neither sound nor click follows.
      const action = sync();
      if (!action) return;
      deps.playConfirm();
      action.click();
    },
  };
  return navigation;
}
