/** Keeps whether the phone is online. */

export { AlwaysOnlineAdapter } from './AlwaysOnlineAdapter';
export {
  ConnectivityController,
  connectivityControllerSelectors,
  getDefaultConnectivityControllerState,
} from './ConnectivityController';
export {
  CONNECTIVITY_STATUSES,
  type ConnectivityAdapter,
  type ConnectivityControllerActions,
  type ConnectivityControllerEvents,
  type ConnectivityControllerMessenger,
  type ConnectivityControllerState,
  type ConnectivityStatus,
} from './types';
