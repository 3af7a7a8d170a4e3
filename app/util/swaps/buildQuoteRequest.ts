import { type BridgeQuoteRequest, type BridgeToken, formatAddressToCaipReference } from '@nembra/bridge-controller';
import { formatChainIdToDec } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { readTypedAmount } from './typedAmounts';

type QuoteInputs = {
  sourceToken: BridgeToken;
  destToken: BridgeToken;
  /** In whole tokens, as the user typed it. */
  sourceTokenAmount: string | undefined;
  /** In percent. With any other text, such as "auto", the quote chooses the slippage. */
  slippage: string | undefined;
  walletAddress: string;
  destAddress?: string;
  gasIncluded?: boolean;
  gasIncluded7702?: boolean;
};

/** Builds a request for quotes; null if the amount is missing or zero. */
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

// The id of a native coin outside the EVM contains no address, so the whole id is sent.
const getReference = ({ address }: BridgeToken) =>
  address.includes('/slip44:') ? address : formatAddressToCaipReference(address);
