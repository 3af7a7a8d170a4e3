import type { ActivityItem, ActivityKind } from '@nembra/activity-formatting';
import { Button } from '@nembra/design-system';
import { strings, type TextKey } from '~/locales/i18n';
import { openTable } from '~/util/tables';
import { ActivityDetailsSelectorsIDs } from '../testIds';

const retries = openTable('activity', 'retries');

/** What is said to whoever may want to do the same again. */
const AGAIN: Partial<Record<ActivityKind, TextKey>> = {
  predictionsAddFunds: 'predict.transactions.fund_again',
  predictionsWithdrawFunds: 'predict.deposit.withdraw',
};

/**
 * Begins a payment anew that has failed, or one like it: the user confirms another one, and nothing is sent twice.
 */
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
