import {
  type ConnectivityAdapter,
  ConnectivityController,
  type ConnectivityControllerMessenger,
} from '@nembra/connectivity-controller';
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import { NetInfoConnectivityAdapter } from './NetInfoConnectivityAdapter';

export const connectivityController = {
  name: 'ConnectivityController',
  getMessenger: (parent: RootMessenger): ConnectivityControllerMessenger =>
    new Messenger({ namespace: 'ConnectivityController', parent }),
  getInstanceOptions: getConnectivityControllerInstanceOptions,
  init: ({
    messenger,
    options,
  }: {
    messenger: ConnectivityControllerMessenger;
    options: { connectivityAdapter: ConnectivityAdapter };
  }) => new ConnectivityController({ messenger, ...options }),
} as const;

export function getConnectivityControllerInstanceOptions() {
  return { connectivityAdapter: new NetInfoConnectivityAdapter() };
}
