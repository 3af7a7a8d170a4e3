/**
 * Holds the test identifiers of the DeFi screens. Protocol rows build theirs from the group id.
 */
export const DEFI_PROTOCOL_POSITION_DETAILS_BALANCE_TEST_ID = 'defi_protocol_position_details_balance';

export const DeFiTestIds = {
  FULL_VIEW: 'defi-full-view',
  EMPTY_STATE: 'defi-empty-state',
  DETAILS: 'defi-protocol-details',
  NETWORK_FILTER: 'defi-positions-network-filter',
  PROTOCOL: (groupId: string) => `defi-protocol-${groupId}`,
} as const;
