/** Stands for a `Whole`: answers the members that are known, and does nothing for every other that is called. */
export const quiet = <Whole extends object>(known: Partial<NoInfer<Whole>>): Whole =>
  new Proxy(known, { get: (_, name) => Reflect.get(known, name) ?? (() => {}) }) as Whole;
