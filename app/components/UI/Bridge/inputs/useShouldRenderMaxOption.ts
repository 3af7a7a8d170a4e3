import { type BridgeToken, isSolanaChainId } from '@nembra/bridge-controller';
import { isNativeAddress } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { selectGasIncludedQuoteParams } from '~/selectors/bridge';
import { isArcTokenUSDC } from '~/util/swaps';

/** A native coin can only be sold completely if the fee is not paid from its balance. */
export function useShouldRenderMaxOption(token: BridgeToken | undefined, balance: string | undefined): boolean {
  const { gasIncluded, gasIncluded7702 } = useSelector(selectGasIncludedQuoteParams);
  if (!token || !(Number(balance) > 0)) return false;
  const paysFees = isNativeAddress(token.address) || token.address.includes('/slip44:') || isArcTokenUSDC(token);
  if (!paysFees) return true;
  return !isSolanaChainId(token.chainId) && (gasIncluded || gasIncluded7702);
}
