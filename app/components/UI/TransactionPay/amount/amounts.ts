import { fromTokenMinimalUnit, toTokenMinimalUnit } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { moneyRoundBalance } from '~/util/money';

export const DOLLAR_DECIMALS = 2;

/** Rounds dollars down to whole cents, so that the amount never exceeds the balance. */
export const toTypedUsd = (usd: BigNumber.Value) =>
  new BigNumber(usd).decimalPlaces(DOLLAR_DECIMALS, BigNumber.ROUND_DOWN).toFixed();

/** Converts a typed amount to the smallest unit of a dollar token. */
export const toDollarUnits = (text: string, decimals: number) =>
  toTokenMinimalUnit(text.replace(/\.$/, '') || '0', decimals);

/** A balance in dollars, rounded like on the page of the money account. It can exceed the exact one by a trifle. */
export const fromDollarUnits = (units: bigint, decimals: number) =>
  moneyRoundBalance(fromTokenMinimalUnit(units, decimals)).toFixed();
