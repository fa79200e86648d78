import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import type { CampaignStartOverride } from '../campaign-session-state';

export interface LevelCoverTitle {
  world: string;
  level: string;
}

export interface MapLevelTransitionDeps
  extends Pick<RuntimeEnvironment, 'document' | 'requestFrame' | 'startTimeout' | 'cancelTimeout'> {
  levelTitle(globalLevel: number | null | undefined): LevelCoverTitle | null;
  /** Draws the new board once, so that its pictures are on the GPU when the cover lifts. */
  paintGameplayFrame(): void;
}

/** The black cover over both seams of the map: from a level onto it, and from it into a level. */
export interface MapLevelTransition {
  /** Settles when the cover is gone, or has passed to a later transition. */
  enterMap(open: () => unknown): Promise<void>;
  /**
   * Starts a level under the cover, its title on top. `start` may answer what begins the level's intro; that
   * runs once the board can be seen. Rejects when `start` does, after the cover has lifted.
   */
  run(start: CampaignStartOverride, options: { globalLevel?: number | null }): Promise<void>;
  cancel(): void;
}

/** The style sheet fades in the same time. */
const FADE_MS = 150;
const TITLE_MS = 2000;

export function createMapLevelTransition(deps: MapLevelTransitionDeps): MapLevelTransition {
  const { document, requestFrame, startTimeout, cancelTimeout } = deps;
  const keyTarget: EventTarget = document.defaultView ?? document;
  /** Counts the transitions; only the latest may touch the cover. */
  let generation = 0;
  let cover: HTMLElement | null = null;
  let endTitle = () => {};

  const nextFrame = () => new Promise<void>((resolve) => void requestFrame(() => resolve()));
  const fade = () => new Promise<void>((resolve) => void startTimeout(resolve, FADE_MS));

  function removeCover(): void {
    endTitle();
    cover?.remove();
    cover = null;
  }

  /** Darkens the screen. False when a later transition or a cancel came meanwhile. */
  async function darken(token: number): Promise<boolean> {
    removeCover();
    const element = document.createElement('div');
    element.className = 'campaign-map-level-cover';
    element.setAttribute('aria-hidden', 'true');
    document.body.append(element);
    cover = element;
    await nextFrame();
    if (token !== generation) return false;
    element.classList.add('is-covered');
    await fade();
    return token === generation;
  }

  async function lift(token: number): Promise<void> {
    if (token !== generation) return;
    cover?.classList.remove('is-covered');
    await fade();
    if (token === generation) removeCover();
  }

  function showTitle({ world, level }: LevelCoverTitle): void {
    const heading = document.createElement('h1');
    heading.className = 'campaign-map-level-title';
    for (const [name, text] of [
      ['campaign-map-world-title', world],
      ['campaign-map-stage-title', level],
    ] as const) {
      const line = document.createElement('span');
      line.className = `layered-screen-title ${name}`;
      line.textContent = text;
      heading.append(line);
    }
    cover?.append(heading);
  }

  /** Settles after the title's time, or at the first key. That key reaches nobody else. */
  function holdTitle(): Promise<void> {
    return new Promise((resolve) => {
      const end = () => {
        if (endTitle !== end) return;
        endTitle = () => {};
        cancelTimeout(timer);
        keyTarget.removeEventListener('keydown', onKey, { capture: true });
        resolve();
      };
      const onKey = (event: Event) => {
        const { repeat, isComposing } = event as KeyboardEvent;
        if (repeat || isComposing) return;
        event.preventDefault();
        event.stopImmediatePropagation();
        end();
      };
      const timer = startTimeout(end, TITLE_MS);
      keyTarget.addEventListener('keydown', onKey, { capture: true });
      endTitle = end;
    });
  }

  return {
    async enterMap(open) {
      const token = ++generation;
      if (!(await darken(token))) return;
      try {
        await open();
        await nextFrame();
        await nextFrame();
      } finally {
        await lift(token);
      }
    },

    async run(start, { globalLevel }) {
      const token = ++generation;
      if (!(await darken(token))) return;
      let openGate = () => {};
      const revealGate = new Promise<void>((resolve) => {
        openGate = resolve;
      });
      let activate: unknown;
      try {
        const title = deps.levelTitle(globalLevel);
        if (title) showTitle(title);
        const titleSeen = holdTitle();
        activate = await start(undefined, {
          deferIntro: true,
          revealGate,
          isCurrent: () => token === generation,
        });
        if (token !== generation) return;
        await nextFrame();
        deps.paintGameplayFrame();
        await nextFrame();
        await titleSeen;
      } finally {
        if (token === generation) endTitle();
        await lift(token);
        // A level whose cover was taken away must not wait for it for good.
        openGate();
        if (token === generation && typeof activate === 'function') activate();
      }
    },

    cancel() {
      generation += 1;
      removeCover();
    },
  };
}
