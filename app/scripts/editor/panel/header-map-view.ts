/*
 * Shows a world's map picture and its name in the head, and keeps the stage hidden until the
 * picture is ready. An update cancels the load before it, writes the title at once, then waits for
 * the picture to load and decode. The request number and the cancel function are shared by update
 * and reset, so an overtaken request ends with false and leaves the stage alone.
 */
import type { EditorWorld } from '../document/types';
import type { EditorHeaderMapPorts } from '../worlds/runtime-ports';

/** The open world's map, as an emblem in the level screen's head. */
export interface EditorHeaderMapView {
  /** True when the map is shown; only the latest call may show it. */
  update(world: EditorWorld | null, campaignWorldNum?: number | null): Promise<boolean>;
  updateTitle(world: EditorWorld | null): void;
  reset(): void;
  isLoading(): boolean;
}

const FALLBACK_MAP = 'has-fallback-map';

/** The font size and letter spacing, in pixels, at which a name of so many characters fits the emblem. */
function titleFit(length: number): { size: number; spacing: number } {
  if (length > 44) return { size: 6.2, spacing: 0 };
  if (length > 30) return { size: 7.2, spacing: 0 };
  return { size: length > 20 ? 8.4 : 10.5, spacing: 0.25 };
}

export function createEditorHeaderMapView(ports: EditorHeaderMapPorts): EditorHeaderMapView {
  const { document } = ports;
  // Raised by each update and each reset. After every wait, update compares it with its own number
  // and stops if they differ.
  let sequence = 0;
  // Set exactly while a load is pending, which is what isLoading reads. Calling it settles that
  // load with false.
  let cancelLoad: (() => void) | null = null;

  const findStage = () => document.getElementById('editor-world-map-stage');
  const findEmblem = () => document.querySelector<HTMLImageElement>('#editor-world-map-emblem');
  const findTitle = () => document.getElementById('editor-world-map-world-title');

  function updateTitle(world: EditorWorld | null): void {
    const title = findTitle();
    if (!title) return;
    const name = ports.worldName(world).trim();
    // Spreading counts code points, so an emoji of two UTF-16 units counts once.
    const { size, spacing } = titleFit([...name].length);
    title.textContent = name;
    title.hidden = !name;
    title.style.setProperty('--editor-map-title-size', `${size}px`);
    title.style.setProperty('--editor-map-title-spacing', `${spacing}px`);
  }

  /** False for a picture that fails, and for a load that is cancelled. */
  function load(emblem: HTMLImageElement, address: string): Promise<boolean> {
    return new Promise((resolve) => {
      const cancel = () => finish(false);
      function finish(loaded: boolean): void {
        // Only the load that is still current may finish. A late call, such as the microtask below
        // after an event or a cancel, finds another function or null here and does nothing.
        if (cancelLoad !== cancel) return;
        cancelLoad = null;
        emblem.onload = null;
        emblem.onerror = null;
        resolve(loaded);
      }
      cancelLoad = cancel;
      emblem.onload = () => finish(true);
      emblem.onerror = cancel;
      emblem.src = address;
      // A picture that is complete at once need not wait for its event; a natural width of 0 marks
      // one that failed.
      if (emblem.complete) void Promise.resolve().then(() => finish(emblem.naturalWidth > 0));
    });
  }

  return {
    updateTitle,
    isLoading: () => cancelLoad !== null,

    async update(world, campaignWorldNum) {
      // Must come before the next load, which puts its own handlers on the same image; otherwise
      // the earlier promise would never settle.
      cancelLoad?.();
      const address = ports.mapUrl(world, campaignWorldNum);
      const request = ++sequence;
      const stage = findStage();
      const emblem = findEmblem();
      stage?.classList.toggle(FALLBACK_MAP, ports.useFallbackMap(world));
      updateTitle(world);
      if (stage) stage.hidden = true;
      if (!stage || !emblem || !address) return false;

      if (!(await load(emblem, address)) || request !== sequence) return false;
      // Decoding first avoids revealing a half-painted picture. A failure here is ignored, and the
      // loaded picture is shown all the same.
      await emblem.decode?.().catch(() => {});
      if (request !== sequence) return false;
      stage.hidden = false;
      return true;
    },

    reset() {
      sequence += 1;
      cancelLoad?.();
      findStage()?.setAttribute('hidden', '');
      findStage()?.classList.remove(FALLBACK_MAP);
      findTitle()?.setAttribute('hidden', '');
      findTitle()?.replaceChildren();
      // Comes after the cancel, when the handlers are already off the image.
      findEmblem()?.removeAttribute('src');
    },
  };
}
