/** production: made for people; it never falls back to the values for local running. */
export type EnvironmentKind = 'local' | 'production';

/** A release for its testers: it reaches what a release does, and has the developer's screens. */
export const isRc = process.env.EXPO_PUBLIC_ENVIRONMENT === 'rc';

const isRelease = process.env.NODE_ENV === 'production' || process.env.EXPO_PUBLIC_ENVIRONMENT === 'production' || isRc;

export const environmentKind: EnvironmentKind =
  isRelease && process.env.EXPO_PUBLIC_ENVIRONMENT !== 'local' ? 'production' : 'local';

// A web bundle that is made for any port says a path on the server that the page came from. It is made a whole address,
// or the networks that store it could never be changed.
const localWorld = process.env.EXPO_PUBLIC_LOCAL_WORLD || 'http://127.0.0.1:8787';

/** Where the stand-ins of a local run are. */
export const world = localWorld.startsWith('/')
  ? (globalThis.location?.origin ?? '') + localWorld.replace(/\/$/, '')
  : localWorld;

/** The local world serves its pages at the port where it is itself. A phone without `location` has no such pages. */
export const pagesOf = (name: string) => `http://${name}.localhost${/:\d+(?=\/|$)/.exec(world)?.[0] ?? ''}`;

/**
 * An area's outside addresses, keys and client ids, each with its value for local running. `flagsUrl` is
 * EXPO_PUBLIC_FLAGS_URL in the build's environment; the bundler puts the value in place of the whole expression, so that
 * each has to be read by its literal name.
 */
export type AreaSettings = Record<string, Choice>;

export type Choice = readonly [fromEnvironment: string | undefined, local: string];

/** A browser's page may ask for the test mode before the app starts: a bundle of its own would take minutes. */
const { testMode } = globalThis as { testMode?: { commandQueuePort: number } };

/**
 * Whether tests steer the app from outside. They may read all that it holds, so that nothing but a local run can be built
 * with it.
 */
export const hasTestOverrides =
  process.env.EXPO_PUBLIC_HAS_TEST_OVERRIDES === 'true' || (environmentKind === 'local' && testMode !== undefined);

/** Where the commands of the tests lie, on the phone's own address. */
export const commandQueuePort = testMode?.commandQueuePort ?? 8788;
