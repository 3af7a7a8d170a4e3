import { useSelector } from 'react-redux';
import type { RootState } from '~/store/types';
import { useSendContext } from './SendContext';
import { selectNameOfAnyNetwork } from './selectNameOfAnyNetwork';

export function useSendNetworkName(): string {
  const chainId = useSendContext().asset?.chainId;
  return useSelector((state: RootState) => selectNameOfAnyNetwork(state, chainId));
}
