import type { AnyMessenger, RootMessenger } from '@nembra/controller-host';

/** How one core client comes about: its messenger with its allow-list, and its construction. */
export type ClientConfiguration<
  Name extends string = string,
  ClientMessenger = unknown,
  Instance = unknown,
  Options = unknown,
  State = unknown,
> = {
  name: Name;
  getMessenger(parent: RootMessenger): ClientMessenger;
  /** What the app supplies. Nothing can be called through the parent: options that call take a messenger of their own. */
  getInstanceOptions?(parent: RootMessenger, persistedState: object): Options;
  /** `state` is what was persisted, absent at a first start. */
  init(request: { state: State | undefined; messenger: ClientMessenger; options: Options }): Instance;
};

// biome-ignore lint/suspicious/noExplicitAny: each configuration has types of its own.
type Configurations = Record<string, ClientConfiguration<string, any, any, any, any>>;

type OptionsOf<Configuration> = Configuration extends {
  init(request: { state: never; messenger: never; options: infer Options }): unknown;
}
  ? Options
  : never;

/** A client that takes options has to say where they come from. */
type WithOptions<Configuration, Persisted> =
  unknown extends OptionsOf<Configuration>
    ? unknown
    : { getInstanceOptions(parent: RootMessenger, persistedState: Persisted): OptionsOf<Configuration> };

export type WalletOptions<All extends Configurations, Persisted> = {
  messenger: AnyMessenger;
  /** Built in this order. */
  configurations: All & { [Key in keyof All]: WithOptions<All[Key], Persisted> };
  persistedState: Persisted;
};

/** Holds the core clients, which every other client may use while it is built. */
export class Wallet<
  All extends Configurations = Configurations,
  Persisted extends Record<string, unknown> = Record<string, unknown>,
> {
  readonly messenger: AnyMessenger;
  /** The clients by name. */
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
