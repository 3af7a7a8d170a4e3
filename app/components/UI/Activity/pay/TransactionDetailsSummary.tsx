import { type ActivityItem, type ActivityStatus, getLocalGroup, toActivityStatus } from '@nembra/activity-formatting';
import { Box, FontWeight, Icon, IconSize, Text, TextColor, TextVariant } from '@nembra/design-system';
import { buildEvmCaip19AssetId, toEvmCaipChainId } from '@nembra/primitives';
import { type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectAssetsInfo } from '~/selectors/assets/assetsState';
import { selectTransactions } from '~/selectors/transactionController';
import { STATUS_DISPLAY, useActivityNetworkName } from '../details/cells';
import { formatDateAndTime } from '../formatDates';
import { TransactionDetailsSelectorIDs } from '../testIds';

const APPROVALS: readonly (TransactionType | undefined)[] = [
  TransactionType.tokenMethodApprove,
  TransactionType.bridgeApproval,
  TransactionType.swapApproval,
];

/** The transactions that have carried out a payment, in their order, and how each of them stands. */
export function TransactionDetailsSummary({ item }: { item: ActivityItem }) {
  const id = getLocalGroup(item)?.primaryTransaction.id;
  const steps = useSelector(selectTransactions)
    .filter(({ paysFor }) => paysFor !== undefined && paysFor === id)
    .sort((one, other) => one.time - other.time);
  if (steps.length === 0) return null;
  return (
    <Box twClassName="gap-3 py-3" testID={TransactionDetailsSelectorIDs.SUMMARY}>
      <Text color={TextColor.TextAlternative}>{strings('transaction_details.steps')}</Text>
      {steps.map((step) => (
        <SummaryLine key={step.id} transactionMeta={step} />
      ))}
      <ArrivalLine item={item} />
    </Box>
  );
}

function SummaryLine({ transactionMeta }: { transactionMeta: TransactionMeta }) {
  const { chainId, status, time, txParams, type } = transactionMeta;
  const network = useActivityNetworkName(toEvmCaipChainId(chainId));
  const token = useSelector(selectAssetsInfo)[buildEvmCaip19AssetId(txParams.to ?? '0x', chainId)];
  const title = APPROVALS.includes(type)
    ? strings('transaction_details.approval', { token: token?.symbol ?? strings('transaction_details.the_token') })
    : strings('transaction_details.payment', { network });
  return <TransactionSummaryLine title={title} status={toActivityStatus(status)} time={time} />;
}

/** What was paid for has its own chain, and is done last. */
function ArrivalLine({ item }: { item: ActivityItem }) {
  const network = useActivityNetworkName(item.chainId);
  return <TransactionSummaryLine title={strings('transaction_details.arrival', { network })} status={item.status} />;
}

function TransactionSummaryLine({ title, status, time }: { title: string; status: ActivityStatus; time?: number }) {
  const { key, color, icon } = STATUS_DISPLAY[status];
  return (
    <Box twClassName="flex-row gap-3">
      <Icon name={icon} size={IconSize.Md} color={color} />
      <Box twClassName="flex-1">
        <Text fontWeight={FontWeight.Medium}>{title}</Text>
        <Text variant={TextVariant.BodySm} color={status === 'success' ? TextColor.TextAlternative : color}>
          {status === 'success' && time ? formatDateAndTime(time) : strings(key)}
        </Text>
      </Box>
    </Box>
  );
}
