import { GWEI_DECIMALS, getHexEvmChainId, LEAST_GAS, toTokenMinimalUnit, ZERO_ADDRESS } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { useMemo } from 'react';
import { NATIVE_DECIMALS } from '~/constants/tokens';
import { useLatestBalance } from '~/hooks/useLatestBalance';
import { useUsualFees } from '~/screens/Send';
import { findNetworkClientId } from '~/util/networks';
import { useRampSDK } from '../sdk/RampSDKProvider';

/**
 * The balance that can be sold, and the network fee for sending it, in the smallest unit. Undefined until read from the
 * chain.
 */
export function useSaleFunds(): { balance?: bigint; feeWei: bigint; hasCoinsForFee: boolean; isCoin: boolean } {
  const { isSell, selectedAsset, selectedChainId } = useRampSDK();
  const chainId = (isSell && selectedChainId && getHexEvmChainId(selectedChainId)) || undefined;
  const { address, decimals } = selectedAsset ?? {};
  const token = useLatestBalance({ address, chainId, decimals });
  const coins = useLatestBalance({ address: ZERO_ADDRESS, chainId, decimals: NATIVE_DECIMALS });
  const networkClientId = useMemo(() => (chainId ? findNetworkClientId(chainId) : undefined), [chainId]);
  const { priceGwei = 0 } = useUsualFees(chainId, networkClientId);
  const feeWei = LEAST_GAS * toTokenMinimalUnit(new BigNumber(priceGwei).toFixed(GWEI_DECIMALS), GWEI_DECIMALS);
  return {
    balance: token?.atomicBalance,
    feeWei,
    hasCoinsForFee: coins === undefined || coins.atomicBalance > feeWei,
    isCoin: address === ZERO_ADDRESS,
  };
}
