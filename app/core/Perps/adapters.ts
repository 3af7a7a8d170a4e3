import {
  formatPerpsFiat,
  formatVolume,
  type PerpsPlatformDependencies,
  PRICE_RANGES_UNIVERSAL,
} from '@nembra/perps-controller';
import { isObject } from '@nembra/primitives';
import { KestlyticsEvents } from '~/core/Analytics';
import { AnalyticsEventBuilder, type AnalyticsProperties, analytics } from '~/util/analytics';
import { DevLogger } from '~/util/logger';
import { formatPercentage } from '~/util/perps';
import { PerpsCacheInvalidator } from './PerpsCacheInvalidator';
import { peekStreamManager } from './streamManager';

export const createMobileMetrics = (): PerpsPlatformDependencies['metrics'] => ({
  isEnabled: () => analytics.isEnabled(),
  trackPerpsEvent(eventName, properties) {
    const known = Object.values(KestlyticsEvents).find(({ category }) => category === eventName);
    if (!known) DevLogger.log(`PerpsAnalyticsEvent "${eventName}" not found in KestlyticsEvents`);
    const builder = AnalyticsEventBuilder.createEventBuilder(known ?? { category: eventName });
    analytics.trackEvent(builder.addProperties(properties as AnalyticsProperties).build());
  },
});

/** Looks up the stream manager at each call, since it is only created with the first perps screen. */
export const createStreamManagerAdapter = (): PerpsPlatformDependencies['streamManager'] => ({
  pauseChannel: (name) => callChannel(name, 'pause'),
  resumeChannel: (name) => callChannel(name, 'resume'),
  clearAllChannels: () => peekStreamManager()?.clearAllChannels(),
});

function callChannel(name: string, method: 'pause' | 'resume'): void {
  const channel: unknown = Reflect.get(peekStreamManager() ?? {}, name);
  if (isObject(channel) && typeof channel[method] === 'function') channel[method]();
}

export const createCacheInvalidatorAdapter = (): PerpsPlatformDependencies['cacheInvalidator'] => ({
  invalidate: ({ cacheType }) => PerpsCacheInvalidator.invalidate(cacheType),
  invalidateAll: () => PerpsCacheInvalidator.invalidateAll(),
});

/** Always formats in English: market lists are sorted by these strings, which stay cached when the language changes. */
export const createMobileMarketDataFormatters = (): PerpsPlatformDependencies['marketDataFormatters'] => ({
  formatPerpsFiat: (value, options) =>
    formatPerpsFiat(value, { ...(options as Parameters<typeof formatPerpsFiat>[1]), locale: 'en-US' }),
  // A getter, so that the table is not loaded at the app's start.
  get priceRangesUniversal() {
    return PRICE_RANGES_UNIVERSAL;
  },
  formatVolume: (value) => formatVolume(value),
  formatPercentage: (value) => formatPercentage(value, 2, 'en-US'),
});
