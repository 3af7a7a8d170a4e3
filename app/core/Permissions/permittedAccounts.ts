import {
  Caip25CaveatType,
  type Caip25CaveatValue,
  Caip25EndowmentPermissionName,
  getAccountNamespace,
  getAllScopesFromCaip25CaveatValue,
  getCaipAccountIdsFromCaip25CaveatValue,
  getEthAccounts,
  isWalletScope,
  readAccountId,
  setChainIdsInCaip25CaveatValue,
  setNonSCACaipAccountIdsInCaip25CaveatValue,
} from '@nembra/caip25';
import {
  type CaipAccountId,
  type CaipChainId,
  type Hex,
  isCaipChainId,
  isSameAddress,
  toEvmCaipChainId,
} from '@nembra/primitives';
import { INTERNAL_ORIGINS } from '~/constants/origins';
import { EngineHolder } from '~/core/Engine/holder';
import { AppLogger } from '~/util/logger';
import { Caip25EndowmentMissingError } from './errors';
import { sortAddressesByLastSelected } from './lastSelected';

/** Returns the EVM addresses that an origin may see, the last selected one first. Empty while the wallet is locked. */
export function getPermittedAccounts(origin: string, { ignoreLock = false }: { ignoreLock?: boolean } = {}): Hex[] {
  if (INTERNAL_ORIGINS.includes(origin)) {
    return [EngineHolder.context.AccountsController.getSelectedAccount().address as Hex];
  }
  const value = getCaip25Value(origin);
  if (!value || !(ignoreLock || EngineHolder.context.KeyringController.isUnlocked())) return [];
  return sortAddressesByLastSelected(getEthAccounts(value));
}

export async function getPermittedCaipChainIds(origin: string): Promise<CaipChainId[]> {
  const value = getCaip25Value(origin);
  return value ? getChains(value) : [];
}

/** If the origin had no chain of an account's kind, it also gets every chain of that kind. */
export function addPermittedAccounts(origin: string, accountIds: CaipAccountId[]): void {
  const value = getCaip25Value(origin);
  if (!value) {
    throw new Caip25EndowmentMissingError(
      `Cannot add account permissions for origin "${origin}": no permission currently exists for this origin.`,
    );
  }
  const allIds = [...new Set([...getCaipAccountIdsFromCaip25CaveatValue(value), ...accountIds])];
  const scopes: string[] = getAllScopesFromCaip25CaveatValue(value);
  const configured = getConfiguredChains();
  for (const id of allIds) {
    const namespace = readAccountId(id)?.namespace;
    if (!namespace || scopes.some((scope) => getAccountNamespace(scope) === namespace)) continue;
    scopes.push(...configured.filter((chainId) => getAccountNamespace(chainId) === namespace));
  }
  write(origin, setNonSCACaipAccountIdsInCaip25CaveatValue(setChainIdsInCaip25CaveatValue(value, scopes), allIds));
}

/** Revokes the whole permission when no account is left. */
export function removePermittedAccounts(origin: string, addresses: string[]): void {
  const value = getCaip25Value(origin);
  if (!value) {
    throw new Caip25EndowmentMissingError(
      `Cannot remove accounts "${addresses}": No permissions exist for origin "${origin}".`,
    );
  }
  const held = getCaipAccountIdsFromCaip25CaveatValue(value);
  // The account may no longer be in the wallet, so only its address can be compared.
  const isRemoved = (id: CaipAccountId) => {
    const address = readAccountId(id)?.address;
    return address !== undefined && addresses.some((removed) => isSameAddress(removed, address));
  };
  const left = held.filter((id) => !isRemoved(id));
  if (left.length === held.length) return;
  if (left.length === 0) revoke(origin);
  else write(origin, setNonSCACaipAccountIdsInCaip25CaveatValue(value, left));
}

/** Removes accounts that leave the wallet from every origin's permission. */
export function removeAccountsFromPermissions(addresses: string[]): void {
  for (const origin of Object.keys(EngineHolder.context.PermissionController.state.subjects)) {
    try {
      removePermittedAccounts(origin, addresses);
    } catch (error) {
      if (error instanceof Caip25EndowmentMissingError) continue;
      AppLogger.log(error, 'Failed to remove account from permissions after deleting account from wallet.');
    }
  }
}

/** Adds chains, or replaces the permitted chains with these. The accounts stay. */
export function updatePermittedChains(origin: string, chainIds: CaipChainId[], replace = false): void {
  const value = getCaip25Value(origin);
  if (!value) {
    throw new Caip25EndowmentMissingError(
      `Cannot add chain permissions for origin "${origin}": no permission currently exists for this origin.`,
    );
  }
  const scopes = [...new Set([...(replace ? [] : getAllScopesFromCaip25CaveatValue(value)), ...chainIds])];
  const accountIds = getCaipAccountIdsFromCaip25CaveatValue(value);
  write(origin, setNonSCACaipAccountIdsInCaip25CaveatValue(setChainIdsInCaip25CaveatValue(value, scopes), accountIds));
}

/** Revokes the whole permission when no chain is left. */
export function removePermittedChain(origin: string, chainId: CaipChainId): void {
  const value = getCaip25Value(origin);
  if (!value) {
    throw new Caip25EndowmentMissingError(
      `Cannot remove chain permissions for origin "${origin}": no permission currently exists for this origin.`,
    );
  }
  const held = getChains(value);
  const left = held.filter((held) => held !== chainId);
  if (left.length === held.length) return;
  if (left.length === 0) revoke(origin);
  else updatePermittedChains(origin, left, true);
}

/** Removes a network that leaves the wallet from every origin's permission. */
export function removeChainFromPermissions(chainId: CaipChainId): void {
  for (const origin of Object.keys(EngineHolder.context.PermissionController.state.subjects)) {
    try {
      removePermittedChain(origin, chainId);
    } catch (error) {
      if (error instanceof Caip25EndowmentMissingError) continue;
      AppLogger.log(error, 'Failed to remove a network from permissions after deleting it from the wallet.');
    }
  }
}

/** Returns the value of an origin's permission, or undefined if it has none. */
export function getCaip25Value(origin: string): Caip25CaveatValue | undefined {
  const { PermissionController } = EngineHolder.context;
  if (!PermissionController.hasPermission(origin, Caip25EndowmentPermissionName)) return undefined;
  return PermissionController.getCaveat(origin, Caip25EndowmentPermissionName, Caip25CaveatType)?.value as
    | Caip25CaveatValue
    | undefined;
}

function getChains(value: Caip25CaveatValue): CaipChainId[] {
  return getAllScopesFromCaip25CaveatValue(value).filter(
    (scope): scope is CaipChainId => isCaipChainId(scope) && !isWalletScope(scope),
  );
}

function getConfiguredChains(): CaipChainId[] {
  const { NetworkController, MultichainNetworkController } = EngineHolder.context;
  return [
    ...Object.keys(NetworkController.state.networkConfigurationsByChainId).map((chainId) =>
      toEvmCaipChainId(chainId as Hex),
    ),
    ...(Object.keys(MultichainNetworkController.state.multichainNetworkConfigurationsByChainId) as CaipChainId[]),
  ];
}

function write(origin: string, value: Caip25CaveatValue): void {
  const { PermissionController } = EngineHolder.context;
  PermissionController.updateCaveat(origin, Caip25EndowmentPermissionName, Caip25CaveatType, value);
}

function revoke(origin: string): void {
  EngineHolder.context.PermissionController.revokePermission(origin, Caip25EndowmentPermissionName);
}
