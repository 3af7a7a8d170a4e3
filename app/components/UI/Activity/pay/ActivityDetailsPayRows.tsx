import type { ActivityItem } from '@nembra/activity-formatting';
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
import { useActivityPayMetadata } from './usePayMetadata';

/** The fees and the total, in dollars, of a payment made with another token or from another chain. */
export function ActivityDetailsPayFeesAndTotal({
  pay,
  networkFeeLabel = 'activity_details.network_fee',
}: {
  pay: NembraPay;
  networkFeeLabel?: TextKey;
}) {
  const { bridgeFeeFiat, isPostQuote, networkFeeFiat, targetFiat, totalFiat } = pay;
  return (
    <>
      <DollarRow label={networkFeeLabel} value={networkFeeFiat} testID={ActivityDetailsSelectorsIDs.FEE_ROW} />
      <DollarRow
        label="activity_details.bridge_fee"
        value={bridgeFeeFiat}
        testID={TransactionDetailsSelectorIDs.TRANSACTION_FEE}
      />
      {isPostQuote ? (
        <DollarRow label="activity_details.you_got" value={targetFiat} testID={ActivityDetailsSelectorsIDs.TOTAL_ROW} />
      ) : (
        <DollarRow label="activity_details.total" value={totalFiat} testID={ActivityDetailsSelectorsIDs.TOTAL_ROW} />
      )}
    </>
  );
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
