import { isSameHex } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';

/** Whether the account is still selected. A deposit prepared for one account must not use another's money. */
export function useIsSelectedAccount(address: string): boolean {
  return isSameHex(address, useSelector(selectSelectedAccountGroupEvmInternalAccount)?.address);
}
