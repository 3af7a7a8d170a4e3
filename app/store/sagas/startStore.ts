import createSagaMiddleware from 'redux-saga';
import { onPersistedDataLoaded, startupFailed } from '~/actions/user';
import { ReduxService } from '~/core/redux/ReduxService';
import { restoreLocale } from '~/locales/i18n';
import { fileStorage } from '~/platform/file-storage';
import { selectStartupFailure } from '~/selectors/user';
import { AppLogger } from '~/util/logger';
import { createStore } from '../createStore';
import { bringStoredStateUpToDate } from '../migrations';
import { isDiskSpaceError } from '../persistence';
import { persistSlices, type SlicePersistence } from '../persistSlices';
import type { AppStore } from '../types';
import { rootSaga, type WalletServices } from './index';

export type StartedStore = {
  store: AppStore;
  /** Stops the sagas. Resolves once all changes of the slices are on disk. */
  stop(): Promise<void>;
};

/** Creates the app's only store, starts its sagas and loads the stored slices. */
export function startStore(services?: WalletServices): StartedStore {
  const sagas = createSagaMiddleware({ onError: (error) => AppLogger.error(error, 'The root saga has ended') });
  const store = createStore({ middleware: [sagas] });
  ReduxService.store = store;
  const running = sagas.run(rootSaga, services);
  const loading = load(store).finally(() => store.dispatch(onPersistedDataLoaded()));
  return {
    store,
    async stop() {
      running.cancel();
      const persistence = await loading;
      await persistence?.flush();
      persistence?.stop();
    },
  };
}

async function load(store: AppStore): Promise<SlicePersistence | undefined> {
  const report = (failure: string) => (error: unknown) => void AppLogger.error(error, failure);
  await fileStorage.removeLeftovers().catch(report('What a killed write has left behind could not be deleted'));
  await bringUpToDate(store);
  await restoreLocale().catch(report("The user's language could not be restored"));
  return persistSlices(store).catch(report('The store could not be filled'));
}

/** Migrates the stored state before anything reads it. After a failure, the start waits until the user retries. */
async function bringUpToDate(store: AppStore): Promise<void> {
  while (true) {
    try {
      return await bringStoredStateUpToDate();
    } catch (error) {
      AppLogger.error(error, 'The stored state could not be brought up to date');
      store.dispatch(startupFailed(isDiskSpaceError(error) ? 'disk-full' : 'other'));
      await untilRetried(store);
    }
  }
}

function untilRetried(store: AppStore): Promise<void> {
  return new Promise((resolve) => {
    const stopFollowing = store.subscribe(() => {
      if (selectStartupFailure(store.getState())) return;
      stopFollowing();
      resolve();
    });
  });
}
