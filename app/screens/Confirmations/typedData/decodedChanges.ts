import { type DecodedStateChange, DecodingDataChangeType } from '@nembra/signature-controller';
import { TokenStandard } from '~/constants/tokens';

/**
 * Received assets have other names when they are the price of a collectible, or a collectible that the user bid for.
 */
export const DecodedChangeKind = {
  NFTListingReceive: 'nftListingReceive',
  NFTBiddingReceive: 'nftBiddingReceive',
} as const;
export type DecodedChangeKind = (typeof DecodedChangeKind)[keyof typeof DecodedChangeKind];

type Change = Pick<DecodedStateChange, 'changeType' | 'assetType'>;

export function getStateChangeType(
  changes: readonly Change[] | undefined,
  change: Change,
): DecodedChangeKind | undefined {
  if (change.changeType !== DecodingDataChangeType.Receive) return undefined;
  const isCollectible = ({ assetType }: Change) => assetType === TokenStandard.ERC721;
  const listsCollectible = ({ changeType, ...other }: Change) =>
    changeType === DecodingDataChangeType.Listing && isCollectible({ changeType, ...other });
  if (changes?.some(listsCollectible)) return DecodedChangeKind.NFTListingReceive;
  const hasBid = changes?.some(({ changeType }) => changeType === DecodingDataChangeType.Bidding);
  return hasBid && isCollectible(change) ? DecodedChangeKind.NFTBiddingReceive : undefined;
}
