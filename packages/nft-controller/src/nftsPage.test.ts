/*
 * Checks that parseNftsPage keeps both NFTs of a page when the metadata of the first holds values
 * that throw when converted to text, nest deeply or have the wrong type.
 */
import { expect, it } from 'vitest';
import { parseNftsPage } from './nftsPage';

it.each([
  { background_color: { toString: 1 } },
  { background_color: JSON.parse(`${'['.repeat(5_000)}${']'.repeat(5_000)}`) },
  { name: { toString: 1 }, attributes: [{ trait_type: [], value: { valueOf: 0 } }, null] },
  { image: ['javascript:alert(1)'], image_data: 7, external_url: 'https://' },
])('a malicious document does not hide the other NFTs', (metadata) => {
  const nft = { chainId: 1, contract: `0x${'ab'.repeat(20)}`, standard: 'ERC721' };
  const { nfts } = parseNftsPage({
    nfts: [
      { ...nft, tokenId: '1', metadata },
      { ...nft, tokenId: '2', metadata: { name: 'Aster' } },
    ],
  });
  // The empty object matches any metadata object, so only its presence is tested.
  expect(nfts).toMatchObject([
    { tokenId: '1', metadata: {} },
    { tokenId: '2', metadata: { name: 'Aster' } },
  ]);
});
