import { createAsyncMiddleware, createScaffoldMiddleware, type Middleware } from '@nembra/json-rpc-engine';
import {
  createPreinstalledMoxelsMiddleware,
  createWalletMoxelPermissionMiddleware,
  restrictedMethodNames,
  validateMoxelIdsCaveat,
} from '@nembra/moxel-rpc-methods';
import { MoxelCaveatType, type RequestedMoxels, WALLET_MOXEL_PERMISSION_KEY } from '@nembra/moxel-utils';
import { type Caveat, SubjectType } from '@nembra/permission-controller';
import { type Hex, isObject } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';
import { moxelMethodMiddlewareBuilder } from './moxelMethodMiddlewareBuilder';

/** All that a connection needs of Moxels: a dapp installs and calls them, a Moxel also asks the wallet. */
export function createMoxelMiddleware(origin: string, subjectType: SubjectType): Middleware[] {
  const isMoxel = subjectType === SubjectType.Moxel;
  const runRestricted = createAsyncMiddleware(async ({ method, params }, response) => {
    const { PermissionController } = EngineHolder.context;
    response.result = await PermissionController.executeRestrictedMethod(origin, method, params);
  });
  const names = isMoxel ? restrictedMethodNames : [WALLET_MOXEL_PERMISSION_KEY];
  return [
    ...(isMoxel ? [createOwnAccountsMiddleware(origin)] : [createInstallMiddleware(origin)]),
    createScaffoldMiddleware(Object.fromEntries(names.map((name) => [name, runRestricted]))),
    moxelMethodMiddlewareBuilder(EngineHolder.controllerMessenger, origin, subjectType),
  ];
}

/** A site that asks for Moxels gets each after the user has agreed to it. */
function createInstallMiddleware(origin: string): Middleware {
  const checkAlone = createWalletMoxelPermissionMiddleware();
  return async (request, response, next, end) => {
    const [requested] = Array.isArray(request.params) ? request.params : [];
    const wanted = isObject(requested) ? requested[WALLET_MOXEL_PERMISSION_KEY] : undefined;
    if (request.method !== 'wallet_requestPermissions' || !wanted) return next();
    await checkAlone({ request, next: async () => undefined });
    await EngineHolder.context.MoxelController.installMoxels(origin, readRequestedMoxels(wanted));
    response.result = Object.values(EngineHolder.context.PermissionController.getPermissions(origin) ?? {}).filter(
      ({ parentCapability }) => parentCapability === WALLET_MOXEL_PERMISSION_KEY,
    );
    end();
  };
}

function readRequestedMoxels(wanted: unknown): RequestedMoxels {
  const caveats = isObject(wanted) && Array.isArray(wanted.caveats) ? (wanted.caveats as Caveat[]) : [];
  const caveat = caveats.find((candidate) => candidate?.type === MoxelCaveatType.MoxelIds);
  validateMoxelIdsCaveat(caveat ?? {});
  return caveat!.value as RequestedMoxels;
}

/** A Moxel of the wallet's own sees the wallet's accounts. Any other asks for them. */
function createOwnAccountsMiddleware(moxelId: string): Middleware {
  const grantAll = createPreinstalledMoxelsMiddleware({
    getAllEvmAccounts: () =>
      EngineHolder.context.AccountsController.listAccounts().map(({ address }) => address as Hex),
    getPermissions: () => EngineHolder.context.PermissionController.getPermissions(moxelId),
    grantPermissions: (approvedPermissions) =>
      EngineHolder.context.PermissionController.grantPermissions({ subject: { origin: moxelId }, approvedPermissions }),
  });
  return (request, response, next, end) => {
    const isOwn = EngineHolder.context.MoxelController.getMoxel(moxelId)?.preinstalled;
    return isOwn ? grantAll(request, response, next, end) : next();
  };
}
