import { type ActivityItem, getActivityFromTo, getActivityTokens } from '@nembra/activity-formatting';
import { toSearchText } from '~/util/toSearchText';
import { resolveActivityListItemTitle } from '../row/resolveActivityListItemTitle';
import type { GetAddressName } from '../source/useAddressNames';

/**
 * Whether every word is part of the item's title, a token's symbol or a name, or the start of an address or the hash.
 */
export function matchesSearch(item: ActivityItem, search: string, getName: GetAddressName): boolean {
  const words = toSearchText(search).split(/\s+/).filter(Boolean);
  if (words.length === 0) return true;
  const { from, to } = getActivityFromTo(item);
  const names = [from, to].map((address) => getName(address, item.chainId));
  const symbols = getActivityTokens(item).map(({ symbol }) => symbol);
  const text = toSearchText([resolveActivityListItemTitle(item), item.keywords, ...names, ...symbols].join(' '));
  const hexes = [from, to, item.hash ?? ''].map((hex) => hex.toLowerCase());
  return words.every((word) => text.includes(word) || hexes.some((hex) => hex.startsWith(word)));
}
