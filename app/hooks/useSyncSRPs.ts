import { useEffect, useState } from 'react';
import { useSelector } from 'react-redux';
import { Authentication } from '~/core/Authentication';
import { selectSeedlessOnboardingLoginFlow } from '~/selectors/seedlessOnboardingController';
import { AppLogger } from '~/util/logger';

/** For wallets with a social login: adds the recovery phrases and accounts that were added on another device. */
export function useSyncSRPs(): { loading: boolean } {
  const isSocialLogin = useSelector(selectSeedlessOnboardingLoginFlow);
  const [loading, setLoading] = useState(false);
  useEffect(() => {
    if (!isSocialLogin) return;
    setLoading(true);
    Authentication.syncSeedPhrases()
      .catch((error) => AppLogger.error(error, '[useSyncSRPs] error'))
      .finally(() => setLoading(false));
  }, [isSocialLogin]);
  return { loading };
}
