import type { ActivityItem, ActivityStatus } from '@nembra/activity-formatting';
import { KeyValueRow, maskOf, SensitiveTextLength } from '@nembra/design-system';
import { toEvmCaipChainId } from '@nembra/primitives';
import type { NembraPay } from '@nembra/transaction-controller';
import { BigNumber } from 'bignumber.js';
import { useSelector } from 'react-redux';
import { strings, type TextKey } from '~/locales/i18n';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { formatFiat } from '~/util/amounts';
import { ActivityDetailsNetworkValue, useActivityNetworkName } from '../details/cells';
import { ActivityDetailsSelectorsIDs, TransactionDetailsSelectorIDs } from '../testIds';
import { resolveSentFiat } from './resolveTwoAssetData';
import { useActivityPayMetadata } from './usePayMetadata';

/**
 * The fees and the total, in dollars, of a payment made with another token or from another chain. Until it has ended,
 * these are the highest possible ones.
 */
export function ActivityDetailsPayFeesAndTotal({ pay, status }: { pay: NembraPay; status: ActivityStatus }) {
  const { isPostQuote, networkFeeFiat, targetFiat, totalFiat } = pay;
  const isPending = status === 'pending';
  const networkFee = (
    <DollarRow
      label={isPending ? 'activity_details.highest_fee' : 'activity_details.network_fee'}
      value={networkFeeFiat}
      testID={ActivityDetailsSelectorsIDs.FEE_ROW}
    />
  );
  // A failed payment has cost only the network fees of its steps.
  if (status === 'failed' || status === 'cancelled') return networkFee;
  return (
    <>
      {networkFee}
      <DollarRow
        label="activity_details.bridge_fee"
        value={getBridgeFee(pay)}
        testID={TransactionDetailsSelectorIDs.TRANSACTION_FEE}
      />
      {isPostQuote ? (
        <DollarRow
          label={isPending ? 'transaction_details.you_get' : 'activity_details.you_got'}
          value={targetFiat}
          testID={ActivityDetailsSelectorsIDs.TOTAL_ROW}
        />
      ) : (
        <DollarRow
          label={isPending ? 'activity_details.highest_total' : 'activity_details.total'}
          value={totalFiat}
          testID={ActivityDetailsSelectorsIDs.TOTAL_ROW}
        />
      )}
    </>
  );
}

/** In whole cents, so that the rounded rows add up to the rounded total. */
function getBridgeFee(pay: NembraPay): string | undefined {
  const toCents = (dollars: BigNumber.Value = Number.NaN) => new BigNumber(dollars).decimalPlaces(2);
  const fee = toCents(resolveSentFiat(pay)).minus(toCents(pay.networkFeeFiat)).minus(toCents(pay.targetFiat));
  return fee.isNaN() ? pay.bridgeFeeFiat : BigNumber.max(0, fee).toFixed();
}

function DollarRow({ label, value, testID }: { label: TextKey; value: string | undefined; testID: string }) {
  const isHidden = useSelector(selectPrivacyMode);
  const dollars = new BigNumber(value || Number.NaN);
  if (!dollars.isFinite()) return null;
  const text = isHidden ? maskOf(SensitiveTextLength.Short) : formatFiat(dollars, 'usd', 2);
  return <KeyValueRow keyLabel={strings(label)} value={text} testID={testID} />;
}

/** The network from which the payment was made. Hidden for a deposit, where it means nothing to the user. */
export function ActivityDetailsPayNetworkRow({ item, isDeposit }: { item: ActivityItem; isDeposit: boolean }) {
  const payChainId = useActivityPayMetadata(item)?.chainId;
  const chainId = payChainId ? toEvmCaipChainId(payChainId) : item.chainId;
  const name = useActivityNetworkName(chainId);
  if (isDeposit) return null;
  return (
    <KeyValueRow
      testID={ActivityDetailsSelectorsIDs.NETWORK_ROW}
      keyLabel={strings('activity_details.network')}
      value={<ActivityDetailsNetworkValue chainId={chainId} name={name} />}
    />
  );
}
