import { isAbsent, requireVornBusinessEpoch } from '../fields';
import { VornApiError } from '../VornApiError';

/** Points are counted in dollars with 18 decimals. */
export const PRIVATE_POINT_DECIMALS = 18;

type PrivatePointsScope = { accountingMode: 'PRIVATE_POINTS'; pointsEpoch: string; pointDecimals: 18 };

/** Empty for a programme without private points. */
export function parseVornPrivatePointsScope(config: Record<string, unknown>): PrivatePointsScope | object {
  const { accountingMode, pointsEpoch, pointDecimals } = config;
  if (isAbsent(accountingMode) || accountingMode === 'V5') return {};
  try {
    if (accountingMode !== 'PRIVATE_POINTS' || pointDecimals !== PRIVATE_POINT_DECIMALS) throw new Error();
    return { accountingMode, pointsEpoch: requireVornBusinessEpoch(pointsEpoch, 'epoch'), pointDecimals };
  } catch {
    throw new VornApiError('Invalid private points configuration');
  }
}
