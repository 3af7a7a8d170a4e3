import type { ActionsOf, Messenger } from '@nembra/controller-host';
import type { Hex } from '@nembra/primitives';
import type { VigiloSimulationResponse } from './structs';

/** The sign-in action that services use. Without a token they send anonymous requests. */
export type BearerTokenAction = ActionsOf<
  'AuthenticationController',
  { getBearerToken(entropySourceId?: string): Promise<string> }
>;

export type VigiloSimulationRequest = {
  transactions: { from: Hex; to?: Hex; data?: Hex; value?: Hex; [detail: string]: unknown }[];
  [option: string]: unknown;
};

export type VigiloAuthorization = { address: Hex; chainId: Hex; nonce: Hex; r: Hex; s: Hex; yParity: Hex };

/** A call that the relay sends from its own account. */
export type RelayTransaction = { chainId: Hex; to: Hex; data: Hex; authorizationList?: VigiloAuthorization[] };

export type VigiloApiServiceMethods = {
  simulateTransactions(chainId: Hex, request: VigiloSimulationRequest): Promise<VigiloSimulationResponse>;
};

export type VigiloApiServiceActions = ActionsOf<'VigiloApiService', VigiloApiServiceMethods>;

export type VigiloApiServiceMessenger = Messenger<'VigiloApiService', VigiloApiServiceActions | BearerTokenAction>;
