import {
  type ActivityFee,
  type ActivityItem,
  type ActivityTokenAmount,
  addTokenAmounts,
  describeNativeAsset,
  feeToFiatNumber,
  GAS_FEE_SPONSORED,
  getLocalGroup,
  readWholeNumber,
  tokenToFiatNumber,
} from '@nembra/activity-formatting';
import { KeyValueRow } from '@nembra/design-system';
import type { ReactElement } from 'react';
import { strings } from '~/locales/i18n';
import { getHighestFeeWei } from '../replace/getBumpParamsForCancelSpeedup';
import { type ActivityAmounts, useActivityAmounts } from '../source/useActivityAmounts';
import { ActivityDetailsSelectorsIDs, TransactionDetailsSelectorIDs } from '../testIds';
import { PaidByNembra } from '../trades/PaidByNembra';
import { AmountPair, AmountValue } from './AmountValue';
import { getFeeLabel } from './getFeeLabel';

/** The rows for an item's fees and, if it spent a `token`, for the total of both. */
export function useCostRows(item: ActivityItem, token: ActivityTokenAmount | undefined): ReactElement[] {
  const amounts = useActivityAmounts(item.chainId);
  const group = getLocalGroup(item);
  const { fees = [] } = item.data;

  // For a transaction that another service sends, the account pays no network fee.
  if (item.status === 'pending' && group && !group.primaryTransaction.isExternalSign && fees.length === 0) {
    const highest = {
      ...describeNativeAsset(item.chainId, group.nativeAssetSymbol),
      amount: String(getHighestFeeWei(group.primaryTransaction)),
    };
    return [
      <KeyValueRow
        key="highest"
        testID={ActivityDetailsSelectorsIDs.FEE_ROW}
        keyLabel={strings('activity_details.highest_fee')}
        value={<AmountValue amounts={amounts} token={highest} isFee />}
      />,
    ];
  }

  const rows = fees.map((fee) => (
    <KeyValueRow
      key={`${fee.type}-${fee.symbol}`}
      testID={
        fee.type === 'bridge' ? TransactionDetailsSelectorIDs.TRANSACTION_FEE : ActivityDetailsSelectorsIDs.FEE_ROW
      }
      keyLabel={getFeeLabel(fee)}
      value={
        fee.type === GAS_FEE_SPONSORED ? (
          <PaidByNembra />
        ) : (
          <AmountPair fiat={amounts.formatFiat(feeToFiatNumber(fee, amounts.rates))} native={amounts.formatFee(fee)} />
        )
      }
    />
  ));
  const hasSpent = item.status === 'success' && token?.direction === 'out';
  const total = hasSpent ? getTotal(token, fees, amounts) : undefined;
  if (!total) return rows;
  return [
    ...rows,
    <KeyValueRow
      key="total"
      testID={ActivityDetailsSelectorsIDs.TOTAL_ROW}
      keyLabel={strings('activity_details.total')}
      value={<AmountPair {...total} />}
    />,
  ];
}

/**
 * The total in fiat if every part has a price, and in the token if all parts are paid in it. An incomplete sum is never
 * shown.
 */
function getTotal(token: ActivityTokenAmount, fees: readonly ActivityFee[], amounts: ActivityAmounts) {
  const paid = fees.filter(({ amount }) => readWholeNumber(amount));
  if (paid.length === 0 || !readWholeNumber(token.amount)) return undefined;
  const values = [tokenToFiatNumber(token, amounts.rates), ...paid.map((fee) => feeToFiatNumber(fee, amounts.rates))];
  const worth = values.every((value) => value !== undefined) ? values.reduce((sum, value) => sum + value) : undefined;
  const isOneAsset = paid.every(({ assetId }) => assetId === token.assetId);
  const sum = isOneAsset ? addTokenAmounts([token, ...paid]) : undefined;
  const fiat = amounts.formatFiat(worth);
  const native = sum && amounts.formatSum({ ...token, ...sum });
  return (fiat ?? native) ? { fiat, native } : undefined;
}
