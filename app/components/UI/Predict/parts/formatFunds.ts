import { COLLATERAL_TOKEN_DECIMALS, formatPrice } from '@nembra/predict-controller';
import { BigNumber } from 'bignumber.js';

/** The user's money in dollars, rounded down to cents: rounded up, it would include a cent that cannot be withdrawn. */
export const formatFunds = (dollars: number): string =>
  formatPrice(
    new BigNumber(dollars).decimalPlaces(COLLATERAL_TOKEN_DECIMALS).decimalPlaces(2, BigNumber.ROUND_DOWN).toNumber(),
    { minimumDecimals: 2 },
  );
