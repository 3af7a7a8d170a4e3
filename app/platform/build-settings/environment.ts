/** A production build never falls back to the values for local runs. */
export type EnvironmentKind = 'local' | 'production';

/** A release candidate: it uses the same services as a release, and also has the developer's screens. */
export const isRc = process.env.EXPO_PUBLIC_ENVIRONMENT === 'rc';

const isRelease = process.env.NODE_ENV === 'production' || process.env.EXPO_PUBLIC_ENVIRONMENT === 'production' || isRc;

export const environmentKind: EnvironmentKind =
  isRelease && process.env.EXPO_PUBLIC_ENVIRONMENT !== 'local' ? 'production' : 'local';

// A web bundle that works at any port has a path here, relative to its own server. Make it a full URL: the networks
// that store it could not be edited otherwise.
const localWorld = process.env.EXPO_PUBLIC_LOCAL_WORLD || 'http://127.0.0.1:8787';

/** The URL of the stand-in back ends of a local run. */
export const world = localWorld.startsWith('/')
  ? (globalThis.location?.origin ?? '') + localWorld.replace(/\/$/, '')
  : localWorld;

/** The URL of a local web page. The local back ends serve these pages at their own port, under a host name for each. */
export const pagesOf = (name: string) => `http://${name}.localhost${/:\d+(?=\/|$)/.exec(world)?.[0] ?? ''}`;

/**
 * An area's service URLs, keys and client ids, each with its value for local runs. `flagsUrl` is EXPO_PUBLIC_FLAGS_URL
 * in the build's environment. Read each variable by its literal name, since the bundler replaces the whole expression
 * by the value.
 */
export type AreaSettings = Record<string, Choice>;

export type Choice = readonly [fromEnvironment: string | undefined, local: string];

/**
 * A browser page can switch on the test mode before the app starts, because a separate test bundle would take minutes
 * to build.
 */
const { testMode } = globalThis as { testMode?: { commandQueuePort: number } };

/** Whether tests control the app from outside. They can read all of its data, so only local builds may set this. */
export const hasTestOverrides =
  process.env.EXPO_PUBLIC_HAS_TEST_OVERRIDES === 'true' || (environmentKind === 'local' && testMode !== undefined);

/** The port on localhost where the app reads the tests' commands. */
export const commandQueuePort = testMode?.commandQueuePort ?? 8788;
