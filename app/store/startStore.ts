import createSagaMiddleware from 'redux-saga';
import { onPersistedDataLoaded } from '~/actions/user';
import { ReduxService } from '~/core/redux/ReduxService';
import { restoreLocale } from '~/locales/i18n';
import { fileStorage } from '~/platform/file-storage';
import { AppLogger } from '~/util/logger';
import { createStore } from './createStore';
import { persistSlices } from './persistSlices';
import { rootSaga, type WalletServices } from './sagas';
import type { AppStore } from './types';

/** Makes the app's one store, brings it to life and fills it from the disk. Once in the life of the app. */
export function startStore(services?: WalletServices): AppStore {
  const sagas = createSagaMiddleware({ onError: (error) => AppLogger.error(error, 'The root saga has ended') });
  const store = createStore({ middleware: [sagas] });
  ReduxService.store = store;
  sagas.run(rootSaga, services);
  load(store).finally(() => store.dispatch(onPersistedDataLoaded()));
  return store;
}

async function load(store: AppStore): Promise<void> {
  try {
    await fileStorage.removeLeftovers();
  } catch (error) {
    AppLogger.error(error, 'What a killed write has left behind could not be deleted');
  }
  await persistSlices(store).catch((error) => AppLogger.error(error, 'The store could not be filled'));
  await restoreLocale().catch((error) => AppLogger.error(error, "The user's language could not be restored"));
}
