export const NetworkApprovalBottomSheetSelectorsIDs = {
  DISPLAY_NAME: 'approve-network-display-name-id',
  CONTAINER: 'approve-network-modal',
  CANCEL_BUTTON: 'approve-network-cancel-button',
  APPROVE_BUTTON: 'approve-network-approve-button',
  CANCEL_NETWORK_CHECK: 'cancel-check-safe-network-approve',
  CONFIRM_NETWORK_CHECK: 'confirm-check-safe-network-approve',
} as const;

export const NetworkAddedBottomSheetSelectorsIDs = {
  CLOSE_NETWORK_BUTTON: 'close-network-button',
  SWITCH_NETWORK_BUTTON: 'switch-to-network-button',
} as const;

export const MISSMATCH_RPC_URL_TEST_ID = 'networks.rpc-url-missmatch-review-and-compare';

export const NETWORK_MULTI_SELECTOR_TEST_IDS = {
  CONTAINER: 'network-manager',
  POPULAR_TAB: 'network-manager-popular-tab',
  CUSTOM_TAB: 'network-manager-custom-tab',
  SELECT_ALL_NETWORKS_SECTION_ID: 'select-all-networks-section',
  ADDITIONAL_NETWORK_SECTION_ID: 'additional-network-section',
  NETWORK_LIST_ITEM: (caipChainId: string, isSelected: boolean) =>
    `network-list-item-${caipChainId}-${isSelected ? 'selected' : 'not-selected'}`,
} as const;

export const NetworkDetailsViewSelectorsIDs = {
  CONTAINER: 'network-details-view-container',
  ADD_CUSTOM_NETWORK_BUTTON: 'network-details-view-add-button',
  NETWORK_NAME_INPUT: 'network-details-view-name-input',
  BLOCK_EXPLORER_INPUT: 'network-details-view-block-explorer-input',
  ADD_BLOCK_EXPLORER: 'network-details-view-add-block-explorer-button',
  RPC_URL_INPUT: 'network-details-view-rpc-url-input',
  CHAIN_INPUT: 'network-details-view-chain-id-input',
  NETWORKS_SYMBOL_INPUT: 'network-details-view-symbol-input',
  RPC_WARNING_BANNER: 'network-details-view-rpc-warning',
  ICON_BUTTON_RPC: 'network-details-view-rpc-dropdown',
  ICON_BUTTON_BLOCK_EXPLORER: 'network-details-view-block-explorer-dropdown',
  ADD_RPC_BUTTON: 'network-details-view-add-rpc-button',
  RPC_SHEET_SUBMIT_ERROR: 'network-details-view-rpc-sheet-submit-error',
  BLOCK_EXPLORER_SHEET_SUBMIT_ERROR: 'network-details-view-block-explorer-sheet-submit-error',
  SHEET_SUBMIT_BUTTON: 'network-details-view-sheet-submit-button',
  RPC_NAME_INPUT: 'network-details-view-rpc-name-input',
  REMOVE_NETWORK_BUTTON: 'network-details-view-remove-network-button',
  USE_THIS_NETWORK_BUTTON: 'network-details-view-use-this-network-button',
  POPULAR_NETWORKS_CONTAINER: 'network-details-view-popular-networks',
  CUSTOM_NETWORKS_CONTAINER: 'network-details-view-custom-networks',
} as const;

export const NetworksManagementViewSelectorsIDs = {
  CONTAINER: 'networks-settings-container',
  SEARCH_INPUT: 'networks-settings-search-input',
  SECTION_LIST: 'networks-settings-section-list',
  ADDED_MAINNETS_SECTION: 'networks-settings-added-mainnets-section',
  ADDED_TESTNETS_SECTION: 'networks-settings-added-testnets-section',
  AVAILABLE_NETWORKS_SECTION: 'networks-settings-available-networks-section',
  ADD_CUSTOM_NETWORK_BUTTON: 'networks-settings-add-custom-network-button',
  NETWORK_ITEM: (id: string) => `networks-settings-network-item-${id}`,
  NETWORK_MENU_BUTTON: (id: string) => `networks-settings-menu-button-${id}`,
  DELETE_MODAL: 'networks-settings-delete-modal',
  DELETE_CONFIRM_BUTTON: 'networks-settings-delete-confirm-button',
  DELETE_CANCEL_BUTTON: 'networks-settings-delete-cancel-button',
  EMPTY_STATE: 'networks-settings-empty-state',
} as const;

export const NETWORK_SELECTOR_TEST_IDS = { CONTEXTUAL_NETWORK_PICKER: 'contextual-network-picker' } as const;

export const NetworkListModalSelectorsIDs = {
  SCROLL: 'other-networks-scroll',
  TEST_NET_TOGGLE: 'test-network-switch-id',
  DELETE_NETWORK: 'delete-network-button',
  OTHER_LIST: 'other-network-name',
  ADD_BUTTON: 'add-network-button',
  TOOLTIP: 'popular-networks-information-tooltip',
  CUSTOM_NETWORK_CELL: (id: string) => `network-cell-${id}`,
} as const;

export const NETWORK_LIST_BOTTOM_SHEET = 'NETWORK_LIST_BOTTOM_SHEET';

export const NETWORK_CONNECTION_BANNER_TEST_ID = 'network-connection-banner';
