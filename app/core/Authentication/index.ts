import { Authentication } from './instance';

export { AuthenticationType, ReauthenticateErrorType } from '~/constants/authentication';
export * from './AuthenticationError';
export { isOsAuthType } from './AuthenticationService';
export * from './doesPasswordMatch';
export type * from './types';
export * from './unlockErrors';
export * from './useAuthentication';
export { Authentication };
export default Authentication;
