/** One accessor for each port that the parts of a runtime instance share. */
export type PortDescriptors<Ports extends object> = {
  [Name in keyof Ports]: TypedPropertyDescriptor<Ports[Name]>;
};

/**
 * Adds the named shared ports to an assembly's own port object and returns that object. Every port stays
 * an accessor, so it answers with its provider's value of that moment.
 */
export function attachSharedRuntimePorts<
  Local extends object,
  Ports extends object,
  Name extends keyof Ports & string,
>(
  local: Local,
  sharedKeys: readonly Name[],
  descriptors: PortDescriptors<Ports>,
): Local & Readonly<Pick<Ports, Name>> {
  for (const name of sharedKeys) {
    if (!Object.hasOwn(descriptors, name)) throw new Error(`Unknown shared runtime port: ${name}`);
    if (Object.hasOwn(local, name)) throw new Error(`Duplicate runtime port: ${name}`);
    Object.defineProperty(local, name, descriptors[name]);
  }
  return local as Local & Readonly<Pick<Ports, Name>>;
}
