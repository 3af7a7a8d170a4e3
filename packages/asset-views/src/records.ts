export function keysOf<Key extends string>(record: Record<Key, unknown>): Key[] {
  return Object.keys(record) as Key[];
}

export function entriesOf<Key extends string, Value>(record: Record<Key, Value> | undefined): [Key, Value][] {
  return Object.entries(record ?? {}) as [Key, Value][];
}

/** What a record holds under a key; `empty` is put there first if it holds nothing. */
export function slotOf<Key extends string, Value>(record: Record<Key, Value>, key: Key, empty: NoInfer<Value>): Value {
  record[key] ??= empty;
  return record[key];
}
