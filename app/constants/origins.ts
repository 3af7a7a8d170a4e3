import { ORIGIN_NEMBRA } from '@nembra/primitives';

/** The origin of the payments that the wallet's own screens ask for. */
export const QXM_ORIGIN = ORIGIN_NEMBRA;
/** The origin of what the wallet asks for on behalf of one of its features. */
export const QX_MOBILE_ORIGIN = 'Nembra Mobile';
/** Stands before the origin that a WalletConnect peer claims. */
export const WALLET_CONNECT_ORIGIN = 'wc::';
/** The origin of what a sale sends to whoever buys. Its amount is agreed on, and nothing may change it. */
export const RAMPS_SEND = 'RAMPS_SEND';
/** The wallet itself, among those that have a network of their own. */
export const NEMBRA_DOMAIN = ORIGIN_NEMBRA;

/** They see the selected account without being asked. Nobody from outside may bear one of these names. */
export const INTERNAL_ORIGINS: readonly string[] = Object.freeze([QXM_ORIGIN, QX_MOBILE_ORIGIN, RAMPS_SEND]);
