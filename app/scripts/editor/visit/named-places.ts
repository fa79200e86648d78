/** Places that hold one thing each, and read null while they are empty. */
export type NamedPlaces<Held> = { readonly [Name in keyof Held]: Held[Name] | null } & {
  /** Calls the factory only when the place is empty. */
  ensure<Name extends keyof Held>(name: Name, factory: () => Held[Name]): Held[Name];
};

/** `empty` stays with the owner of the places, who knows how each thing is released. */
export function createNamedPlaces<Held>(
  names: readonly (keyof Held & string)[],
  kind: string,
): { places: NamedPlaces<Held>; empty(name: keyof Held): void } {
  const held: Partial<Held> = {};

  function check(name: keyof Held): void {
    if (!names.some((known) => known === name)) throw new Error(`Unknown ${kind}: ${String(name)}`);
  }

  const places = {
    ensure<Name extends keyof Held>(name: Name, factory: () => Held[Name]): Held[Name] {
      check(name);
      const thing = held[name] ?? factory();
      held[name] = thing;
      return thing;
    },
  };
  for (const name of names)
    Object.defineProperty(places, name, { enumerable: true, get: () => held[name] ?? null });

  return {
    places: places as NamedPlaces<Held>,
    empty(name) {
      check(name);
      delete held[name];
    },
  };
}
