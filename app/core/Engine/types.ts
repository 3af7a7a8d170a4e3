import type { ControllerGetStateAction, ControllerStateChangeEvent, Messenger } from '@nembra/controller-host';
import type { MESSENGER_CLIENTS } from './messengerClients';
import type { defaultConfigurations } from './walletClients';

type CoreClients = {
  [SetUp in (typeof defaultConfigurations)[keyof typeof defaultConfigurations] as SetUp['name']]: SetUp;
};
type AppClients = typeof MESSENGER_CLIENTS;

/** The types of each client in the two tables: its class, its actions and its events. */
type EngineClients = {
  [Name in keyof CoreClients]: Client<
    Name,
    ReturnType<CoreClients[Name]['init']>,
    ReturnType<CoreClients[Name]['getMessenger']>
  >;
} & {
  [Name in keyof AppClients]: Client<
    Name,
    ReturnType<AppClients[Name]['init']>['controller'],
    ReturnType<AppClients[Name]['getMessenger']>
  >;
};

/**
 * A client contributes those actions and events of its messenger that have its own name, and if it has a state, also
 * those of the state.
 */
type Client<Name extends string, Instance, ClientMessenger> =
  ClientMessenger extends Messenger<Name, infer Action, infer Event>
    ? {
        instance: Instance;
        actions:
          | Own<Name, Action>
          | (Instance extends Stateful<infer State> ? ControllerGetStateAction<Name, State> : never);
        events:
          | Own<Name, Event>
          | (Instance extends Stateful<infer State> ? ControllerStateChangeEvent<Name, State> : never);
      }
    : never;
type Own<Name extends string, Capability> = Extract<Capability, { type: `${Name}:${string}` }>;
type Stateful<State extends object> = { state: State };

export type EngineClientName = keyof EngineClients;

/** Every client by name. */
export type EngineContext = { [Name in EngineClientName]: EngineClients[Name]['instance'] };

/** The state of every client that has one. */
export type EngineState = {
  [Name in EngineClientName as EngineContext[Name] extends { state: unknown }
    ? Name
    : never]: EngineContext[Name] extends {
    state: infer State;
  }
    ? State
    : never;
};

/** The state on disk: the persisted properties of each controller. */
export type PersistedState = { [Name in keyof EngineState]?: Partial<EngineState[Name]> };

export type EngineActions = EngineClients[EngineClientName]['actions'];
export type EngineEvents = EngineClients[EngineClientName]['events'];

/** The messenger that reaches every action and event. */
export type EngineMessenger = Messenger<'Root', EngineActions, EngineEvents>;

export type RunningEngine = {
  readonly context: EngineContext;
  readonly controllerMessenger: EngineMessenger;
  readonly state: EngineState;
};
