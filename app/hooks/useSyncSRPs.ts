import { useEffect, useState } from 'react';
import { useSelector } from 'react-redux';
import { Authentication } from '~/core/Authentication';
import { selectSeedlessOnboardingLoginFlow } from '~/selectors/seedlessOnboardingController';
import { AppLogger } from '~/util/logger';

/** Brings what was added on another phone into this one's wallet, where a social login keeps both in step. */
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
