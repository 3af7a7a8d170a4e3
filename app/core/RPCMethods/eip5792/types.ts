import type { Hex } from '@nembra/primitives';
import type { AtomicBatchSupport, TransactionBatchRequest, TransactionParams } from '@nembra/transaction-controller';

/** The version of EIP-5792 that the wallet supports. */
export const VERSION = '2.0.0';

export const GetCallsStatusCode = {
  PENDING: 100,
  CONFIRMED: 200,
  FAILED_OFFCHAIN: 400,
  REVERTED: 500,
  /** Some calls have succeeded, and some have not. */
  REVERTED_PARTIALLY: 600,
} as const;
export type GetCallsStatusCode = (typeof GetCallsStatusCode)[keyof typeof GetCallsStatusCode];

export const EIP5792ErrorCode = {
  UnsupportedNonOptionalCapability: 5700,
  UnsupportedChainId: 5710,
  DuplicateId: 5720,
  UnknownBundleId: 5730,
  RejectedUpgrade: 5750,
  AtomicityNotSupported: 5760,
} as const;

/** Error codes for auxiliary funds. */
export const EIP7682ErrorCode = { UnsupportedAsset: 5771, UnsupportedChain: 5772 } as const;

export const SupportedCapabilities = { AuxiliaryFunds: 'auxiliaryFunds' } as const;

export type RequiredAsset = { address: Hex; amount: Hex; standard: string };
export type Capability = { optional?: boolean; requiredAssets?: RequiredAsset[] };
export type Capabilities = Record<string, Capability>;
export type Call = { to?: Hex; data?: Hex; value?: Hex; capabilities?: Capabilities };

export type SendCalls = {
  version: string;
  /** The id by which the site will ask for the calls. Without it the wallet chooses one. */
  id?: string;
  from?: Hex;
  chainId: Hex;
  calls: Call[];
  capabilities?: Capabilities;
  /** Whether the calls must all run or none. */
  atomicRequired?: boolean;
};

export type SendCallsResult = { id: string };

export type CallsStatus = {
  version: string;
  id: string;
  chainId: Hex;
  atomic: boolean;
  status: GetCallsStatusCode;
  receipts?: object[];
};

export type ValidateSecurity = (securityAlertId: string, request: SecurityRequest, chainId: Hex) => Promise<void>;
export type SecurityRequest = { method: string; params: unknown[]; origin?: string };

export type SingleCallOptions = {
  batchId: Hex;
  networkClientId: string;
  origin?: string;
  requestId: string;
  requiredAssets?: RequiredAsset[];
  securityAlertResponse: { securityAlertId: string };
};

export type AssetRequest = { chainId: Hex; from: Hex; networkClientId: string };

export type SendCallsHooks = {
  getPermittedAccountsForOrigin(): Hex[];
  /** Resolves once the user has approved the transaction, and rejects if they refuse it. */
  addTransaction(params: TransactionParams, options: SingleCallOptions): Promise<unknown>;
  addTransactionBatch(request: TransactionBatchRequest): Promise<{ batchId: Hex }>;
  isAtomicBatchSupported(request: { address: Hex; chainIds: Hex[] }): Promise<AtomicBatchSupport[]>;
  getDismissSmartAccountSuggestionEnabled(): boolean;
  isAuxiliaryFundsSupported(chainId: Hex): boolean;
  /**
   * Has the user bring in what the account lacks of an asset. Resolves to false if the wallet cannot get the asset, and
   * rejects if the user refuses or the payment fails.
   */
  bringInAsset(asset: RequiredAsset, request: AssetRequest): Promise<boolean>;
  validateSecurity: ValidateSecurity;
  /** Links the batch to the request, so that both are withdrawn together. */
  claim?(batchId: Hex): void;
};
