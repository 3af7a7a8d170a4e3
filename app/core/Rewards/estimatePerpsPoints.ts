import { formatAccountToCaipAccountId, PERFORMANCE_CONFIG } from '@nembra/perps-controller';
import { askForPoints } from './askForPoints';

/** The chain from which the exchange accepts deposits. */
const PERPS_CHAIN_ID = '42161';

export type PerpsPoints = { points: number; bonusBips: number };
type Trade = { address: string; symbol: string; isClosing: boolean; feeUsd: number };

/** The programme's latest answer for an account. It applies to every market, and to opening as well as closing. */
let known: { address: string; bonusBips: number; basePointsPerDollar: number; timestamp: number } | undefined;

/** Returns the points that a trade is expected to earn, or undefined if they are unknown. Never fails. */
export async function estimatePerpsPoints({
  address,
  symbol,
  isClosing,
  feeUsd,
}: Trade): Promise<PerpsPoints | undefined> {
  if (!(feeUsd > 0)) return undefined;
  const ageMs = Date.now() - (known?.timestamp ?? 0);
  const isFresh = ageMs >= 0 && ageMs < PERFORMANCE_CONFIG.PointsCalculationCacheDurationMs;
  if (known?.address === address && isFresh && known.basePointsPerDollar > 0) {
    const { bonusBips, basePointsPerDollar } = known;
    return { points: Math.round(feeUsd * basePointsPerDollar * (1 + bonusBips / 10_000)), bonusBips };
  }
  const account = formatAccountToCaipAccountId(address, PERPS_CHAIN_ID);
  if (!account) return undefined;
  const type = isClosing ? 'CLOSE_POSITION' : 'OPEN_POSITION';
  const estimate = await askForPoints({
    activityType: 'PERPS',
    account,
    activityContext: { perpsContext: { type, usdFeeValue: `${feeUsd}`, coin: symbol } },
  });
  if (!estimate) return undefined;
  const { pointsEstimate, bonusBips } = estimate;
  const basePointsPerDollar = pointsEstimate / (feeUsd * (1 + bonusBips / 10_000));
  known = { address, bonusBips, basePointsPerDollar, timestamp: Date.now() };
  return { points: pointsEstimate, bonusBips };
}
