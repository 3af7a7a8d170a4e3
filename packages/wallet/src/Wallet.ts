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

/** What the app supplies for each client that takes options, by the client's name. */
export type InstanceOptions<All extends Configurations> = {
  [Key in keyof All as unknown extends OptionsOf<All[Key]> ? never : All[Key]['name']]: OptionsOf<All[Key]>;
};

export type WalletOptions<All extends Configurations> = {
  messenger: AnyMessenger;
  /** Built in this order. */
  configurations: All;
  options: InstanceOptions<All>;
  persistedState: Record<string, unknown>;
};

/** Holds the core clients, which every other client may use while it is built. */
export class Wallet<All extends Configurations = Configurations> {
  readonly messenger: AnyMessenger;
  /** The clients by name. */
  readonly instances: Record<string, unknown> = {};

  constructor({ messenger, configurations, options, persistedState }: WalletOptions<All>) {
    this.messenger = messenger;
    for (const { name, getMessenger, init } of Object.values(configurations)) {
      const request = {
        state: persistedState[name],
        messenger: getMessenger(messenger),
        options: (options as Record<string, unknown>)[name],
      };
      this.instances[name] = init(request);
    }
  }

  getInstance(name: string): unknown {
    return this.instances[name];
  }
}
