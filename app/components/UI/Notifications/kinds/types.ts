import type { IconName } from '@nembra/design-system';
import type { ProcessedNotification, TriggerType } from '@nembra/notification-services-controller';
import type { Hex } from '@nembra/primitives';
import type { ModalFieldType, ModalFooterType, ModalHeaderType } from '~/constants/notifications';
import type { NetworkFees } from '~/util/notifications';

export type NotificationOf<Type extends TriggerType> = Extract<ProcessedNotification, { type: Type }>;

export type TokenPicture = { address: string; chainId: Hex; name: string; image?: string };
/** `owner` is the account concerned, which may not be the selected one. */
export type NftPicture = { chainId: Hex; address: Hex; tokenId: string; owner: string };

/** The texts and images of a row. */
export type NotificationMenuItemRecord = {
  title: string;
  /**
   * `unpriced` replaces `start` for a token in no token list: it names no value, because the token's name is unchecked.
   */
  description: { start: string; unpriced?: string };
  /** At most one of these is set. Without any, the app's own icon is shown. */
  image: { url?: string; token?: TokenPicture; nft?: NftPicture; moxelId?: string };
  badgeIcon?: IconName;
  createdAt: string;
  cta?: { content: string; link: string };
};

/** The user's own names for addresses, and whether privacy mode masks amounts. */
export type Wording = {
  nameOf(address: string, chainId: Hex): string;
  write(amount: string): string;
};

type Kinds<Of extends Record<string, object>> = { [Type in keyof Of]: { type: Type } & Of[Type] }[keyof Of];

export type ModalField = Kinds<{
  [ModalFieldType.ASSET]: { label: string; token: TokenPicture; amount: string; usd?: string };
  [ModalFieldType.ADDRESS]: { label: string; address: string; chainId: Hex };
  [ModalFieldType.ANNOUNCEMENT_DESCRIPTION]: { description: string };
  [ModalFieldType.TRANSACTION]: { txHash: string };
  [ModalFieldType.STAKING_PROVIDER]: { stakingProvider: string };
  [ModalFieldType.NETWORK_FEE]: { getNetworkFees(): Promise<NetworkFees> };
  [ModalFieldType.NETWORK]: { name: string; chainId: Hex };
  [ModalFieldType.NFT_IMAGE]: { name: string; tokenId: string };
  [ModalFieldType.NFT_COLLECTION_IMAGE]: { collectionName: string };
  [ModalFieldType.SWAP_RATE]: { rate: string };
  [ModalFieldType.MOXEL_INTERFACE]: { moxelId: string; heading?: string; message: string; interfaceId?: string };
}>;
export type ModalHeaderRecord = Kinds<{
  [ModalHeaderType.ANNOUNCEMENT_IMAGE]: { imageUrl: string };
  [ModalHeaderType.NFT_IMAGE]: { nft: NftPicture };
}>;
type Action = { text: string; url: string };
export type ModalFooterRecord = Kinds<{
  [ModalFooterType.BLOCK_EXPLORER]: { chainId: Hex; txHash: string; url?: string };
  [ModalFooterType.ANNOUNCEMENT_CTA]: {
    mobileLink?: Action;
    externalLink?: Action;
    notification: ProcessedNotification;
  };
}>;

/** The content of a notification's page, from top to bottom. */
export type NotificationModalDetails = {
  title: string;
  createdAt: string;
  header?: ModalHeaderRecord;
  fields: ModalField[];
  footer?: ModalFooterRecord;
};

/** How to show notifications of some kinds. Without details, a press only opens their link. */
export type NotificationState<Type extends TriggerType = TriggerType> = {
  guardFn(notification: ProcessedNotification): notification is NotificationOf<Type>;
  createMenuItem(notification: NotificationOf<Type>, wording: Wording): NotificationMenuItemRecord;
  createModalDetails?(notification: NotificationOf<Type>): NotificationModalDetails;
};
