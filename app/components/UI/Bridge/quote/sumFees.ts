import type { BridgeQuote } from '@nembra/bridge-controller';
import { BigNumber } from 'bignumber.js';
import { isGaslessQuote } from '~/util/swaps';

/** The total cost of a trade in the user's currency. Undefined if the price of any part is not known. */
export function sumFees(quote: BridgeQuote, sourceRate: number | undefined): string | undefined {
  const networkFee = isGaslessQuote(quote.quote) ? quote.includedTxFees : quote.gasFee?.total;
  const parts = [
    quote.quote.gasSponsored ? '0' : networkFee?.valueInCurrency,
    Number(quote.relayerFee?.amount) > 0 ? quote.relayerFee?.valueInCurrency : '0',
    Number(quote.quote.feeData.nembrabridge?.amount) > 0 ? priceOwnFee(quote, sourceRate) : '0',
  ];
  return parts.every((part) => part !== undefined) ? BigNumber.sum(...parts).toFixed() : undefined;
}

/** The wallet's own fee in the user's currency. Undefined if it is taken in a token whose price is not known here. */
export function priceOwnFee({ quote }: BridgeQuote, sourceRate: number | undefined): string | undefined {
  const fee = quote.feeData.nembrabridge;
  if (!fee || !sourceRate || fee.asset.assetId !== quote.srcAsset.assetId) return undefined;
  return new BigNumber(fee.amount).shiftedBy(-fee.asset.decimals).times(sourceRate).toFixed();
}
