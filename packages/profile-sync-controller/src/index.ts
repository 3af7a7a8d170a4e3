export {
  AuthenticationController,
  getDefaultAuthenticationControllerState,
} from './authentication/AuthenticationController';
export type * from './authentication/types';
export { getOptionalBearerToken } from './getOptionalBearerToken';
