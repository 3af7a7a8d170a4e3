/** Files claims for covered transactions, and lists them. */

export { ClaimsController, getDefaultClaimsControllerState } from './ClaimsController';
export { ClaimsService, type ClaimsServiceOptions } from './ClaimsService';
export { createSentryError, getErrorFromResponse } from './errors';
export {
  type Claim,
  ClaimStatus,
  ClaimStruct,
  type ClaimsConfigurations,
  ClaimsConfigurationsResponseStruct,
  GenerateSignatureMessageResponseStruct,
} from './structs';
export {
  type ClaimDraft,
  type ClaimsControllerActions,
  type ClaimsControllerEvents,
  type ClaimsControllerMessenger,
  type ClaimsControllerState,
  type ClaimsServiceActions,
  type ClaimsServiceMessenger,
  Env,
  type SubmitClaimConfig,
} from './types';
