import { useSelector } from 'react-redux';
import type { RootState } from '~/store/types';
import { useSendContext } from './SendContext';
import { selectNetworkName } from './selectNetworkName';

export function useSendNetworkName(): string {
  const chainId = useSendContext().asset?.chainId;
  return useSelector((state: RootState) => selectNetworkName(state, chainId));
}
