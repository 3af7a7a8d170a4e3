import type { AnyMessenger, RootMessenger } from '@nembra/controller-host';
import type { RootState } from '~/store/types';
import { createProjectLogger } from '~/util/logger';
import type { EngineClientName, EngineContext, PersistedState } from './types';

const log = createProjectLogger('messenger-client-init');

/** What the Engine hands to every init function beside the messengers. */
export type SharedInitRequest = {
  /** What was persisted of each client; an entry may be missing, as at a first start. */
  persistedState: PersistedState;
  /** The store's state at the time of the call. */
  getState(): RootState;
  analyticsId: string;
};

export type InitRequest<ClientMessenger, InitMessenger = undefined> = SharedInitRequest & {
  controllerMessenger: ClientMessenger;
  /** For what the client may reach only while it is built. */
  initMessenger: InitMessenger;
  /** Gives a client that has been built before this one, and fails for a later one. */
  getMessengerClient<Name extends EngineClientName>(name: Name): EngineContext[Name];
};

export type InitResult<Instance = unknown> = {
  controller: Instance;
  /** null: the client keeps its state itself. */
  persistedStateKey?: null;
  /** null: the client has no state for `Engine.state`. */
  memStateKey?: null;
};

/**
 * How a client that the app sets up comes about. Write this type out beside each: the Engine's types are read from it,
 * and cannot be inferred from an init function that uses them.
 */
export type MessengerClient<Instance, ClientMessenger, InitMessenger = undefined> = {
  getMessenger(parent: RootMessenger): ClientMessenger;
  getInitMessenger?(parent: RootMessenger): InitMessenger;
  init(request: InitRequest<ClientMessenger, InitMessenger>): InitResult<Instance>;
};

// biome-ignore lint/suspicious/noExplicitAny: each client has messengers of its own types.
export type AnyMessengerClient = MessengerClient<unknown, any, any>;

type WalletClients = { getInstance(name: string): unknown };

export type InitMessengerClientsRequest = SharedInitRequest & {
  wallet: WalletClients;
  baseControllerMessenger: AnyMessenger;
  /** Built in this order. */
  clients: Record<string, AnyMessengerClient>;
};

export type MessengerClients = {
  messengerClientsByName: Record<string, unknown>;
  initResultsByName: Record<string, InitResult>;
};

/** Builds the clients one after the other. The first failure ends the whole build. */
export function initMessengerClients({
  wallet,
  baseControllerMessenger,
  clients,
  ...request
}: InitMessengerClientsRequest): MessengerClients {
  log('Initializing messenger clients', Object.keys(clients).length);
  const messengerClientsByName: Record<string, unknown> = {};
  const initResultsByName: Record<string, InitResult> = {};
  const getMessengerClient = (name: string) => getMessengerClientOrThrow({ wallet, messengerClientsByName, name });

  for (const [name, { getMessenger, getInitMessenger, init }] of Object.entries(clients)) {
    const result = init({
      ...request,
      controllerMessenger: getMessenger(baseControllerMessenger),
      initMessenger: getInitMessenger?.(baseControllerMessenger),
      getMessengerClient: getMessengerClient as InitRequest<unknown>['getMessengerClient'],
    });
    messengerClientsByName[name] = result.controller;
    initResultsByName[name] = result;
    log('Initialized messenger client', name);
  }
  return { messengerClientsByName, initResultsByName };
}

export function getMessengerClientOrThrow({
  wallet,
  messengerClientsByName,
  name,
}: Pick<MessengerClients, 'messengerClientsByName'> & { wallet: WalletClients; name: string }): unknown {
  const client = wallet.getInstance(name) ?? messengerClientsByName[name];
  if (!client) throw new Error(`Messenger client requested before it was initialized: ${name}`);
  return client;
}
