import type { SDKState } from '~/reducers/sdk';

export const RESET_CONNECTIONS = 'SDK/RESET_CONNECTIONS';
export const RESET_APPROVED_HOSTS = 'SDK/RESET_APPROVED_HOSTS';
export const RESET_DAPP_CONNECTIONS = 'SDK/RESET_DAPP_CONNECTIONS';
export const DISCONNECT_ALL = 'SDK/DISCONNECT_ALL';

/** Each puts the given records in the place of those that are stored. */
export const resetConnections = (connections: SDKState['connections']) =>
  ({ type: RESET_CONNECTIONS, connections }) as const;
export const resetApprovedHosts = (approvedHosts: SDKState['approvedHosts']) =>
  ({ type: RESET_APPROVED_HOSTS, approvedHosts }) as const;
export const resetDappConnections = (dappConnections: SDKState['dappConnections']) =>
  ({ type: RESET_DAPP_CONNECTIONS, dappConnections }) as const;
/** No channel has a line any more: the app is in the background. */
export const disconnectAll = () => ({ type: DISCONNECT_ALL }) as const;
