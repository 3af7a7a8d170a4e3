/** The services expect EVM asset ids in lower case. Other addresses are case-sensitive. */
export function normalizeAssetIdForApi(assetId: string | undefined): string {
  if (!assetId) return '';
  return assetId.startsWith('eip155:') ? assetId.toLowerCase() : assetId;
}
