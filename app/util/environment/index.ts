import { environmentKind } from '~/platform/build-settings';

export const isProduction = (): boolean => environmentKind === 'production';

/** Whether the app plays itself. Our tests see what people see, so no build does. */
export const isE2EOrPerformanceTest = false as boolean;

// No build carries a password, a secret or a pretended login, and no setting can put one here.
export const isE2EMockOAuth = (): boolean => false;
export const getE2EByoaAuthSecret = (): undefined => undefined;
export const getE2EMockOAuthEmailForQaMock = (): undefined => undefined;
export const getDevAutoUnlockPassword = (): undefined => undefined;
export const getTransactionPayFiatTestOptions = (): undefined => undefined;
