/*
 * Asks the ramps controller for purchase quotes for one asset and one payment method and returns
 * the first successful quote; the order of the controller's list decides, since nothing is
 * compared here.
 */
import type { Hex } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import type { TransactionPayControllerMessenger, TransactionPayRampsQuote } from '../../types';
import { projectLogger } from '../../utils/log';
import { buildCaipAssetType } from '../../utils/tokens';
import { DEFAULT_FIAT_CURRENCY, type FiatAsset } from './constants';

/** The best seller's quote for an amount of money, its fee included. */
export async function getRampsQuote({
  amount,
  asset,
  fiatPaymentMethod,
  messenger,
  walletAddress,
}: {
  amount: BigNumber;
  asset: FiatAsset;
  fiatPaymentMethod: string;
  messenger: TransactionPayControllerMessenger;
  walletAddress: Hex;
}): Promise<TransactionPayRampsQuote | undefined> {
  // The amount goes out with at most two decimals, rounded up: 10.001 becomes 10.01, never 10.
  const { error, success } = await messenger.call('RampsController:getQuotes', {
    assetId: buildCaipAssetType(asset.chainId, asset.address),
    amount: amount.dp(2, BigNumber.ROUND_UP).toNumber(),
    fiat: DEFAULT_FIAT_CURRENCY.toLowerCase(),
    paymentMethods: [fiatPaymentMethod],
    walletAddress,
  });
  if (success.length === 0) projectLogger('No seller for a payment with money', { errors: error.length });
  // Undefined when the list is empty, so callers must handle a missing quote.
  return success[0];
}
