import type { RouteNames, RouteParams } from '~/navigation/routes';

type Screens = typeof RouteNames.RAMP;

/** A purchase from the native provider, as passed from screen to screen. */
export type NativePurchase = RouteParams[Screens['VERIFY_IDENTITY']];
export type QuotedNativePurchase = RouteParams[Screens['BASIC_INFO']];
/** What the user signs in for: a purchase, or viewing an order. */
export type SignInParams = RouteParams[Screens['ENTER_EMAIL']];
