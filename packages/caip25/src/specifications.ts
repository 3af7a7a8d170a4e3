import type { Caveat, CaveatSpecification, PermissionSpecification } from '@nembra/permission-controller';
import {
  type CaipChainId,
  type Hex,
  type InternalAccount,
  isCaipAccountId,
  isCaipChainId,
  isRecord,
  isSafeChainId,
  isSameAddress,
  isValidHexAddress,
  KnownCaipNamespace,
  parseCaipChainId,
  rpcErrors,
} from '@nembra/primitives';
import { mergeCaip25CaveatValues, setNonSCACaipAccountIdsInCaip25CaveatValue } from './edit';
import {
  getAllScopesFromCaip25CaveatValue,
  getCaipAccountIdsFromCaip25CaveatValue,
  getPermittedAccountsForScopes,
  readAccountId,
} from './read';
import { getAccountNamespace, getEvmChainIdOfScope, WALLET_EVM_SCOPE } from './scopes';
import { Caip25CaveatType, type Caip25CaveatValue, Caip25EndowmentPermissionName } from './types';

export type CaveatSpecificationHooks = {
  /** The wallet's EVM accounts. */
  listAccounts(): InternalAccount[];
  /** Throws for an unknown chain. */
  findNetworkClientIdByChainId(chainId: Hex): string;
  isNonEvmScopeSupported(scope: CaipChainId): boolean;
  getNonEvmAccountAddresses(scope: CaipChainId): string[];
};

/** More than any site needs. Each scope takes a row on the permission sheet and space on the disk. */
const MOST_SCOPES = 200;
const MOST_ACCOUNTS = 1_000;

export function getCaveatSpecifications(hooks: CaveatSpecificationHooks): Record<string, CaveatSpecification> {
  return {
    [Caip25CaveatType]: {
      type: Caip25CaveatType,
      validator: checkForm,
      grantValidator: (caveat, previous) => checkHoldings(hooks, caveat, previous),
      merger: (held, added) => {
        const merged = mergeCaip25CaveatValues(held as Caip25CaveatValue, added as Caip25CaveatValue);
        // Give an added chain the accounts that the site already sees on the others.
        return setNonSCACaipAccountIdsInCaip25CaveatValue(merged, getCaipAccountIdsFromCaip25CaveatValue(merged));
      },
    },
  };
}

export function getPermissionSpecifications(): Record<string, PermissionSpecification> {
  return {
    [Caip25EndowmentPermissionName]: {
      permissionType: 'Endowment',
      targetName: Caip25EndowmentPermissionName,
      allowedCaveats: [Caip25CaveatType],
      endowmentGetter: () => null,
      validator: ({ caveats }) => {
        if (caveats?.length !== 1) throw rpcErrors.invalidParams('The permission needs its scopes, once.');
      },
    },
  };
}

function checkForm({ value }: Caveat): void {
  if (!isCaip25CaveatValue(value)) throw rpcErrors.invalidParams('The requested scopes are malformed.');
}

function isCaip25CaveatValue(value: unknown): value is Caip25CaveatValue {
  if (!isRecord(value) || typeof value.isMultichainOrigin !== 'boolean' || !isRecord(value.sessionProperties)) {
    return false;
  }
  const maps = [value.requiredScopes, value.optionalScopes];
  return maps.every(
    (map) =>
      isRecord(map) &&
      Object.keys(map).length <= MOST_SCOPES &&
      Object.entries(map).every(
        ([scope, content]) => isScope(scope) && isRecord(content) && isListOf(scope, content.accounts),
      ),
  );
}

function isScope(scope: string): boolean {
  if (!isCaipChainId(scope)) return false;
  const { namespace, reference } = parseCaipChainId(scope);
  return (
    namespace !== KnownCaipNamespace.Eip155 || (getEvmChainIdOfScope(scope) !== undefined && isSafeChainId(reference))
  );
}

function isListOf(scope: string, accounts: unknown): boolean {
  const isEvm = getAccountNamespace(scope) === KnownCaipNamespace.Eip155;
  return (
    Array.isArray(accounts) &&
    accounts.length <= MOST_ACCOUNTS &&
    accounts.every((id) => {
      if (!isCaipAccountId(id) || !id.startsWith(`${scope}:`)) return false;
      return !isEvm || isValidHexAddress(id.slice(scope.length + 1));
    })
  );
}

/** Throws if a permission adds accounts or networks that the wallet does not have. */
function checkHoldings(hooks: CaveatSpecificationHooks, caveat: Caveat, previous: Caveat | undefined): void {
  const value = caveat.value as Caip25CaveatValue;
  const known = previous && (previous.value as Caip25CaveatValue);
  const knownScopes = known ? getAllScopesFromCaip25CaveatValue(known) : [];
  const knownAddresses = (known ? getCaipAccountIdsFromCaip25CaveatValue(known) : []).flatMap(
    (id) => readAccountId(id) ?? [],
  );
  for (const scope of getAllScopesFromCaip25CaveatValue(value)) {
    if (!knownScopes.includes(scope) && !isSupported(hooks, scope)) {
      throw rpcErrors.invalidParams(`The wallet has no network "${scope}".`);
    }
    const addresses = getPermittedAccountsForScopes(value, [scope]).flatMap((id) => readAccountId(id)?.address ?? []);
    const isKnown = (address: string) => knownAddresses.some((account) => isSameAddress(account.address, address));
    const added = addresses.filter((address) => !isKnown(address));
    if (added.length === 0) continue;
    const owned = getOwnAddresses(hooks, scope);
    if (!added.every((address) => owned.some((own) => isSameAddress(own, address)))) {
      throw rpcErrors.invalidParams('Only accounts of the wallet can be connected.');
    }
  }
}

function isSupported(hooks: CaveatSpecificationHooks, scope: string): boolean {
  if (scope === WALLET_EVM_SCOPE) return true;
  const chainId = getEvmChainIdOfScope(scope);
  if (!chainId) return hooks.isNonEvmScopeSupported(scope as CaipChainId);
  try {
    return Boolean(hooks.findNetworkClientIdByChainId(chainId));
  } catch {
    return false;
  }
}

function getOwnAddresses(hooks: CaveatSpecificationHooks, scope: string): string[] {
  return getAccountNamespace(scope) === KnownCaipNamespace.Eip155
    ? hooks.listAccounts().map(({ address }) => address)
    : hooks.getNonEvmAccountAddresses(scope as CaipChainId);
}
