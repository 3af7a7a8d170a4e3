/*
 * Registers the full action sheet and the trade menu under their route names, with each component
 * supplied by a function.
 */
import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { TradeWalletActions } from './TradeWalletActions';
import { WalletActions } from './WalletActions';

const { SHEET } = RouteNames;

export const WALLET_ACTIONS_SHEETS: ScreenTable = {
  [SHEET.WALLET_ACTIONS]: { getComponent: () => WalletActions },
  [SHEET.TRADE_WALLET_ACTIONS]: { getComponent: () => TradeWalletActions },
};
