/**
 * The id under which the ramps controller lists an asset. A native coin can be listed with a different slip44 number.
 */
export function resolveRampControllerAssetId(assetId: string, tokens: readonly { assetId?: string }[]): string {
  const [chain] = assetId.split('/');
  const isCoin = assetId.includes('/slip44:');
  const isMeant = (listed: string) =>
    isCoin
      ? listed.startsWith(`${chain}/`) && listed.includes('/slip44:')
      : listed.toLowerCase() === assetId.toLowerCase();
  return tokens.find((token) => token.assetId && isMeant(token.assetId))?.assetId ?? assetId;
}
