import type { ActionsOf, Messenger } from '@nembra/controller-host';
import type { Hex } from '@nembra/primitives';
import type { VigiloSimulationResponse } from './structs';

/** The part of the back-end sign-in that services use. Without a token they ask as strangers. */
export type BearerTokenAction = ActionsOf<
  'AuthenticationController',
  { getBearerToken(entropySourceId?: string): Promise<string> }
>;

export type VigiloSimulationRequest = {
  transactions: { from: Hex; to?: Hex; data?: Hex; value?: Hex; [detail: string]: unknown }[];
  [option: string]: unknown;
};

export type VigiloAuthorization = { address: Hex; chainId: Hex; nonce: Hex; r: Hex; s: Hex; yParity: Hex };

/** A call that the relay sends as itself. */
export type RelayTransaction = { chainId: Hex; to: Hex; data: Hex; authorizationList?: VigiloAuthorization[] };

export type VigiloApiServiceMethods = {
  simulateTransactions(chainId: Hex, request: VigiloSimulationRequest): Promise<VigiloSimulationResponse>;
};

export type VigiloApiServiceActions = ActionsOf<'VigiloApiService', VigiloApiServiceMethods>;

export type VigiloApiServiceMessenger = Messenger<'VigiloApiService', VigiloApiServiceActions | BearerTokenAction>;
