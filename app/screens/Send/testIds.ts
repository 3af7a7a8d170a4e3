import { AmountEntrySelectorsIDs } from '~/components/UI/AmountEntry/testIds';

export const SendAssetSelectorsIDs = {
  CONTAINER: 'send-asset',
  SEARCH_INPUT: 'send-asset-search',
  TOKENS_TAB: 'send-asset-tokens',
  NFTS_TAB: 'send-asset-nfts',
  nft: (tokenId: string) => `send-asset-nft-${tokenId}`,
  row: (symbol: string, chainId: string) => `send-asset-${chainId}-${symbol}`,
} as const;

export const SendAmountSelectorsIDs = {
  ...AmountEntrySelectorsIDs,
  CONTAINER: 'send-amount',
  CURRENCY_TAG: 'send-amount-currency-tag',
  BALANCE: 'send-amount-balance',
  NOTICE: 'send-amount-notice',
} as const;

export const SendRecipientSelectorsIDs = {
  CONTAINER: 'send-recipient',
  ADDRESS_INPUT: 'send-recipient-input',
  PASTE_BUTTON: 'send-recipient-paste',
  SCAN_BUTTON: 'send-recipient-scan',
  ERROR: 'send-recipient-error',
  REFUSAL: 'send-recipient-refusal',
  MEMO_INPUT: 'send-recipient-memo',
  MEMO_KIND: 'send-recipient-memo-kind',
  WARNING: 'send-recipient-warning',
  ROW: 'send-recipient-row',
  REVIEW_BUTTON: 'send-recipient-review',
} as const;

export const SendReviewSelectorsIDs = {
  FAILURE: 'send-review-failure',
  ALERT_MODAL: 'send-alert-modal',
  ACKNOWLEDGE_BUTTON: 'send-alert-modal-acknowledge',
  CANCEL_BUTTON: 'send-alert-modal-cancel',
  NAV_BACK: 'send-alert-modal-nav-back',
  NAV_FORWARD: 'send-alert-modal-nav-forward',
} as const;
