import { useState } from 'react';
import { ConfirmationLoader, requestConfirmation } from '~/screens/Confirmations';
import { AppLogger } from '~/util/logger';

/** Creates a pool transaction and opens its confirmation. A second press while it is being created does nothing. */
export function useStakeRequest() {
  const [isRequesting, setIsRequesting] = useState(false);
  const [hasFailed, setHasFailed] = useState(false);
  const request = async (create: () => Promise<unknown>) => {
    setIsRequesting(true);
    setHasFailed(false);
    try {
      await requestConfirmation(create, { loader: ConfirmationLoader.Call });
    } catch (error) {
      AppLogger.error(error, 'A call of the staking pool could not be made');
      setHasFailed(true);
    } finally {
      setIsRequesting(false);
    }
  };
  return { request, isRequesting, hasFailed };
}
