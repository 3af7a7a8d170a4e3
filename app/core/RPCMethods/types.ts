import type { PermittedChainRequest } from '@nembra/caip25';
import type { Caveat } from '@nembra/permission-controller';
import type { Hex, InternalAccount, Json, NetworkConfiguration } from '@nembra/primitives';
import type { TransportType } from '~/core/Analytics';

/** What is known of the app behind a remote connection. */
export type ConnectionAnalytics = {
  isRemoteConn?: boolean;
  transport?: (typeof TransportType)[keyof typeof TransportType];
  platform?: string;
  remote_session_id?: string;
};

/** Read anew for each request: a page changes its address and its title. */
export type TextReference = { current: string | undefined };

/** The page that asks, as it travels with every approval. */
export type ConnectionPageMeta = {
  url?: string;
  title?: string;
  icon?: string;
  channelId?: string;
  analytics: Record<string, Json>;
};

/** What the chain methods may do with the permission and the network of one origin. */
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

/** What a site wants listed: the fields that its user is asked about, and what their yes does for the account. */
export type SuggestedAsset = { asset: Record<string, Json>; list(account: InternalAccount): Promise<void> };
