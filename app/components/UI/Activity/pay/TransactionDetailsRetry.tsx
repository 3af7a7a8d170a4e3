import type { ActivityItem } from '@nembra/activity-formatting';
import { Button } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { openTable } from '~/util/tables';
import { ActivityDetailsSelectorsIDs } from '../testIds';

const retries = openTable('activity', 'retries');

/** Begins a payment anew that has failed: the user confirms another one, and nothing is sent twice. */
export function TransactionDetailsRetry({ item: { status, type } }: { item: ActivityItem }) {
  const useRetry = status === 'failed' ? retries.find(type) : undefined;
  return useRetry ? <RetryButton key={type} useRetry={useRetry} /> : null;
}

function RetryButton({ useRetry }: { useRetry: ReturnType<typeof retries.find> & {} }) {
  const retry = useRetry();
  return (
    <Button size="lg" isFullWidth onPress={() => void retry()} testID={ActivityDetailsSelectorsIDs.RETRY_BUTTON}>
      {strings('activity_details.retry')}
    </Button>
  );
}
