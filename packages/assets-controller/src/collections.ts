/**
 * Set helpers: duplicates collapse to their first occurrence, and comparing two collections
 * ignores order and repeats.
 */
export function distinct<Item>(items: Iterable<Item>): Item[] {
  return [...new Set(items)];
}

export function haveSameItems<Item>(one: Iterable<Item>, other: Iterable<Item>): boolean {
  const [left, right] = [new Set(one), new Set(other)];
  return left.size === right.size && [...left].every((item) => right.has(item));
}
