/*
 * Test ids and texts for the wallet action sheets, kept apart from the components so that tests
 * can import them alone.
 */
import { assetOverviewTexts } from '~/locales/en/asset_overview';

/**
 * The button ids do more than serve tests: the action table uses them to tell its entries apart.
 */
export const WalletActionsBottomSheetSelectorsIDs = {
  MENU_CONTAINER: 'wallet-actions-bottom-sheet-menu-container',
  MENU_BOTTOM_STROKE: 'wallet-actions-bottom-sheet-menu-bottom-stroke',
  SEND_BUTTON: 'wallet-send-button',
  RECEIVE_BUTTON: 'wallet-receive-action',
  SWAP_BUTTON: 'wallet-actions-bottom-sheet-swap-button',
  BATCH_SELL_BUTTON: 'wallet-actions-bottom-sheet-batch-sell-button',
  BUY_BUTTON: 'wallet-buy-action',
  BUY_UNIFIED_BUTTON: 'wallet-buy-unified-action',
  SELL_BUTTON: 'wallet-sell-action',
  DEPOSIT_BUTTON: 'wallet-deposit-action',
  BRIDGE_BUTTON: 'wallet-bridge-button',
  EARN_BUTTON: 'wallet-earn-action',
  PERPS_BUTTON: 'wallet-perps-action',
  PERPS_MODE_BADGE: 'wallet-perps-mode-badge',
  PREDICT_BUTTON: 'wallet-predict-action',
} as const;

/**
 * Taken from the English locale, so a change of wording there reaches the tests without an edit
 * here.
 */
export const WalletActionsBottomSheetSelectorsText = {
  PERPS_DESCRIPTION: assetOverviewTexts.perps_description,
  PREDICT_DESCRIPTION: assetOverviewTexts.predict_description,
} as const;

export const TradeWalletActionsTestIds = {
  CONTAINER: 'trade-wallet-actions',
  BACKDROP: 'trade-wallet-actions-backdrop',
  HOLE: 'trade-wallet-actions-hole',
} as const;
