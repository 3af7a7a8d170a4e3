import { formatTokenPrice } from '~/components/UI/TokenDetails';
import type { PercentAlert, PriceAlert } from '~/core/PriceAlerts';
import { strings } from '~/locales/i18n';
import { toPercentKeypadString } from './keypad';

export function formatPercentAlertTitle({
  direction,
  threshold,
}: Pick<PercentAlert, 'threshold'> & { direction: string }): string {
  const percent = toPercentKeypadString(threshold);
  return strings(direction === 'up' ? 'price_alerts.moves_up_summary' : 'price_alerts.moves_down_summary', { percent });
}

export function formatPercentAlertSubtitle({ period, recurring }: Pick<PercentAlert, 'period' | 'recurring'>): string {
  return strings('price_alerts.period_recurrence', {
    period: strings(`price_alerts.period_${period}_short`),
    recurrence: formatRecurrence(recurring),
  });
}

export const formatRecurrence = (recurring: boolean): string =>
  strings(recurring ? 'price_alerts.recurring' : 'price_alerts.once_label');

export function formatAlertTitle(alert: PriceAlert): string {
  if (alert.type === 'percent') return formatPercentAlertTitle(alert);
  return strings('price_alerts.reaches_summary', { price: formatTokenPrice(alert.threshold, alert.currency) });
}

export const formatAlertSubtitle = (alert: PriceAlert): string =>
  alert.type === 'percent' ? formatPercentAlertSubtitle(alert) : formatRecurrence(alert.recurring);
