/** The id under which the ramps controller lists an asset. A chain's coin has one of several numbers, or none. */
export function resolveRampControllerAssetId(assetId: string, tokens: readonly { assetId?: string }[]): string {
  const [chain] = assetId.split('/');
  const isCoin = assetId.includes('/slip44:');
  const isMeant = (listed: string) =>
    isCoin
      ? listed.startsWith(`${chain}/`) && listed.includes('/slip44:')
      : listed.toLowerCase() === assetId.toLowerCase();
  return tokens.find((token) => token.assetId && isMeant(token.assetId))?.assetId ?? assetId;
}
