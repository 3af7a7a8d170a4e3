/*
 * Copies the status that a connectivity adapter reports into controller state, where the selectors
 * read it. The constructor starts from the default state, listens for changes and then asks for
 * the current status. Both paths end in `#setStatus`, and setting the status that is already there
 * publishes nothing. Destroying the controller destroys the adapter with it.
 */
import { BaseController } from '@nembra/controller-host';
import {
  CONNECTIVITY_STATUSES,
  type ConnectivityAdapter,
  type ConnectivityControllerMessenger,
  type ConnectivityControllerState,
  type ConnectivityStatus,
} from './types';

const metadata = {
  connectivityStatus: { persist: false, includeInStateLogs: true, includeInDebugSnapshot: true, usedInUi: true },
};

/** Online until the phone reports otherwise: a wallet that wrongly believes to be offline would send no requests. */
export const getDefaultConnectivityControllerState = (): ConnectivityControllerState => ({
  connectivityStatus: CONNECTIVITY_STATUSES.Online,
});

/** Keeps whether the phone is online. */
export class ConnectivityController extends BaseController<
  'ConnectivityController',
  ConnectivityControllerState,
  ConnectivityControllerMessenger
> {
  readonly #adapter: ConnectivityAdapter;

  constructor({
    messenger,
    connectivityAdapter,
  }: {
    messenger: ConnectivityControllerMessenger;
    connectivityAdapter: ConnectivityAdapter;
  }) {
    super({ name: 'ConnectivityController', metadata, messenger, state: getDefaultConnectivityControllerState() });
    this.#adapter = connectivityAdapter;
    let hasChanged = false;
    // Registered before the status is requested, so that a change during the request is not
    // missed. If "offline" is reported and the request then resolves with "online", `hasChanged`
    // is already true and the state stays offline.
    connectivityAdapter.onConnectivityChange((status) => {
      hasChanged = true;
      this.#setStatus(status);
    });
    // When the request is rejected, the state keeps the default or the last reported status.
    connectivityAdapter.getStatus().then(
      // A change that was reported meanwhile is newer than this result.
      (status) => !hasChanged && this.#setStatus(status),
      () => {},
    );
  }

  /**
   * The base class removes the subscribers first, so a status reported while the adapter shuts
   * down reaches none of them.
   */
  override destroy(): void {
    super.destroy();
    this.#adapter.destroy();
  }

  #setStatus(connectivityStatus: ConnectivityStatus): void {
    this.update((state) => {
      state.connectivityStatus = connectivityStatus;
    });
  }
}

const selectConnectivityStatus = (state: ConnectivityControllerState) => state.connectivityStatus;

export const connectivityControllerSelectors = {
  selectConnectivityStatus,
  selectIsOffline: (state: ConnectivityControllerState) =>
    selectConnectivityStatus(state) === CONNECTIVITY_STATUSES.Offline,
};
