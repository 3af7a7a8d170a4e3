import { isSameHex } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';

/** What was worked out for one account must not be done with the money of another. */
export function useIsSelectedAccount(address: string): boolean {
  return isSameHex(address, useSelector(selectSelectedAccountGroupEvmInternalAccount)?.address);
}
