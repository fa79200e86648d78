/*
 * Mounts one intro overlay per document and hands the same one out again until it is released or
 * leaves the page. A caller learns from `fresh` whether the markup is new and still needs its
 * translation.
 */
import { intro } from '../../../i18n/en/intro';

export interface LevelIntroView {
  overlay: HTMLElement;
  /** False when it was mounted before. */
  fresh: boolean;
}

const mounted = new WeakMap<Document, HTMLElement>();

const MARKUP = `
<p class="li-level-title"></p>
<p class="li-text"></p>
<p class="li-pause-hint" data-i18n-html="intro.pauseHint">${intro['intro.pauseHint']}</p>`;

/** Puts the words of a level's start over the stage. */
export function mountLevelIntroView(document: Document): LevelIntroView {
  const present = mounted.get(document);
  // An overlay that something else took off the page is not reused; a new one replaces its entry.
  if (present?.isConnected) return { overlay: present, fresh: false };
  const overlay = document.createElement('div');
  overlay.id = 'level-intro-overlay';
  overlay.innerHTML = MARKUP;
  (document.getElementById('stage') ?? document.body).append(overlay);
  mounted.set(document, overlay);
  return { overlay, fresh: true };
}

export function releaseLevelIntroView(document: Document): void {
  mounted.get(document)?.remove();
  mounted.delete(document);
}
