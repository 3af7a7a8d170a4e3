import type { CaipAssetType, Hex, InternalAccount } from '@nembra/primitives';
import { KestlyticsEvents } from '~/core/Analytics';
import { EngineHolder } from '~/core/Engine/holder';
import { NotificationManager } from '~/core/NotificationManager';
import { strings } from '~/locales/i18n';
import { AnalyticsEventBuilder, analytics } from '~/util/analytics';
import type { TokenI } from '~/util/assets';
import { AppLogger } from '~/util/logger';
import { getDecimalChainId } from '~/util/networks';

export type RemoveEvmToken = {
  tokenToRemove: Partial<Pick<TokenI, 'address' | 'symbol' | 'chainId'>>;
  currentChainId: string;
};

/** Hides a token from lists and totals; the balance on the chain does not change. Never throws. */
export async function removeEvmToken({ tokenToRemove, currentChainId }: RemoveEvmToken): Promise<void> {
  const { address = '', symbol = '', chainId } = tokenToRemove;
  try {
    await ignoreEvmToken(address, chainId as Hex);
    announceHiddenToken({ address, symbol, chainId: currentChainId, location: 'assets_list' });
  } catch (error) {
    AppLogger.log(error, 'Wallet: Failed to hide token!');
  }
}

export function ignoreEvmToken(address: string, chainId: Hex): Promise<void> {
  const { NetworkController, TokensController } = EngineHolder.context;
  return TokensController.ignoreTokens([address], NetworkController.findNetworkClientIdByChainId(chainId));
}

export type HiddenToken = {
  address: string;
  symbol: string | null;
  chainId: string;
  location: 'assets_list' | 'token_details';
};

export function announceHiddenToken({ address, symbol, chainId, location }: HiddenToken): void {
  NotificationManager.showSimpleNotification({
    status: 'simple_notification',
    duration: 5000,
    title: strings('wallet.token_toast.token_hidden_title'),
    description: strings('wallet.token_toast.token_hidden_desc', { tokenSymbol: symbol ?? strings('token.unknown') }),
  });
  const event = AnalyticsEventBuilder.createEventBuilder(KestlyticsEvents.TOKENS_HIDDEN).addProperties({
    location,
    token_standard: 'ERC20',
    asset_type: 'token',
    tokens: [`${symbol} - ${address}`],
    chain_id: getDecimalChainId(chainId),
  });
  analytics.trackEvent(event.build());
}

export type RemoveNonEvmToken = {
  tokenAddress: string;
  tokenChainId: string;
  selectInternalAccountByScope(scope: string): InternalAccount | undefined;
};

/** Returns whether the token was hidden. This needs an account on its chain. */
export async function removeNonEvmToken({
  tokenAddress,
  tokenChainId,
  selectInternalAccountByScope,
}: RemoveNonEvmToken): Promise<boolean> {
  const account = selectInternalAccountByScope(tokenChainId);
  if (!account) {
    AppLogger.log('Tokens List: No account ID found');
    return false;
  }
  await EngineHolder.context.MultichainAssetsController.ignoreAssets([tokenAddress as CaipAssetType], account.id);
  return true;
}
