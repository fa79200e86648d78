import { createDeferredDomainCalls } from '../runtime/deferred-domain-calls';
import type { GamePorts } from './ports/game-ports';
import { attachSharedRuntimePorts, type PortDescriptors } from './shared-ports';

type PortName = keyof GamePorts & string;

/** Where the parts of one runtime instance find each other. */
export interface GameBindings {
  /** Every port under its name. Reading one before its provider is built is a fault of the order. */
  game: GamePorts;
  /** Makes every member of `provider` a port, read live from then on. */
  publish<Provider extends object>(provider: Provider): Provider;
  /**
   * Publishes forwarders to an assembly that is built later, so that others can hold its operations now.
   * Answers the function that takes the finished assembly.
   */
  defer<Assembly extends object>(
    names: readonly (keyof Assembly & PortName)[],
  ): (assembly: Assembly) => Assembly;
  /** An assembly's port object: the shared ports of its list, and behind them the whole game, read live. */
  ports(shared: readonly PortName[]): GamePorts;
  /** The same behind members of its own. */
  portsFor<Own extends object>(own: Own, shared: readonly PortName[]): Own & GamePorts;
}

/** Stands behind the game, and so is asked only for what isn't there. */
const NOT_BUILT = new Proxy(Object.freeze(Object.create(null)), {
  get(_, name) {
    // A promise looks for `then` in whatever it settles with.
    if (typeof name === 'string' && name !== 'then')
      throw new Error(`Port read before its provider was built: ${name}`);
  },
});

export function createGameBindings(): GameBindings {
  const game = Object.create(NOT_BUILT) as GamePorts;

  function bind(name: string, read: () => unknown) {
    Object.defineProperty(game, name, { enumerable: true, configurable: true, get: read });
  }

  function publish<Provider extends object>(provider: Provider): Provider {
    for (const name of Object.keys(provider)) {
      const member = name as keyof Provider;
      bind(name, () => provider[member]);
    }
    return provider;
  }

  function defer<Assembly extends object>(names: readonly (keyof Assembly & PortName)[]) {
    let target: Assembly | null = null;
    publish(
      createDeferredDomainCalls(() => {
        if (!target) throw new Error(`Called before it was built: ${names[0]} and its assembly`);
        return target;
      }, names),
    );
    return (assembly: Assembly) => {
      const missing = names.filter((name) => typeof assembly[name] !== 'function');
      if (missing.length > 0) throw new Error(`Assembly without ${missing.join(', ')}`);
      target = assembly;
      return publish(assembly);
    };
  }

  function portsFor<Own extends object>(own: Own, shared: readonly PortName[]) {
    const accessor = (name: PortName) => ({ enumerable: true, configurable: true, get: () => game[name] });
    const accessors = Object.fromEntries(shared.map((name) => [name, accessor(name)]));
    // A bare copy: getters that are added to a literal end up in its layout, and keep a bot's game in memory.
    const local: Own & GamePorts = Object.create(game, Object.getOwnPropertyDescriptors(own));
    return attachSharedRuntimePorts(local, shared, accessors as unknown as PortDescriptors<GamePorts>);
  }

  const ports = (shared: readonly PortName[]) => portsFor({}, shared);

  return { game, publish, defer, ports, portsFor };
}
