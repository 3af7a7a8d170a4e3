import { useSelector } from 'react-redux';
import { useIsHardwareWalletForBridge } from '~/hooks/useIsHardwareWalletForBridge';
import { useIsNetworkGasSponsored } from '~/screens/Send';
import { selectDestToken, selectSourceToken } from '~/selectors/bridge';

export function useShouldRenderGasSponsoredBanner({
  quoteGasSponsored,
  hasInsufficientBalance,
}: {
  quoteGasSponsored: boolean;
  hasInsufficientBalance: boolean;
}): boolean {
  const isHardware = useIsHardwareWalletForBridge();
  const source = useSelector(selectSourceToken)?.chainId;
  const dest = useSelector(selectDestToken)?.chainId;
  const isSponsored = useIsNetworkGasSponsored(source);
  const isOneChain = source !== undefined && source === dest;
  return !isHardware && (quoteGasSponsored || (hasInsufficientBalance && isSponsored && isOneChain));
}
