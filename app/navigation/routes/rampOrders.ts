import type { AreaRoutes } from './AreaRoutes';

const names = {
  RAMP: {
    /** Screens of the aggregator's flows. */
    QUOTES: 'RampQuotes',
    PROVIDER_CHECKOUT: 'RampProviderCheckout',
    /** A purchase for another feature, shown above that feature's screen. */
    HEADLESS_FLOW: 'RampHeadlessFlow',
    ASSET_SELECTOR: 'RampAssetSelector',
    MODALS: {
      FIAT_SELECTOR: 'RampFiatSelectorModal',
      PAYMENT_METHOD_SELECTOR: 'RampPaymentMethodSelectorModal',
      REGION_SELECTOR: 'RampRegionSelectorModal',
      INCOMPATIBLE_ACCOUNT_TOKEN: 'RampIncompatibleAccountTokenModal',
      UNSUPPORTED_REGION: 'RampUnsupportedRegionModal',
      AGGREGATOR_SETTINGS: 'RampAggregatorSettingsModal',
    },
  },
  SHEET: {
    RAMPS_PROCESSING_INFO: 'SheetRampsProcessingInfo',
  },
} as const;

export const rampOrdersRouteNames: AreaRoutes<typeof names> = { names };
