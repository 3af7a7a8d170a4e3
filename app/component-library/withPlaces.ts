/** Adds React keys to items that differ only in their position, such as the parts of a sentence. */
export function withPlaces<Item>(items: readonly Item[]): { item: Item; key: string; isFirst: boolean }[] {
  return items.map((item, place) => ({ item, key: String(place), isFirst: place === 0 }));
}
