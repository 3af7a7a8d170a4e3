import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { discoverVornTokens } from '~/core/VornDiscovery';
import { appState } from '~/platform/app-state';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';
import { selectIsUnlocked } from '~/selectors/keyringController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import {
  isVornDistribution,
  VORN_WALLET_DISCOVERY_INTERVAL_MS,
  VORN_WALLET_DISCOVERY_RETRY_MS,
} from '~/util/vorn/distribution';

/** Waits until the home has loaded. */
const FIRST_LOOK_MS = 5_000;

/** Searches for the programme's tokens at intervals, while the wallet is unlocked and in the foreground. */
export function useVornWalletDiscovery(): void {
  const isUnlocked = useSelector(selectIsUnlocked);
  const mayAsk = useSelector(selectBasicFunctionalityEnabled);
  const wallet = useSelector(selectSelectedAccountGroupEvmInternalAccount)?.address;
  // Start again for another account, instead of waiting for the rest of the interval.
  const subject = isVornDistribution() && isUnlocked && mayAsk ? wallet : undefined;

  useEffect(() => {
    if (!subject) return;
    let timer: ReturnType<typeof setTimeout>;
    let isOver = false;
    const lookIn = (delayMs: number) => {
      if (!isOver) timer = setTimeout(look, delayMs);
    };
    const look = async () => {
      if (appState.current() !== 'active') return lookIn(VORN_WALLET_DISCOVERY_RETRY_MS);
      const hasWorked = await discoverVornTokens().then(
        () => true,
        () => false,
      );
      lookIn(hasWorked ? VORN_WALLET_DISCOVERY_INTERVAL_MS : VORN_WALLET_DISCOVERY_RETRY_MS);
    };
    lookIn(FIRST_LOOK_MS);
    return () => {
      isOver = true;
      clearTimeout(timer);
    };
  }, [subject]);
}
