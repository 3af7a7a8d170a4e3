import { configureStore, type Middleware } from '@reduxjs/toolkit';
import { rootReducer } from './rootReducer';
import type { AppStore, RootState } from './types';

export type CreateStoreOptions = {
  preloadedState?: Partial<RootState>;
  middleware?: Middleware[];
};

/** Makes a store with every slice. It starts nothing and reads nothing. */
export function createStore({ preloadedState, middleware = [] }: CreateStoreOptions = {}): AppStore {
  return configureStore({
    reducer: rootReducer,
    preloadedState: preloadedState as RootState | undefined,
    // The checks for changed and for odd values walk through the whole mirror of the Engine at each action.
    middleware: (getDefault) => getDefault({ serializableCheck: false, immutableCheck: false }).concat(middleware),
  }) as AppStore;
}
