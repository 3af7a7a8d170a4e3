import type { Hex } from '@nembra/primitives';
import type { VornPublicConfig } from '@nembra/vorn-protocol';
import { useIsFocused } from '@react-navigation/native';
import { useEffect, useMemo, useSyncExternalStore } from 'react';
import { getVornDirectExchange, type VornDirectExchange, type VornExchangeState } from '~/core/VornExchange';

/** The wallet's direct purchases. Purchases left open by an earlier run are resumed whenever the screen gets focus. */
export function useVornDirectExchange(
  config: VornPublicConfig,
  wallet: Hex,
): { exchange: VornDirectExchange; state: VornExchangeState } {
  const exchange = useMemo(() => getVornDirectExchange(config, wallet), [config, wallet]);
  const state = useSyncExternalStore(exchange.subscribe, () => exchange.state);
  const isFocused = useIsFocused();
  useEffect(() => {
    if (isFocused) exchange.load();
  }, [exchange, isFocused]);
  return { exchange, state };
}
