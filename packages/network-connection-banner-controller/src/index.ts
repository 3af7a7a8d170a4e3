/** Decides when the home screen shows that a network does not answer. */

export {
  DEFAULT_DEGRADED_BANNER_TIMEOUT,
  DEFAULT_UNAVAILABLE_BANNER_TIMEOUT,
  getDefaultNetworkConnectionBannerControllerState,
  NetworkConnectionBannerController,
  type NetworkConnectionBannerControllerOptions,
} from './NetworkConnectionBannerController';
export { networkConnectionBannerControllerSelectors } from './selectors';
export type * from './types';
