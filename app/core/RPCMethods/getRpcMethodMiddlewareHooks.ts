import { requestPermittedChainsPermissionIncremental } from '@nembra/caip25';
import type { JsonRpcRequest } from '@nembra/json-rpc-engine';
import { PermissionDoesNotExistError, type PermissionRequestMetadata } from '@nembra/permission-controller';
import type { Json } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';
import { clearApprovals, isOfChannel } from './clearApprovals';
import { getPageMeta, type PageMetaSource } from './pageMeta';
import type { ChainHooks } from './types';

/** Creates the hooks of the network methods for one origin. */
export function getRpcMethodMiddlewareHooks({
  origin,
  shownOrigin = origin,
  request: { key: requestKey } = {},
  ...page
}: PageMetaSource & {
  origin: string;
  shownOrigin?: string;
  request?: Pick<JsonRpcRequest, 'key'>;
}): ChainHooks {
  const { ApprovalController, NetworkController, PermissionController, SelectedNetworkController } =
    EngineHolder.context;
  return {
    getCaveat({ target, caveatType }) {
      try {
        return PermissionController.getCaveat(origin, target, caveatType);
      } catch (error) {
        if (error instanceof PermissionDoesNotExistError) return undefined;
        throw error;
      }
    },
    requestPermittedChainsPermissionIncrementalForOrigin: (request) =>
      requestPermittedChainsPermissionIncremental({
        ...request,
        origin,
        hooks: {
          grantPermissionsIncremental: (grant) => PermissionController.grantPermissionsIncremental(grant),
          requestPermissionsIncremental: (subject, requested, { metadata }) => {
            const details: PermissionRequestMetadata = { ...metadata, pageMeta: getPageMeta(page) as Json };
            if (requestKey) details.requestKey = requestKey;
            return PermissionController.requestPermissionsIncremental(subject, requested, { metadata: details });
          },
        },
      }),
    hasApprovalRequestsForOrigin: () =>
      [origin, shownOrigin].some((name) => ApprovalController.hasRequest({ origin: name })),
    getCurrentChainIdForDomain: (domain) =>
      NetworkController.getNetworkClientById(SelectedNetworkController.getNetworkClientIdForDomain(domain))
        .configuration.chainId,
    getNetworkConfigurationByChainId: (chainId) => NetworkController.getNetworkConfigurationByChainId(chainId),
    rejectApprovalRequestsForOrigin() {
      clearApprovals(
        (approval) =>
          approval.origin === origin || (approval.origin === shownOrigin && isOfChannel(approval, page.channelId)),
      );
    },
  };
}
