import { type TestWallet, testWallets } from 'local-world/wallets';
import { Authentication } from '~/core/Authentication';
import { EngineService } from '~/core/EngineService';
import { ReduxService } from '~/core/redux/ReduxService';
import { fileStorage } from '~/platform/file-storage';
import { createStore } from '~/store/createStore';
import { persistSlices } from '~/store/persistSlices';
import type { AppStore } from '~/store/types';
import { clearPhone } from './clearPhone';
import { endEngine } from './endEngine';
import { filesOfWallet } from './filesOfWallet';
import { gatherTestTables } from './gatherTestTables';

export type StartedWallet = {
  store: AppStore;
  /** Ends the app normally, after all data is written. */
  stop(): Promise<void>;
};

/** Starts the wallet without screens, using the data on the phone. */
export async function startWallet(): Promise<StartedWallet> {
  gatherTestTables();
  const store = createStore();
  ReduxService.store = store;
  const persistence = await persistSlices(store);
  if (!(await EngineService.start())) throw new Error('The Engine did not start');
  return {
    store,
    async stop() {
      await endEngine();
      try {
        await persistence.flush();
      } finally {
        persistence.stop();
      }
    },
  };
}

/** Starts a test wallet on a cleared phone, and unlocks it. */
export async function startSignedInWallet(wallet: TestWallet = testWallets.funded): Promise<StartedWallet> {
  await installWallet(wallet);
  const started = await startWallet();
  await Authentication.unlockWallet({ password: wallet.password });
  EngineService.flushState();
  return started;
}

/** Clears the phone, and installs a test wallet on it. */
export async function installWallet(wallet: TestWallet): Promise<void> {
  await clearPhone();
  for (const [name, text] of Object.entries(await filesOfWallet(wallet))) await fileStorage.write(name, text);
}
