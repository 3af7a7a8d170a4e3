import {
  type ActivityItem,
  type ActivityStatus,
  buildTransactionGroup,
  getLocalGroup,
  getTransactionGroupKey,
  toActivityStatus,
} from '@nembra/activity-formatting';
import {
  Box,
  FontWeight,
  Icon,
  IconColor,
  IconSize,
  Spinner,
  Text,
  TextColor,
  TextVariant,
} from '@nembra/design-system';
import { buildEvmCaip19AssetId, isSameHex, toEvmCaipChainId } from '@nembra/primitives';
import { type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectAssetsInfo } from '~/selectors/assets/assetsState';
import { selectTransactions } from '~/selectors/transactionController';
import { formatDateAndTime } from '~/util/intl';
import { STATUS_DISPLAY, useActivityNetworkName } from '../details/cells';
import { TransactionDetailsSelectorIDs } from '../testIds';

const APPROVALS: readonly (TransactionType | undefined)[] = [
  TransactionType.tokenMethodApprove,
  TransactionType.bridgeApproval,
  TransactionType.swapApproval,
];

/** The steps of a payment in order, each with its status. */
export function TransactionDetailsSummary({ item }: { item: ActivityItem }) {
  const { id, nembraPay } = getLocalGroup(item)?.primaryTransaction ?? {};
  const transactions = useSelector(selectTransactions)
    .filter(({ paysFor }) => paysFor !== undefined && paysFor === id)
    // For a conversion, the approvals are left out.
    .filter(({ type }) => item.type !== 'convert' || !APPROVALS.includes(type))
    .filter(isEffective)
    .sort((one, other) => one.time - other.time);
  const { fiat, sourceHash } = nembraPay ?? {};
  // A transaction that a service has sent is not in the wallet's records.
  const hasLeftElsewhere = sourceHash && ![item, ...transactions].some(({ hash }) => isSameHex(hash, sourceHash));
  if (transactions.length === 0 && !fiat?.orderId && !hasLeftElsewhere) return null;

  const hasBought = transactions.length > 0 || sourceHash !== undefined || item.status === 'success';
  const statuses = [
    ...(fiat?.orderId ? [hasBought ? 'success' : item.status] : []),
    ...(hasLeftElsewhere ? ['success'] : []),
    ...transactions.map(({ status }) => toActivityStatus(status)),
    item.status,
  ];
  const counts = { total: statuses.length, completed: statuses.filter((status) => status === 'success').length };
  return (
    <Box twClassName="gap-3 py-3" testID={TransactionDetailsSelectorIDs.SUMMARY}>
      <Text color={TextColor.TextAlternative}>
        {strings(`transaction_details.${item.status === 'failed' ? 'steps_failed' : 'steps_done'}`, counts)}
      </Text>
      {fiat?.orderId ? (
        <TransactionSummaryLine
          title={strings('transaction_details.summary_title.purchase')}
          status={hasBought ? 'success' : item.status}
        />
      ) : null}
      {hasLeftElsewhere ? (
        <TransactionSummaryLine title={strings('transaction_details.summary_title.payment_left')} status="success" />
      ) : null}
      {transactions.map((step) => (
        <SummaryLine key={step.id} transactionMeta={step} />
      ))}
      <ArrivalLine item={item} />
    </Box>
  );
}

/** Whether the chain takes this transaction, of a step and its speed-ups. */
function isEffective(step: TransactionMeta, _index: number, steps: TransactionMeta[]): boolean {
  const key = getTransactionGroupKey(step);
  const sameNonce = steps.filter((other) => getTransactionGroupKey(other) === key);
  return buildTransactionGroup(sameNonce)?.primaryTransaction === step;
}

function SummaryLine({ transactionMeta }: { transactionMeta: TransactionMeta }) {
  const { chainId, status, time, txParams, type } = transactionMeta;
  const network = useActivityNetworkName(toEvmCaipChainId(chainId));
  const approveSymbol = useSelector(selectAssetsInfo)[buildEvmCaip19AssetId(txParams.to ?? '0x', chainId)]?.symbol;
  const approval = approveSymbol
    ? strings('transaction_details.summary_title.bridge_approval', { approveSymbol })
    : strings('transaction_details.summary_title.bridge_approval_loading');
  const title = APPROVALS.includes(type) ? approval : strings('transaction_details.summary_title.payment', { network });
  return <TransactionSummaryLine title={title} status={toActivityStatus(status)} time={time} />;
}

/** The final step, on the chain of the item itself. */
function ArrivalLine({ item }: { item: ActivityItem }) {
  const network = useActivityNetworkName(item.chainId);
  const title = strings('transaction_details.summary_title.arrival', { network });
  return <TransactionSummaryLine title={title} status={item.status} />;
}

function TransactionSummaryLine({ title, status, time }: { title: string; status: ActivityStatus; time?: number }) {
  const { key, color, icon } = STATUS_DISPLAY[status];
  return (
    <Box twClassName="flex-row gap-3">
      {status === 'pending' ? (
        <Spinner
          color={IconColor.WarningDefault}
          spinnerIconProps={{ size: IconSize.Md }}
          testID={TransactionDetailsSelectorIDs.STEP_SPINNER}
        />
      ) : (
        <Icon name={icon} size={IconSize.Md} color={color} />
      )}
      <Box twClassName="flex-1">
        <Text fontWeight={FontWeight.Medium}>{title}</Text>
        <Text
          variant={TextVariant.BodySm}
          color={status === 'success' ? TextColor.TextAlternative : color}
          testID={TransactionDetailsSelectorIDs.STEP_SUBTITLE}
        >
          {status === 'success' && time ? formatDateAndTime(time) : strings(key)}
        </Text>
      </Box>
    </Box>
  );
}
