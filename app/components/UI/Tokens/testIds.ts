export const getAssetTestId = (symbol: string) => `asset-${symbol}`;

export const BALANCE_TEST_ID = 'balance-test-id';
export const SECONDARY_BALANCE_TEST_ID = 'secondary-balance-test-id';
export const SECONDARY_BALANCE_BUTTON_TEST_ID = 'secondary-balance-button-test-id';
export const TOKEN_AMOUNT_BALANCE_TEST_ID = 'token-amount-balance-test-id';

export const WalletAssetSelectorsIDs = { STAKED_ETHEREUM: getAssetTestId('ETH') } as const;
export const WalletAssetSelectorsText = { STAKED_ETHEREUM_AMOUNT: '1 ETH' } as const;
export const WalletAssetSelectorsRegex = { FIAT_BALANCE: /\$\d[\d,]*\.\d{2}/ } as const;

export const WalletViewSelectorsIDs = {
  WALLET_CONTAINER: 'wallet-screen',
  WALLET_SCROLL_VIEW: 'wallet-scroll-view',
  ACCOUNT_PICKER: 'account-picker',
  TOKENS_FULL_VIEW: 'tokens-full-view',
  TOKENS_SKELETON: 'tokens-skeleton',
  TOKENS_EMPTY_STATE: 'tokens-empty-state',
  VIEW_ALL_TOKENS: 'view-all-tokens',
  TOKEN_NETWORK_FILTER: 'token-network-filter',
  SORT_BUTTON: 'token-sort-button',
  IMPORT_TOKEN_BUTTON: 'import-token-button',
  IMPORT_NFT_BUTTON: 'import-collectible-button',
} as const;
