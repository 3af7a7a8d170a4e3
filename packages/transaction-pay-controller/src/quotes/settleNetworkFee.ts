import { describeNativeAsset, getActivityTokenAddress, getLocalActivityFees } from '@nembra/activity-formatting';
import { type Hex, toEvmCaipChainId } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { BigNumber } from 'bignumber.js';
import type { TransactionPayControllerMessenger } from '../types';
import { getNativeToken, getTokenFiatRate } from '../utils/tokens';
import { updateTransaction } from '../utils/transactions';
import { log } from './log';

/**
 * Replaces the highest possible network fee of a payment that has ended with what its steps have paid. Never throws,
 * because the payment's outcome must not depend on it.
 */
export function settleNetworkFee(transactionId: string, messenger: TransactionPayControllerMessenger): void {
  try {
    const { transactions } = messenger.call('TransactionController:getState');
    const steps = transactions.filter(({ paysFor }) => paysFor === transactionId);
    const paid = BigNumber.sum(0, ...steps.flatMap((step) => readFeesUsd(step, messenger)));
    updateTransaction({ transactionId, messenger, note: 'Network fees of the payment' }, (record) => {
      const { networkFeeFiat = 0, totalFiat = Number.NaN } = record.nembraPay ?? {};
      const total = new BigNumber(totalFiat).minus(networkFeeFiat).plus(paid);
      if (total.isNaN()) return;
      record.nembraPay = { ...record.nembraPay, networkFeeFiat: paid.toFixed(), totalFiat: total.toFixed() };
    });
  } catch (error) {
    log('Failed to read the network fees of a payment', { transactionId, error });
  }
}

function readFeesUsd(step: TransactionMeta, messenger: TransactionPayControllerMessenger): BigNumber[] {
  const { chainId } = step;
  const coin = describeNativeAsset(toEvmCaipChainId(chainId));
  const fees = getLocalActivityFees({ initialTransaction: step, primaryTransaction: step }, coin) ?? [];
  return fees.map((fee) => {
    // For example a sponsored fee.
    if (!fee.amount) return new BigNumber(0);
    const token = (getActivityTokenAddress(fee) as Hex | undefined) ?? getNativeToken(chainId);
    // Without a price, the highest fee stays.
    const { usdRate = Number.NaN } = getTokenFiatRate(messenger, token, chainId) ?? {};
    return new BigNumber(fee.amount).shiftedBy(-(fee.decimals ?? 0)).times(usdRate);
  });
}
