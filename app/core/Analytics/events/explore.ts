/**
 * Names the events of exploring, trending filters and news links.
 */
export const exploreEvents = {
  EXPLORE_INTERACTED: 'Explore Interacted',
  TRENDING_FILTER_CHANGED: 'Trending Filter Changed',
  WHATS_HAPPENING_INTERACTED: 'Whats Happening Interacted',
  WHATS_NEW_LINK_CLICKED: 'Whats New Link Clicked',
} as const;
