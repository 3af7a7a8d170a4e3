import {
  Caip25CaveatType,
  type Caip25CaveatValue,
  Caip25EndowmentPermissionName,
  type Caip25PermissionRequest,
  CaveatTypes,
  getPermittedEthChainIds,
  type LegacyPermissionsRequest,
} from '@nembra/caip25';
import type { MethodHandler } from '@nembra/json-rpc-engine';
import type { Permission, Permissions, RequestedPermissions } from '@nembra/permission-controller';
import { type Hex, isObject, rpcErrors } from '@nembra/primitives';
import { RestrictedMethods } from '~/core/Permissions';

type GetAccounts = (options?: { ignoreLock?: boolean }) => Hex[];
type GetCaip25Permission = (requested?: LegacyPermissionsRequest) => Caip25PermissionRequest;

export type PermissionHooks = {
  getAccounts: GetAccounts;
  getPermissionsForOrigin(): Permissions | undefined;
  getCaip25PermissionFromLegacyPermissionsForOrigin: GetCaip25Permission;
  requestPermissionsForOrigin(requested: RequestedPermissions): Promise<unknown>;
  revokePermissionsForOrigin(names: string[]): void;
};

const ETH_ACCOUNTS = RestrictedMethods.eth_accounts;

export const getPermissionsHandler: MethodHandler<Pick<PermissionHooks, 'getAccounts' | 'getPermissionsForOrigin'>> = {
  methodNames: ['wallet_getPermissions'],
  hookNames: { getAccounts: true, getPermissionsForOrigin: true },
  implementation(_request, response, _next, end, hooks) {
    response.result = listLegacyPermissions(hooks);
    end();
  },
};

export const requestPermissionsHandler: MethodHandler<Omit<PermissionHooks, 'revokePermissionsForOrigin'>> = {
  methodNames: ['wallet_requestPermissions'],
  hookNames: {
    getAccounts: true,
    getPermissionsForOrigin: true,
    getCaip25PermissionFromLegacyPermissionsForOrigin: true,
    requestPermissionsForOrigin: true,
  },
  async implementation({ params }, response, _next, end, hooks) {
    // Pages only know `eth_accounts`. They must not see or request the wallet's internal form of that permission.
    const { [ETH_ACCOUNTS]: accounts, [Caip25EndowmentPermissionName]: _form, ...others } = readNames(params);
    const requested = { ...(others as RequestedPermissions) };
    if (accounts !== undefined) {
      const legacy = { [ETH_ACCOUNTS]: isObject(accounts) ? accounts : {} };
      Object.assign(requested, hooks.getCaip25PermissionFromLegacyPermissionsForOrigin(legacy));
    }
    await hooks.requestPermissionsForOrigin(requested);
    response.result = listLegacyPermissions(hooks);
    end();
  },
};

export const revokePermissionsHandler: MethodHandler<Pick<PermissionHooks, 'revokePermissionsForOrigin'>> = {
  methodNames: ['wallet_revokePermissions'],
  hookNames: { revokePermissionsForOrigin: true },
  implementation({ params }, response, _next, end, { revokePermissionsForOrigin }) {
    const names = Object.keys(readNames(params));
    revokePermissionsForOrigin(names.map((name) => (name === ETH_ACCOUNTS ? Caip25EndowmentPermissionName : name)));
    response.result = null;
    end();
  },
};

/** Returns the permissions in the form of EIP-2255. While the wallet is locked they contain no accounts. */
function listLegacyPermissions({
  getAccounts,
  getPermissionsForOrigin,
}: Pick<PermissionHooks, 'getAccounts' | 'getPermissionsForOrigin'>): Permission[] {
  return Object.values(getPermissionsForOrigin() ?? {}).flatMap((permission) => {
    if (permission.parentCapability !== Caip25EndowmentPermissionName) return permission;
    const accounts = getAccounts();
    if (accounts.length === 0) return [];
    const value = permission.caveats?.find(({ type }) => type === Caip25CaveatType)?.value as Caip25CaveatValue;
    const caveats = [
      { type: CaveatTypes.restrictReturnedAccounts, value: accounts },
      { type: CaveatTypes.restrictNetworkSwitching, value: getPermittedEthChainIds(value) },
    ];
    return { ...permission, parentCapability: ETH_ACCOUNTS, caveats };
  });
}

function readNames(params: unknown): Record<string, unknown> {
  const [record] = Array.isArray(params) ? params : [];
  if (!isObject(record) || Array.isArray(record) || Object.keys(record).length === 0) {
    throw rpcErrors.invalidParams('Expected a record of permissions as the only parameter.');
  }
  return record;
}
