import type { RouteNames, RouteParams } from '~/navigation/routes';

type Screens = typeof RouteNames.RAMP;

/** A purchase from the native provider, as its screens hand it on. */
export type NativePurchase = RouteParams[Screens['VERIFY_IDENTITY']];
export type QuotedNativePurchase = RouteParams[Screens['BASIC_INFO']];
/** What the sign-in was for: a purchase, or the look at an order. */
export type SignInParams = RouteParams[Screens['ENTER_EMAIL']];
