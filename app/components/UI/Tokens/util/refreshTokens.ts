import { withTimeLimit } from '@nembra/controller-host';
import { isEvmAccountType } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';
import { AppLogger } from '~/util/logger';
import { type EvmConfigurations, performEvmTokenRefresh, REFRESH_TIMEOUT_MS } from './tokenRefreshUtils';

/** Refreshes the selected accounts on all chains. Never throws, and does not wait for slow reads. */
export async function refreshTokens(configurations: EvmConfigurations): Promise<void> {
  const { AccountTreeController, MultichainBalancesController } = EngineHolder.context;
  const others = AccountTreeController.getAccountsFromSelectedAccountGroup()
    .filter(({ type }) => !isEvmAccountType(type))
    .map(({ id }) =>
      MultichainBalancesController.updateBalance(id).catch((error) =>
        AppLogger.error(error, 'Error while refreshing NonEvm tokens'),
      ),
    );
  await Promise.all([
    performEvmTokenRefresh(configurations),
    withTimeLimit(Promise.all(others), REFRESH_TIMEOUT_MS, () => []),
  ]);
}
