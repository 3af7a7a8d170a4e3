import { expect, it } from 'vitest';
import { getAssetIconUrls, K_PREFIX_ASSETS } from './assetIcons';

it.each([
  ['xyz:tsla', 'hip3:xyz_TSLA.svg', 'xyz:TSLA.svg'],
  ['xyz:kpepe', 'hip3:xyz_KPEPE.svg', 'xyz:KPEPE.svg'],
  ['kPEPE', 'PEPE.svg', 'PEPE.svg'],
  ['KAS', 'KAS.svg', 'KAS.svg'],
])('finds the logos of %s', (symbol, primary, fallback) => {
  const urls = getAssetIconUrls(symbol, K_PREFIX_ASSETS);
  expect([urls?.primary, urls?.fallback].map((url) => url?.split('/').at(-1))).toEqual([primary, fallback]);
});
