/** "DE", or "US-NY": for US residents the law of their state applies. */
export function buildCardResidencyRegion(
  country: string | null | undefined,
  usState: string | null | undefined,
): string | null {
  if (!country) return null;
  const code = country.toUpperCase();
  return code === 'US' && usState ? `${code}-${usState.toUpperCase()}` : code;
}

/** An entry for a country covers all its states. */
export function isCardResidencyInBlockedRegions(
  region: string | null | undefined,
  blockedRegions: readonly string[],
): boolean {
  return Boolean(region) && blockedRegions.some((blocked) => region?.toUpperCase().startsWith(blocked.toUpperCase()));
}
