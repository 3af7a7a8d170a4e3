export { ANALYTICS_ANONYMOUS_ID } from './delivery/anonymousId';
export { createPlatformAdapter, E2E_KESTLYTICS_TRACK_URL } from './delivery/createPlatformAdapter';
export { createCollectionAdapter, getPlatformAdapter } from './delivery/getPlatformAdapter';
export { EVENT_NAME, EXPERIMENT_VIEWED, KestlyticsEvents } from './events';
export {
  ActionButtonType,
  ActionLocation,
  ActionPosition,
  KestlyticsRequestedThrough,
  MonetizedPrimitive,
  SourceType,
  TransportType,
} from './propertyValues';
export {
  getExternalLinkHostname,
  trackActionButtonClick,
  trackBlockExplorerLinkClicked,
  trackExternalLinkClicked,
} from './trackClicks';
export { trackDappViewedEvent } from './trackDappViewedEvent';
export {
  EXPECTED_ERRORS_PORTION_TO_TRACK,
  shouldTrackExpectedErrors,
  trackErrorAsAnalytics,
} from './trackErrorAsAnalytics';
