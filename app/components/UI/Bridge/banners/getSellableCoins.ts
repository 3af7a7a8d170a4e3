import type { BridgeQuote } from '@nembra/bridge-controller';
import { toTokenMinimalUnit } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { getNativeFee } from '~/util/swaps';

type Coins = { balance: bigint | undefined; decimals: number; leastLeft: bigint; quote: BridgeQuote };

/** How much of a balance can be sold: it leaves one and a half times the fee, and the chain's minimum balance. */
export function getSellableCoins({ balance = 0n, decimals, leastLeft, quote }: Coins): bigint {
  const fee = new BigNumber(getNativeFee(quote) ?? 0).times(1.5).decimalPlaces(decimals, BigNumber.ROUND_UP);
  const left = balance - toTokenMinimalUnit(fee.toFixed(), decimals) - leastLeft;
  return left > 0n ? left : 0n;
}
