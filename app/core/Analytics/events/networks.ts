/**
 * Names the events of lost and restored connections, network switches and RPC changes.
 */
export const networksEvents = {
  CONNECTION_DROPPED: 'Connection Dropped',
  CONNECTION_RESTORED: 'Connection Restored',
  MULTI_RPC_MIGRATION_MODAL_ACCEPTED: 'Multi RPC Migration Modal Accepted',
  NETWORK_SWITCHED: 'Network Switched',
  RPC_ADDED: 'RPC Added',
} as const;
