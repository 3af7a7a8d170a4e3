import { fromTokenMinimalUnit, toTokenMinimalUnit } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';

export const DOLLAR_DECIMALS = 2;

/** Dollars that a person can type: whole cents, never more than there are. */
export const toTypedUsd = (usd: BigNumber.Value) =>
  new BigNumber(usd).decimalPlaces(DOLLAR_DECIMALS, BigNumber.ROUND_DOWN).toFixed();

/** The smallest units of a dollar token in a typed amount. */
export const toDollarUnits = (text: string, decimals: number) =>
  toTokenMinimalUnit(text.replace(/\.$/, '') || '0', decimals);

export const fromDollarUnits = (units: bigint, decimals: number) => toTypedUsd(fromTokenMinimalUnit(units, decimals));
