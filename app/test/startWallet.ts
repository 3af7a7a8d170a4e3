import Engine from '~/core/Engine';
import { EngineService } from '~/core/EngineService';
import { ReduxService } from '~/core/redux/ReduxService';
import { fastStorage } from '~/platform/fast-storage';
import { fileStorage } from '~/platform/file-storage';
import { secureStorage } from '~/platform/secure-storage';
import { simulatedPhone } from '~/platform/simulated-phone';
import { createStore } from '~/store/createStore';
import { persistSlices } from '~/store/persistSlices';
import type { AppStore } from '~/store/types';

export type StartedWallet = {
  store: AppStore;
  /** Ends the app as its system does when it has the time: everything is written. */
  stop(): Promise<void>;
};

/** Starts the wallet without its screens, from whatever the phone holds. */
export async function startWallet(): Promise<StartedWallet> {
  const store = createStore();
  ReduxService.store = store;
  const persistence = await persistSlices(store);
  if (!(await EngineService.start())) throw new Error('The Engine did not start');
  return {
    store,
    async stop() {
      await Engine.destroyEngine();
      await persistence.flush();
      persistence.stop();
    },
  };
}

/** Makes the phone as new. */
export async function clearPhone(): Promise<void> {
  simulatedPhone.restoreDefaults();
  fastStorage.clear();
  for (const name of await fileStorage.list()) await fileStorage.remove(name);
  for (const key of ['wallet-password', 'wallet-password-type']) await secureStorage.remove(key);
}
