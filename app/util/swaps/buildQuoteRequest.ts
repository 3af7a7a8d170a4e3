import { type BridgeQuoteRequest, type BridgeToken, formatAddressToCaipReference } from '@nembra/bridge-controller';
import { formatChainIdToDec } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { readTypedAmount } from './typedAmounts';

type QuoteInputs = {
  sourceToken: BridgeToken;
  destToken: BridgeToken;
  /** In whole tokens, as typed. */
  sourceTokenAmount: string | undefined;
  /** In percent. Any other text, such as "auto", leaves the choice to the quote. */
  slippage: string | undefined;
  walletAddress: string;
  destAddress?: string;
  gasIncluded?: boolean;
  gasIncluded7702?: boolean;
};

/** What to ask quotes for; null when there is nothing to ask. */
export function buildQuoteRequest({
  sourceToken,
  destToken,
  sourceTokenAmount,
  slippage,
  walletAddress,
  destAddress,
  gasIncluded,
  gasIncluded7702,
}: QuoteInputs): BridgeQuoteRequest | null {
  const amount = readTypedAmount(sourceTokenAmount);
  const srcTokenAmount = amount?.shiftedBy(sourceToken.decimals).toFixed(0, BigNumber.ROUND_HALF_UP);
  if (!srcTokenAmount || srcTokenAmount === '0') return null;
  const percent = slippage?.trim() ? Number(slippage) : Number.NaN;
  return {
    srcChainId: String(formatChainIdToDec(sourceToken.chainId)),
    srcTokenAddress: getReference(sourceToken),
    destChainId: String(formatChainIdToDec(destToken.chainId)),
    destTokenAddress: getReference(destToken),
    srcTokenAmount,
    ...(Number.isFinite(percent) && { slippage: percent }),
    walletAddress,
    destWalletAddress: destAddress ?? walletAddress,
    gasIncluded,
    gasIncluded7702,
  };
}

// What stands behind a coin's id outside the EVM is no address, so the id stays whole.
const getReference = ({ address }: BridgeToken) =>
  address.includes('/slip44:') ? address : formatAddressToCaipReference(address);
