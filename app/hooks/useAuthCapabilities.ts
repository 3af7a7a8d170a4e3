import { useEffect, useState } from 'react';
import { useSelector } from 'react-redux';
import { type AuthCapabilities, Authentication } from '~/core/Authentication';
import type { RootState } from '~/store/types';
import { AppLogger } from '~/util/logger';

/**
 * The methods to unlock the wallet that the phone and the settings allow. They are read again when a setting changes.
 */
export function useAuthCapabilities(): { isLoading: boolean; capabilities: AuthCapabilities | undefined } {
  const osAuthEnabled = useSelector((state: RootState) => state.security.osAuthEnabled);
  const allowLoginWithRememberMe = useSelector((state: RootState) => state.security.allowLoginWithRememberMe);
  const [isLoading, setIsLoading] = useState(true);
  const [capabilities, setCapabilities] = useState<AuthCapabilities>();

  useEffect(() => {
    let isLatest = true;
    setIsLoading(true);
    Authentication.getAuthCapabilities({ osAuthEnabled, allowLoginWithRememberMe })
      .then((found) => isLatest && setCapabilities(found))
      .catch((error) => AppLogger.error(error, 'The phone did not tell how it unlocks'))
      .finally(() => isLatest && setIsLoading(false));
    return () => {
      isLatest = false;
    };
  }, [osAuthEnabled, allowLoginWithRememberMe]);

  return { isLoading, capabilities };
}
