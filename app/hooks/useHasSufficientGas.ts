import type { BridgeQuote } from '@nembra/bridge-controller';
import { toTokenMinimalUnit } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { findNativeSourceToken, getNativeFee, isGaslessQuote } from '~/util/swaps';
import { useLatestBalance } from './useLatestBalance';

type GasQuestion = { quote: Pick<BridgeQuote, 'quote' | 'chainId'> | null | undefined };

/** Whether the account has enough native coins for a trade's fees; null while this is unknown. */
export function useHasSufficientGas({ quote }: GasQuestion): boolean | null {
  const isPaidFor = quote ? isGaslessQuote(quote.quote) || Boolean(quote.quote.gasSponsored) : false;
  const hasCoins = useHasCoinsForFees(isPaidFor ? undefined : quote);
  return isPaidFor || hasCoins;
}

/** Like `useHasSufficientGas`, but ignores that the quote may include the gas fee or be sponsored. */
export function useHasSufficientGasEvenIfGasIncludedOrSponsored({ quote }: GasQuestion): boolean | null {
  return useHasCoinsForFees(quote);
}

function useHasCoinsForFees(quote: GasQuestion['quote']): boolean | null {
  const coin = quote?.chainId ? findNativeSourceToken(quote.chainId) : undefined;
  const balance = useLatestBalance({ address: coin?.address, chainId: coin?.chainId, decimals: coin?.decimals });
  const fee = getNativeFee(quote);
  if (!coin || !balance || !fee || !Number.isFinite(Number(fee))) return null;
  const needed = new BigNumber(fee).decimalPlaces(coin.decimals, BigNumber.ROUND_UP).toFixed();
  return balance.atomicBalance >= toTokenMinimalUnit(needed, coin.decimals);
}
