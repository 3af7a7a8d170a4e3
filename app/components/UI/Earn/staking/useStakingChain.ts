import { isSupportedPooledStakingChain } from '@nembra/earn-controller';
import { useSelector } from 'react-redux';
import { selectEvmChainId } from '~/selectors/networkController';
import { getDecimalChainId } from '~/util/networks';

/** Whether the selected network has a pool for staking. */
export function useStakingChain() {
  return useStakingChainByChainId(useSelector(selectEvmChainId));
}

export function useStakingChainByChainId(chainId: string) {
  return { isStakingSupportedChain: isSupportedPooledStakingChain(Number(getDecimalChainId(chainId))) };
}
