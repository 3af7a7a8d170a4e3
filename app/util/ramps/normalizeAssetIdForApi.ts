/** The services know EVM assets in lower case; elsewhere the case of an address counts. */
export function normalizeAssetIdForApi(assetId: string | undefined): string {
  if (!assetId) return '';
  return assetId.startsWith('eip155:') ? assetId.toLowerCase() : assetId;
}
