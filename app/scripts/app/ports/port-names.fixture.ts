import { SURFACE } from '../wiring/page-ports';

const sources = import.meta.glob<string>(
  ['./*.ts', '../wiring/*.ts', '!../wiring/disposer.ts', '!**/*.fixture.ts'],
  {
    eager: true,
    query: '?raw',
    import: 'default',
  },
);

/** An interface from its name to the brace that closes it: it stands alone in the first column. */
const INTERFACE = /^export interface (\w+)([^{]*)\{\n([\s\S]*?)^\}/gm;

function namesOf([, , inherited = '', members = '']: RegExpMatchArray): string[] {
  const picked = [...inherited.replace(/Omit<[^>]*>/g, '').matchAll(/'(\w+)'/g)];
  const own = [...members.matchAll(/^ {2}(?:readonly )?(\w+)\??[:(<]/gm)];
  return [...picked, ...own].map(([, name]) => name!);
}

/** Every name under which one part of a game reaches another, read from the interfaces that promise it. */
export const PORT_NAMES: readonly string[] = [
  ...new Set([
    ...Object.keys(SURFACE),
    ...Object.values(sources).flatMap((source) => [...source.matchAll(INTERFACE)].flatMap(namesOf)),
  ]),
].sort();
