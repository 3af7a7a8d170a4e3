import { COLLATERAL_TOKEN_DECIMALS, formatPrice } from '@nembra/predict-controller';
import { BigNumber } from 'bignumber.js';

/** What the user has, in dollars and whole cents. Rounded up it would name a cent that cannot be taken out. */
export const formatFunds = (dollars: number): string =>
  formatPrice(
    new BigNumber(dollars).decimalPlaces(COLLATERAL_TOKEN_DECIMALS).decimalPlaces(2, BigNumber.ROUND_DOWN).toNumber(),
    { minimumDecimals: 2 },
  );
