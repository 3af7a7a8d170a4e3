/*
 * Connects the route names of the trading feature with their components, in one table for full
 * screens and one for sheets. An entry holds a function instead of the component itself, so the
 * imported binding is read when that function is called and not while the table is being built.
 * This also tolerates an import cycle between a screen and this module.
 */
import { RouteNames } from '~/navigation/routes';
import { passParams, type ScreenTable } from '~/util/navigation/createStack';
import { BridgeView } from './BridgeView';
import { RecurringIntervalSheet } from './orders/RecurringIntervalSheet';
import { PostTradeBottomSheet } from './postTrade/PostTradeBottomSheet';
import { QuoteSelectorSheet } from './quote/QuoteSelectorSheet';
import { RecipientSelectorSheet } from './quote/RecipientSelectorSheet';
import { BridgeTokenSelector } from './selector/BridgeTokenSelector';
import { NetworkListModal } from './selector/NetworkListModal';
import { BlockExplorersModal } from './sheets/BlockExplorersModal';
import { HighRateAlertModal } from './sheets/HighRateAlertModal';
import { MissingPriceModal } from './sheets/MissingPriceModal';
import { PriceImpactModal } from './sheets/PriceImpactModal';
import { SwapCustomSlippageModal, SwapDefaultSlippageModal } from './sheets/SlippageModals';
import { TokenWarningModal } from './sheets/TokenWarningModal';

const { BRIDGE } = RouteNames;
/**
 * The sheet names are nested under `BRIDGE`. Both tables use the names as computed keys, so if two
 * names in a table were equal, the later entry would silently replace the earlier one.
 */
const { MODALS } = BRIDGE;

/**
 * The main view is the one entry with `initialParams`; the selector and the sheets are registered
 * without them.
 */
export const BRIDGE_SCREENS: ScreenTable = {
  [BRIDGE.BRIDGE_VIEW]: { getComponent: () => BridgeView, initialParams: passParams },
  [BRIDGE.TOKEN_SELECTOR]: { getComponent: () => BridgeTokenSelector },
};

/**
 * Code that opens a sheet has to navigate with the same `MODALS` constant that is its key here.
 */
export const BRIDGE_SHEETS: ScreenTable = {
  [MODALS.CUSTOM_SLIPPAGE_MODAL]: { getComponent: () => SwapCustomSlippageModal },
  [MODALS.DEFAULT_SLIPPAGE_MODAL]: { getComponent: () => SwapDefaultSlippageModal },
  [MODALS.HIGH_RATE_ALERT_MODAL]: { getComponent: () => HighRateAlertModal },
  [MODALS.MISSING_PRICE_MODAL]: { getComponent: () => MissingPriceModal },
  [MODALS.NETWORK_LIST_MODAL]: { getComponent: () => NetworkListModal },
  [MODALS.POST_TRADE_MODAL]: { getComponent: () => PostTradeBottomSheet },
  [MODALS.PRICE_IMPACT_MODAL]: { getComponent: () => PriceImpactModal },
  [MODALS.QUOTE_SELECTOR_MODAL]: { getComponent: () => QuoteSelectorSheet },
  [MODALS.RECIPIENT_SELECTOR_MODAL]: { getComponent: () => RecipientSelectorSheet },
  [MODALS.RECURRING_INTERVAL_MODAL]: { getComponent: () => RecurringIntervalSheet },
  [MODALS.TOKEN_WARNING_MODAL]: { getComponent: () => TokenWarningModal },
  [MODALS.TRANSACTION_DETAILS_BLOCK_EXPLORER]: { getComponent: () => BlockExplorersModal },
};
