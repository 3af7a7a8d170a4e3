import {
  formatCents,
  formatPrice,
  type PredictActivityEntry,
  type PredictActivityRecord,
  PredictActivityType,
  PredictPositionStatus,
} from '@nembra/predict-controller';
import { getLocaleLanguageCode, strings } from '~/locales/i18n';
import { getIntlDateTimeFormatter } from '~/util/intl';

/** A row of the history. */
export type PredictTransactionRow = {
  id: string;
  type: PredictActivityType;
  marketTitle: string;
  detail: string;
  amountUsd: number;
  icon: string;
  outcome?: string;
  providerId: string;
  entry: PredictActivityEntry;
} & PredictActivityAtVenue;

/** Details of the venue that the entry itself does not contain. */
type PredictActivityAtVenue = Pick<PredictActivityRecord, 'slug' | 'eventSlug' | 'netPnlUsd' | 'totalNetPnlUsd'>;

export type DayGroup = { key: number; label: string; rows: PredictTransactionRow[] };

export function toTransactionRow(activity: PredictActivityRecord): PredictTransactionRow {
  const { title, ...known } = activity;
  const { outcome, entry } = known;
  const common = { ...known, marketTitle: title ?? '' };
  switch (entry.type) {
    case 'buy': {
      const texts = {
        amountUsd: formatPrice(entry.amount, { minimumDecimals: 2 }),
        outcome: outcome ?? '',
        priceCents: formatCents(entry.price ?? 0),
      };
      const detail = strings('predict.transactions.buy_detail', texts);
      return { ...common, type: PredictActivityType.BUY, amountUsd: entry.amount, detail };
    }
    case 'sell': {
      const detail = strings('predict.transactions.sell_detail', { priceCents: formatCents(entry.price ?? 0) });
      return { ...common, type: PredictActivityType.SELL, amountUsd: entry.amount, detail };
    }
    case 'claimWinnings':
      return {
        ...common,
        type: PredictActivityType.CLAIM,
        amountUsd: entry.amount,
        detail: strings('predict.transactions.claim_detail'),
      };
    default:
      return {
        ...common,
        type: PredictActivityType.CLAIM,
        amountUsd: 0,
        detail: strings('predict.transactions.claim_detail'),
      };
  }
}

const startOfDay = (time: number, daysBefore = 0) => {
  const day = new Date(time);
  // Uses the calendar, because some days have 23 hours.
  return new Date(day.getFullYear(), day.getMonth(), day.getDate() - daysBefore).getTime();
};

/**
 * "Today", "Yesterday", "Dec 20", or "Dec 20, 2025" for other years, in the current language. `timestamp` is in
 * seconds.
 */
export function getDateGroupLabel(timestamp: number, startOfToday: number, startOfYesterday: number): string {
  const midnight = startOfDay(timestamp * 1000);
  if (midnight === startOfToday) return strings('predict.transactions.today');
  if (midnight === startOfYesterday) return strings('predict.transactions.yesterday');
  const isThisYear = new Date(midnight).getFullYear() === new Date(startOfToday).getFullYear();
  const options: Intl.DateTimeFormatOptions = { month: 'short', day: 'numeric' };
  if (!isThisYear) options.year = 'numeric';
  return getIntlDateTimeFormatter(getLocaleLanguageCode(), options).format(midnight);
}

/** Groups entries by calendar day, in the order of their first entry. The same date in two years makes two groups. */
export function groupByDay(activity: readonly PredictActivityRecord[], now = Date.now()): DayGroup[] {
  const [today, yesterday] = [startOfDay(now), startOfDay(now, 1)];
  const groups = new Map<number, DayGroup>();
  // New entries shift the pages, so an entry can be read twice.
  for (const record of new Map(activity.map((one) => [one.id, one])).values()) {
    const { timestamp } = record.entry;
    const key = startOfDay(timestamp * 1000);
    const group = groups.get(key) ?? { key, label: getDateGroupLabel(timestamp, today, yesterday), rows: [] };
    group.rows.push(toTransactionRow(record));
    groups.set(key, group);
  }
  return [...groups.values()];
}

/** The title of a position that can be claimed. */
export function getClaimPendingPositionTitle(status: PredictPositionStatus): string {
  if (status === PredictPositionStatus.LOST) return strings('predict.transactions.prediction_lost_title');
  if (status === PredictPositionStatus.WON) return strings('predict.transactions.prediction_won_title');
  return strings('predict.transactions.prediction_resolved_title');
}
