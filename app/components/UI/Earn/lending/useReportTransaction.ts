import type { TransactionMeta } from '@nembra/transaction-controller';
import { KestlyticsEvents } from '~/core/Analytics';
import { useAnalytics } from '~/util/analytics';
import type { TransactionNews } from './followTransaction';

const EVENTS = {
  submitted: KestlyticsEvents.EARN_TRANSACTION_SUBMITTED,
  dropped: KestlyticsEvents.EARN_TRANSACTION_DROPPED,
  failed: KestlyticsEvents.EARN_TRANSACTION_FAILED,
  rejected: KestlyticsEvents.EARN_TRANSACTION_REJECTED,
  confirmed: KestlyticsEvents.EARN_TRANSACTION_CONFIRMED,
} as const satisfies Record<TransactionNews, unknown>;

/** Reports the status of an earn transaction to analytics. */
export function useReportTransaction() {
  const { trackEvent, createEventBuilder } = useAnalytics();
  return (news: TransactionNews, { id, type, chainId }: TransactionMeta) =>
    trackEvent(
      createEventBuilder(EVENTS[news])
        .addProperties({ transaction_type: type, transaction_id: id, chain_id: chainId })
        .build(),
    );
}
