import { type Hex, resemblesAddress } from '@nembra/primitives';
import { useEffect, useState } from 'react';
import { AppLogger } from '~/util/logger';
import { isSmartContractAddress } from '~/util/transactions';

type Check = { isLoading: boolean; isSmartContract: boolean | null };

const NOT_CHECKED: Check = { isLoading: false, isSmartContract: null };

/** Whether an address is a contract; null until the check has finished. */
export function useSmartContractCheck(typed: string, chainId: Hex, networkClientId?: string): Check {
  const [check, setCheck] = useState(NOT_CHECKED);
  const address = typed.trim();
  useEffect(() => {
    if (!resemblesAddress(address)) return setCheck(NOT_CHECKED);
    let isCancelled = false;
    setCheck({ isLoading: true, isSmartContract: null });
    isSmartContractAddress(address, chainId, networkClientId)
      .catch((error) => {
        if (!isCancelled) AppLogger.error(error, 'useSmartContractCheck: failed to validate address');
        return null;
      })
      .then((isSmartContract) => {
        if (!isCancelled) setCheck({ isLoading: false, isSmartContract });
      });
    return () => {
      isCancelled = true;
    };
  }, [address, chainId, networkClientId]);
  return check;
}
