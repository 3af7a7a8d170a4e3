import { TextColor } from '@nembra/design-system';
import { strings, type TextKey } from '~/locales/i18n';
import { isSale } from '../orderFacts';

const ENDS: Readonly<Record<string, readonly [color: TextColor, key: TextKey]>> = {
  CANCELLED: [TextColor.ErrorDefault, 'fiat_on_ramp_aggregator.order_status_cancelled'],
  // The order was not paid in time.
  ID_EXPIRED: [TextColor.ErrorDefault, 'fiat_on_ramp_aggregator.order_status_cancelled'],
  FAILED: [TextColor.ErrorDefault, 'fiat_on_ramp_aggregator.order_status_failed'],
  COMPLETED: [TextColor.SuccessDefault, 'fiat_on_ramp_aggregator.order_status_completed'],
};

export function getStatusColorAndText(status: string, orderType: string | undefined): [color: TextColor, text: string] {
  const state = status.toUpperCase();
  const end = ENDS[state];
  if (end) return [end[0], strings(end[1])];
  if (state !== 'PENDING') return [TextColor.TextDefault, strings('fiat_on_ramp_aggregator.order_status_pending')];
  const key = isSale(orderType) ? 'order_status_processing' : 'order_status_pending';
  return [TextColor.PrimaryDefault, strings(`fiat_on_ramp_aggregator.${key}`)];
}
