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

/** The caveats by which an older site limits its request for "eth_accounts". */
export const CaveatTypes = Object.freeze({
  restrictReturnedAccounts: 'restrictReturnedAccounts',
  restrictNetworkSwitching: 'restrictNetworkSwitching',
} as const);

const MOST_ENTRIES = 100;

/** A permission request in the format of EIP-2255. */
export type LegacyPermissionsRequest = { eth_accounts?: { caveats?: { type: string; value?: unknown }[] } };

/** Converts an older permission request. Without an argument it returns the permission of a plain connection. */
export function getCaip25PermissionFromLegacyPermissions(
  requested: LegacyPermissionsRequest = {},
): Caip25PermissionRequest {
  const find = (type: string): unknown[] => {
    const caveats = requested.eth_accounts?.caveats;
    const value = Array.isArray(caveats) ? caveats.find((caveat) => caveat?.type === type)?.value : undefined;
    if (!Array.isArray(value)) return [];
    // Each chain repeats every account, so limit the number of entries.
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
  /** Adds permissions without asking the user. */
  grantPermissionsIncremental(grant: {
    subject: { origin: string };
    approvedPermissions: Caip25PermissionRequest;
  }): unknown;
  /** Asks the user, and adds the approved permissions. */
  requestPermissionsIncremental(
    subject: { origin: string },
    requested: Caip25PermissionRequest,
    options: { metadata?: Record<string, Json> },
  ): Promise<unknown>;
};

export type PermittedChainRequest = {
  origin: string;
  chainId: Hex;
  /** Skips the question. Set it only if the user has just accepted this chain for the site. */
  autoApprove: boolean;
  metadata?: Record<string, Json>;
  hooks: IncrementalRequestHooks;
};

/** Adds a chain to a site's permission. Throws if the user refuses. */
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
