import { randomFillSync } from 'node:crypto';
import type { Clock } from './Clock';
import { KeyStore } from './KeyStore';
import { stub, stubModules } from './stub';
import { WINDOW, WINDOW_METRICS } from './Views';

const ABSENT = [
  'DevSettings',
  'EXDevLauncher',
  'ExponentConstants',
  'NativeAnimatedTurboModule',
  'NativePerformanceCxx',
  'NativeUnimoduleProxy',
  'Timing',
  'UIManager',
];
const FEATURES = ['enableBridgelessArchitecture', 'enableFabricRenderer', 'useTurboModules'];

/**
 * React Native's native modules. One needs an entry here only if its library does not work with a stub that never
 * answers.
 */
export function createNativeModules({
  clock,
  global,
  askOwner,
  say,
  keyStore = new KeyStore(),
  sockets = {},
}: {
  clock: Clock;
  global: Record<string, unknown>;
  askOwner<Answer>(answer: Answer): Promise<Answer>;
  /** Receives what a screen reader is told to say. */
  say(text: string): void;
  keyStore?: KeyStore;
  sockets?: object;
}): object {
  const callsBack = (answer: unknown) => (done: (answer: unknown) => void) => clock.later(done, 0, answer);
  const installs = (name: string, known?: object) => () => {
    global[name] = stub(known);
    return true;
  };
  const known = {
    AccessibilityInfo: { isReduceMotionEnabled: callsBack(false), announceForAccessibility: say },
    Appearance: { getColorScheme: () => 'light' },
    AppState: { ...constants({ initialAppState: 'active' }), getCurrentAppState: callsBack({ app_state: 'active' }) },
    DeviceInfo: constants({ Dimensions: { window: WINDOW, screen: WINDOW }, isEdgeToEdge: true }),
    I18nManager: constants({ isRTL: false }),
    IntentAndroid: { getInitialURL: async () => null },
    NativeIdleCallbacksCxx: {
      requestIdleCallback: (work: () => void) => clock.later(work, 50),
      cancelIdleCallback: clock.cancel,
    },
    NativeMicrotasksCxx: { queueMicrotask },
    NativeReactNativeFeatureFlagsCxx: new Proxy(
      {},
      { has: () => true, get: (_, name: string) => () => FEATURES.includes(name) },
    ),
    NitroModules: { install: () => void installs('NitroModulesProxy', { createHybridObject })() },
    PermissionsAndroid: {
      requestMultiplePermissions: (names: string[]) =>
        askOwner(Object.fromEntries(names.map((name) => [name, 'granted']))),
    },
    PlatformConstants: constants({ Version: 35, Release: '15', reactNativeVersion: { major: 0, minor: 86, patch: 3 } }),
    // The storage of the first versions, which is empty on this phone.
    PlatformLocalStorage: {
      multiGet: (keys: string[], done: (...answer: unknown[]) => void) => clock.later(done, 0, null, keys.map(toUnset)),
    },
    ReanimatedModule: {
      installTurboModule: installs('__reanimatedModuleProxy', { getStaticFeatureFlag: () => false }),
    },
    RNCNetInfo: { getCurrentState: async () => ({ type: 'wifi', isConnected: true, isInternetReachable: true }) },
    RNCSafeAreaContext: constants({ initialWindowMetrics: WINDOW_METRICS }),
    RNKeychainManager: { ...constants({}), ...keyStore.createModule() },
    SourceCode: constants({ scriptURL: 'assets://index.android.bundle' }),
    StatusBarManager: constants({ HEIGHT: 24 }),
    WebSocketModule: sockets,
    WorkletsModule: { installTurboModule: installs('__workletsModuleProxy') },
  };
  return stubModules(known, ABSENT, () => constants({}));
}

const toUnset = (key: string) => [key, null];

function constants(values: object): object {
  return { ...values, getConstants: () => values };
}

function createHybridObject(name: string): object {
  if (name === 'MMKVFactory') return stub({ createMMKV: createFastStorage });
  if (name !== 'Random') return stub();
  return stub({
    randomFillSync: (buffer: ArrayBuffer, offset: number, size: number) =>
      randomFillSync(buffer as never, offset, size),
  });
}

function createFastStorage(): object {
  const values = new Map<string, string>();
  return stub({
    getString: (key: string) => values.get(key),
    set: (key: string, value: string) => void values.set(key, value),
    remove: (key: string) => values.delete(key),
    getAllKeys: () => [...values.keys()],
  });
}
