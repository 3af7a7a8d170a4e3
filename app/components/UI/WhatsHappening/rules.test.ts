import { expect, it } from 'vitest';
import { getWhatsHappeningEventProps, WhatsHappeningSource } from './events';
import {
  formatAssetPrice,
  formatPercentageChange,
  getPerpsSymbols,
  isRelatedAssetTradable,
  mergeLivePrices,
} from './prices';

it('keeps the last valid price of a market whose live price is unusable', () => {
  const lastGood = new Map([['ETH', { price: 3000, percentChange24h: 1 }]]);
  const live = { ETH: { price: 'none' }, BTC: { price: '90000', percentChange24h: '' } };
  expect([...mergeLivePrices(['ETH', 'BTC', 'SOL'], live, lastGood)]).toEqual([
    ['ETH', { price: 3000, percentChange24h: 1 }],
    ['BTC', { price: 90000, percentChange24h: undefined }],
    ['SOL', { price: undefined, percentChange24h: undefined }],
  ]);
});

it('subscribes to each market once, and offers trading only for existing markets', () => {
  const assets = [
    { symbol: 'ETH', hlPerpsMarket: ['ETH', 'kETH'] },
    { symbol: 'WETH', hlPerpsMarket: ['ETH'] },
  ];
  expect(getPerpsSymbols(assets)).toEqual(['ETH', 'kETH']);
  const tradable = new Set(['BTC']);
  expect([...assets, { symbol: 'LCOIN' }].map((asset) => isRelatedAssetTradable(asset, tradable))).toEqual([
    false,
    false,
    true,
  ]);
});

it.each([
  [1.5, '+1.50%', 'success-default'],
  [-0.25, '-0.25%', 'error-default'],
  [0, '+0.00%', 'text-alternative'],
  [Number.NaN, undefined, 'text-alternative'],
])('formats the change %s as %s', (change, text, color) => {
  expect(formatPercentageChange(change)).toEqual({ ...(text && { text }), color });
});

it('shows a dash for an unknown price', () => {
  expect(formatAssetPrice(undefined, 2).priceText).toBe('—');
  expect(formatAssetPrice(12.5, undefined)).toMatchObject({ priceText: '$12.50', changeText: undefined });
});

it('reports only what an item has', () => {
  const item = { id: 'a', category: '', relatedAssets: [{ symbol: 'ETH' }] };
  expect(getWhatsHappeningEventProps(item, 2, WhatsHappeningSource.Perps)).toEqual({
    trend_id: 'a',
    card_index: 2,
    asset_symbols: ['ETH'],
    source: 'perps',
  });
});
