import type { CaipAssetType, Hex, InternalAccount } from '@nembra/primitives';
import { KestlyticsEvents } from '~/core/Analytics';
import { EngineHolder } from '~/core/Engine/holder';
import NotificationManager from '~/core/NotificationManager';
import { strings } from '~/locales/i18n';
import { AnalyticsEventBuilder, analytics } from '~/util/analytics';
import type { TokenI } from '~/util/assets';
import { AppLogger } from '~/util/logger';
import { getDecimalChainId } from '~/util/networks';

export type RemoveEvmToken = {
  tokenToRemove: Partial<Pick<TokenI, 'address' | 'symbol' | 'chainId'>>;
  currentChainId: string;
};

/** Takes a token out of lists and totals; it stays on its chain. It never fails. */
export async function removeEvmToken({ tokenToRemove, currentChainId }: RemoveEvmToken): Promise<void> {
  const { address = '', symbol = '', chainId } = tokenToRemove;
  try {
    const { NetworkController, TokensController } = EngineHolder.context;
    await TokensController.ignoreTokens([address], NetworkController.findNetworkClientIdByChainId(chainId as Hex));
    NotificationManager.showSimpleNotification({
      status: 'simple_notification',
      duration: 5000,
      title: strings('wallet.token_toast.token_hidden_title'),
      description: strings('wallet.token_toast.token_hidden_desc', { tokenSymbol: symbol }),
    });
    const event = AnalyticsEventBuilder.createEventBuilder(KestlyticsEvents.TOKENS_HIDDEN).addProperties({
      location: 'assets_list',
      token_standard: 'ERC20',
      asset_type: 'token',
      tokens: [`${symbol} - ${address}`],
      chain_id: getDecimalChainId(currentChainId),
    });
    analytics.trackEvent(event.build());
  } catch (error) {
    AppLogger.log(error, 'Wallet: Failed to hide token!');
  }
}

export type RemoveNonEvmToken = {
  tokenAddress: string;
  tokenChainId: string;
  selectInternalAccountByScope(scope: string): InternalAccount | undefined;
};

export async function removeNonEvmToken({
  tokenAddress,
  tokenChainId,
  selectInternalAccountByScope,
}: RemoveNonEvmToken): Promise<void> {
  if (selectInternalAccountByScope(tokenChainId))
    EngineHolder.context.AssetsController.hideAsset(tokenAddress as CaipAssetType);
  else AppLogger.log('Tokens List: No account ID found');
}
