/** A persistent store for tests. Its `entries` are what it holds. */
export function createStoreDouble(held: Record<string, unknown> = {}) {
  // Values are held as JSON text: { a: 1 } becomes the entry 'a' with '1', which read parses back.
  const entries = new Map(Object.entries(held).map(([key, value]) => [key, JSON.stringify(value)]));
  const store = {
    get length() {
      return entries.size;
    },
    // Follows insertion order; an index past the end gives null.
    key: (index: number) => [...entries.keys()][index] ?? null,
    removeItem: (key: string) => void entries.delete(key),
    getItem: (key: string) => entries.get(key) ?? null,
    setItem: (key: string, value: string) => void entries.set(key, value),
  } as unknown as Storage;
  return { store, entries, read: (key: string) => JSON.parse(entries.get(key) ?? 'null') };
}
