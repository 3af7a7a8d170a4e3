import { Messenger } from '@nembra/controller-host';
import { Wallet } from '@nembra/wallet';
import { ReduxService } from '~/core/redux/ReduxService';
import { AppLogger } from '~/util/logger';
import { ENGINE_HOOKS } from './hooks';
import { initMessengerClients } from './initMessengerClients';
import { logEngineCreation } from './logEngineCreation';
import { MESSENGER_CLIENTS } from './messengerClients';
import type { EngineContext, EngineMessenger, EngineState, PersistedState, RunningEngine } from './types';
import { defaultConfigurations } from './walletClients';

export type EngineOptions = {
  analyticsId: string;
  persistedState: PersistedState;
  /** Replaces the persisted keyring state, for example when the vault is restored from its backup. */
  keyringState?: PersistedState['KeyringController'];
  /** Builds the clients only to check that they can be built. */
  isTrial?: boolean;
};

/** Builds and holds every controller and service, by name. */
export class Engine implements RunningEngine {
  static disableAutomaticVaultBackup = false;

  readonly context: EngineContext;
  readonly controllerMessenger: EngineMessenger;
  readonly state: EngineState;
  /**
   * The controllers whose state is mirrored in the store and stored on disk: all except those that store it
   * themselves.
   */
  readonly followedNames: readonly (keyof EngineState)[];
  readonly #endings: (() => unknown)[] = [];

  constructor({ analyticsId, persistedState: storedState, keyringState, isTrial = false }: EngineOptions) {
    const persistedState = keyringState ? { ...storedState, KeyringController: keyringState } : storedState;
    this.controllerMessenger = new Messenger({
      namespace: 'Root',
      captureException: (error) => AppLogger.error(error, 'A subscriber of an Engine event failed'),
    });
    const wallet = new Wallet({
      messenger: this.controllerMessenger,
      configurations: defaultConfigurations,
      persistedState,
    });
    const { messengerClientsByName, initResultsByName } = initMessengerClients({
      wallet,
      baseControllerMessenger: this.controllerMessenger,
      clients: MESSENGER_CLIENTS,
      persistedState,
      getState: () => ReduxService.store.getState(),
      analyticsId,
    });

    this.context = { ...messengerClientsByName, ...wallet.instances } as EngineContext;
    const statefulNames = Object.entries(this.context)
      .filter(([name, client]) => 'state' in client && initResultsByName[name]?.memStateKey !== null)
      .map(([name]) => name as keyof EngineState);
    this.state = readStatesFrom(this.context, statefulNames);
    this.followedNames = statefulNames.filter((name) => initResultsByName[name]?.persistedStateKey !== null);
    if (isTrial) return;
    for (const install of ENGINE_HOOKS) void attempt(() => install(this));
    logEngineCreation(storedState, keyringState);
  }

  /** Registers a function that runs when this Engine ends, before its clients do. */
  onDestroy(end: () => unknown): void {
    this.#endings.push(end);
  }

  /** Resolves when the last changes are on disk. The clients then end in reverse order. */
  async destroy(): Promise<void> {
    for (const end of this.#endings) await attempt(end);
    // This is not awaited: a client that never ends must not delay the next Engine.
    for (const client of Object.values(this.context).reverse()) void attempt(() => (client as Client).destroy?.());
  }
}

type Client = { destroy?(): unknown };

/** A failing step does not stop the others. */
async function attempt(step: () => unknown): Promise<void> {
  try {
    await step();
  } catch (error) {
    AppLogger.error(error, 'Part of the Engine could not be started or ended');
  }
}

/** Returns a record whose entries read the controllers' current states at each access. */
function readStatesFrom(context: EngineContext, names: readonly (keyof EngineState)[]): EngineState {
  const getters = names.map((name) => [name, { enumerable: true, get: () => context[name].state }]);
  return Object.defineProperties({} as EngineState, Object.fromEntries(getters));
}
