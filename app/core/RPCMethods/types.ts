import type { PermittedChainRequest } from '@nembra/caip25';
import type { Caveat } from '@nembra/permission-controller';
import type { Hex, InternalAccount, Json, NetworkConfiguration } from '@nembra/primitives';
import type { TransportType } from '~/core/Analytics';

/** The known data of the app behind a remote connection. */
export type ConnectionAnalytics = {
  isRemoteConn?: boolean;
  transport?: (typeof TransportType)[keyof typeof TransportType];
  platform?: string;
  remote_session_id?: string;
};

/** Read again for each request, because a page can change its address and its title. */
export type TextReference = { current: string | undefined };

/** The data of the requesting page that every approval carries. */
export type ConnectionPageMeta = {
  url?: string;
  title?: string;
  icon?: string;
  channelId?: string;
  analytics: Record<string, Json>;
};

/** The operations of the chain methods on one origin's permission and network. */
export type ChainHooks = {
  getCaveat(caveat: { target: string; caveatType: string }): Caveat | undefined;
  requestPermittedChainsPermissionIncrementalForOrigin(
    request: Pick<PermittedChainRequest, 'chainId' | 'autoApprove' | 'metadata'>,
  ): Promise<void>;
  hasApprovalRequestsForOrigin(): boolean;
  getCurrentChainIdForDomain(domain: string): Hex;
  getNetworkConfigurationByChainId(chainId: Hex): NetworkConfiguration | undefined;
  rejectApprovalRequestsForOrigin?(): void;
};

/**
 * An asset that a site suggests: the fields that the user sees, and the function that lists it after the user agrees.
 */
export type SuggestedAsset = { asset: Record<string, Json>; list(account: InternalAccount): Promise<void> };
