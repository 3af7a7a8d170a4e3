import type { AnyMessenger, RootMessenger } from '@nembra/controller-host';
import type { RootState } from '~/store/types';
import { createProjectLogger } from '~/util/logger';
import type { EngineClientName, EngineContext, PersistedState } from './types';

const log = createProjectLogger('messenger-client-init');

/** What the Engine passes to every init function besides the messengers. */
export type SharedInitRequest = {
  /** The persisted state of each client. Entries may be missing, for example at a first start. */
  persistedState: PersistedState;
  /** The store's state at the time of the call. */
  getState(): RootState;
  analyticsId: string;
};

export type InitRequest<ClientMessenger, InitMessenger = undefined> = SharedInitRequest & {
  controllerMessenger: ClientMessenger;
  /** For actions that the client may call only while it is built. */
  initMessenger: InitMessenger;
  /** Returns a client that was built before this one, and throws for a later one. */
  getMessengerClient<Name extends EngineClientName>(name: Name): EngineContext[Name];
};

export type InitResult<Instance = unknown> = {
  controller: Instance;
  /** null if the client stores its state itself. */
  persistedStateKey?: null;
  /** null if the client has no state for `Engine.state`. */
  memStateKey?: null;
};

/**
 * Describes how the Engine creates one of the app's clients. Annotate each client with this type: the Engine's types
 * are derived from it, and cannot be inferred from an init function that uses them.
 */
export type MessengerClient<Instance, ClientMessenger, InitMessenger = undefined> = {
  getMessenger(parent: RootMessenger): ClientMessenger;
  getInitMessenger?(parent: RootMessenger): InitMessenger;
  init(request: InitRequest<ClientMessenger, InitMessenger>): InitResult<Instance>;
};

// biome-ignore lint/suspicious/noExplicitAny: each client's messenger has its own types.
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
