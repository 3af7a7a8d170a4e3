import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  Messenger,
} from '@nembra/controller-host';
import type { KeyringControllerActions } from '@nembra/keyring-controller';
import type { Hex } from '@nembra/primitives';
import type { AuthenticationControllerActions } from '@nembra/profile-sync-controller';
import type { Claim, ClaimsConfigurations } from './structs';

export const Env = { DEV: 'dev', UAT: 'uat', PRD: 'prd' } as const;
export type Env = (typeof Env)[keyof typeof Env];

export type SignatureMessage = { message: string; nonce: string };

export type ClaimsServiceMethods = {
  fetchClaimsConfigurations(): Promise<ClaimsConfigurations>;
  getRequestHeaders(): Promise<Record<string, string>>;
  getClaimsApiUrl(): string;
  generateMessageForClaimSignature(chainId: number, walletAddress: Hex): Promise<SignatureMessage>;
  getClaims(): Promise<Claim[]>;
};
export type ClaimsServiceActions = ActionsOf<'ClaimsService', ClaimsServiceMethods>;
export type ClaimsServiceMessenger = Messenger<'ClaimsService', ClaimsServiceActions | AuthenticationControllerActions>;

export type ClaimsControllerState = { claims: Claim[]; claimsConfigurations: ClaimsConfigurations };

/** The fields that the user fills in. */
export type ClaimDraft = Omit<
  Claim,
  'id' | 'shortId' | 'status' | 'createdAt' | 'updatedAt' | 'intercomId' | 'attachments'
>;

/** The request for a claim. The caller adds the files and sends it. */
export type SubmitClaimConfig = { data: ClaimDraft; headers: Record<string, string>; method: 'POST'; url: string };

export type ClaimsControllerMethods = {
  fetchClaimsConfigurations(): Promise<ClaimsConfigurations>;
  getClaims(): Promise<Claim[]>;
  /** The impacted account's signature, which proves that the claim is its owner's. */
  generateClaimSignature(chainId: number, walletAddress: Hex): Promise<string>;
  getSubmitClaimConfig(claim: ClaimDraft): Promise<SubmitClaimConfig>;
  clearState(): void;
};
export type ClaimsControllerActions =
  | ControllerGetStateAction<'ClaimsController', ClaimsControllerState>
  | ActionsOf<'ClaimsController', ClaimsControllerMethods>;
export type ClaimsControllerEvents = ControllerStateChangeEvent<'ClaimsController', ClaimsControllerState>;
export type ClaimsControllerMessenger = Messenger<
  'ClaimsController',
  ClaimsControllerActions | ClaimsServiceActions | KeyringControllerActions,
  ClaimsControllerEvents
>;
