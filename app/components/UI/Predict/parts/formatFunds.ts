import { COLLATERAL_TOKEN_DECIMALS, formatPrice } from '@nembra/predict-controller';
import { BigNumber } from 'bignumber.js';

/** The user's money in whole cents, rounded down: rounded up, it would include a cent that cannot be withdrawn. */
export const roundFunds = (dollars: number): number =>
  new BigNumber(dollars).decimalPlaces(COLLATERAL_TOKEN_DECIMALS).decimalPlaces(2, BigNumber.ROUND_DOWN).toNumber();

export const formatFunds = (dollars: number): string => formatPrice(roundFunds(dollars), { minimumDecimals: 2 });
