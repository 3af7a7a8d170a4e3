import { Authentication } from './instance';

export { AuthenticationType, ReauthenticateErrorType } from '~/constants/authentication';
export * from './AuthenticationError';
export * from './doesPasswordMatch';
export type * from './types';
export * from './useAuthentication';
export { Authentication };
export default Authentication;
