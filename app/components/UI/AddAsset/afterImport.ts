import { KestlyticsEvents } from '~/core/Analytics';
import { EngineHolder } from '~/core/Engine/holder';
import { NotificationManager } from '~/core/NotificationManager';
import { strings } from '~/locales/i18n';
import { AnalyticsEventBuilder, analytics } from '~/util/analytics';
import { AppLogger } from '~/util/logger';
import { getDecimalChainId } from '~/util/networks';

type AddedToken = { address: string; symbol: string; chainId?: string };

export function getTokenAddedAnalyticsParams({ address, symbol, chainId }: AddedToken, source = 'Add token dropdown') {
  return { token_address: address, token_symbol: symbol, chain_id: getDecimalChainId(chainId), source };
}

/** Reports the added token to analytics. A failure does not make the import fail. */
export function trackTokenAdded(token: AddedToken, { source, failure }: { source?: string; failure: string }): void {
  try {
    const event = AnalyticsEventBuilder.createEventBuilder(KestlyticsEvents.TOKEN_ADDED);
    analytics.trackEvent(event.addProperties(getTokenAddedAnalyticsParams(token, source)).build());
  } catch (error) {
    AppLogger.error(error, failure);
  }
}

export function notifyOfImport({ added, chosen }: { added: number; chosen: number }): void {
  NotificationManager.showSimpleNotification({
    status: 'import_success',
    duration: 5000,
    title: strings('wallet.token_toast.token_imported_title'),
    description:
      added < chosen
        ? strings('wallet.token_toast.tokens_import_partial', { added, chosen })
        : added > 1
          ? strings('wallet.token_toast.tokens_import_success_multiple', { tokensNumber: added })
          : strings('wallet.token_toast.token_imported_desc_1'),
  });
}

/** Changes the token list's network filter when it would hide all added tokens, to the first of their networks. */
export function showNetworkOfImport(chainIds: readonly string[]): void {
  const { NetworkEnablementController } = EngineHolder.context;
  const keys = chainIds as Parameters<typeof NetworkEnablementController.enableNetwork>[0][];
  if (keys[0] && !keys.some((key) => NetworkEnablementController.isNetworkEnabled(key)))
    NetworkEnablementController.enableNetwork(keys[0]);
}
