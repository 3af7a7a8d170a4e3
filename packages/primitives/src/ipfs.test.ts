/*
 * Checks which URIs yield an IPFS path, from plain addresses to both forms of gateway URL.
 */
import { expect, it } from 'vitest';
import { readIpfsPath } from './ipfs';

const OLD = 'QmYwAPJzv5CZsnA625s3Xf2nemtYgPpHdWEz79ojWWU7CE';
const NEW = 'bafybeigdyrzt5sfp7udm7hu76uh7y26nf3efuylqabf3oclgtqy55fbzdi';

// A gateway URL counts only with a real content id, so "about.png" below /ipfs/ gives undefined,
// as does a path inside a query.
it.each([
  { uri: `ipfs://${OLD}/1.png`, path: `${OLD}/1.png` },
  { uri: `ipfs://ipfs/${NEW}`, path: NEW },
  { uri: `https://gateway.example/ipfs/${OLD}/a b.png`, path: `${OLD}/a b.png` },
  { uri: `https://${NEW}.ipfs.gateway.example/7.svg`, path: `${NEW}/7.svg` },
  { uri: 'https://example.com/ipfs/about.png', path: undefined },
  { uri: `https://example.com/?from=/ipfs/${OLD}`, path: undefined },
  { uri: 'ipfs://', path: undefined },
])('the IPFS path of $uri is $path', ({ uri, path }) => {
  expect(readIpfsPath(uri)).toBe(path);
});
