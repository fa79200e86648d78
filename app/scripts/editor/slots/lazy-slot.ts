type Operation = (...values: unknown[]) => unknown;

export interface LazySlotOptions<Session> {
  /** Operations that make the session when there is none. */
  mountMethods?: readonly (keyof Session)[];
  /** Values that may be read and written through the slot. */
  properties?: readonly (keyof Session)[];
  /** Operations that end the session. */
  releaseMethods?: readonly (keyof Session)[];
  /** What answers for an operation while there is no session. */
  fallbackMethods?: Partial<Session>;
  /** What a property reads while there is no session, if not null. A function makes it anew at each read. */
  propertyDefaults?: { [Name in keyof Session]?: Session[Name] | (() => Session[Name]) };
}

/** Stands for whichever session exists now. An operation that answers something must allocate or have a fallback. */
export type LazyEditorSessionSlot<Session> = Session & { readonly mounted: boolean };

/** One reference for the life of the runtime, to a session that exists only from its first use to its release. */
export function createLazyEditorSessionSlot<Session extends object>(
  factory: () => Session,
  options: LazySlotOptions<Session> = {},
): LazyEditorSessionSlot<Session> {
  const allocating = new Set<PropertyKey>(options.mountMethods ?? ['mount']);
  const ending = new Set<PropertyKey>(options.releaseMethods ?? ['release']);
  const properties = new Set<PropertyKey>(options.properties);
  const fallbacks = new Map(Object.entries(options.fallbackMethods ?? {}) as [string, Operation][]);
  const defaults = new Map<PropertyKey, unknown>(Object.entries(options.propertyDefaults ?? {}));
  let session: Session | null = null;

  const run = (target: Session, name: string, values: unknown[]): unknown =>
    Reflect.apply(Reflect.get(target, name) as Operation, target, values);

  function end(name: string, values: unknown[]): unknown {
    try {
      return session ? run(session, name, values) : undefined;
    } finally {
      session = null;
    }
  }

  function call(name: string, values: unknown[]): unknown {
    if (ending.has(name)) return end(name, values);
    if (allocating.has(name)) session ??= factory();
    return session ? run(session, name, values) : fallbacks.get(name)?.(...values);
  }

  function read(name: string): unknown {
    if (session) return Reflect.get(session, name);
    const resting = defaults.get(name) ?? null;
    return typeof resting === 'function' ? resting() : resting;
  }

  return new Proxy({} as LazyEditorSessionSlot<Session>, {
    get(_, name) {
      if (name === 'mounted') return session !== null;
      // With a `then`, a promise that resolves to the slot would wait for ever.
      if (name === 'then' || typeof name !== 'string') return undefined;
      return properties.has(name) ? read(name) : (...values: unknown[]) => call(name, values);
    },

    set(_, name, value) {
      if (!properties.has(name)) return false;
      if (!session && (value === null || value === undefined || value === defaults.get(name))) return true;
      session ??= factory();
      return Reflect.set(session, name, value);
    },
  });
}
