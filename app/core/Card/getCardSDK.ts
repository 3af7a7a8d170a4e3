import { BaanxService, CardProviderIds, CardSDK, mapCountryToLocation } from '@nembra/card-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { ReduxService } from '~/core/redux/ReduxService';
import { selectCardFeatureFlag, selectCardUserLocation } from '~/selectors/cardController';
import { AppLogger } from '~/util/logger';
import { resolveBaanxConfig } from './resolveBaanxConfig';

let sdk: CardSDK | undefined;

/** Returns the SDK for the card application's screens. It stores no user data. */
export function getCardSDK(): CardSDK {
  sdk ??= new CardSDK({
    service: new BaanxService(resolveBaanxConfig()),
    getCardFeatureFlag: () => selectCardFeatureFlag(ReduxService.store.getState()),
    // Applicants have no account yet, so the country decides at which location it will be.
    getLocation: () =>
      selectCardUserLocation(ReduxService.store.getState()) ??
      mapCountryToLocation(EngineHolder.context.CardController.state.selectedCountry),
    callWithValidTokens: (operation) =>
      EngineHolder.context.CardController.callWithValidTokens(CardProviderIds.Baanx, operation),
    getResetCount: () => EngineHolder.context.CardController.resetCount,
    report: (error, { operation, errorType, name, endpoint, httpStatus }) =>
      AppLogger.error(error, {
        tags: { feature: 'card', operation, errorType: errorType.toLowerCase() },
        context: { name, data: { endpoint, ...(httpStatus !== undefined && { httpStatus }) } },
      }),
  });
  return sdk;
}
