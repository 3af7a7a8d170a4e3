import type { BatchStopReason } from '@nembra/transaction-controller';
import { strings } from '~/locales/i18n';

const TEXTS = {
  'would-fail': 'confirm.failure.batch.would_fail',
  'needs-more-gas': 'confirm.failure.batch.needs_more_gas',
  'price-rose': 'confirm.failure.batch.price_rose',
} as const satisfies Record<BatchStopReason, string>;

/** Says why the wallet has not sent the next call of a batch. */
export const describeBatchStop = (reason: BatchStopReason): string => strings(TEXTS[reason]);
