import type { Emulators } from 'emulators';

/** The emulator page's own window. */
export type FrameWindow = Window & typeof globalThis;

export type DosEngine = Pick<
  Emulators,
  'pathPrefix' | 'bundleConfig' | 'bundleUpdateConfig' | 'dosboxWorker'
>;

/** The emulator has a licence of its own, and so is never bundled with the game. */
const VENDOR_FOLDER = 'scripts/classic/vendor/';

const loads = new WeakMap<Document, Promise<DosEngine>>();

/** Once for each page, unless it fails. */
export async function loadDosEngine(window: FrameWindow, document: Document): Promise<DosEngine> {
  const folder = new URL(VENDOR_FOLDER, document.baseURI).href;
  const load =
    loads.get(document) ??
    new Promise<DosEngine>((done, fail) => {
      const script = Object.assign(document.createElement('script'), { src: `${folder}emulators.js` });
      script.addEventListener('load', () => done(Reflect.get(window, 'emulators')));
      script.addEventListener('error', () => {
        loads.delete(document);
        script.remove();
        fail(new Error('DOS runtime unavailable'));
      });
      document.head.append(script);
    });
  loads.set(document, load);
  return Object.assign(await load, { pathPrefix: folder });
}
