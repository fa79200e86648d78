/*
 * Builds the dialog in which a story scene is told and returns the parts that its caller goes on
 * changing. The box starts without story text and with its prompt hidden; typing, closing and
 * animating are left to the caller. Everything is assembled off the page and attached in one go at
 * the end.
 */
import { BOSS_GEM_ART, bossFrameArt } from '../boss-frames';
import { PORTAL_ART } from '../portal-finale-view';
import type { InfernoStoryScene } from './story-view-types';

export interface StoryBoxOptions {
  title: string;
  portrait: NonNullable<InfernoStoryScene['portrait']>;
  isFinale: boolean;
  /** Anywhere on the screen. */
  onClick(): void;
}

export interface StoryBox {
  overlay: HTMLElement;
  text: HTMLElement;
  prompt: HTMLElement;
  /**
   * Null when the scene asks for the portrait 'none'.
   */
  portrait: HTMLImageElement | null;
  /** Lies over the boss's portrait. */
  gem: HTMLElement | null;
}

/**
 * Ties the dialog to its heading for assistive technology. As an id it must be unique, so only one
 * box may be mounted at a time.
 */
const TITLE_ID = 'inferno-intro-name';

/** Puts an empty box into the page: the speaker, the name, and room for what is said. */
export function mountStoryBox(document: Document, options: StoryBoxOptions): StoryBox {
  function add<Tag extends keyof HTMLElementTagNameMap>(
    parent: HTMLElement,
    tag: Tag,
    name: string,
  ): HTMLElementTagNameMap[Tag] {
    const element = document.createElement(tag);
    element.className = name;
    parent.append(element);
    return element;
  }

  const overlay = document.createElement('div');
  overlay.className = 'inferno-intro-overlay';
  overlay.classList.toggle('is-finale', options.isFinale);
  // Lets a script focus the overlay without making it a stop for the Tab key.
  overlay.tabIndex = -1;
  overlay.setAttribute('role', 'dialog');
  overlay.setAttribute('aria-modal', 'true');
  overlay.setAttribute('aria-labelledby', TITLE_ID);
  overlay.addEventListener('click', options.onClick);
  const card = add(overlay, 'div', 'inferno-intro-card');

  let portrait: HTMLImageElement | null = null;
  let gem: HTMLElement | null = null;
  if (options.portrait !== 'none') {
    const isPortal = options.portrait === 'portal';
    portrait = add(card, 'img', 'inferno-intro-portrait');
    portrait.classList.toggle('is-portal', isPortal);
    // Only the first idle frame; whoever holds the returned portrait can swap in the others.
    portrait.src = isPortal ? PORTAL_ART : bossFrameArt('idle', 0);
    portrait.alt = '';
    portrait.draggable = false;
    // The portal has no gem, so gem stays null for it.
    if (!isPortal) {
      gem = add(card, 'div', 'inferno-intro-gem');
      // Must stay the gem's first child: the flight in the dialogue finds it through
      // firstElementChild.
      const core = add(gem, 'img', 'inferno-gem-core');
      core.src = BOSS_GEM_ART;
      core.alt = '';
      core.draggable = false;
    }
  }

  const story = add(card, 'div', 'inferno-intro-story');
  const name = add(story, 'h2', 'inferno-intro-name');
  name.id = TITLE_ID;
  name.textContent = options.title;
  const text = add(story, 'p', 'inferno-intro-text');
  const prompt = add(story, 'p', 'inferno-intro-prompt');
  // Shown by the caller once a line is fully typed.
  prompt.hidden = true;
  document.body.append(overlay);
  return { overlay, text, prompt, portrait, gem };
}
