import { getDefaultSlippagePercentage } from '@nembra/bridge-controller';
import { formatChainIdToCaip, ZERO_ADDRESS } from '@nembra/primitives';
import { useEffect } from 'react';
import { useDispatch, useSelector } from 'react-redux';
import { setSlippage } from '~/actions/bridge';
import { selectDestToken, selectIsSlippageUserOverride, selectSourceToken } from '~/selectors/bridge';
import { BRIDGE_CHAINID_COMMON_TOKEN_PAIR } from '~/util/swaps';

/** Sets the default slippage of each token pair until the user chooses one. */
export function useDefaultSlippage(): void {
  const dispatch = useDispatch();
  const sourceToken = useSelector(selectSourceToken);
  const destToken = useSelector(selectDestToken);
  const isUserOverride = useSelector(selectIsSlippageUserOverride);
  const dollar = sourceToken && BRIDGE_CHAINID_COMMON_TOKEN_PAIR[formatChainIdToCaip(sourceToken.chainId)];
  const deepTokens = [ZERO_ADDRESS, ...(dollar ? [dollar.address] : [])];
  const percent = getDefaultSlippagePercentage(
    {
      srcChainId: sourceToken?.chainId,
      srcTokenAddress: sourceToken?.address,
      destChainId: destToken?.chainId,
      destTokenAddress: destToken?.address,
    },
    deepTokens,
  );
  useEffect(() => {
    if (!isUserOverride) dispatch(setSlippage(percent === undefined ? undefined : String(percent)));
  }, [dispatch, isUserOverride, percent]);
}
