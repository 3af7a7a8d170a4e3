import type { AnyMessenger, RootMessenger } from '@nembra/controller-host';

/** How a core client is created: its messenger with the allowed actions and events, and its constructor call. */
export type ClientConfiguration<
  Name extends string = string,
  ClientMessenger = unknown,
  Instance = unknown,
  Options = unknown,
  State = unknown,
> = {
  name: Name;
  getMessenger(parent: RootMessenger): ClientMessenger;
  /**
   * Returns the options that the app supplies. No action can be called through `parent`: options that need actions
   * must create their own messenger.
   */
  getInstanceOptions?(parent: RootMessenger, persistedState: object): Options;
  /** `state` is the persisted state; undefined at the first start. */
  init(request: { state: State | undefined; messenger: ClientMessenger; options: Options }): Instance;
};

// biome-ignore lint/suspicious/noExplicitAny: each configuration has its own types.
type Configurations = Record<string, ClientConfiguration<string, any, any, any, any>>;

type OptionsOf<Configuration> = Configuration extends {
  init(request: { state: never; messenger: never; options: infer Options }): unknown;
}
  ? Options
  : never;

/** Requires `getInstanceOptions` for a client with options. */
type WithOptions<Configuration, Persisted> =
  unknown extends OptionsOf<Configuration>
    ? unknown
    : { getInstanceOptions(parent: RootMessenger, persistedState: Persisted): OptionsOf<Configuration> };

export type WalletOptions<All extends Configurations, Persisted> = {
  messenger: AnyMessenger;
  /** The clients are created in this order. */
  configurations: All & { [Key in keyof All]: WithOptions<All[Key], Persisted> };
  persistedState: Persisted;
};

/** Creates the core clients, which all other clients may use during their own creation. */
export class Wallet<
  All extends Configurations = Configurations,
  Persisted extends Record<string, unknown> = Record<string, unknown>,
> {
  readonly messenger: AnyMessenger;
  readonly instances: Record<string, unknown> = {};

  constructor({ messenger, configurations, persistedState }: WalletOptions<All, Persisted>) {
    this.messenger = messenger;
    for (const { name, getMessenger, getInstanceOptions, init } of Object.values<Configurations[string]>(
      configurations,
    )) {
      const request = {
        state: persistedState[name],
        messenger: getMessenger(messenger),
        options: getInstanceOptions?.(messenger, persistedState),
      };
      this.instances[name] = init(request);
    }
  }

  getInstance(name: string): unknown {
    return this.instances[name];
  }
}
