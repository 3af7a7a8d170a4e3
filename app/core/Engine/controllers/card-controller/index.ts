import {
  BaanxProvider,
  BaanxService,
  CardController,
  type CardControllerMessenger,
  type CardFailure,
  CardProviderIds,
  CardService,
  createCardOnboardingStore,
  createCardTokenStore,
  ImmersveProvider,
  ImmersveService,
  readCardFeatureFlag,
} from '@nembra/card-controller';
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import { resetCardState } from '~/actions/card';
import { resolveBaanxConfig, resolveImmersveConfig } from '~/core/Card';
import { reactQueryService } from '~/core/ReactQueryService';
import { ReduxService } from '~/core/redux/ReduxService';
import { buildSettings, nodeUrl } from '~/platform/build-settings';
import { secureStorage } from '~/platform/secure-storage';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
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
    actions: [
      'AccountsController:getState',
      'AccountTreeController:getAccountsFromSelectedAccountGroup',
      'RemoteFeatureFlagController:getState',
    ],
    events: [
      'AccountTreeController:stateChange',
      'RemoteFeatureFlagController:stateChange',
      'KeyringController:unlock',
    ],
  });
  return messenger;
}

export function cardControllerInit({ controllerMessenger, persistedState }: InitRequest<CardControllerMessenger>) {
  const getCardFeatureFlag = () =>
    readCardFeatureFlag(controllerMessenger.call('RemoteFeatureFlagController:getState').remoteFeatureFlags);
  const controller = new CardController({
    messenger: controllerMessenger,
    state: persistedState.CardController,
    platform: {
      mayAskUnbidden: () => selectBasicFunctionalityEnabled(ReduxService.store.getState()),
      reportError,
      traceHomeFetch,
      forgetServerData: () => reactQueryService.queryClient.removeQueries({ queryKey: ['card'] }),
      resetCardState: () => void ReduxService.store.dispatch(resetCardState()),
    },
    createProvider: {
      [CardProviderIds.Baanx]: () =>
        new BaanxProvider({
          service: new BaanxService(resolveBaanxConfig()),
          getCardFeatureFlag,
          redirectUrl: buildSettings.baanxRedirectUrl,
          appHost: buildSettings.universalLinkHost,
          nodeUrls: {
            tivra: [nodeUrl('tivra-mainnet'), buildSettings.tivraPublicRpcUrl],
            base: [nodeUrl('base-mainnet')],
            monad: [nodeUrl('monad-mainnet')],
          },
          report: (error, method) => reportError(error, { method, provider: CardProviderIds.Baanx }),
        }),
      [CardProviderIds.Immersve]: () =>
        new ImmersveProvider({
          service: new ImmersveService({ getBaseUrl: () => resolveImmersveConfig().baseUrl }),
          config: resolveImmersveConfig(),
          getProgramConfig: () => getCardFeatureFlag()?.immersve,
          network: IMMERSVE_NETWORK,
          nodeUrls: { [IMMERSVE_NETWORK]: [nodeUrl('base-mainnet')] },
          report: (error, method, data) => reportError(error, { method, provider: CardProviderIds.Immersve, data }),
        }),
    },
    createCardService: () => new CardService({ getBaseUrl: () => buildSettings.cardApiUrl }),
    tokenStore: createCardTokenStore(secureStorage),
    onboardingStore: createCardOnboardingStore(secureStorage),
  });
  return { controller };
}

/** The issuer's name for the chain that its cards are paid from. */
const IMMERSVE_NETWORK = 'base-mainnet';

function reportError(error: unknown, { method, provider, data }: CardFailure): void {
  AppLogger.error(error, {
    tags: { feature: 'card', ...(provider && { provider }) },
    context: { name: 'CardController', data: { method, ...data } },
  });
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
