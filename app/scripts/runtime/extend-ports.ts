/** An object that answers its own members first and reads everything else live from `api`. */
export function extendPorts<Api extends object, Own extends object>(
  api: Api,
  own: Own,
): Own & Omit<Api, keyof Own> {
  return Object.create(api, Object.getOwnPropertyDescriptors(own)) as Own & Omit<Api, keyof Own>;
}
