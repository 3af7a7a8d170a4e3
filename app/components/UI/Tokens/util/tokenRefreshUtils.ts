import { withTimeLimit } from '@nembra/controller-host';
import type { Hex } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';
import { AppLogger } from '~/util/logger';

export const REFRESH_TIMEOUT_MS = 5000;

export type EvmConfigurations = Record<Hex, { chainId?: Hex; nativeCurrency?: string } | undefined>;

/** Searches for new tokens, and refreshes balances and prices. Never throws, and does not wait for slow reads. */
export async function performEvmTokenRefresh(
  configurations: EvmConfigurations,
  chainIds = listEnabled(),
): Promise<void> {
  const { TokenDetectionController, TokenBalancesController, TokenRatesController } = EngineHolder.context;
  const priced = chainIds.flatMap((id) => {
    const { chainId, nativeCurrency } = configurations[id] ?? {};
    return chainId && nativeCurrency ? [{ chainId, nativeCurrency }] : [];
  });
  const refreshed = Promise.allSettled([
    TokenDetectionController.detectTokens({ chainIds }),
    TokenBalancesController.updateBalances({ chainIds }),
    TokenRatesController.updateExchangeRates(priced),
  ]);
  await withTimeLimit(refreshed, REFRESH_TIMEOUT_MS, () =>
    AppLogger.log('performEvmTokenRefresh timed out; balances may be stale until the next refresh'),
  );
}

function listEnabled(): Hex[] {
  const { eip155 = {} } = EngineHolder.context.NetworkEnablementController.state.enabledNetworkMap;
  return Object.entries(eip155).flatMap(([chainId, isEnabled]) => (isEnabled ? [chainId as Hex] : []));
}
