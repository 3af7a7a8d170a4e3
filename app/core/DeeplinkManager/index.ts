import { AppStateEventProcessor } from '~/core/AppStateEventProcessor';
import { DeeplinkManager } from './DeeplinkManager';

export {
  type Attribution,
  getUtmAttributesFromDeeplinkUrl,
  persistAttributionFromPendingDeeplink,
  persistUtmAttributes,
  processAttribution,
} from './attribution';
export { type DeeplinkIntent, executeDeeplinkIntent } from './executeDeeplinkIntent';
export { type DeeplinkUrlParams, extractURLParams } from './extractURLParams';
export { formattedDeeplinkParsedValue } from './handlers/formattedDeeplinkParsedValue';
export { createDeepLinkModalNavDetails, type DeepLinkAnswer, type DeepLinkModalParams } from './interstitial';
export { hasSignature, INVALID, MISSING, VALID, verifyDeeplinkSignature } from './signature';
export { DeepLinkModalLinkType, isSupportedAction, SUPPORTED_ACTIONS } from './supportedActions';
export type * from './tables';
export {
  isAllowedPredictDeeplink,
  isInternalDeepLink,
  isLink,
  isSDKServiceDeeplink,
  NEMBRA_DEEPLINK_HOSTS,
  readAction,
} from './util/deeplinks';
export { DeeplinkManager };

/** The app's only link manager. */
export const SharedDeeplinkManager = new DeeplinkManager();

/** Handles a link that was found inside the app. If the wallet is locked, it waits like a link from outside. */
export function handleDeeplink(url: string, origin: string): void {
  AppStateEventProcessor.setCurrentDeeplink(url, origin);
}
