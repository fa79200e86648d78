import { findStartScreen } from './child-screens';
import { MAIN_MENU_MARKUP } from './main-menu-markup';

interface MountedMenu {
  root: HTMLElement;
  /** Everything that was added to the root. */
  nodes: readonly ChildNode[];
}

const mounted = new WeakMap<Document, MountedMenu>();

/** Where a picture is missing, the bare stone shows. */
function followLoading(icon: HTMLImageElement): void {
  icon.addEventListener('error', () => icon.classList.add('is-missing'));
  icon.addEventListener('load', () => icon.classList.remove('is-missing'));
}

/** Puts the main menu into the page's start screen, behind what it already holds, and answers that screen. */
export function mountMainMenuView(document: Document): HTMLElement {
  const root = findStartScreen(document);
  if (!root) throw new Error('Main menu root missing');
  if (mounted.get(document)?.root === root) return root;
  const template = document.createElement('template');
  template.innerHTML = MAIN_MENU_MARKUP;
  for (const icon of template.content.querySelectorAll<HTMLImageElement>('.sim-icon')) followLoading(icon);
  const nodes = [...template.content.childNodes];
  root.append(...nodes);
  mounted.set(document, { root, nodes });
  root.dataset.mounted = 'true';
  return root;
}

export function releaseMainMenuView(document: Document): void {
  const menu = mounted.get(document);
  if (!menu) return;
  const avatar = menu.root.querySelector<HTMLImageElement>('#user-chip-avatar');
  if (avatar) {
    avatar.onerror = null;
    avatar.removeAttribute('src');
  }
  for (const node of menu.nodes) node.remove();
  delete menu.root.dataset.mounted;
  mounted.delete(document);
}
