import { getCaip25PermissionFromLegacyPermissions } from '@nembra/caip25';
import {
  createAsyncMiddleware,
  createMethodMiddleware,
  createScaffoldMiddleware,
  type JsonRpcRequest,
  type Middleware,
} from '@nembra/json-rpc-engine';
import { SubjectType } from '@nembra/permission-controller';
import { cleanLabel, type Json, rpcErrors } from '@nembra/primitives';
import { BuildConstants } from '~/constants/BuildConstants';
import { INTERNAL_ORIGINS, WALLET_CONNECT_ORIGIN } from '~/constants/origins';
import { TransportType } from '~/core/Analytics';
import { EngineHolder } from '~/core/Engine/holder';
import { getPermittedAccounts } from '~/core/Permissions';
import { flushPersistence } from '~/store/persistence';
import { AppLogger } from '~/util/logger';
import { isUnverifiableOrigin } from '~/util/origins';
import { addEthereumChain } from './chains/addEthereumChain';
import { switchEthereumChain } from './chains/switchEthereumChain';
import { checkActiveAccountAndChainId } from './checkActiveAccountAndChainId';
import { clearApprovals, isOfChannel } from './clearApprovals';
import { getRpcMethodMiddlewareHooks } from './getRpcMethodMiddlewareHooks';
import { MESSAGE_TYPE } from './messageTypes';
import { getPageMeta, getRequestSource, type PageMetaSource, withRemoteSessionId } from './pageMeta';
import {
  getPermissionsHandler,
  type PermissionHooks,
  requestPermissionsHandler,
  revokePermissionsHandler,
} from './permissions/handlers';
import { requestAccountsHandler } from './permissions/requestAccounts';
import { sendTransaction } from './sendTransaction';
import { generateRawSignature, personalSign, signTypedDataOfAnyVersion, signTypedDataV1 } from './signatures';
import type { ConnectionAnalytics, TextReference } from './types';
import { waitForUnlock } from './waitForUnlock';
import { watchAsset } from './watchAsset';

export type RpcMethodMiddlewareOptions = {
  /** The page's origin. For an app without a page, the address that it claims, or its title if it has none. */
  hostname: string;
  channelId?: string;
  getProviderState(): Json | Promise<Json>;
  url: TextReference;
  title: TextReference;
  icon: TextReference;
  isWalletConnect?: boolean;
  analytics: ConnectionAnalytics;
};

const { SDK_REMOTE_ORIGIN, SDK_CONNECT_V2_ORIGIN } = BuildConstants.QX_SDK;

/** Handles the wallet's own methods for one connection. */
export function getRpcMethodMiddleware({
  hostname,
  channelId,
  getProviderState,
  url,
  title,
  icon,
  isWalletConnect = false,
  analytics,
}: RpcMethodMiddlewareOptions): Middleware {
  if (isInternalOrigin(hostname) || isInternalOrigin(channelId)) {
    throw new Error('Connections from nembra origin are not allowed');
  }
  const subject = channelId ?? hostname;
  const origin = nameOrigin({ hostname, channelId, isWalletConnect, analytics });
  const getSource = () => getRequestSource(analytics, isWalletConnect);
  const page: PageMetaSource = { url, title, icon, channelId, analytics, getSource };
  const getMeta = () => getPageMeta(page);

  /** Asks the user, and withdraws the earlier requests of this site. */
  const askUser =
    ({ claim, checkMayAsk }: JsonRpcRequest) =>
    (approval: { type: string; requestData: Record<string, Json> }): Promise<unknown> => {
      // Without this check, a tab in the background could withdraw the requests of the open tab of its site.
      checkMayAsk?.(approval.type);
      return requestUserApproval({ ...approval, origin, channelId, getPageMeta: getMeta, claim });
    };

  const checkFor =
    ({ networkClientId, noteRefusal }: JsonRpcRequest) =>
    ({ address, chainId }: { address: unknown; chainId?: unknown }): void =>
      checkActiveAccountAndChainId({
        address,
        chainId,
        channelId,
        hostname,
        isWalletConnect,
        networkClientId,
        noteRefusal,
      });

  const signingFor = (request: JsonRpcRequest) => ({
    origin,
    getPageMeta: getMeta,
    check: checkFor(request),
  });

  const chainMethodFor = (request: JsonRpcRequest) => ({
    subject,
    params: request.params,
    hooks: getRpcMethodMiddlewareHooks({ ...page, origin: subject, shownOrigin: origin, request }),
    analytics: { request_source: getSource(), ...withRemoteSessionId(analytics) },
  });

  const permissionHooksFor = ({ key, signal }: JsonRpcRequest) => ({
    getAccounts: (options?: { ignoreLock?: boolean }) => getPermittedAccounts(subject, options),
    getPermissionsForOrigin: () => EngineHolder.context.PermissionController.getPermissions(subject),
    getCaip25PermissionFromLegacyPermissionsForOrigin: getCaip25PermissionFromLegacyPermissions,
    async requestPermissionsForOrigin(requested: Parameters<PermissionHooks['requestPermissionsForOrigin']>[0]) {
      introduceSubject({ subject, page });
      const granted = await EngineHolder.context.PermissionController.requestPermissions(
        { origin: subject },
        requested,
        {
          metadata: { isEip1193Request: true, pageMeta: getMeta() as Json, ...(key && { requestKey: key }) },
        },
      );
      // The user may return to the other app at once, and the wallet may be killed. A failed write is reported
      // elsewhere.
      await flushPersistence('PermissionController').catch(() => undefined);
      return granted;
    },
    revokePermissionsForOrigin: (names: string[]) => {
      const { PermissionController } = EngineHolder.context;
      // Some pages also revoke permissions that only other wallets have.
      const held = names.filter((name) => PermissionController.hasPermission(subject, name));
      if (held.length > 0) PermissionController.revokePermissions({ [subject]: held });
    },
    getUnlockPromise: () => waitForUnlock(signal),
  });

  const answering = (answer: (request: JsonRpcRequest) => unknown): Middleware =>
    createAsyncMiddleware(async (request, response) => {
      response.result = await answer(request);
    });

  const answers = createScaffoldMiddleware({
    [MESSAGE_TYPE.GET_PROVIDER_STATE]: answering(() => getProviderState()),
    eth_accounts: answering(() => getPermittedAccounts(subject)),
    eth_coinbase: answering(() => getPermittedAccounts(subject)[0] ?? null),
    eth_chainId: answering(({ networkClientId = '' }) => getChainId(networkClientId)),
    eth_sendTransaction: answering((request) =>
      sendTransaction(request, {
        ...signingFor(request),
        analytics: { dapp_url: url.current, request_source: getSource(), ...withRemoteSessionId(analytics) },
      }),
    ),
    [MESSAGE_TYPE.PERSONAL_SIGN]: answering((request) => personalSign(request, signingFor(request))),
    [MESSAGE_TYPE.ETH_SIGN_TYPED_DATA]: answering((request) => signTypedDataOfAnyVersion(request, signingFor(request))),
    [MESSAGE_TYPE.ETH_SIGN_TYPED_DATA_V1]: answering((request) => signTypedDataV1(request, signingFor(request))),
    [MESSAGE_TYPE.ETH_SIGN_TYPED_DATA_V3]: answering((request) =>
      generateRawSignature(request, signingFor(request), 'V3'),
    ),
    [MESSAGE_TYPE.ETH_SIGN_TYPED_DATA_V4]: answering((request) =>
      generateRawSignature(request, signingFor(request), 'V4'),
    ),
    [MESSAGE_TYPE.WATCH_ASSET]: answering((request) =>
      watchAsset(request, {
        check: checkFor(request),
        getPageMeta: getMeta,
        interactingAddress: getPermittedAccounts(subject)[0],
        requestUserApproval: askUser(request),
      }),
    ),
    [MESSAGE_TYPE.ADD_ETHEREUM_CHAIN]: answering((request) =>
      addEthereumChain({ ...chainMethodFor(request), requestUserApproval: askUser(request) }),
    ),
    [MESSAGE_TYPE.SWITCH_ETHEREUM_CHAIN]: answering((request) => switchEthereumChain(chainMethodFor(request))),
  });

  return (request, response, next, end) => {
    // If one connection had two names, it would have two permissions.
    if (request.origin !== undefined && request.origin !== subject) {
      throw rpcErrors.internal('The request comes from another connection.');
    }
    // The session itself is created elsewhere, but only here are the name and icon known that its sheet shows.
    if (request.method === MESSAGE_TYPE.WALLET_CREATE_SESSION) introduceSubject({ subject, page });
    if (!PERMISSION_METHODS.has(request.method)) return answers(request, response, next, end);
    const report = (error: unknown) => {
      if (request.method === 'wallet_getPermissions') AppLogger.error(error, 'Failed to get permissions');
    };
    const permissions = createMethodMiddleware(PERMISSION_HANDLERS, permissionHooksFor(request), report);
    return permissions(request, response, next, end);
  };
}

const PERMISSION_HANDLERS = [
  getPermissionsHandler,
  requestPermissionsHandler,
  revokePermissionsHandler,
  requestAccountsHandler,
];
const PERMISSION_METHODS: ReadonlySet<string> = new Set(PERMISSION_HANDLERS.flatMap(({ methodNames }) => methodNames));

export type UserApprovalRequest = {
  id?: string;
  type?: string;
  requestData: Record<string, Json>;
  origin: string;
  channelId?: string;
  getPageMeta(): object;
  claim?(approvalId: string): void;
};

/** Asks the user on a sheet, and withdraws the pending requests of the same site. */
export async function requestUserApproval({
  id = crypto.randomUUID(),
  type = '',
  requestData,
  origin,
  channelId,
  getPageMeta: getMeta,
  claim,
}: UserApprovalRequest): Promise<unknown> {
  const { ApprovalController } = EngineHolder.context;
  // Only the same site's requests are dropped, never another site's or the user's own payment.
  clearApprovals((approval) => approval.origin === origin && isOfChannel(approval, channelId));
  claim?.(id);
  return ApprovalController.addRequest(
    { id, origin, type, requestData: { pageMeta: getMeta() as Json, ...requestData } },
    true,
  );
}

/** Whether a name is one of the wallet's own, regardless of case and surrounding blanks. */
export function isInternalOrigin(name: string | undefined): boolean {
  const plain = name?.trim().toLowerCase();
  return plain !== undefined && INTERNAL_ORIGINS.some((origin) => origin.toLowerCase() === plain);
}

/** Returns the name that the user sees. Only a page's origin is verified, so an app's own claim gets a prefix. */
function nameOrigin({
  hostname,
  channelId,
  isWalletConnect,
  analytics,
}: Pick<RpcMethodMiddlewareOptions, 'hostname' | 'channelId' | 'isWalletConnect' | 'analytics'>): string {
  if ((!channelId && !analytics.isRemoteConn) || isUnverifiableOrigin(hostname)) return hostname;
  if (isWalletConnect) return `${WALLET_CONNECT_ORIGIN}${hostname}`;
  return `${analytics.transport === TransportType.MWP ? SDK_CONNECT_V2_ORIGIN : SDK_REMOTE_ORIGIN}${hostname}`;
}

function getChainId(networkClientId: string): string {
  return EngineHolder.context.NetworkController.getNetworkClientById(networkClientId).configuration.chainId;
}

const LONGEST_ICON = 10_000;

/** Stores the name and icon that a site gives itself, for the sheet that shows its request. */
function introduceSubject({ subject, page }: { subject: string; page: PageMetaSource }): void {
  const { SubjectMetadataController } = EngineHolder.context;
  const { subjectType } = SubjectMetadataController.getSubjectMetadata(subject) ?? {};
  // Other subjects, such as extensions, already have their data from their installation.
  if (subjectType && subjectType !== SubjectType.Website) return;
  const { icon, title } = page;
  const iconUrl = icon.current && /^(https:|data:image\/)/i.test(icon.current) ? icon.current : null;
  SubjectMetadataController.addSubjectMetadata({
    origin: subject,
    name: cleanLabel(title.current ?? '') || null,
    iconUrl: iconUrl && iconUrl.length <= LONGEST_ICON ? iconUrl : null,
    subjectType: SubjectType.Website,
  });
}
