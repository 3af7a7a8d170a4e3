import type { SDKState } from '~/reducers/sdk';

export const RESET_CONNECTIONS = 'SDK/RESET_CONNECTIONS';
export const RESET_APPROVED_HOSTS = 'SDK/RESET_APPROVED_HOSTS';
export const RESET_DAPP_CONNECTIONS = 'SDK/RESET_DAPP_CONNECTIONS';
export const DISCONNECT_ALL = 'SDK/DISCONNECT_ALL';

/** These actions replace all stored records with the given ones. */
export const resetConnections = (connections: SDKState['connections']) =>
  ({ type: RESET_CONNECTIONS, connections }) as const;
export const resetApprovedHosts = (approvedHosts: SDKState['approvedHosts']) =>
  ({ type: RESET_APPROVED_HOSTS, approvedHosts }) as const;
export const resetDappConnections = (dappConnections: SDKState['dappConnections']) =>
  ({ type: RESET_DAPP_CONNECTIONS, dappConnections }) as const;
/** Marks all channels as disconnected when the app goes to the background. */
export const disconnectAll = () => ({ type: DISCONNECT_ALL }) as const;
