/** A value built from a module that is loaded on first use. */
export interface LazyRuntimeResource<Value> {
  /** The value, loaded now if need be; null when a reset overtook the load. */
  load(): Promise<Value | null>;
  /** Forgets the value and discards a load under way. Releasing the old value is the caller's. */
  reset(): void;
  current(): Value | null;
}

export interface LazyRuntimeResourceDeps<Module, Value> {
  loadModule: () => Module | Promise<Module>;
  create: (module: Module) => Value;
}

export function createLazyRuntimeResource<Module, Value>({
  loadModule,
  create,
}: LazyRuntimeResourceDeps<Module, Value>): LazyRuntimeResource<Value> {
  let value: Value | null = null;
  let generation = 0;
  let pending: Promise<Value | null> | null = null;

  return {
    load() {
      if (value !== null) return Promise.resolve(value);
      if (pending) return pending;
      const startedIn = generation;
      const load: Promise<Value | null> = Promise.resolve()
        .then(loadModule)
        .then((module) => {
          if (startedIn !== generation) return null;
          value = create(module);
          return value;
        })
        .finally(() => {
          if (pending === load) pending = null;
        });
      pending = load;
      return load;
    },
    reset() {
      generation += 1;
      value = null;
      pending = null;
    },
    current: () => value,
  };
}
