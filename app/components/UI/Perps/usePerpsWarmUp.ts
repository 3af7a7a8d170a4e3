import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { PERPS_CONNECTION_SOURCE, PerpsConnectionManager } from '~/core/Perps';
import { appState } from '~/platform/app-state';
import { selectPerpsEnabledFlag } from '~/selectors/featureFlagController/perps';
import { whenIdle } from '~/util/whenIdle';

/** The wallet's home renders first, without competing work. */
const PATIENCE_MS = 3_000;

// Errors are shown when the user opens perps.
const silently = (step: Promise<void>) => void step.catch(() => {});

/**
 * Connects to the exchange ahead of time, so that the first perps screen has its data. Disconnects in the background.
 */
export function usePerpsWarmUp(): void {
  const isEnabled = useSelector(selectPerpsEnabledFlag);

  useEffect(() => {
    if (!isEnabled) return;
    let isHolding = false;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const hold = (source: (typeof PERPS_CONNECTION_SOURCE)[keyof typeof PERPS_CONNECTION_SOURCE]) => {
      isHolding = true;
      silently(PerpsConnectionManager.connect({ source }));
    };
    const release = () => {
      clearTimeout(timer);
      timer = undefined;
      if (isHolding) silently(PerpsConnectionManager.disconnect({ source: PERPS_CONNECTION_SOURCE.WALLET_ROOT_MOUNT }));
      isHolding = false;
    };
    const start = () => {
      timer = setTimeout(() => whenIdle(() => timer && hold(PERPS_CONNECTION_SOURCE.WALLET_ROOT_MOUNT)), PATIENCE_MS);
    };
    const unsubscribe = appState.subscribe((phase) => {
      if (phase === 'background') release();
      if (phase !== 'active' || isHolding || timer) return;
      hold(PERPS_CONNECTION_SOURCE.WALLET_ROOT_FOREGROUND);
      silently(PerpsConnectionManager.resumeFromForeground());
    });
    start();
    return () => {
      unsubscribe();
      release();
    };
  }, [isEnabled]);
}
