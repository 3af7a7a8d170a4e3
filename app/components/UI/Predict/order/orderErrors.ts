import { PREDICT_ERROR_CODES } from '@nembra/predict-controller';
import { strings } from '~/locales/i18n';

export type PlaceOrderErrorOutcome = { status: 'order_not_filled' } | { status: 'error'; error?: string };

const NOT_FILLED: readonly string[] = [
  PREDICT_ERROR_CODES.BUY_ORDER_NOT_FULLY_FILLED,
  PREDICT_ERROR_CODES.SELL_ORDER_NOT_FULLY_FILLED,
];

/** What to tell of an order that was not placed, where there is a reason that its owner can do something about. */
export function getPlaceOrderErrorOutcome(error: string | undefined): PlaceOrderErrorOutcome | undefined {
  if (!error) return undefined;
  if (NOT_FILLED.includes(error)) return { status: 'order_not_filled' };
  if (error === PREDICT_ERROR_CODES.NOT_ELIGIBLE) {
    return { status: 'error', error: strings('predict.order.not_eligible') };
  }
  if (hasNoBook(error)) return { status: 'error', error: strings('predict.order.closed') };
  // What else the venue says is meant for engineers.
  return { status: 'error' };
}

/** The venue takes away the book of a market that has closed, and says so by its number. */
const hasNoBook = (error: string) =>
  error === PREDICT_ERROR_CODES.PREVIEW_NO_ORDER_BOOK || /order ?book.*(exist|requested)/i.test(error);

const THIN_BOOK: readonly string[] = [
  PREDICT_ERROR_CODES.PREVIEW_NOT_AVAILABLE,
  'no order match',
  'not enough bids to match user share amount',
];

/** Why nobody can say what an order would cost. */
export function describePreviewError({ message }: Error): string {
  if (hasNoBook(message)) return strings('predict.order.closed');
  return strings(THIN_BOOK.includes(message) ? 'predict.order.thin_book' : 'predict.order.no_price');
}
