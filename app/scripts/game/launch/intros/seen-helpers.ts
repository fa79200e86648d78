/** The highest version of each help that the player doesn't need again, by helper key. */
export type SeenHelpers = Record<string, number>;

const MAX_VERSION = 99;

/** A whole version from 1 to 99; what is no version counts as the first. */
export function helperVersion(value: unknown): number {
  return Math.min(MAX_VERSION, Math.max(1, Math.floor(Number(value)) || 1));
}

/** Brings a stored record into shape. Whatever isn't one is an empty one. */
export function normalizeSeenHelpers(raw: unknown): SeenHelpers {
  const seen: SeenHelpers = {};
  if (typeof raw !== 'object' || raw === null || Array.isArray(raw)) return seen;
  for (const [name, value] of Object.entries(raw)) {
    const key = name.trim();
    const version = typeof value === 'number' ? value : Number(Boolean(value));
    if (key && version > 0) seen[key] = helperVersion(version);
  }
  return seen;
}

/** Raises the versions in `seen` to those in `other`; true when one rose. */
export function raiseSeenHelpers(seen: SeenHelpers, other: Readonly<SeenHelpers>): boolean {
  let rose = false;
  for (const [key, version] of Object.entries(other)) {
    if ((seen[key] ?? 0) >= version) continue;
    seen[key] = version;
    rose = true;
  }
  return rose;
}
