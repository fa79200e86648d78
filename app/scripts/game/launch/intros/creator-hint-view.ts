/** The card with a level author's hint. */
export interface CreatorHintView {
  overlay: HTMLElement;
  title: HTMLElement;
  text: HTMLElement;
  /**
   * The hint's show method fills both prompts each time it runs; neither it nor the mounting code
   * chooses between them.
   */
  keyPrompt: HTMLElement;
  buttonPrompt: HTMLElement;
}

/**
 * The heading, the quote and the prompts start out empty. The hint fills them through textContent,
 * so tags that an author types appear as plain characters. Their ids and classes are also the
 * selectors used below, so rename both together.
 */
const MARKUP = `
<div class="creator-level-hint-card">
  <svg class="creator-level-hint-icon" viewBox="0 0 120 140" aria-hidden="true">
    <defs>
      <radialGradient id="creator-hint-glass" cx="0.4" cy="0.32" r="0.75">
        <stop offset="0" stop-color="#fffdf0"/>
        <stop offset="0.45" stop-color="#ffe27a"/>
        <stop offset="1" stop-color="#f09a1e"/>
      </radialGradient>
    </defs>
    <path class="creator-hint-rays" d="M60 3v13M20 19l8 9M100 19l-8 9M3 58h12M117 58h-12"/>
    <path class="creator-hint-bulb" d="M60 24c-20 0-34 15-34 34 0 13 7 21 13 29 4 5 6 9 6 14h30c0-5 2-9 6-14 6-8 13-16 13-29 0-19-14-34-34-34Z"/>
    <path class="creator-hint-wire" d="M51 100V76l-7-10 9 4 7-6 7 6 9-4-7 10v24"/>
    <path class="creator-hint-shine" d="M36 58c0-12 8-21 19-23"/>
    <path class="creator-hint-socket" d="M44 103h32M46 113h28M50 123h20"/>
    <path class="creator-hint-socket" d="M56 132h8"/>
  </svg>
  <h2 id="creator-level-hint-title"></h2>
  <blockquote id="creator-level-hint-text"></blockquote>
  <p id="creator-level-hint-continue"><span class="keyboard-hint"></span><span class="gamepad-hint"></span></p>
</div>`;

/** Puts an invisible card into the page. Any press on it answers `onPress` and reaches nothing behind it. */
export function mountCreatorHintView(document: Document, onPress: () => void): CreatorHintView {
  const overlay = document.createElement('div');
  overlay.id = 'creator-level-hint-overlay';
  overlay.setAttribute('role', 'dialog');
  overlay.setAttribute('aria-modal', 'true');
  overlay.setAttribute('aria-labelledby', 'creator-level-hint-title');
  // The card stays hidden from assistive technology until the hint's show method sets this to
  // "false" and adds the class "active".
  overlay.setAttribute('aria-hidden', 'true');
  overlay.innerHTML = MARKUP;
  const swallow = (event: Event) => {
    event.preventDefault();
    event.stopPropagation();
  };
  // Listening in the capture phase stops the press at the overlay, before it gets to the card
  // inside.
  overlay.addEventListener(
    'pointerdown',
    (event) => {
      // The press is swallowed first, so it is stopped even if onPress throws.
      swallow(event);
      onPress();
    },
    true,
  );
  // A click is swallowed without calling onPress, because pointerdown has already answered that
  // press.
  overlay.addEventListener('click', swallow, true);
  document.body.append(overlay);
  // Searching inside the overlay works before and after it is in the page. The assertion hides a
  // null: a selector that no longer matches the markup fails only when its part is used.
  const part = (selector: string) => overlay.querySelector<HTMLElement>(selector)!;
  return {
    overlay,
    title: part('#creator-level-hint-title'),
    text: part('#creator-level-hint-text'),
    keyPrompt: part('.keyboard-hint'),
    buttonPrompt: part('.gamepad-hint'),
  };
}
