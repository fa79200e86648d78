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
  /** An assembly's port object: the listed ports, read live. */
  ports<Name extends PortName>(...lists: readonly (readonly Name[])[]): Readonly<Pick<GamePorts, Name>>;
  /** The same behind members of its own. */
  portsFor<Own extends object, Name extends PortName>(
    own: Own,
    ...lists: readonly (readonly Name[])[]
  ): Own & Readonly<Pick<GamePorts, Name>>;
}

export function createGameBindings(): GameBindings {
  const game = Object.create(null) as GamePorts;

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

  const describe = (name: PortName): PropertyDescriptor => ({
    enumerable: true,
    configurable: true,
    get: () => {
      if (!(name in game)) throw new Error(`Port read before its provider was built: ${name}`);
      return game[name];
    },
  });

  function portsFor<Own extends object, Name extends PortName>(
    own: Own,
    ...lists: readonly (readonly Name[])[]
  ) {
    const names = lists.flat();
    const descriptors = Object.fromEntries(names.map((name) => [name, describe(name)]));
    // A bare copy: getters that are added to a literal end up in its layout, and keep a bot's game in memory.
    const local: Own = Object.create(null, Object.getOwnPropertyDescriptors(own));
    return attachSharedRuntimePorts(local, names, descriptors as unknown as PortDescriptors<GamePorts>);
  }

  const ports = <Name extends PortName>(...lists: readonly (readonly Name[])[]) => portsFor({}, ...lists);

  return { game, publish, defer, ports, portsFor };
}
