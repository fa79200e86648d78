/** The ports of an assembly whose parts need each other. */
export interface GrowingPorts<Ports extends object> {
  /** Everything from outside, and everything built so far. Its own members hide those from outside. */
  ports: Ports;
  /** Puts what has just been built within everyone's reach, and answers it. */
  add<Part extends Partial<Ports>>(part: Part): Part;
}

/**
 * Each part takes `ports`, reads them live, and joins them once it is built: so an early part can use a later one
 * without a list of forwarders. While a part is being built, it may read what stands before it only.
 */
export function createGrowingPorts<Ports extends object>(outside: Partial<Ports>): GrowingPorts<Ports> {
  const ports = Object.create(outside) as Ports;
  return {
    ports,
    add(part) {
      Object.defineProperties(ports, Object.getOwnPropertyDescriptors(part));
      return part;
    },
  };
}
