/*
 * Builds the analytics events for interactions in Explore and sends them through `eventTracker`.
 * `trackTokenTapped` flattens a tapped token into event fields and passes them to
 * `trackExploreInteracted`, which does the sending.
 */
import { getChainIdOfAsset, isCaipAssetType } from '@nembra/primitives';
import { KestlyticsEvents } from '~/core/Analytics';
import { eventTracker } from '~/util/analytics';

export type ExploreInteraction = {
  interaction_type: 'tab_switched' | 'section_item_tapped' | 'section_see_all_tapped';
  tab_name?: string;
  previous_tab?: string;
  source?: string;
  section_name?: string;
  asset_type?: 'stock' | 'token' | 'perp' | 'dapp';
  position?: number;
  token_symbol?: string;
  chain_id?: string;
  item_clicked?: string;
};

/** Reports an interaction with Explore, or with one of its sections on another screen. */
export function trackExploreInteracted(properties: ExploreInteraction): void {
  eventTracker.track(KestlyticsEvents.EXPLORE_INTERACTED, properties);
}

/**
 * An id that is not a CAIP asset type gives undefined instead of reaching `getChainIdOfAsset`, so
 * the tap is still reported, without a chain.
 */
export const getCaipChainIdFromAssetId = (assetId: string): string | undefined =>
  isCaipAssetType(assetId) ? getChainIdOfAsset(assetId) : undefined;

type TokenTap = {
  section_name: string;
  asset_type: 'stock' | 'token';
  position: number;
  token: { symbol: string; assetId: string };
} & Pick<ExploreInteraction, 'tab_name' | 'source'>;

/**
 * The full asset id goes out as `item_clicked`, next to the chain taken from it.
 */
export function trackTokenTapped({ token: { symbol, assetId }, ...tap }: TokenTap): void {
  trackExploreInteracted({
    interaction_type: 'section_item_tapped',
    ...tap,
    token_symbol: symbol,
    chain_id: getCaipChainIdFromAssetId(assetId),
    item_clicked: assetId,
  });
}
