/** Sends analytics events, without secrets and only as far as the user has agreed. */

export {
  AnalyticsController,
  type AnalyticsControllerOptions,
  getDefaultAnalyticsControllerState,
} from './AnalyticsController';
export {
  type CollectedEvent,
  CollectionClient,
  type CollectionClientOptions,
  type EnrichmentPlugin,
  type Persistor,
  type UserInfo,
} from './CollectionClient';
export { analyticsControllerSelectors } from './selectors';
export type * from './types';
