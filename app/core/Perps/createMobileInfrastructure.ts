/*
 * Assembles the object through which the perps controller reaches the app's logging, tracing,
 * storage, feature flags and terminal market data. Its terminal entries are getters that check the
 * switch on each read, so a change takes effect without rebuilding the object, and a reader must
 * expect undefined.
 */
import { type PerpsPlatformDependencies, TerminalMarketService, toMarketMetadata } from '@nembra/perps-controller';
import { steadyClock } from '~/platform/steady-clock';
import { AppLogger, DevLogger } from '~/util/logger';
import { validatedVersionGatedFeatureFlag } from '~/util/remoteFeatureFlag';
import { KeyValueStorage } from '~/util/storage';
import { endTrace, trace } from '~/util/trace';
import {
  createCacheInvalidatorAdapter,
  createMobileMarketDataFormatters,
  createMobileMetrics,
  createStreamManagerAdapter,
} from './adapters';
import { notifyOfOrder } from './notifyOfOrder';
import { getTerminalGlobalSnapshotUrl, isTerminalOn, resolveTerminalApiUrl } from './terminalAddresses';

/** The app's services for the perps controller. None of them runs before the controller uses it. */
export function createMobileInfrastructure(): PerpsPlatformDependencies {
  // Context without `data` gets an empty object, while `data` supplied by the caller replaces it.
  // Absent tags or context are left out entirely.
  const logger: PerpsPlatformDependencies['logger'] = {
    error: (error, { tags, context } = {}) =>
      AppLogger.error(error, { ...(tags && { tags }), ...(context && { context: { data: {}, ...context } }) }),
  };
  const marketDataFormatters = createMobileMarketDataFormatters();
  const terminalApi = {
    get marketDataUrl() {
      return resolveTerminalApiUrl();
    },
    get globalSnapshotUrl() {
      return getTerminalGlobalSnapshotUrl();
    },
  };
  // Each call gets a new service, so no state held in a service carries over to the next request.
  const openTerminal = () => new TerminalMarketService({ logger, marketDataFormatters, terminalApi });
  const terminalMarketService: PerpsPlatformDependencies['terminalMarketService'] = {
    fetchGlobalSnapshot: (request) => openTerminal().fetchGlobalSnapshot(request),
    fetchMetadata: async () => toMarketMetadata(await openTerminal().fetchMarkets()),
  };
  return {
    logger,
    debugLogger: { log: (...values) => DevLogger.log(...values) },
    metrics: createMobileMetrics(),
    tracer: {
      trace: (request) => void trace(request),
      endTrace: (request) => endTrace(request),
      // Records a finished measurement as a trace that ends now. `value` must be in milliseconds,
      // because `unit` is only logged: with 250 and an end time of 10000, the trace starts at
      // 9750.
      setMeasurement(name, value, unit) {
        DevLogger.log(`${name}: ${value} ${unit}`);
        // Read once and used for both ends, so the trace lasts exactly `value`.
        const endTime = Date.now();
        trace({ name, startTime: endTime - value });
        endTrace({ name, timestamp: endTime });
      },
    },
    performance: { now: () => steadyClock.now() },
    streamManager: createStreamManagerAdapter(),
    cacheInvalidator: createCacheInvalidatorAdapter(),
    diskCache: {
      // A missing key is reported as null, even if the storage returns undefined.
      getItemSync: (key) => KeyValueStorage.getItemSync(key) ?? null,
      setItem: (key, value) => KeyValueStorage.setItem(key, value),
      removeItem: (key) => KeyValueStorage.removeItem(key),
    },
    featureFlags: { validateVersionGated: (flag) => validatedVersionGatedFeatureFlag(flag) },
    marketDataFormatters,
    // The result is dropped, so the controller doesn't wait for the notification.
    notifyOfOrder: (order) => void notifyOfOrder(order),
    get terminalApi() {
      return isTerminalOn() ? terminalApi : undefined;
    },
    get terminalMarketService() {
      return isTerminalOn() ? terminalMarketService : undefined;
    },
  };
}
