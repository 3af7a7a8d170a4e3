import { correctedNow } from '@nembra/controller-host';
import { type PredictMarketRecord, PredictMarketStatus } from '../types/market';

/** About four hours of a five-minute series. */
export const SERIES_MAX_EVENTS = 50;

/** The market of a series whose period is the current one. */
export function findLiveMarket(markets: readonly PredictMarketRecord[], now = correctedNow()) {
  return sortByEnd(markets).find(
    ({ status, startTime, endDate }) =>
      status === PredictMarketStatus.OPEN &&
      Date.parse(endDate ?? '') > now &&
      // A market without a start time is live until it ends.
      (startTime === undefined || Date.parse(startTime) <= now),
  );
}

/** The market of a series that ends next, else the one that ended last. */
export function findNearestMarket(markets: readonly PredictMarketRecord[], now = correctedNow()) {
  const sorted = sortByEnd(markets);
  return sorted.find(({ endDate }) => Date.parse(endDate!) > now) ?? sorted.at(-1);
}

const sortByEnd = (markets: readonly PredictMarketRecord[]) =>
  markets
    .filter(({ endDate }) => !Number.isNaN(Date.parse(endDate ?? '')))
    .sort((one, other) => Date.parse(one.endDate!) - Date.parse(other.endDate!));
