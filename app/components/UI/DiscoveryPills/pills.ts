/*
 * Holds the pill ids with the names, icons, colours and test ids that belong to them. The records
 * are keyed by DiscoveryPillId, so an id added to the list doesn't compile until each record has
 * an entry for it.
 */
import type { IconName } from '@nembra/design-system';

/**
 * The order here is the order on screen.
 */
export const HOMEPAGE_DISCOVERY_PILL_IDS = ['perpetuals', 'predictions', 'stocks', 'crypto'] as const;
export type DiscoveryPillId = (typeof HOMEPAGE_DISCOVERY_PILL_IDS)[number];

/**
 * Names for analytics, which differ from the ids for perpetuals and predictions.
 */
export const HOMEPAGE_DISCOVERY_PILL_SECTION_NAMES: Readonly<Record<DiscoveryPillId, string>> = {
  perpetuals: 'perps',
  predictions: 'predict',
  stocks: 'stocks',
  crypto: 'crypto',
};

export const HOMEPAGE_DISCOVERY_PILL_GRAY_ICONS: Readonly<Record<DiscoveryPillId, IconName>> = {
  perpetuals: 'Candlestick',
  predictions: 'Predictions',
  stocks: 'Coin',
  crypto: 'Ethereum',
};

/** Background colours for the white icons. */
export const HOMEPAGE_DISCOVERY_PILL_COLOR_ICON_SOURCES: Readonly<Record<DiscoveryPillId, string>> = {
  perpetuals: '#3C5CF0',
  predictions: '#8B4FD9',
  stocks: '#0B7F63',
  crypto: '#B4591B',
};

export const HomepageDiscoveryPillsTestIds = {
  CONTAINER: 'homepage-discovery-pills',
  pill: (id: string) => `homepage-discovery-pill-${id}`,
} as const;

/** The source that Explore reports when a pill has opened it. */
export const HOMESCREEN_PILL_SOURCE = 'homescreen_pill';
