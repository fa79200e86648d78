/**
 * An object that answers its own members first and reads everything else live from `api`.
 *
 * Write the getters of `own` before its other members. Behind a spread, the engine files them in a layout that it
 * shares with the spread object's literal, and through them keeps a bot's whole game in memory after its match.
 */
export function extendPorts<Api extends object, Own extends object>(
  api: Api,
  own: Own,
): Own & Omit<Api, keyof Own> {
  return Object.create(api, Object.getOwnPropertyDescriptors(own)) as Own & Omit<Api, keyof Own>;
}
