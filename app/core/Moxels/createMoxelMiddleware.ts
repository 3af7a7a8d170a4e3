import {
  createAsyncMiddleware,
  createScaffoldMiddleware,
  type JsonRpcRequest,
  type Middleware,
} from '@nembra/json-rpc-engine';
import {
  createPreinstalledMoxelsMiddleware,
  createWalletMoxelPermissionMiddleware,
  isRpcOriginAllowed,
  restrictedMethodNames,
  validateMoxelIdsCaveat,
} from '@nembra/moxel-rpc-methods';
import {
  getCaveatValue,
  isMoxelId,
  MOXEL_APPROVAL_CONNECT,
  MoxelCaveatType,
  MoxelEndowments,
  MoxelStatus,
  verifyRequestedMoxelPermissions,
  WALLET_MOXEL_PERMISSION_KEY,
} from '@nembra/moxel-utils';
import { SubjectType } from '@nembra/permission-controller';
import { type Hex, isObject, providerErrors } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';
import { RestrictedMethods } from '~/core/Permissions';
import { waitForUnlock } from '~/core/RPCMethods';
import { moxelMethodMiddlewareBuilder } from './moxelMethodMiddlewareBuilder';

const OF_AN_OPEN_WALLET: readonly string[] = [
  RestrictedMethods.moxel_dialog,
  RestrictedMethods.moxel_getBip32Entropy,
  RestrictedMethods.moxel_getBip32PublicKey,
  RestrictedMethods.moxel_getBip44Entropy,
  RestrictedMethods.moxel_getEntropy,
];

const CALLS: readonly string[] = ['wallet_invokeMoxel', WALLET_MOXEL_PERMISSION_KEY];

/** The middleware for Moxels in a connection: a dapp installs and calls them, and a Moxel also calls the wallet. */
export function createMoxelMiddleware(origin: string, subjectType: SubjectType): Middleware[] {
  const isMoxel = subjectType === SubjectType.Moxel;
  const runRestricted = createAsyncMiddleware(async ({ method, params, signal }, response) => {
    // The wait ends with the Moxel, or its dialog would appear in the next wallet.
    if (OF_AN_OPEN_WALLET.includes(method)) await waitForUnlock(signal);
    const { PermissionController } = EngineHolder.context;
    response.result = await PermissionController.executeRestrictedMethod(origin, method, params);
  });
  const names = isMoxel ? restrictedMethodNames : [WALLET_MOXEL_PERMISSION_KEY];
  return [
    ...(isMoxel ? [createOwnAccountsMiddleware(origin)] : [createInstallMiddleware(origin)]),
    claimDialogs,
    createScaffoldMiddleware(Object.fromEntries(names.map((name) => [name, runRestricted]))),
    moxelMethodMiddlewareBuilder(EngineHolder.controllerMessenger, origin, subjectType),
    createChainGate(origin, subjectType),
  ];
}

/**
 * Lets a Moxel use chains and accounts only with the permission for it. It can request no further permission than
 * accounts.
 */
export function createChainGate(origin: string, subjectType: SubjectType): Middleware {
  return ({ method, params }, _response, next) => {
    if (subjectType !== SubjectType.Moxel) return next();
    const { PermissionController } = EngineHolder.context;
    const [requested] = Array.isArray(params) ? params : [];
    const asksForMore =
      method === 'wallet_requestPermissions' &&
      Object.keys(Object(requested)).some((name) => name !== RestrictedMethods.eth_accounts);
    if (asksForMore || !PermissionController.hasPermission(origin, MoxelEndowments.EthereumProvider)) {
      throw providerErrors.unauthorized();
    }
    return next();
  };
}

/** A Moxel that is called may show dialogs, which then belong to the call and end with it. */
const claimDialogs: Middleware = ({ method, params, claim }, _response, next) => {
  const moxelId = isObject(params) ? params.moxelId : undefined;
  if (CALLS.includes(method) && typeof moxelId === 'string' && isMoxelId(moxelId)) claim?.(moxelId);
  next();
};

/** When a site requests Moxels, each is installed after the user has agreed to it. */
function createInstallMiddleware(origin: string): Middleware {
  const checkAlone = createWalletMoxelPermissionMiddleware();
  return async (request, response, next, end) => {
    const [requested] = Array.isArray(request.params) ? request.params : [];
    const wanted = isObject(requested) ? requested[WALLET_MOXEL_PERMISSION_KEY] : undefined;
    if (request.method !== 'wallet_requestPermissions' || !wanted) return next();
    await checkAlone({ request, next: async () => undefined });
    const moxels = verifyRequestedMoxelPermissions(requested);
    validateMoxelIdsCaveat({ value: moxels });
    for (const moxelId of Object.keys(moxels)) await askToConnect(origin, moxelId, request);
    await EngineHolder.context.MoxelController.installMoxels(origin, moxels, request.claim);
    response.result = Object.values(EngineHolder.context.PermissionController.getPermissions(origin) ?? {}).filter(
      ({ parentCapability }) => parentCapability === WALLET_MOXEL_PERMISSION_KEY,
    );
    end();
  };
}

/** Asks the user whether the site may call a Moxel that is already installed. */
async function askToConnect(origin: string, moxelId: string, { claim }: JsonRpcRequest): Promise<void> {
  const { ApprovalController, MoxelController, PermissionController } = EngineHolder.context;
  const moxel = MoxelController.getMoxel(moxelId);
  // A local Moxel is installed again, which asks the user anyway.
  if (!moxel || moxel.status === MoxelStatus.Installing || moxelId.startsWith('local:')) return;
  const connected = getCaveatValue<object>(
    PermissionController.getPermission(origin, WALLET_MOXEL_PERMISSION_KEY),
    MoxelCaveatType.MoxelIds,
  );
  if (connected && Object.hasOwn(connected, moxelId)) return;
  if (!isRpcOriginAllowed(moxel.initialPermissions, origin)) throw providerErrors.unauthorized();
  const id = crypto.randomUUID();
  claim?.(id);
  await ApprovalController.addRequest(
    {
      id,
      origin,
      type: MOXEL_APPROVAL_CONNECT,
      requestData: { metadata: { id, origin: moxelId, dappOrigin: origin }, moxelId },
    },
    true,
  );
}

/** Moxels that ship with the wallet see its accounts. All others have to request them. */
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
