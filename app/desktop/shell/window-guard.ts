import type { PageLink } from './shell';

/** Runs in the page, as its source text: takes from the window what makes it a browser's. */
export function guardWindow(link: PageLink, { developerKeys }: { developerKeys: boolean }): void {
  const report = (channel: string, value: unknown) => void link.invoke(channel, value).catch(() => {});
  const browserKeys = /^(F[13567]|F1[012]|Browser\w+)$/;
  const browserChords = /^[dfghjlnoprstuw0-9=+_-]$/;

  addEventListener(
    'keydown',
    (event) => {
      const key = event.key?.toLowerCase();
      // AltGr, with which many keyboards write letters, counts as Ctrl and Alt.
      const chord = (event.ctrlKey || event.metaKey) && !event.altKey;
      if (developerKeys && chord && (key === 'r' || (event.shiftKey && key === 'i'))) {
        event.stopImmediatePropagation();
      } else if (
        browserKeys.test(event.key) ||
        (chord && (browserChords.test(key) || (event.shiftKey && /^[cim]$/.test(key)))) ||
        (event.altKey && key === 'home')
      ) {
        event.preventDefault();
      }
    },
    true,
  );
  addEventListener('contextmenu', (event) => event.preventDefault());
  addEventListener('wheel', (event) => event.ctrlKey && event.preventDefault(), { passive: false });
  // A file that is dropped beside a drop zone would be opened in place of the game.
  for (const type of ['dragover', 'drop']) {
    addEventListener(type, (event) => event.target instanceof HTMLInputElement || event.preventDefault());
  }

  for (const type of ['focus', 'blur'])
    addEventListener(type, () => report('shell:focus', document.hasFocus()));

  window.open = (address = '') => {
    if (URL.canParse(address, location.href)) report('shell:open', new URL(address, location.href).href);
    return null;
  };

  // The main process stops what goes to the network. This stops what doesn't, about:blank for one.
  type Navigation = Event & { destination: { url: string }; downloadRequest: string | null };
  (Reflect.get(window, 'navigation') as EventTarget).addEventListener('navigate', (event) => {
    const { destination, downloadRequest } = event as Navigation;
    if (downloadRequest === null && !/^https?:/.test(destination.url)) event.preventDefault();
  });
}
