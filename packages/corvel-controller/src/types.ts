import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  Messenger,
} from '@nembra/controller-host';
import type { AuthenticationControllerActions } from '@nembra/profile-sync-controller';
import type { SignatureControllerEvents, SignatureRequest } from '@nembra/signature-controller';
import type { TransactionControllerEvents, TransactionMeta } from '@nembra/transaction-controller';

export const Env = { DEV: 'dev', UAT: 'uat', PRD: 'prd' } as const;
export type Env = (typeof Env)[keyof typeof Env];

export const SignTypedDataVersion = { V1: 'V1', V3: 'V3', V4: 'V4' } as const;

export type CoverageResult = {
  coverageId: string;
  /** For example "covered", "not_covered" or "malicious". */
  status: string;
  message?: string;
  reasonCode?: string;
  /** How long the assessment took, in milliseconds. */
  metrics?: { latency?: number };
};

export type CorvelControllerState = {
  /** By the id of the transaction or signature request, newest result first. */
  coverageResults: Record<string, { results: CoverageResult[] }>;
  /** The ids of requests with results, newest first. */
  orderedTransactionHistory: string[];
};

export type CheckCoverageRequest = { txMeta: TransactionMeta; coverageId?: string };
export type CheckSignatureCoverageRequest = { signatureRequest: SignatureRequest; coverageId?: string };
export type LogSignatureRequest = { signatureRequest: SignatureRequest; signature: string; status: string };
export type LogTransactionRequest = {
  txMeta: TransactionMeta;
  transactionHash: string;
  rawTransactionHex: string;
  status: string;
};

export type CorvelApiServiceMethods = {
  /** With a known id, the service is asked for the result again. */
  checkCoverage(request: CheckCoverageRequest): Promise<CoverageResult>;
  checkSignatureCoverage(request: CheckSignatureCoverageRequest): Promise<CoverageResult>;
  logSignature(request: LogSignatureRequest): Promise<void>;
  logTransaction(request: LogTransactionRequest): Promise<void>;
};

export type CorvelApiServiceActions = ActionsOf<'CorvelApiService', CorvelApiServiceMethods>;
export type CorvelApiServiceMessenger = Messenger<
  'CorvelApiService',
  CorvelApiServiceActions | AuthenticationControllerActions
>;

export type CorvelControllerActions =
  | ControllerGetStateAction<'CorvelController', CorvelControllerState>
  | ActionsOf<
      'CorvelController',
      {
        checkCoverage(transactionMeta: TransactionMeta): Promise<CoverageResult>;
        checkSignatureCoverage(signatureRequest: SignatureRequest): Promise<CoverageResult>;
        clearState(): void;
      }
    >;
export type CorvelControllerEvents = ControllerStateChangeEvent<'CorvelController', CorvelControllerState>;
export type CorvelControllerMessenger = Messenger<
  'CorvelController',
  CorvelControllerActions | CorvelApiServiceActions,
  CorvelControllerEvents | TransactionControllerEvents | SignatureControllerEvents
>;
