/** The client of the Vigilo relay, which simulates transactions and sends them for accounts without coins. */

export {
  DEFAULT_ENVIRONMENT,
  RPC_METHOD_SEND_RELAY,
  RPC_METHOD_SIMULATE,
  VigiloEnvironment,
  VigiloFeature,
  VigiloKind,
  VigiloSmartTransactionStatus,
} from './constants';
export { VigiloApiResponseValidationError, VigiloChainNotSupportedError, VigiloJsonRpcError } from './errors';
export type {
  VigiloNetwork,
  VigiloNetworkFeature,
  VigiloNetworkRegistry,
  VigiloSimulationResponse,
  VigiloSmartTransactionResponse,
} from './structs';
export type {
  BearerTokenAction,
  RelayTransaction,
  VigiloApiServiceActions,
  VigiloApiServiceMessenger,
  VigiloApiServiceMethods,
  VigiloAuthorization,
  VigiloSimulationRequest,
} from './types';
export {
  VigiloApiService,
  type VigiloApiServiceOptions,
  VigiloClient,
  type VigiloClientOptions,
} from './VigiloApiService';
