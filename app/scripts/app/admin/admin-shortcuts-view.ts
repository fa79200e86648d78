/*
 * Puts the sheet of administrators' keys on the page and takes it off again. A WeakMap shared by
 * mounting, showing and releasing keeps one overlay for each document. Showing mounts the sheet if
 * needed and rewrites its texts, so a second call on an open sheet changes its language in place.
 * The OK button only calls onClose; removing the sheet is up to the caller, through
 * releaseAdminShortcutsView.
 */
import { node } from '../../runtime/node';
import '../../../styles/admin/admin.css';
import { ADMIN_KEYS, adminShortcutsTexts } from './admin-shortcuts-texts';

/**
 * Title and subtitle are overwritten at each showing, before the sheet opens. The ids matter:
 * showAdminShortcutsView finds the parts by them, and the dialog's aria attributes point to two of
 * them.
 */
const MARKUP = `
<div class="admin-shortcuts-card">
  <h2 id="admin-shortcuts-title">ADMIN MODE</h2>
  <p id="admin-shortcuts-subtitle">Atajos de prueba activados</p>
  <div id="admin-shortcuts-list" class="admin-shortcuts-list"></div>
  <button id="admin-shortcuts-ok" type="button">OK</button>
</div>`;

const overlays = new WeakMap<Document, HTMLElement>();

export interface AdminShortcutsView {
  overlay: HTMLElement;
  /** False when it was mounted before. */
  fresh: boolean;
}

export function mountAdminShortcutsView(document: Document): AdminShortcutsView {
  const present = overlays.get(document);
  // An overlay that was taken out of the page by other means counts as gone and is built anew.
  if (present?.isConnected) return { overlay: present, fresh: false };
  const overlay = document.createElement('div');
  overlay.id = 'admin-shortcuts-overlay';
  overlay.setAttribute('role', 'dialog');
  overlay.setAttribute('aria-modal', 'true');
  overlay.setAttribute('aria-labelledby', 'admin-shortcuts-title');
  overlay.setAttribute('aria-describedby', 'admin-shortcuts-subtitle');
  overlay.innerHTML = MARKUP;
  document.body.append(overlay);
  overlays.set(document, overlay);
  return { overlay, fresh: true };
}

export function releaseAdminShortcutsView(document: Document): void {
  // Does nothing when no sheet is mounted, so it may be called twice.
  overlays.get(document)?.remove();
  overlays.delete(document);
}

export function showAdminShortcutsView(
  document: Document,
  language: string,
  onClose: () => void,
): HTMLElement {
  const { overlay, fresh } = mountAdminShortcutsView(document);
  const part = (name: string) => overlay.querySelector<HTMLElement>(`#admin-shortcuts-${name}`)!;

  // Only once for each mounted overlay, or a second showing would make one click close twice. The
  // onClose of the first showing therefore stays in force until the sheet is released.
  if (fresh) part('ok').addEventListener('click', () => onClose());
  const { title, subtitle, keys } = adminShortcutsTexts(language);
  part('title').textContent = title;
  part('subtitle').textContent = subtitle;
  // Replaces the old rows, so a second showing still has 13 rows and not 26.
  part('list').replaceChildren(
    ...ADMIN_KEYS.map((key) => {
      const row = node(document, 'div', 'admin-shortcut-row');
      row.append(node(document, 'kbd', 'admin-shortcut-key', key), node(document, 'span', '', keys[key]));
      return row;
    }),
  );
  overlay.classList.add('open');
  // Follows the open class, since an element that is not displayed cannot take the focus.
  part('ok').focus({ preventScroll: true });
  return overlay;
}
