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
  if (isSolanaSelected && selectedAccountId) {
    await EngineHolder.context.MultichainBalancesController.updateBalance(selectedAccountId).catch((error) =>
      AppLogger.error(error, 'Error while refreshing NonEvm tokens'),
    );
  }
  await performEvmTokenRefresh(evmNetworkConfigurationsByChainId);
}
