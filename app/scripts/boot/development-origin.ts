const MARKER = 'quorravel-local-origin-v1';
const PORT = '8765';
const NUMERIC_ORIGIN = `http://127.0.0.1:${PORT}`;

interface StorageRecord {
  marker: string;
  source: string;
  local: Record<string, string>;
  session: Record<string, string>;
}

type Page = Pick<Window, 'name' | 'localStorage' | 'sessionStorage'> & {
  location: Pick<Location, 'protocol' | 'hostname' | 'port' | 'origin' | 'href' | 'replace'>;
  document: Pick<Document, 'referrer'>;
};

/**
 * The development server answers to two names, and a browser keeps a storage for each. This moves whoever
 * comes by the numeric one to `localhost`, together with what was stored.
 */
export function moveDevelopmentOrigin(page: Page): void {
  const { location } = page;
  if (location.protocol !== 'http:' || location.port !== PORT) return;
  if (location.hostname === '127.0.0.1') leave(page);
  else if (location.hostname === 'localhost' && page.name) arrive(page);
}

function leave(page: Page) {
  const { location } = page;
  try {
    // The window's name is the one thing that a tab takes along to another origin.
    page.name = JSON.stringify({
      marker: MARKER,
      source: location.origin,
      local: entries(page.localStorage),
      session: entries(page.sessionStorage),
    } satisfies StorageRecord);
  } catch {
    // Without storage there is nothing to take along.
  }
  const address = new URL(location.href);
  address.hostname = 'localhost';
  location.replace(address.href);
}

function arrive(page: Page) {
  try {
    const record = JSON.parse(page.name) as StorageRecord;
    // Any page can name a window before it sends it here, so the page it comes from must be the one it names.
    const cameFrom = page.document.referrer && new URL(page.document.referrer).origin;
    if (record.marker === MARKER && record.source === NUMERIC_ORIGIN && cameFrom === record.source) {
      restore(page.localStorage, record.local);
      restore(page.sessionStorage, record.session);
    }
  } catch {
    // A foreign or broken name is simply cleared.
  }
  page.name = '';
}

function entries(store: Storage): Record<string, string> {
  const keys = Array.from({ length: store.length }, (_, index) => store.key(index)!);
  return Object.fromEntries(keys.map((key) => [key, store.getItem(key) ?? '']));
}

function restore(store: Storage, record: Record<string, string>) {
  for (const [key, value] of Object.entries(record ?? {})) store.setItem(key, value);
}
