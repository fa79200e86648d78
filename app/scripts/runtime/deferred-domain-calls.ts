type Operation = (this: unknown, ...values: unknown[]) => unknown;

/**
 * Forwarders to operations of an object that is built later. The target is asked for at every call, so a
 * forwarder always reaches the object that stands there now.
 */
export function createDeferredDomainCalls<Domain extends object, Name extends keyof Domain & string>(
  resolveDomain: () => Domain,
  methodNames: readonly Name[],
): Readonly<Pick<Domain, Name>> {
  const calls = Object.create(null) as Pick<Domain, Name>;
  for (const name of methodNames) {
    Object.defineProperty(calls, name, {
      enumerable: true,
      value: (...values: unknown[]) => {
        const domain = resolveDomain();
        return (domain[name] as Operation).apply(domain, values);
      },
    });
  }
  return Object.freeze(calls);
}
