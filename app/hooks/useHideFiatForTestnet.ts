import { useSelector } from 'react-redux';
import { selectEvmChainId } from '~/selectors/networkController';
import { selectShowFiatInTestnets } from '~/selectors/settings';
import type { RootState } from '~/store/types';
import { isTestNet } from '~/util/networks';

/** Whether to hide fiat values, because test coins have no value. The default is the selected chain. */
export function useHideFiatForTestnet(chainId?: string): boolean {
  return useSelector(
    (state: RootState) => isTestNet(chainId ?? selectEvmChainId(state)) && !selectShowFiatInTestnets(state),
  );
}
