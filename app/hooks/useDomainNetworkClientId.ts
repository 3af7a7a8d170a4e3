import { useState } from 'react';
import { useSelector } from 'react-redux';
import { makeSelectDomainNetworkClientId } from '~/selectors/selectedNetworkController';
import type { RootState } from '~/store/types';

export function useDomainNetworkClientId(hostname: string | undefined): string {
  const [selectDomainNetworkClientId] = useState(makeSelectDomainNetworkClientId);
  return useSelector((state: RootState) => selectDomainNetworkClientId(state, hostname));
}
