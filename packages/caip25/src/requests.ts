import {
  type Hex,
  isHex,
  isSafeChainId,
  isValidHexAddress,
  type Json,
  rpcErrors,
  toCaipAccountId,
  toEvmCaipChainId,
} from '@nembra/primitives';
import { setNonSCACaipAccountIdsInCaip25CaveatValue } from './edit';
import { WALLET_EVM_SCOPE } from './scopes';
import {
  Caip25CaveatType,
  type Caip25CaveatValue,
  Caip25EndowmentPermissionName,
  type Caip25PermissionRequest,
} from './types';

/** The caveats with which a site of the older interface narrows its request for "eth_accounts". */
export const CaveatTypes = Object.freeze({
  restrictReturnedAccounts: 'restrictReturnedAccounts',
  restrictNetworkSwitching: 'restrictNetworkSwitching',
} as const);

const MOST_ENTRIES = 100;

/** Permissions as EIP-2255 asks for them. */
export type LegacyPermissionsRequest = { eth_accounts?: { caveats?: { type: string; value?: unknown }[] } };

/** The permission that says the same. Without an argument it is that of a plain connection. */
export function getCaip25PermissionFromLegacyPermissions(
  requested: LegacyPermissionsRequest = {},
): Caip25PermissionRequest {
  const find = (type: string): unknown[] => {
    const caveats = requested.eth_accounts?.caveats;
    const value = Array.isArray(caveats) ? caveats.find((caveat) => caveat?.type === type)?.value : undefined;
    if (!Array.isArray(value)) return [];
    // Every chain carries every account.
    if (value.length > MOST_ENTRIES) throw rpcErrors.invalidParams(`Too many entries in "${type}".`);
    return value;
  };
  const chainIds = find(CaveatTypes.restrictNetworkSwitching).filter(
    (chainId): chainId is Hex => isHex(chainId) && isSafeChainId(chainId),
  );
  const addresses = find(CaveatTypes.restrictReturnedAccounts).filter((address) => isValidHexAddress(address));
  const scopes = [WALLET_EVM_SCOPE, ...chainIds.map(toEvmCaipChainId)];
  return toCaip25Permission(
    setNonSCACaipAccountIdsInCaip25CaveatValue(
      {
        requiredScopes: {},
        optionalScopes: Object.fromEntries(scopes.map((scope) => [scope, { accounts: [] }])),
        sessionProperties: {},
        isMultichainOrigin: false,
      },
      addresses.map((address) => toCaipAccountId(WALLET_EVM_SCOPE, address)),
    ),
  );
}

export function toCaip25Permission(value: Caip25CaveatValue): Caip25PermissionRequest {
  return { [Caip25EndowmentPermissionName]: { caveats: [{ type: Caip25CaveatType, value }] } };
}

export type IncrementalRequestHooks = {
  /** Adds without asking. */
  grantPermissionsIncremental(grant: {
    subject: { origin: string };
    approvedPermissions: Caip25PermissionRequest;
  }): unknown;
  /** Adds what the user approves. */
  requestPermissionsIncremental(
    subject: { origin: string },
    requested: Caip25PermissionRequest,
    options: { metadata?: Record<string, Json> },
  ): Promise<unknown>;
};

export type PermittedChainRequest = {
  origin: string;
  chainId: Hex;
  /** True only where the user has just accepted this chain for the site. */
  autoApprove: boolean;
  metadata?: Record<string, Json>;
  hooks: IncrementalRequestHooks;
};

/** Adds one chain to a site's permission. Fails when the user says no. */
export async function requestPermittedChainsPermissionIncremental({
  origin,
  chainId,
  autoApprove,
  metadata,
  hooks,
}: PermittedChainRequest): Promise<void> {
  const permission = toCaip25Permission({
    requiredScopes: {},
    optionalScopes: { [toEvmCaipChainId(chainId)]: { accounts: [] } },
    sessionProperties: {},
    isMultichainOrigin: false,
  });
  if (autoApprove) await hooks.grantPermissionsIncremental({ subject: { origin }, approvedPermissions: permission });
  else await hooks.requestPermissionsIncremental({ origin }, permission, { metadata });
}
