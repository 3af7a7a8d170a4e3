import { trackExploreInteracted, trackTokenTapped } from '~/components/UI/Trending';

export const SWAP_DISCOVERY_SOURCE = 'swaps';

export const trackDiscoverySeeAll = (sectionName: string): void =>
  trackExploreInteracted({
    interaction_type: 'section_see_all_tapped',
    source: SWAP_DISCOVERY_SOURCE,
    section_name: sectionName,
  });

type Tap = {
  sectionName: string;
  assetType: 'token' | 'stock';
  index: number;
  token: { symbol: string; assetId: string };
};

export const trackDiscoveryItemTap = ({ sectionName, assetType, index, token }: Tap): void =>
  trackTokenTapped({
    source: SWAP_DISCOVERY_SOURCE,
    section_name: sectionName,
    asset_type: assetType,
    position: index,
    token,
  });
