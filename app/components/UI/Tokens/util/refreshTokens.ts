import { EngineHolder } from '~/core/Engine/holder';
import { AppLogger } from '~/util/logger';
import { type EvmConfigurations, performEvmTokenRefresh } from './tokenRefreshUtils';

export type RefreshTokens = {
  isSolanaSelected: boolean;
  evmNetworkConfigurationsByChainId: EvmConfigurations;
  selectedAccountId?: string;
};

export async function refreshTokens({
  isSolanaSelected,
  evmNetworkConfigurationsByChainId,
  selectedAccountId,
}: RefreshTokens): Promise<void> {
  const { AccountsController, AssetsController } = EngineHolder.context;
  const account = isSolanaSelected && selectedAccountId && AccountsController.getAccount(selectedAccountId);
  if (account) {
    await AssetsController.getAssets([account], { forceUpdate: true }).catch((error) =>
      AppLogger.error(error, 'Error while refreshing NonEvm tokens'),
    );
  }
  await performEvmTokenRefresh(evmNetworkConfigurationsByChainId);
}
