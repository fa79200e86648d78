/** Keeps its texts until the page closes. */
export function createPassingStore(): Storage {
  const texts = new Map<string, string>();
  return {
    get length() {
      return texts.size;
    },
    key: (index) => [...texts.keys()][index] ?? null,
    getItem: (key) => texts.get(String(key)) ?? null,
    setItem: (key, text) => void texts.set(String(key), String(text)),
    removeItem: (key) => void texts.delete(String(key)),
    clear: () => texts.clear(),
  };
}

/**
 * One of the page's stores. A browser that blocks a site's data refuses even the look at it; the game then plays
 * with a store that forgets.
 */
export function pageStore(
  page: Pick<Window, 'localStorage' | 'sessionStorage'>,
  name: 'localStorage' | 'sessionStorage',
): Storage {
  try {
    return page[name];
  } catch {
    return createPassingStore();
  }
}
