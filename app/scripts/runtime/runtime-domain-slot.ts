/** Holds one screen's or one game's domain object, made on first use and dropped on close. */
export interface RuntimeDomainSlot<Domain> {
  readonly current: Domain | null;
  /** The held domain, made now if there is none. */
  ensure(): Domain;
  /** Forgets the domain without releasing it, for domains that have released themselves. */
  clear(): void;
  /** Releases the held domain with `closeDomain`, then forgets it unless a new one took its place. */
  close<Extra extends unknown[], Result>(
    closeDomain: (domain: Domain, ...extra: Extra) => Result,
    ...extra: Extra
  ): Result | undefined;
  /** Drops the held domain, releasing it with `releaseActive`, and makes a new one. */
  replace(releaseActive?: (domain: Domain) => void): Domain;
}

export function createRuntimeDomainSlot<Domain>(createDomain: () => Domain): RuntimeDomainSlot<Domain> {
  let held: Domain | null = null;

  function ensure(): Domain {
    held ??= createDomain() ?? null;
    return held as Domain;
  }

  return Object.freeze({
    get current() {
      return held;
    },
    ensure,
    clear() {
      held = null;
    },
    close<Extra extends unknown[], Result>(
      closeDomain: (domain: Domain, ...extra: Extra) => Result,
      ...extra: Extra
    ): Result | undefined {
      const domain = held;
      if (domain === null) return undefined;
      const result = closeDomain(domain, ...extra);
      if (held === domain) held = null;
      return result;
    },
    replace(releaseActive?: (domain: Domain) => void): Domain {
      const previous = held;
      held = null;
      if (previous !== null) releaseActive?.(previous);
      return ensure();
    },
  });
}
