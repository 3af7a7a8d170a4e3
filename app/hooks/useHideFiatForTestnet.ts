import { useSelector } from 'react-redux';
import { selectEvmChainId } from '~/selectors/networkController';
import { selectShowFiatInTestnets } from '~/selectors/settings';
import type { RootState } from '~/store/types';
import { isTestNet } from '~/util/networks';

/** The coins of test networks are worth nothing. Without a chain, the selected one is meant. */
export function useHideFiatForTestnet(chainId?: string): boolean {
  return useSelector(
    (state: RootState) => isTestNet(chainId ?? selectEvmChainId(state)) && !selectShowFiatInTestnets(state),
  );
}
