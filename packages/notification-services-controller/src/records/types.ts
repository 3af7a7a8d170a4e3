/**
 * The types of notifications. The values come from the notification service and are stored: add new ones, but never
 * change one.
 */
export const TRIGGER_TYPES = {
  ETH_SENT: 'eth_sent',
  ETH_RECEIVED: 'eth_received',
  ERC20_SENT: 'erc20_sent',
  ERC20_RECEIVED: 'erc20_received',
  ERC721_SENT: 'erc721_sent',
  ERC721_RECEIVED: 'erc721_received',
  ERC1155_SENT: 'erc1155_sent',
  ERC1155_RECEIVED: 'erc1155_received',
  NEMBRA_SWAP_COMPLETED: 'nembra_swap_completed',
  ROCKETPOOL_STAKE_COMPLETED: 'rocketpool_stake_completed',
  ROCKETPOOL_UNSTAKE_COMPLETED: 'rocketpool_unstake_completed',
  LIDO_STAKE_COMPLETED: 'lido_stake_completed',
  LIDO_WITHDRAWAL_REQUESTED: 'lido_withdrawal_requested',
  LIDO_WITHDRAWAL_COMPLETED: 'lido_withdrawal_completed',
  LIDO_STAKE_READY_TO_BE_WITHDRAWN: 'lido_stake_ready_to_be_withdrawn',
  PLATFORM: 'platform',
  FEATURES_ANNOUNCEMENT: 'features_announcement',
  MOXEL: 'moxel',
} as const;
export type TriggerType = (typeof TRIGGER_TYPES)[keyof typeof TRIGGER_TYPES];

/** An amount in the token's smallest unit; `usd` is the price of one whole unit. */
export type NotificationToken = {
  name: string;
  symbol: string;
  address: string;
  amount: string;
  decimals: string;
  usd?: string;
  image?: string;
};

export type NotificationNft = {
  name: string;
  image?: string;
  token_id: string;
  collection: { name: string; image?: string; symbol?: string; address: string };
};

type Parties = { from: string; to: string };
/** `eth` is the amount in the network's own coin, `usd` its total value. */
type CoinTransfer = Parties & { amount: { usd?: string; eth: string } };
type TokenTransfer = Parties & { token: NotificationToken };
type NftTransfer = Parties & { nft: NotificationNft };
/** The tokens that the account has given and received. */
type Stake = { stake_in: NotificationToken; stake_out: NotificationToken };

export type WalletActivityData = {
  eth_sent: CoinTransfer;
  eth_received: CoinTransfer;
  erc20_sent: TokenTransfer;
  erc20_received: TokenTransfer;
  erc721_sent: NftTransfer;
  erc721_received: NftTransfer;
  erc1155_sent: NftTransfer;
  erc1155_received: NftTransfer;
  /** `rate`: the amount of `token_out` for one `token_in`. */
  nembra_swap_completed: { rate: string; token_in: NotificationToken; token_out: NotificationToken };
  rocketpool_stake_completed: Stake;
  rocketpool_unstake_completed: Stake;
  lido_stake_completed: Stake;
  lido_withdrawal_requested: Stake;
  lido_withdrawal_completed: Stake;
  lido_stake_ready_to_be_withdrawn: { request_id: string; staked_eth: NotificationToken };
};
export type WalletActivityKind = keyof WalletActivityData;

export type WalletActivityPayload<Kind extends WalletActivityKind = WalletActivityKind> = {
  [One in Kind]: {
    chain_id: number;
    block_number: number;
    /** Seconds since 1970, or an ISO date. */
    block_timestamp: string;
    tx_hash: string;
    /** The user's account. */
    address: string;
    network: { name: string; native_symbol: string; block_explorer?: { url: string; name: string } };
    data: {
      kind: One;
      /** The gas price in wei, and the price of one coin. */
      network_fee?: { gas_price: string; native_token_price_in_usd: string };
    } & WalletActivityData[One];
  };
}[Kind];

type ApiFields = { id: string; notification_type: string; notification_subtype: string };
type RawApiFields = ApiFields & { unread: boolean; created_at: string };
type ProcessedFields = { id: string; isRead: boolean; createdAt: string };

type WalletActivity<Kind extends WalletActivityKind> = {
  [One in Kind]: { type: One; payload: WalletActivityPayload<One> };
}[Kind];
type Platform = {
  type: typeof TRIGGER_TYPES.PLATFORM;
  template: { title: string; body: string; image_url?: string; cta?: { content: string; link: string } };
};
type Announcement = {
  type: typeof TRIGGER_TYPES.FEATURES_ANNOUNCEMENT;
  data: {
    title: string;
    shortDescription: string;
    longDescription: string;
    /** The URL without its scheme. */
    image?: { url: string };
    mobileLink?: { text: string; url: string };
    externalLink?: { text: string; url: string };
  };
};
export type MoxelNotificationData = {
  message: string;
  /** The id of the Moxel. */
  origin: string;
  detailedView?: { title: string; interfaceId: string; footerLink?: { text: string; href: string } };
};
type MoxelNotice = {
  type: typeof TRIGGER_TYPES.MOXEL;
  readDate: string | null;
  data: MoxelNotificationData;
};

export type RawWalletActivityNotification<Kind extends WalletActivityKind = WalletActivityKind> = RawApiFields &
  WalletActivity<Kind>;
export type RawPlatformNotification = RawApiFields & Platform;
export type RawFeatureAnnouncement = Announcement & { id: string; createdAt: string };
export type RawMoxelNotification = MoxelNotice & { id?: string };
/** A record as its source sends it. */
export type RawNotification =
  RawWalletActivityNotification | RawPlatformNotification | RawFeatureAnnouncement | RawMoxelNotification;

export type WalletActivityNotification<Kind extends WalletActivityKind = WalletActivityKind> = ProcessedFields &
  ApiFields &
  WalletActivity<Kind>;
export type PlatformNotification = ProcessedFields & ApiFields & Platform;
export type FeatureAnnouncement = ProcessedFields & Announcement;
export type MoxelNotification = ProcessedFields & MoxelNotice & { notification_subtype: string };
/** A record as the wallet stores and shows it. */
export type ProcessedNotification =
  WalletActivityNotification | PlatformNotification | FeatureAnnouncement | MoxelNotification;
