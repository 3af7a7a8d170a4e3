import { configureStore, type Middleware } from '@reduxjs/toolkit';
import { rootReducer } from './rootReducer';
import type { AppStore, RootState } from './types';

export type CreateStoreOptions = {
  preloadedState?: Partial<RootState>;
  middleware?: Middleware[];
};

/** Creates a store with all slices. It reads nothing from the disk and starts no saga. */
export function createStore({ preloadedState, middleware = [] }: CreateStoreOptions = {}): AppStore {
  return configureStore({
    reducer: rootReducer,
    preloadedState: preloadedState as RootState | undefined,
    // Both checks are off: they would walk through the whole copy of the Engine's state at each action.
    middleware: (getDefault) => getDefault({ serializableCheck: false, immutableCheck: false }).concat(middleware),
  }) as AppStore;
}
