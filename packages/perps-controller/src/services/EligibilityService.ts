/** Decides whether perpetuals may be traded in a region. */
export class EligibilityService {
  /** `location` is a country such as "US", or a country with its region such as "CA-ON". An unknown one is eligible. */
  async checkEligibility({
    location,
    blockedRegions,
  }: {
    location: string;
    blockedRegions: readonly string[];
  }): Promise<boolean> {
    const place = location.toUpperCase();
    return !blockedRegions.some((region) => place === region || place.startsWith(`${region}-`));
  }
}
