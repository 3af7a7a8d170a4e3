import { useEffect } from 'react';
import { cancelPerpsForegroundSpan, startPerpsForegroundSpan } from '~/core/Perps';
import { appState } from '~/platform/app-state';
import { useLiquidationNotice } from './useLiquidationNotice';
import { useWebSocketHealthToast } from './WebSocketHealthToast';

/** Effects shared by all perps screens. Mounted once, in their root. */
export function PerpsStreamBridge() {
  useWebSocketHealthToast();
  useLiquidationNotice();

  useEffect(() => {
    let isAway = false;
    const unsubscribe = appState.subscribe((phase) => {
      if (phase === 'active' && isAway) startPerpsForegroundSpan();
      if (phase === 'background') cancelPerpsForegroundSpan();
      if (phase !== 'inactive') isAway = phase === 'background';
    });
    return () => {
      unsubscribe();
      cancelPerpsForegroundSpan();
    };
  }, []);
  return null;
}
