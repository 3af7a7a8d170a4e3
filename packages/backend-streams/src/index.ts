/** The socket to the product's gateway, with payments of the accounts and price candles. */

/** Publishes payments of the selected accounts. */
export { AccountActivityService } from './AccountActivityService';
/** The web socket to the back end's gateway. */
export { BackendWebSocketService, type BackendWebSocketServiceOptions } from './BackendWebSocketService';
/** Streams candles. */
export { OHLCVService } from './OHLCVService';
export type * from './types';
