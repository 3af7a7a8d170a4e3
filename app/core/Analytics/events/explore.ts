export const exploreEvents = {
  WHATS_HAPPENING_INTERACTED: 'Whats Happening Interacted',
  WHATS_NEW_LINK_CLICKED: 'Whats New Link Clicked',
} as const;
