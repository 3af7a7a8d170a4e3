/** "DE", or "US-NY": people of the United States live under the law of their state. */
export function buildCardResidencyRegion(
  country: string | null | undefined,
  usState: string | null | undefined,
): string | null {
  if (!country) return null;
  const code = country.toUpperCase();
  return code === 'US' && usState ? `${code}-${usState.toUpperCase()}` : code;
}

/** An entry for a country holds for all its states. */
export function isCardResidencyInBlockedRegions(
  region: string | null | undefined,
  blockedRegions: readonly string[],
): boolean {
  return Boolean(region) && blockedRegions.some((blocked) => region?.toUpperCase().startsWith(blocked.toUpperCase()));
}
