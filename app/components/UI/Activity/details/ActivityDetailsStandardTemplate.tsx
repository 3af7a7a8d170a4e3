import { type ActivityItem, type ActivityTokenAmount, getLocalGroup } from '@nembra/activity-formatting';
import { KeyValueRow } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { strings, type TextKey } from '~/locales/i18n';
import { formatDateAndTime } from '~/util/intl';
import { ActivityDetailsPayFeesAndTotal, ActivityDetailsPayNetworkRow } from '../pay/ActivityDetailsPayRows';
import { OpenAllowances } from '../pay/OpenAllowances';
import { PaidWithRow } from '../pay/PaidWithRow';
import { TransactionDetailsRetry } from '../pay/TransactionDetailsRetry';
import { TransactionDetailsSummary } from '../pay/TransactionDetailsSummary';
import { useActivityPayFiat } from '../pay/usePayMetadata';
import { PendingActions } from '../replace/PendingActions';
import { useActivityAmounts } from '../source/useActivityAmounts';
import { ActivityDetailsSelectorsIDs } from '../testIds';
import { ActivityDetailsBlockExplorerButton } from './ActivityDetailsBlockExplorerButton';
import { ActivityDetailsOutcome } from './ActivityDetailsOutcome';
import { ActivityDetailsTemplateFrame, DetailsDivider } from './ActivityDetailsTemplateFrame';
import { AmountValue } from './AmountValue';
import {
  ActivityDetailsAccountValue,
  ActivityDetailsNetworkValue,
  ActivityDetailsStatus,
  ActivityDetailsTransactionId,
  useActivityNetworkName,
} from './cells';
import { getTitle } from './getTitle';
import { SaveRecipientButton } from './SaveRecipientButton';
import { useCostRows } from './useCostRows';

type StandardTemplateProps = {
  item: ActivityItem;
  header: ReactNode;
  /** Replaces the outcome that is read from the transaction itself. */
  outcome?: ReactNode;
  addressRows?: { from?: string; to?: string; spender?: string; contract?: string };
  /** The second token, which was paid or received besides the header's amount. The total is then calculated with it. */
  token?: ActivityTokenAmount;
  /** Replaces the network's name if the item involves several networks. */
  networkValue?: ReactNode;
  /** Shown below the row with the transaction's id. */
  hashRows?: ReactNode;
  /** Shown above the block explorer button. */
  actions?: ReactNode;
  /** Replaces the block explorer button. */
  explorerButton?: ReactNode;
  showTotal?: boolean;
  showFeesAndTotal?: boolean;
};

const ADDRESS_LABELS = {
  from: 'activity_details.from',
  to: 'activity_details.to',
  spender: 'activity_details.spender',
  contract: 'activity_details.contract',
} as const satisfies Record<string, TextKey>;

export function ActivityDetailsStandardTemplate({
  item,
  header,
  outcome = <ActivityDetailsOutcome item={item} />,
  addressRows = {},
  token,
  networkValue,
  hashRows,
  actions,
  explorerButton,
  showTotal = true,
  showFeesAndTotal = true,
}: StandardTemplateProps) {
  const { chainId, hash, status } = item;
  const networkName = useActivityNetworkName(chainId);
  const amounts = useActivityAmounts(chainId);
  const costRows = useCostRows(item, showTotal ? (token ?? item.data.token) : undefined);
  const nonce = getLocalGroup(item)?.nonce;
  const pay = useActivityPayFiat(item);
  const hasCosts = showFeesAndTotal && (pay !== undefined || costRows.length > 0);
  const costs = pay ? <ActivityDetailsPayFeesAndTotal pay={pay} status={status} /> : costRows;

  const metadata = (
    <>
      {/* For a pending item, the progress bar above already shows since when it has been waiting. */}
      {status === 'pending' ? null : <StatusAndDateRows item={item} />}
      {Object.entries(ADDRESS_LABELS).map(([role, label]) => {
        const address = addressRows[role as keyof typeof ADDRESS_LABELS];
        return address ? (
          <KeyValueRow
            key={role}
            keyLabel={strings(label)}
            keyTextProps={{ style: { flexShrink: 0 } }}
            value={<ActivityDetailsAccountValue address={address} chainId={chainId} />}
          />
        ) : null;
      })}
      {token?.amount && token !== item.data.token ? (
        <KeyValueRow
          keyLabel={strings(token.direction === 'out' ? 'activity_details.you_paid' : 'activity_details.you_got')}
          value={<AmountValue amounts={amounts} token={token} />}
        />
      ) : null}
      {item.data.soldTokens?.map((sold) => (
        <KeyValueRow
          key={sold.assetId}
          keyLabel={strings('activity_details.you_paid')}
          value={<AmountValue amounts={amounts} token={sold} />}
        />
      ))}
      <PaidWithRow item={item} />
      {pay && !networkValue ? (
        <ActivityDetailsPayNetworkRow item={item} isDeposit={false} />
      ) : (
        <KeyValueRow
          testID={ActivityDetailsSelectorsIDs.NETWORK_ROW}
          keyLabel={strings('activity_details.network')}
          value={networkValue ?? <ActivityDetailsNetworkValue chainId={chainId} name={networkName} />}
        />
      )}
    </>
  );

  const details = (
    <>
      {hasCosts ? costs : null}
      <TransactionDetailsSummary item={item} />
      <OpenAllowances item={item} />
      {hasCosts && (nonce ?? hash) ? <DetailsDivider /> : null}
      {nonce ? <KeyValueRow keyLabel={strings('activity_details.nonce')} value={String(Number(nonce))} /> : null}
      {hash ? (
        <KeyValueRow
          keyLabel={strings('activity_details.transaction_id')}
          value={<ActivityDetailsTransactionId hash={hash} />}
        />
      ) : null}
      {hashRows}
    </>
  );

  return (
    <ActivityDetailsTemplateFrame
      title={getTitle(item)}
      hero={
        <>
          {header}
          {outcome}
        </>
      }
      metadata={metadata}
      details={hasCosts || nonce || hash ? details : undefined}
      footer={
        <>
          <PendingActions item={item} place="details" />
          <TransactionDetailsRetry item={item} />
          <SaveRecipientButton item={item} to={addressRows.to} />
          {actions}
          {explorerButton ?? (
            <ActivityDetailsBlockExplorerButton chainId={chainId} hash={hash} isQuiet={status === 'pending'} />
          )}
        </>
      }
    />
  );
}

function StatusAndDateRows({ item }: { item: ActivityItem }) {
  return (
    <>
      <KeyValueRow
        testID={ActivityDetailsSelectorsIDs.STATUS_ROW}
        keyLabel={strings('activity_details.status')}
        value={<ActivityDetailsStatus status={item.status} />}
      />
      <KeyValueRow
        testID={ActivityDetailsSelectorsIDs.DATE_ROW}
        keyLabel={strings('activity_details.date')}
        value={formatDateAndTime(item.timestamp)}
      />
      <DetailsDivider />
    </>
  );
}
