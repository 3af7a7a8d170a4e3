export { HomepageDiscoveryPills } from './HomepageDiscoveryPills';
export { HOMEPAGE_DISCOVERY_PILL_IDS, HOMESCREEN_PILL_SOURCE, HomepageDiscoveryPillsTestIds } from './pills';
export { useHomepageDiscoveryPillsNavigation } from './useHomepageDiscoveryPillsNavigation';
