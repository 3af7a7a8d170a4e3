import type { IconName } from '@nembra/design-system';
import type { ProcessedNotification, TriggerType } from '@nembra/notification-services-controller';
import type { Hex } from '@nembra/primitives';
import type { ModalFieldType, ModalFooterType, ModalHeaderType } from '~/constants/notifications';
import type { NetworkFees } from '~/util/notifications';

export type NotificationOf<Type extends TriggerType> = Extract<ProcessedNotification, { type: Type }>;

export type TokenPicture = { address: string; chainId: Hex; name: string; image?: string };
/** The account that it concerns need not be the selected one. */
export type NftPicture = { chainId: Hex; address: Hex; tokenId: string; owner: string };

/** What a row shows. */
export type NotificationMenuItemRecord = {
  title: string;
  /** `unpriced` is for a token whose name is only its own claim: neither is its worth any more. */
  description: { start: string; unpriced?: string };
  /** At most one of them; without any the app speaks itself. */
  image: { url?: string; token?: TokenPicture; nft?: NftPicture; moxelId?: string };
  badgeIcon?: IconName;
  createdAt: string;
  cta?: { content: string; link: string };
};

/** What the user calls things, and what they let others read over their shoulder. */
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

/** What the page of a notification shows, from top to bottom. */
export type NotificationModalDetails = {
  title: string;
  createdAt: string;
  header?: ModalHeaderRecord;
  fields: ModalField[];
  footer?: ModalFooterRecord;
};

/** How notifications of some kinds are shown. Those without details only open what they link to. */
export type NotificationState<Type extends TriggerType = TriggerType> = {
  guardFn(notification: ProcessedNotification): notification is NotificationOf<Type>;
  createMenuItem(notification: NotificationOf<Type>, wording: Wording): NotificationMenuItemRecord;
  createModalDetails?(notification: NotificationOf<Type>): NotificationModalDetails;
};
