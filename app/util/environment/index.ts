import { commandQueuePort, environmentKind, hasTestOverrides, isRc } from '~/platform/build-settings';

export const isProduction = (): boolean => environmentKind === 'production';

export { hasTestOverrides, isRc };
export const isTestEnvironment = hasTestOverrides;
export const isE2EOrPerformanceTest = hasTestOverrides;
export const getCommandQueueServerPortInApp = (): number => commandQueuePort;

// No build contains a password, a secret or a simulated login, and no setting can add one.
export const isE2EMockOAuth = (): boolean => false;
export const getE2EByoaAuthSecret = (): undefined => undefined;
export const getE2EMockOAuthEmailForQaMock = (): undefined => undefined;
export const getDevAutoUnlockPassword = (): undefined => undefined;
export const getTransactionPayFiatTestOptions = (): undefined => undefined;
