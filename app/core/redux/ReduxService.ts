import type { AppStore } from '~/store/types';

let heldStore: AppStore | undefined;

/** Gives access to the app's store from anywhere. Reading it throws until the store was created. */
export const ReduxService = {
  get hasStore(): boolean {
    return heldStore !== undefined;
  },

  get store(): AppStore {
    if (!heldStore) throw new Error('Redux store does not exist!');
    return heldStore;
  },

  set store(store: AppStore) {
    if (typeof store?.dispatch !== 'function' || typeof store.getState !== 'function') {
      throw new Error('Redux store is not a valid store!');
    }
    heldStore = store;
  },
};
