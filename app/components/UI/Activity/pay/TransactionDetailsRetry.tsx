import type { ActivityItem, ActivityKind } from '@nembra/activity-formatting';
import { Button } from '@nembra/design-system';
import { strings, type TextKey } from '~/locales/i18n';
import { openTable } from '~/util/tables';
import { ActivityDetailsSelectorsIDs } from '../testIds';

const retries = openTable('activity', 'retries');

/** The button labels for repeating a successful payment. */
const AGAIN: Partial<Record<ActivityKind, TextKey>> = {
  predictionsAddFunds: 'predict.transactions.fund_again',
  predictionsWithdrawFunds: 'predict.deposit.withdraw',
};

/** Retries a failed payment or starts a similar one. The user confirms a new transaction, so nothing is sent twice. */
export function TransactionDetailsRetry({ item: { status, type } }: { item: ActivityItem }) {
  const label = status === 'failed' ? 'activity_details.retry' : status === 'success' ? AGAIN[type] : undefined;
  const useRetry = label ? retries.find(type) : undefined;
  return label && useRetry ? <RetryButton key={type} useRetry={useRetry} label={label} /> : null;
}

function RetryButton({ useRetry, label }: { useRetry: ReturnType<typeof retries.find> & {}; label: TextKey }) {
  const retry = useRetry();
  return (
    <Button size="lg" isFullWidth onPress={() => void retry()} testID={ActivityDetailsSelectorsIDs.RETRY_BUTTON}>
      {strings(label)}
    </Button>
  );
}

export const canRepeat = ({ status, type }: ActivityItem) =>
  (status === 'failed' || (status === 'success' && type in AGAIN)) && retries.names().includes(type);
