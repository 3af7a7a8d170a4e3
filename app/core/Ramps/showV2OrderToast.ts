import { getInternalOrderCode, type RampsOrder } from '@nembra/ramps-controller';
import { removeNotificationById, showSimpleNotification } from '~/actions/notification';
import type { NotificationStatus } from '~/constants/notifications';
import type { FiatOrderState } from '~/constants/on-ramp';
import { SECOND } from '~/constants/time';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { getOrderAmount } from '~/util/ramps';

export type OrderNews = {
  orderId: string;
  cryptocurrency: string;
  cryptoAmount?: number | string;
  status: RampsOrder['status'] | FiatOrderState;
  /** It was bought for a payment that has not gone on. */
  isUnused?: boolean;
};

/** Long enough to read what to do now. */
const UNUSED_MS = 15 * SECOND;

const OUTCOMES = {
  COMPLETED: 'completed',
  FAILED: 'failed',
  CANCELLED: 'cancelled',
  ID_EXPIRED: 'cancelled',
} as const;
type Outcome = (typeof OUTCOMES)[keyof typeof OUTCOMES] | 'pending';

const LOOKS: Record<Outcome, NotificationStatus> = {
  completed: 'simple_notification',
  failed: 'simple_notification_rejected',
  cancelled: 'simple_notification_rejected',
  pending: 'pending',
};

/** By order code, what the user has been told last. */
const told = new Map<string, Outcome>();

/**
 * Tells how an order stands, once: several roads may learn of it. The notice waits while the wallet is locked, and then
 * only the latest of each order is shown.
 */
export function showV2OrderToast({ orderId, cryptocurrency, cryptoAmount, status, isUnused }: OrderNews): void {
  const code = getInternalOrderCode(orderId);
  const outcome = OUTCOMES[status as keyof typeof OUTCOMES] ?? 'pending';
  if (told.get(code) === outcome) return;
  told.set(code, outcome);
  const figure = getOrderAmount({ cryptoAmount });
  // It comes by itself, perhaps days after the order, whoever looks on.
  const isHidden = selectPrivacyMode(ReduxService.store.getState());
  const amount = isHidden || figure === '...' ? cryptocurrency : `${figure} ${cryptocurrency}`;
  ReduxService.store.dispatch(
    showSimpleNotification({
      id: toNoticeId(code),
      status: LOOKS[outcome],
      title: strings(`fiat_on_ramp_aggregator.order_news.${outcome}`),
      description: isUnused ? strings('fiat_on_ramp_aggregator.order_news.unused', { amount }) : amount,
      ...(isUnused && { autodismiss: UNUSED_MS }),
    }),
  );
}

/** What waits for the user of one wallet is not told to that of the next. */
export function resetOrderToasts(): void {
  for (const code of told.keys()) ReduxService.store.dispatch(removeNotificationById(toNoticeId(code)));
  told.clear();
}

const toNoticeId = (code: string) => `order-${code}`;
