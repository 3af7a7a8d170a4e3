import type { VornReferralProfile } from '@nembra/vorn-protocol';
import { useEffect, useState } from 'react';
import { getRegisteredVornProfile, getStoredVornReferralProfile, subscribeToVornSessions } from '~/util/vorn';

type Loaded = { wallet: string; chainId?: number; profile?: VornReferralProfile };

/**
 * The wallet's stored profile on the given chain, by default that of the last registration. It updates after each
 * registration, and never returns the profile of a previous wallet or chain.
 */
export function useStoredVornProfile(wallet: string | undefined, chainId?: number) {
  const [loaded, setLoaded] = useState<Loaded>();

  useEffect(() => {
    if (!wallet) return;
    let latestRead = 0;
    const load = async () => {
      const thisRead = ++latestRead;
      const profile = await readProfile(wallet, chainId).catch(() => undefined);
      if (thisRead === latestRead) setLoaded({ wallet, chainId, profile });
    };
    load();
    const unsubscribe = subscribeToVornSessions(load);
    return () => {
      latestRead++;
      unsubscribe();
    };
  }, [wallet, chainId]);

  const isLoaded = loaded !== undefined && loaded.wallet === wallet && loaded.chainId === chainId;
  return { isLoaded, profile: isLoaded ? loaded.profile : undefined };
}

async function readProfile(wallet: string, chainId: number | undefined) {
  const onChain = chainId === undefined ? undefined : await getStoredVornReferralProfile(wallet, chainId);
  return onChain ?? getRegisteredVornProfile(wallet);
}
