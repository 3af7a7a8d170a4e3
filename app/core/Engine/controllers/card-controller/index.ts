import { CardController, type CardControllerMessenger, CardService } from '@nembra/card-controller';
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import { cardOnboardingStore, cardTokenStore } from '~/core/Card';
import { reactQueryService } from '~/core/ReactQueryService';
import { buildSettings } from '~/platform/build-settings';
import { AppLogger } from '~/util/logger';
import { annotateTrace, TraceName, TraceOperation, trace } from '~/util/trace';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

export const cardController: MessengerClient<CardController, CardControllerMessenger> = {
  getMessenger: getCardControllerMessenger,
  init: cardControllerInit,
};

export function getCardControllerMessenger(parent: RootMessenger): CardControllerMessenger {
  const messenger: CardControllerMessenger = new Messenger({ namespace: 'CardController', parent });
  parent.delegate({
    messenger,
    actions: ['AccountsController:getState', 'AccountTreeController:getState', 'RemoteFeatureFlagController:getState'],
    events: [
      'AccountTreeController:stateChange',
      'RemoteFeatureFlagController:stateChange',
      'KeyringController:unlock',
    ],
  });
  return messenger;
}

export function cardControllerInit({ controllerMessenger, persistedState }: InitRequest<CardControllerMessenger>) {
  const controller = new CardController({
    messenger: controllerMessenger,
    state: persistedState.CardController,
    platform: {
      reportError: (error, { method, provider, data }) =>
        AppLogger.error(error, {
          tags: { feature: 'card', ...(provider && { provider }) },
          context: { name: 'CardController', data: { method, ...data } },
        }),
      traceHomeFetch,
      forgetServerData: () => reactQueryService.queryClient.removeQueries({ queryKey: ['card'] }),
      resetCardState: () => {},
    },
    createProvider: {},
    createCardService: () => new CardService({ getBaseUrl: () => buildSettings.cardApiUrl }),
    tokenStore: cardTokenStore,
    onboardingStore: cardOnboardingStore,
  });
  return { controller };
}

function traceHomeFetch<Result>(isAuthenticated: boolean, read: () => Promise<Result>): Promise<Result> {
  const request = {
    name: TraceName.CardHomeDataFetch,
    op: TraceOperation.CardDataFetch,
    tags: { is_authenticated: isAuthenticated },
  };
  return trace(request, async (span) => {
    try {
      const result = await read();
      annotateTrace(span, { success: true });
      return result;
    } catch (error) {
      annotateTrace(span, { success: false, error_name: error instanceof Error ? error.name : 'unknown' });
      throw error;
    }
  });
}
