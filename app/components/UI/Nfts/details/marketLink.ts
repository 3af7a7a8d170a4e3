import type { NftIdentity } from '@nembra/nft-controller';
import { buildSettings } from '~/platform/build-settings';

const PLACES: Record<string, { isTest?: boolean; path: string }> = {
  '0x1': { path: 'ethereum' },
  '0x89': { path: 'matic' },
  '0x5': { path: 'goerli', isTest: true },
  '0xaa36a7': { path: 'sepolia', isTest: true },
};

/** URL of the NFT on the marketplace. Undefined on chains that it does not support. */
export function getMarketLink({ address, tokenId, chainId }: NftIdentity): string | undefined {
  const place = PLACES[chainId];
  if (!place) return undefined;
  const site = place.isTest ? buildSettings.nftTestMarketUrl : buildSettings.nftMarketUrl;
  return `${site}/assets/${place.path}/${address}/${tokenId}`;
}
