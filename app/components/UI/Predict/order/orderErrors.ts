import { PREDICT_ERROR_CODES, Side } from '@nembra/predict-controller';
import { strings } from '~/locales/i18n';

export type PlaceOrderErrorOutcome = { status: 'order_not_filled' } | { status: 'error'; error?: string };

const NOT_FILLED: readonly string[] = [
  PREDICT_ERROR_CODES.BUY_ORDER_NOT_FULLY_FILLED,
  PREDICT_ERROR_CODES.SELL_ORDER_NOT_FULLY_FILLED,
];

/** What to show for a failed order. The error text is only set if the user can do something about it. */
export function getPlaceOrderErrorOutcome(error: string | undefined): PlaceOrderErrorOutcome | undefined {
  if (!error) return undefined;
  if (NOT_FILLED.includes(error)) return { status: 'order_not_filled' };
  if (error === PREDICT_ERROR_CODES.NOT_ELIGIBLE) {
    return { status: 'error', error: strings('predict.order.not_eligible') };
  }
  if (isClosedMarket(error)) return { status: 'error', error: strings('predict.order.closed') };
  // Other texts of the venue are too technical to show.
  return { status: 'error' };
}

/** The venue deletes the order book of a closed market. Its error text then contains the id of the missing book. */
export const isClosedMarket = (error: string) =>
  error === PREDICT_ERROR_CODES.PREVIEW_NO_ORDER_BOOK || /order ?book.*(exist|requested)/i.test(error);

const THIN_BOOK: readonly string[] = [
  PREDICT_ERROR_CODES.PREVIEW_NOT_AVAILABLE,
  'no order match',
  'not enough bids to match user share amount',
];

/** The reason why the cost of an order is unknown. */
export function describePreviewError({ message }: Error, side: Side): string {
  if (isClosedMarket(message)) return strings('predict.order.closed');
  if (!THIN_BOOK.includes(message)) return strings('predict.order.no_price');
  // A smaller amount only helps a purchase: positions are sold as a whole.
  return strings(side === Side.BUY ? 'predict.order.thin_book' : 'predict.order.cash_out_failed_body');
}
