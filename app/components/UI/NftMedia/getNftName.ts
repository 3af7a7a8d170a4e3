import type { Nft } from '@nembra/nft-controller';

const LONGEST_ID = 12;

/** The NFT's name, or its number. */
export const getNftName = ({ name, tokenId }: Pick<Nft, 'name' | 'tokenId'>): string =>
  name || `#${shortenTokenId(tokenId)}`;

/** An id can have 78 digits. Both ends are kept, because many collections number their items at one of them. */
export const shortenTokenId = (tokenId: string): string =>
  tokenId.length > LONGEST_ID ? `${tokenId.slice(0, 5)}…${tokenId.slice(-5)}` : tokenId;
