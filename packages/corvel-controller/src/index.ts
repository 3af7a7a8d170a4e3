/** Has requests judged by the Corvel service, which covers some transactions against loss. */

export { CorvelApiService, type CorvelApiServiceOptions, getCorvelApiBaseUrl } from './CorvelApiService';
export {
  CorvelController,
  type CorvelControllerOptions,
  getDefaultCorvelControllerState,
} from './CorvelController';
export { makeInitCoverageCheckBody, parseSignatureRequestMethod } from './requests';
export {
  type CorvelApiServiceActions,
  type CorvelApiServiceMessenger,
  type CorvelControllerActions,
  type CorvelControllerEvents,
  type CorvelControllerMessenger,
  type CorvelControllerState,
  type CoverageResult,
  Env,
  SignTypedDataVersion,
} from './types';
