import type { TrendItem } from '@nembra/ai-digest-controller';

export const WhatsHappeningSource = {
  Homepage: 'homepage',
  Explore: 'explore',
  Perps: 'perps',
  Deeplink: 'deeplink',
  Unknown: 'unknown',
} as const;
export type WhatsHappeningSource = (typeof WhatsHappeningSource)[keyof typeof WhatsHappeningSource];

export const WhatsHappeningView = { Carousel: 'carousel', Expanded: 'expanded' } as const;
export type WhatsHappeningView = (typeof WhatsHappeningView)[keyof typeof WhatsHappeningView];

export const WhatsHappeningInteractionType = {
  SourceClick: 'source_click',
  TradePressed: 'trade_pressed',
  Pan: 'pan',
  RelatedAssetPressed: 'related_asset_pressed',
} as const;
export type WhatsHappeningInteractionType =
  (typeof WhatsHappeningInteractionType)[keyof typeof WhatsHappeningInteractionType];

export type TrackedItem = Pick<TrendItem, 'id' | 'category' | 'impact'> & {
  relatedAssets: readonly { symbol: string }[];
};

export const getWhatsHappeningEventProps = (item: TrackedItem, card_index: number, source: WhatsHappeningSource) => ({
  trend_id: item.id,
  card_index,
  ...(item.category && { trend_category: item.category }),
  ...(item.impact && { trend_impact: item.impact }),
  asset_symbols: item.relatedAssets.map(({ symbol }) => symbol),
  source,
});
