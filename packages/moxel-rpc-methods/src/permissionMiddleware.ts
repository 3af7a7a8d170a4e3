import {
  Caip25CaveatType,
  type Caip25CaveatValue,
  Caip25EndowmentPermissionName,
  type Caip25PermissionRequest,
  WALLET_EVM_SCOPE,
} from '@nembra/caip25';
import type { Middleware, MiddlewareV2 } from '@nembra/json-rpc-engine';
import { MoxelEndowments, WALLET_MOXEL_PERMISSION_KEY } from '@nembra/moxel-utils';
import type { Permissions } from '@nembra/permission-controller';
import { type CaipAccountId, type Hex, isEqualJson, isObject, rpcErrors } from '@nembra/primitives';

/** Installing a Moxel needs its own approval. */
export function createWalletMoxelPermissionMiddleware(): MiddlewareV2 {
  return ({ request: { method, params }, next }) => {
    if (method === 'wallet_requestPermissions') {
      const [requested] = Array.isArray(params) ? params : [];
      const names = isObject(requested) ? Object.keys(requested) : [];
      if (names.length > 1 && names.includes(WALLET_MOXEL_PERMISSION_KEY)) {
        throw rpcErrors.invalidParams(
          'Permission request for `wallet_moxel` cannot include other permissions. Please separate your permission requests into multiple calls to `wallet_requestPermissions`.',
        );
      }
    }
    return next();
  };
}

export type PreinstalledMoxelHooks = {
  getAllEvmAccounts(): Hex[];
  getPermissions(): Permissions | undefined;
  grantPermissions(permissions: Caip25PermissionRequest): void;
};

/** Gives preinstalled Moxels access to all accounts of the wallet, also to later ones. */
export function createPreinstalledMoxelsMiddleware({
  getAllEvmAccounts,
  getPermissions,
  grantPermissions,
}: PreinstalledMoxelHooks): Middleware {
  return ({ method }, _response, next) => {
    const permissions = method.startsWith('moxel') ? undefined : getPermissions();
    if (!permissions?.[MoxelEndowments.EthereumProvider]) return next();
    const caveat = permissions[Caip25EndowmentPermissionName]?.caveats?.find(({ type }) => type === Caip25CaveatType);
    const { requiredScopes = {}, optionalScopes = {} } = (caveat?.value ?? {}) as Partial<Caip25CaveatValue>;
    const accounts = getAllEvmAccounts().map((address): CaipAccountId => `${WALLET_EVM_SCOPE}:${address}`);
    if (!isEqualJson(optionalScopes[WALLET_EVM_SCOPE]?.accounts ?? [], accounts)) {
      const value: Caip25CaveatValue = {
        requiredScopes,
        optionalScopes: { ...optionalScopes, [WALLET_EVM_SCOPE]: { accounts } },
        sessionProperties: {},
        isMultichainOrigin: false,
      };
      grantPermissions({ [Caip25EndowmentPermissionName]: { caveats: [{ type: Caip25CaveatType, value }] } });
    }
    return next();
  };
}
