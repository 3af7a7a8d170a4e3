/** Team tiers: thresholds are in whole dollars of team volume, rates apply to the team's daily earnings. */
export const TEAM_TIERS = [
  { level: 'V1', threshold: '1000', rateNumerator: '5', rateDenominator: '100' },
  { level: 'V2', threshold: '5000', rateNumerator: '8', rateDenominator: '100' },
  { level: 'V3', threshold: '20000', rateNumerator: '12', rateDenominator: '100' },
  { level: 'V4', threshold: '100000', rateNumerator: '16', rateDenominator: '100' },
  { level: 'V5', threshold: '500000', rateNumerator: '20', rateDenominator: '100' },
];

const USDT = 1_000_000n;

export const levelOf = (communityUsdt: bigint): string | undefined =>
  TEAM_TIERS.findLast(({ threshold }) => communityUsdt >= BigInt(threshold) * USDT)?.level;
