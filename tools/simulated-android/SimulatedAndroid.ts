import { setImmediate as nextTurn, setTimeout as sleep } from 'node:timers/promises';
import { createContext, runInContext } from 'node:vm';
import type { AndroidBundle } from './AndroidBundle';
import { Clock } from './Clock';
import { createAnimations } from './createAnimations';
import { createExpo } from './createExpo';
import { createNativeModules } from './createNativeModules';
import type { KeyStore } from './KeyStore';
import { LIMITS_OF_THE_VM } from './limitsOfTheVm';
import type { Realm, SimulatedNetwork } from './SimulatedNetwork';
import { Views } from './Views';

/** A module that has run, and the one that asked for it. */
export type ModuleRun = { file: string; by: ModuleRun | undefined };

type Require = (id: number) => unknown;
type FactoryArguments = [
  global: object,
  Require,
  importDefault: Require,
  importAll: Require,
  module: { exports: object },
];
type Factory = (...args: FactoryArguments) => void;
type Define = (factory: Factory, id: number, dependencies: unknown) => void;

/** Without a network no request is ever answered, and without a key store nothing is kept there. */
export type Surroundings = { network?: SimulatedNetwork; keyStore?: KeyStore };
type CallableModule = Record<string, (...args: unknown[]) => void>;

const LONGEST_WAIT_MS = 60_000;
const NATIVE_CRYPTO = /^node_modules\/react-native-quick-crypto\/.*\/index\.[jt]s$/;
const ANIMATIONS = 'node_modules/react-native-reanimated/src/index.ts';
const WORKLETS = 'node_modules/react-native-worklets/src/index.ts';
const URL_PARSER = /^node_modules\/whatwg-url-minimum\//;
const STORE = 'app/store/createStore.ts';

/** Counts of what costs the phone's script engine the most. They are the same on every machine. */
export type Work = {
  modulesDefined: number;
  addressesParsed: number;
  /** How often the store has notified its subscribers. */
  storeChangesTold: number;
  drawings: number;
};

/**
 * Runs the Android bundle in plain Node. The native side is simulated: views are a tree, the disk is a record, and time
 * moves only while a caller waits and nothing is about to arrive from the network.
 */
export class SimulatedAndroid {
  /** Sorted by when they began to run. */
  readonly modulesRun: ModuleRun[] = [];
  /** Warnings and errors, as the phone's log would have them. */
  readonly log: string[] = [];
  /** What a screen reader was told to say. */
  readonly said: string[] = [];
  readonly work: Work = { modulesDefined: 0, addressesParsed: 0, storeChangesTold: 0, drawings: 0 };
  readonly views: Views;
  readonly #bundle: AndroidBundle;
  /** Errors that would have ended the app on a phone. */
  readonly #crashes: unknown[] = [];
  readonly #clock = new Clock();
  readonly #animations = createAnimations(this.#clock, () => this.evaluate('({})') as object);
  readonly #global: Record<string, unknown> = createContext();
  readonly #idsByFile: ReadonlyMap<string, number>;
  /** The last module that required each module, by the required module's id. */
  readonly #lastAskers = new Map<number, ModuleRun>();
  readonly #network: SimulatedNetwork | undefined;
  readonly #callableModules = new Map<string, () => CallableModule>();
  #cryptoUnderWay = 0;

  /** Starts the app on a phone whose file storage holds these files, by name. What the app writes goes there too. */
  constructor(bundle: AndroidBundle, files: Record<string, string> = {}, { network, keyStore }: Surroundings = {}) {
    const clock = this.#clock;
    this.#bundle = bundle;
    this.#network = network;
    this.#idsByFile = new Map([...bundle.files].map(([id, file]) => [file, id]));
    this.views = new Views(clock, () => this.work.drawings++);
    Object.assign(this.#global, clock.globals, {
      TextEncoder,
      HermesInternal: { hasPromise: () => true, useEngineQueue: () => true },
      RN$Bridgeless: true,
      RN$useAlwaysAvailableJSErrorHandling: true,
      RN$registerCallableModule: (name: string, load: () => CallableModule) => this.#callableModules.set(name, load),
      RN$handleException: (error: unknown, isFatal: boolean) => {
        if (isFatal) this.#crashes.push(error);
        else this.log.push(String(error));
        return true;
      },
      __nativeComponentRegistry__hasComponent: () => true,
      nativeLoggingHook: (text: string, level: number) => level >= 2 && this.log.push(text),
      nativeFabricUIManager: this.views.manager,
      nativeModuleProxy: createNativeModules({
        clock,
        global: this.#global,
        askOwner: (answer) => this.#askOwner(answer),
        say: (text) => this.said.push(text),
        keyStore,
        sockets: network?.createSocketModule((event, values) => this.emit(event, values)),
      }),
      expo: createExpo({
        files,
        askOwner: (answer) => this.#askOwner(answer),
        fetchModule: network?.createFetchModule(() => this.evaluate('({ Error, Uint8Array })') as Realm),
      }),
    });
    this.evaluate(LIMITS_OF_THE_VM);
    this.#watchModules();
    bundle.script.runInContext(this.#global);
    this.evaluate("RN$AppRegistry.runApplication('main', { rootTag: 1, initialProps: {}, fabric: true })");
  }

  evaluate(code: string): unknown {
    return runInContext(code, this.#global);
  }

  /** Sends an event of the native side to its listeners. */
  emit(event: string, values: unknown): void {
    this.#callableModules.get('RCTDeviceEventEmitter')?.().emit?.(event, values);
  }

  setAppState(app_state: 'active' | 'background'): void {
    this.emit('appStateDidChange', { app_state });
  }

  /** Lets time pass until a view with this test id is drawn. */
  async waitFor(testID: string): Promise<void> {
    const deadline = this.#clock.now + LONGEST_WAIT_MS;
    await this.#settle();
    while (!this.views.has(testID)) {
      if (!this.#clock.runNext(deadline)) {
        throw new Error([`"${testID}" is not drawn. The screen reads: ${this.views.words()}`, ...this.log].join('\n'));
      }
      await this.#settle();
    }
  }

  async pass(ms: number): Promise<void> {
    const deadline = this.#clock.now + ms;
    do await this.#settle();
    while (this.#clock.runNext(deadline));
  }

  /** Runs a module of the bundle unless it has run, and gives its exports. */
  load<Exports>(file: string): Exports {
    if (!this.#idsByFile.has(file)) throw new Error(`The bundle does not hold ${file}`);
    const exported = (this.#global.__r as (id: unknown) => Exports)(this.#idsByFile.get(file));
    this.#throwCrash();
    return exported;
  }

  /** Resolves when the app waits only for its timers, so that slow and fast machines give the same run. */
  async #settle(): Promise<void> {
    do await (this.#network?.isBusy ? sleep(1) : nextTurn());
    while (this.#cryptoUnderWay > 0 || this.#network?.isBusy);
    this.#throwCrash();
  }

  /** The phone shows a question in a window of its own, which sends the app to the background. */
  async #askOwner<Answer>(answer: Answer): Promise<Answer> {
    this.setAppState('background');
    await nextTurn();
    this.setAppState('active');
    return answer;
  }

  #throwCrash(): void {
    if (this.#crashes.length > 0) throw this.#crashes.shift();
  }

  /** Wraps Metro's `__d`, which defines each module, to record which modules run. */
  #watchModules(): void {
    let define: Define;
    const defineWatched: Define = (factory, id, dependencies) => {
      const file = this.#bundle.files.get(id) ?? `module ${id}`;
      this.work.modulesDefined++;
      define((...args) => this.#run({ file, id }, factory, args), id, dependencies);
    };
    Object.defineProperty(this.#global, '__d', { get: () => defineWatched, set: (own) => (define = own) });
  }

  #run({ file, id }: { file: string; id: number }, factory: Factory, args: FactoryArguments): void {
    const asRun = () => ({ file, by: this.#lastAskers.get(id) });
    this.modulesRun.push(asRun());
    // An import is resolved at each use of its name, so the asker behind an entry file is the module that has just read
    // it, not the first one.
    const signed = (require: Require) =>
      Object.assign((wanted: number) => {
        this.#lastAskers.set(wanted, asRun());
        return require(wanted);
      }, require);
    const [global, require, importDefault, importAll, module, ...rest] = args;
    factory(global, signed(require), signed(importDefault), signed(importAll), module, ...rest);
    // The library loads as on a phone, but Node does the work of its native half.
    if (NATIVE_CRYPTO.test(file)) replaceExport(module, 'subtle', this.#createSubtle());
    if (URL_PARSER.test(file))
      replaceExport(module, 'URL', this.#countParses((module.exports as { URL: typeof URL }).URL));
    if (file === ANIMATIONS) replaceExports(module, this.#animations.reanimated(module.exports as never));
    if (file === WORKLETS) replaceExports(module, this.#animations.worklets);
    if (file === STORE) this.#countStoreChanges(module);
  }

  #countParses(Parser: typeof URL): typeof URL {
    const { work } = this;
    return class extends Parser {
      constructor(...address: ConstructorParameters<typeof URL>) {
        work.addressesParsed++;
        super(...address);
      }
    };
  }

  #countStoreChanges(module: { exports: object }): void {
    const { createStore } = module.exports as typeof import('~/store/createStore');
    replaceExport(module, 'createStore', (options: Parameters<typeof createStore>[0]) => {
      const store = createStore(options);
      store.subscribe(() => this.work.storeChangesTold++);
      return store;
    });
  }

  #createSubtle(): SubtleCrypto {
    return new Proxy(crypto.subtle, {
      get:
        (subtle, name) =>
        (...args: unknown[]) => {
          this.#cryptoUnderWay++;
          return Reflect.get(subtle, name)
            .apply(subtle, args)
            .finally(() => this.#cryptoUnderWay--);
        },
    });
  }
}

function replaceExport(module: { exports: object }, name: string, value: unknown): void {
  replaceExports(module, { [name]: value });
}

function replaceExports(module: { exports: object }, values: object): void {
  const own = Object.entries(values).map(([name, value]) => [name, { value }]);
  module.exports = Object.create(module.exports, Object.fromEntries(own));
}
