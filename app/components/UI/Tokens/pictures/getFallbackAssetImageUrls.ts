import {
  formatAddressToAssetId,
  isCaipChainId,
  isHex,
  isValidHexAddress,
  parseCaipAssetType,
  toChecksumAddress,
} from '@nembra/primitives';
import { buildSettings } from '~/platform/build-settings';

/** URLs at which the icon service may have a token's image: with its reference in lower case, and as written. */
export function getFallbackAssetImageUrls(chainId: string | undefined, address: string): [string, string] | undefined {
  const isChainId = chainId !== undefined && (isCaipChainId(chainId) || isHex(chainId));
  const assetId = isChainId ? formatAddressToAssetId(address, chainId) : undefined;
  if (!assetId) return undefined;
  const { chain, assetNamespace, assetReference } = parseCaipAssetType(assetId);
  const folder = `${buildSettings.tokenIconsUrl}/api/v2/tokenIcons/assets/${chain.namespace}/${chain.reference}/${assetNamespace}`;
  const written = isValidHexAddress(assetReference) ? toChecksumAddress(assetReference) : assetReference;
  return [`${folder}/${assetReference.toLowerCase()}.png`, `${folder}/${written}.png`];
}
