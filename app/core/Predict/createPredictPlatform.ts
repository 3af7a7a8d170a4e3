import type { PredictPlatform } from '@nembra/predict-controller';
import { isHex } from '@nembra/primitives';
import { KestlyticsEvents } from '~/core/Analytics';
import { ReduxService } from '~/core/redux/ReduxService';
import { buildSettings } from '~/platform/build-settings';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { AnalyticsEventBuilder, analytics } from '~/util/analytics';
import { AppLogger } from '~/util/logger';
import { endTrace, trace } from '~/util/trace';

/** Connects the engine of predictions with the app. */
export function createPredictPlatform(): PredictPlatform {
  const builderCode = buildSettings.polymarketBuilderCode;
  return {
    endpoints: {
      GAMMA_API_ENDPOINT: buildSettings.polymarketGammaUrl,
      CLOB_ENDPOINT: buildSettings.polymarketClobUrl,
      CLOB_RELAYER: buildSettings.polymarketRelayerUrl,
      DATA_API_ENDPOINT: buildSettings.polymarketDataUrl,
      GEOBLOCK_API_ENDPOINT: buildSettings.polymarketGeoblockUrl,
      CRYPTO_PRICE_ENDPOINT: buildSettings.polymarketCryptoPriceUrl,
      HOMEPAGE_CAROUSEL_ENDPOINT: buildSettings.polymarketCarouselUrl,
      SPORTS_WS_ENDPOINT: buildSettings.polymarketSportsSocketUrl,
      MARKET_WS_ENDPOINT: buildSettings.polymarketMarketSocketUrl,
      RTDS_WS_ENDPOINT: buildSettings.polymarketLiveDataUrl,
    },
    builderCode: isHex(builderCode) ? builderCode : undefined,
    isAllowed: () => selectBasicFunctionalityEnabled(ReduxService.store.getState()),
    tracer: { trace: (request) => void trace(request), endTrace: (request) => endTrace(request) },
    trackEvent({ event, properties, sensitiveProperties = {} }) {
      const built = AnalyticsEventBuilder.createEventBuilder(KestlyticsEvents[event])
        .addProperties(properties)
        .addSensitiveProperties(sensitiveProperties)
        .build();
      analytics.trackEvent(built);
    },
    reportError: (error, context) => AppLogger.error(error, context),
  };
}
