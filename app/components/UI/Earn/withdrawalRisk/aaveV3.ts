import { parseUnits } from 'viem';
import type { EarnToken } from '../earnTokens/types';
import {
  type AaveUserAccountData,
  formatHealthFactor,
  getAaveLiquidationThreshold,
  getAavePrice,
  getAaveUserAccountData,
  HEALTH_FACTOR_DECIMALS,
  INFINITE,
} from './readPool';

export const AAVE_WITHDRAWAL_RISKS = {
  /** The pool could not be read. */
  UNKNOWN: 'UNKNOWN',
  LOW: 'LOW',
  MEDIUM: 'MEDIUM',
  HIGH: 'HIGH',
  VERY_HIGH: 'VERY_HIGH',
} as const;
export type AaveWithdrawalRisk = (typeof AAVE_WITHDRAWAL_RISKS)[keyof typeof AAVE_WITHDRAWAL_RISKS];

/** Health factors as decimal text, or "INFINITE" without a debt. When the risk is UNKNOWN, `after` has no meaning. */
export type HealthFactorSimulation = { before: string; after: string; risk: AaveWithdrawalRisk };

const SAFE_HEALTH_FACTOR = 2;
const BASIS_POINTS = 10_000n;
const PRICE_DECIMALS = 8;

/** At a health factor of 1 the collateral can be liquidated. */
export function getWithdrawalRiskLabel(healthFactor: bigint): AaveWithdrawalRisk {
  const isAtLeast = (factor: string) => healthFactor >= parseUnits(factor, HEALTH_FACTOR_DECIMALS);
  if (isAtLeast('2')) return AAVE_WITHDRAWAL_RISKS.LOW;
  if (isAtLeast('1.5')) return AAVE_WITHDRAWAL_RISKS.MEDIUM;
  return isAtLeast('1.25') ? AAVE_WITHDRAWAL_RISKS.HIGH : AAVE_WITHDRAWAL_RISKS.VERY_HIGH;
}

type PricedToken = Pick<EarnToken, 'chainId' | 'decimals' | 'tokenUsdExchangeRate'>;

/**
 * The most that can be withdrawn, in smallest units, while the health factor stays at its target. Undefined without a
 * debt. `tokenThreshold` is needed when the account has also lent other tokens.
 */
export function getAaveV3MaxSafeWithdrawal(
  {
    raw,
    tokenThreshold = raw.currentLiquidationThreshold,
  }: Pick<AaveUserAccountData, 'raw'> & { tokenThreshold?: bigint },
  { chainId, decimals, tokenUsdExchangeRate }: PricedToken,
  target = SAFE_HEALTH_FACTOR,
): string | undefined {
  if (!chainId || !tokenUsdExchangeRate) return '0';
  const { totalCollateralBase: collateral, totalDebtBase: debt, currentLiquidationThreshold: threshold } = raw;
  if (debt === 0n) return undefined;
  const price = toBasePrice(tokenUsdExchangeRate);
  if (price === 0n || threshold === 0n || tokenThreshold === 0n) return '0';
  const wholeHealthFactor = (collateral * threshold) / (debt * BASIS_POINTS);
  const targetPercent = BigInt(Math.floor(target * 100));
  if (wholeHealthFactor * 100n < targetPercent) return '0';
  const required = (debt * targetPercent * BASIS_POINTS) / threshold / 100n;
  if (required >= collateral) return '0';
  const spare = ((collateral - required) * threshold) / tokenThreshold;
  return String((spare * 10n ** BigInt(decimals)) / price);
}

/**
 * Simulates the health factor of the account's loans after a withdrawal. `amount` is in smallest units. Never throws.
 */
export async function calculateAaveV3HealthFactorAfterWithdrawal(
  account: string,
  amount: string,
  { chainId, decimals, experience }: Pick<EarnToken, 'chainId' | 'decimals' | 'experience'>,
): Promise<HealthFactorSimulation> {
  const result: HealthFactorSimulation = { before: '0', after: '0', risk: AAVE_WITHDRAWAL_RISKS.UNKNOWN };
  if (!chainId) return result;
  try {
    const { raw, formatted } = await getAaveUserAccountData(account, chainId);
    const { totalCollateralBase: collateral, totalDebtBase: debt, currentLiquidationThreshold: threshold } = raw;
    result.before = formatted.healthFactor;
    if (debt === 0n) return { before: INFINITE, after: INFINITE, risk: AAVE_WITHDRAWAL_RISKS.LOW };
    const underlying = experience.market?.underlying.address ?? '';
    const [price, tokenThreshold] = await Promise.all([
      getAavePrice(underlying, chainId),
      getAaveLiquidationThreshold({ account, token: underlying, averageThreshold: threshold }, chainId),
    ]);
    if (!price) return result;
    const withdrawn = (BigInt(amount) * toBasePrice(price)) / 10n ** BigInt(decimals);
    const covered = (collateral * threshold - withdrawn * tokenThreshold) * 10n ** BigInt(HEALTH_FACTOR_DECIMALS);
    const healthFactor = covered / (debt * BASIS_POINTS);
    return { ...result, after: formatHealthFactor(healthFactor), risk: getWithdrawalRiskLabel(healthFactor) };
  } catch {
    return result;
  }
}

/**
 * The most that can be withdrawn at a safe health factor, in smallest units. Undefined when the pool cannot be read.
 */
export async function getAaveV3MaxRiskAwareWithdrawalAmount(
  account: string,
  token: Pick<EarnToken, 'address' | 'balanceMinimalUnit' | 'chainId' | 'decimals' | 'experience'>,
): Promise<string | undefined> {
  const { address, chainId, balanceMinimalUnit, experience } = token;
  const underlying = experience.market?.underlying.address;
  if (!underlying || !address || !chainId || !balanceMinimalUnit) return undefined;
  try {
    const { raw } = await getAaveUserAccountData(account, chainId);
    if (raw.totalDebtBase === 0n) return balanceMinimalUnit;
    const averageThreshold = raw.currentLiquidationThreshold;
    const [tokenUsdExchangeRate, tokenThreshold] = await Promise.all([
      getAavePrice(underlying, chainId),
      getAaveLiquidationThreshold({ account, token: underlying, averageThreshold }, chainId),
    ]);
    // A token that covers no loan can be withdrawn completely.
    if (tokenThreshold === 0n) return balanceMinimalUnit;
    // The pool rounds the average threshold of several tokens down, which would leave the health factor just below its
    // target.
    const currentLiquidationThreshold = tokenThreshold === averageThreshold ? averageThreshold : averageThreshold - 1n;
    const safe = getAaveV3MaxSafeWithdrawal(
      { raw: { ...withInterest(raw), currentLiquidationThreshold }, tokenThreshold },
      { ...token, tokenUsdExchangeRate },
    );
    return safe !== undefined && BigInt(safe) < BigInt(balanceMinimalUnit) ? safe : balanceMinimalUnit;
  } catch {
    return undefined;
  }
}

/**
 * Adds the interest that accrues until the withdrawal is mined, which would leave the health factor just below its
 * target.
 */
function withInterest(raw: AaveUserAccountData['raw']): AaveUserAccountData['raw'] {
  const { totalDebtBase: debt } = raw;
  return { ...raw, totalDebtBase: debt === 0n ? 0n : debt + debt / 100_000n + 1n };
}

function toBasePrice(dollars: number): bigint {
  return BigInt(dollars.toFixed(PRICE_DECIMALS).replace('.', ''));
}
