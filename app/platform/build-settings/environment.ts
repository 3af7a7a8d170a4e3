/** production: made for people; it never falls back to the values for local running. */
export type EnvironmentKind = 'local' | 'production';

const isRelease = process.env.NODE_ENV === 'production' || process.env.EXPO_PUBLIC_ENVIRONMENT === 'production';

export const environmentKind: EnvironmentKind =
  isRelease && process.env.EXPO_PUBLIC_ENVIRONMENT !== 'local' ? 'production' : 'local';

// A web bundle that is made for any port says a path on the server that the page came from. It is made a whole address,
// or the networks that store it could never be changed.
const localWorld = process.env.EXPO_PUBLIC_LOCAL_WORLD || 'http://127.0.0.1:8787';

/** Where the stand-ins of a local run are. */
export const world = localWorld.startsWith('/')
  ? (globalThis.location?.origin ?? '') + localWorld.replace(/\/$/, '')
  : localWorld;

/**
 * An area's outside addresses, keys and client ids, each with its value for local running. `flagsUrl` is
 * EXPO_PUBLIC_FLAGS_URL in the build's environment; the bundler puts the value in place of the whole expression, so that
 * each has to be read by its literal name.
 */
export type AreaSettings = Record<string, Choice>;

export type Choice = readonly [fromEnvironment: string | undefined, local: string];
