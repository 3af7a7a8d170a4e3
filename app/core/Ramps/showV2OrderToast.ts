import { getInternalOrderCode, type RampsOrder } from '@nembra/ramps-controller';
import { removeNotificationById, showSimpleNotification } from '~/actions/notification';
import type { NotificationStatus } from '~/constants/notifications';
import type { FiatOrderState } from '~/constants/on-ramp';
import { SECOND } from '~/constants/time';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { getOrderAmount } from '~/util/ramps';

export type OrderNews = {
  orderId: string;
  cryptocurrency: string;
  cryptoAmount?: number | string;
  status: RampsOrder['status'] | FiatOrderState;
  /** The crypto was bought for a payment that did not continue. */
  isUnused?: boolean;
};

/** Long enough to read what to do next. */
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

/** The outcome that was last shown for each order code. */
const told = new Map<string, Outcome>();

/**
 * Shows the state of an order, once, because it can arrive by several paths, and not above the order's own page, which
 * says the same. While the wallet is locked the notice
 * waits, and then only the latest one of each order is shown.
 */
export function showV2OrderToast({ orderId, cryptocurrency, cryptoAmount, status, isUnused }: OrderNews): void {
  const code = getInternalOrderCode(orderId);
  const outcome = OUTCOMES[status as keyof typeof OUTCOMES] ?? 'pending';
  if (told.get(code) === outcome) return;
  told.set(code, outcome);
  if (!isUnused && isPageOpen(code)) return;
  const figure = getOrderAmount({ cryptoAmount });
  // The toast may appear days after the order, when others can see the screen, so privacy mode hides the amount.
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

/** Removes the notices that wait for the user of an erased wallet. */
export function resetOrderToasts(): void {
  for (const code of told.keys()) ReduxService.store.dispatch(removeNotificationById(toNoticeId(code)));
  told.clear();
}

const { DEPOSIT, RAMP } = RouteNames;
const PAGES: string[] = [DEPOSIT.ORDER_DETAILS, RAMP.ORDER_DETAILS, RAMP.ORDER_PROCESSING, RAMP.RAMPS_ORDER_DETAILS];

function isPageOpen(code: string): boolean {
  const { name = '', params = {} } = NavigationHolder.navigation?.getCurrentRoute() ?? {};
  const { orderId } = params as { orderId?: string };
  return PAGES.includes(name) && orderId !== undefined && getInternalOrderCode(orderId) === code;
}

const toNoticeId = (code: string) => `order-${code}`;
