import { ORIGIN_NEMBRA } from '@nembra/primitives';

/** The origin of payments from the wallet's own screens. */
export const QXM_ORIGIN = ORIGIN_NEMBRA;
/** The origin of requests that the wallet makes for one of its features. */
export const QX_MOBILE_ORIGIN = 'Nembra Mobile';
/** The prefix of the origin that a WalletConnect peer claims. */
export const WALLET_CONNECT_ORIGIN = 'wc::';
/** The origin of the transaction that sends sold tokens to a provider. Its amount is agreed and must not change. */
export const RAMPS_SEND = 'RAMPS_SEND';
/** The origin of the approvals that let the card spend. The card's pages say themselves what becomes of them. */
export const QXM_CARD = 'Vornel Card';
/** The wallet's own key among the sites that have their own network. */
export const NEMBRA_DOMAIN = ORIGIN_NEMBRA;

/**
 * These origins can read the selected account without a permission, so no external origin may use one of these names.
 */
export const INTERNAL_ORIGINS: readonly string[] = Object.freeze([QXM_ORIGIN, QX_MOBILE_ORIGIN, RAMPS_SEND, QXM_CARD]);
