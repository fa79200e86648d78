/**
 * Stands in for the type of a port whose provider isn't built yet. Whoever builds the provider puts the
 * real type in its place; when none is left, this file goes.
 */
// biome-ignore lint/suspicious/noExplicitAny: the one place where an unknown provider is let through
export type Unbuilt = any;
