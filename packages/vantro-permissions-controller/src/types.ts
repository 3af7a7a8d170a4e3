/*
 * Holds the vocabulary shared by the configs, rule decoders and permission decoders. A
 * `PermissionDecoderConfig` describes one permission type as data, a `PermissionDecoder` is the
 * working object built from it, and a `DecodedPermission` is the final result. Enforcers are named
 * in the source but matched by address, with `ContractAddresses` linking the two.
 */
import type { Caveat } from '@nembra/delegation-controller';
import type { Hex } from '@nembra/primitives';

export type PermissionType =
  | 'native-token-stream'
  | 'native-token-periodic'
  | 'native-token-allowance'
  | 'erc20-token-stream'
  | 'erc20-token-periodic'
  | 'erc20-token-allowance'
  | 'token-approval-revocation';

export type EnforcerName =
  | 'timestampEnforcer'
  | 'nonceEnforcer'
  | 'redeemerEnforcer'
  | 'valueLteEnforcer'
  | 'exactCalldataEnforcer'
  | 'allowedCalldataEnforcer'
  | 'allowedTargetsEnforcer'
  | 'erc20PeriodTransferEnforcer'
  | 'erc20StreamingEnforcer'
  | 'nativeTokenPeriodTransferEnforcer'
  | 'nativeTokenStreamingEnforcer'
  | 'approvalRevocationEnforcer';
/**
 * Needs an address for each enforcer name, including those that a given permission type does not
 * use.
 */
export type ContractAddresses = Record<EnforcerName, Hex>;

/** Amounts are hex strings in smallest units; times and durations are in seconds. */
export type PermissionData = {
  tokenAddress?: Hex;
  allowanceAmount?: Hex;
  periodAmount?: Hex;
  periodDuration?: number;
  initialAmount?: Hex;
  maxAmount?: Hex;
  amountPerSecond?: Hex;
  startTime?: number;
  /**
   * Admits the fields of an approval revocation. It also means that a misspelt field name on this
   * type is not reported by the compiler.
   */
  [approvalKind: string]: Hex | number | boolean | undefined;
};

export type PermissionRule = { type: string; data: { timestamp: number } | { addresses: Hex[] } };

/**
 * Returns null when the caveat is absent, and throws when it is present but malformed.
 */
export type RuleDecoder = (request: {
  contractAddresses: ContractAddresses;
  caveats: Caveat[];
  requiredEnforcers: ReadonlySet<Hex>;
}) => PermissionRule | null;

export type PermissionDecoderConfig = {
  permissionType: PermissionType;
  contractAddresses: ContractAddresses;
  /** The required number of caveats for each enforcer. */
  requiredEnforcers: ReadonlyMap<Hex, number>;
  optionalEnforcers: Hex[];
  rules: RuleDecoder[];
  validateAndDecodeData: (caveats: Caveat[], contractAddresses: ContractAddresses) => PermissionData;
};

export type PermissionDecoder = {
  permissionType: PermissionType;
  /**
   * Compares exact strings, so addresses must be in checksum form beforehand, whereas
   * `validateAndDecodePermission` converts its caveats itself.
   */
  caveatAddressesMatch: (enforcers: Hex[]) => boolean;
  validateAndDecodePermission: (caveats: Caveat[]) => {
    data: PermissionData;
    rules: PermissionRule[];
    expiry: number | null;
  };
};

export type DecodedPermission = {
  chainId: Hex;
  from: Hex;
  to: Hex;
  /**
   * In seconds, taken from the expiry rule, which also stays in `rules`; null without one.
   */
  expiry: number | null;
  origin: string;
  permission: { type: PermissionType; data: PermissionData; justification: string };
  rules: PermissionRule[];
};
