import type { BridgeQuote } from '@nembra/bridge-controller';
import { toTokenMinimalUnit } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { getNativeFee } from '~/util/swaps';

const COIN_DECIMALS = 18;

/** What is left of a balance after the fee, with room for a fee that rises by half. */
export function getSellableCoins(balance: bigint | undefined, quote: BridgeQuote): bigint {
  const fee = new BigNumber(getNativeFee(quote) ?? 0).times(1.5).decimalPlaces(COIN_DECIMALS, BigNumber.ROUND_UP);
  const left = (balance ?? 0n) - toTokenMinimalUnit(fee.toFixed(), COIN_DECIMALS);
  return left > 0n ? left : 0n;
}
