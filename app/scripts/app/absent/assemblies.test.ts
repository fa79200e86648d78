import { expect, test } from 'vitest';
import type { EditorSessionAssemblyPorts } from '../ports/editor-session';
import editorContract from '../ports/editor-session.ts?raw';
import { createEditorSessionAssembly } from './editor-session';

/** The members of a contract's own interface, by name. */
function contractNames(source: string, contract: string): string[] {
  const [, body = ''] = source.split(`export interface ${contract} {`);
  return [...body.slice(0, body.indexOf('\n}')).matchAll(/^ {2}(\w+)[:(]/gm)].map(([, name]) => name!);
}

/** Only these exist while the assembly is built: reading anything else then is a fault of the wiring. */
function builtSoFar<Ports>(ports: Record<string, unknown>): Ports {
  return new Proxy(ports, {
    get(target, name: string) {
      if (!(name in target)) throw new Error(`${name} isn't built yet`);
      return target[name];
    },
  }) as Ports;
}

test.each([
  [
    'EditorSessionAssembly',
    editorContract,
    82,
    () => createEditorSessionAssembly(builtSoFar<EditorSessionAssemblyPorts>({})),
  ],
])('%s has every member of its contract, before anything later exists', (name, contract, count, build) => {
  const names = contractNames(contract, name);
  expect(names).toHaveLength(count);
  expect(Object.keys(build()).sort()).toEqual(names.sort());
});
