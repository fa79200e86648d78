/*
 * Puts the editor's style links into the page and takes them out again. A mount inserts each link
 * before its group's anchor and waits until every one has loaded or failed. One generation counter
 * is shared by mounting and releasing, so a mount that was overtaken by a release answers false
 * and leaves the newer links alone.
 */
import { EDITOR_STYLE_GROUPS, type EditorStyleGroup } from './style-sheets';

/** The editor's style sheets, which are in the page only while it is visited. */
export interface EditorStylesSession {
  /** Completes with true once every sheet has loaded; after a failure or a release none is left. */
  mount(): Promise<boolean>;
  release(): void;
  mounted(): boolean;
}

export function createEditorStylesSession(
  document: Document,
  groups: readonly EditorStyleGroup[] = EDITOR_STYLE_GROUPS,
): EditorStylesSession {
  let generation = 0;
  let links: HTMLLinkElement[] = [];
  let cancellers: (() => void)[] = [];
  let pending: Promise<boolean> | null = null;

  function insert(anchor: Element | null, name: string, address: string): Promise<boolean> {
    const link = document.createElement('link');
    link.rel = 'stylesheet';
    link.href = new URL(address, document.baseURI).href;
    link.dataset.editorStyle = name;
    links.push(link);
    return new Promise((settle) => {
      link.addEventListener('load', () => settle(true));
      link.addEventListener('error', () => settle(false));
      // A link taken out of the page may fire neither event, so a release settles the promise
      // itself. Once settled, later calls change nothing.
      cancellers.push(() => settle(false));
      anchor?.before(link);
    });
  }

  function release(): void {
    generation += 1;
    for (const cancel of cancellers) cancel();
    for (const link of links) link.remove();
    links = [];
    cancellers = [];
    pending = null;
  }

  async function insertAll(): Promise<boolean> {
    const token = ++generation;
    const loaded = await Promise.all(
      groups.flatMap(({ anchor, sheets }) =>
        sheets.map(({ name, address }) => insert(document.getElementById(anchor), name, address)),
      ),
    );
    // A release has cleared the lists by now, and they may already hold the links of a newer
    // mount.
    if (token !== generation) return false;
    pending = null;
    cancellers = [];
    // One failed sheet takes out the others too, which empties `links` and makes the answer below
    // false.
    if (loaded.includes(false)) release();
    return links.length > 0;
  }

  return {
    mount() {
      if (pending) return pending;
      if (links.length > 0) return Promise.resolve(true);
      const missing = groups.find(({ anchor }) => !document.getElementById(anchor));
      if (missing) return Promise.reject(new Error(`Missing editor style anchor: ${missing.anchor}`));
      pending = insertAll();
      return pending;
    },
    release,
    mounted: () => links.length > 0,
  };
}
