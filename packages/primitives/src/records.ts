/** Whether the value has properties; true for arrays too. */
export function isObject(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null;
}

/** Whether the value is an object with named fields: neither null nor an array. */
export function isRecord(value: unknown): value is Record<string, unknown> {
  return isObject(value) && !Array.isArray(value);
}

export function keysOf<Key extends string>(record: Record<Key, unknown> | undefined): Key[] {
  return Object.keys(record ?? {}) as Key[];
}

export function entriesOf<Key extends string, Value>(record: Record<Key, Value> | undefined): [Key, Value][] {
  return Object.entries(record ?? {}) as [Key, Value][];
}

/** Removes undefined fields: JSON has none, and some code only checks whether a field exists. */
export function withoutUndefined<Fields extends object>(fields: Fields): Fields {
  return Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined)) as Fields;
}
