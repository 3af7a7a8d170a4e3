export type RotatingSet = { add(text: string): void; has(text: string): boolean; value: ReadonlySet<string> };

/** A set that removes its oldest entry when it has more than `max`. */
export function createRotatingSet(max = 100): RotatingSet {
  const value = new Set<string>();
  return {
    value,
    has: (text) => value.has(text),
    add(text) {
      value.add(text);
      const [oldest] = value;
      if (value.size > max && oldest !== undefined) value.delete(oldest);
    },
  };
}
