export { ExploreButton } from './ExploreButton';
export { exploreLink } from './exploreLink';
export { BrowserSearchSections } from './search/BrowserSearchSections';
export { useSitesData } from './sites/useSitesData';
export { TokenDiscovery } from './TokenDiscovery';
