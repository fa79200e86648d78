import type { RuntimeWindow } from '../../../runtime/runtime-environment-types';

const OWN_NAMES = ['window', 'self', 'globalThis', 'frames'];

const isMethod = (name: PropertyKey, value: unknown): value is (...values: unknown[]) => unknown =>
  typeof value === 'function' && !/^[A-Z]/.test(String(name));

/** A window that answers `members` itself and reads the rest from the page's. What is written stays in it. */
export function createMemoryWindow(page: RuntimeWindow, members: object): RuntimeWindow {
  const own: Record<PropertyKey, unknown> = Object.assign(Object.create(null), members);
  const window = new Proxy(own, {
    has: (_, name) => name in own || name in page,
    get(_, name) {
      if (name in own) return own[name];
      const value: unknown = Reflect.get(page, name);
      return isMethod(name, value) ? value.bind(page) : value;
    },
  });
  for (const name of OWN_NAMES) own[name] = window;
  return window as unknown as RuntimeWindow;
}
