/** Returns the value under a key, after storing `empty` there if it is missing. */
export function slotOf<Key extends string, Value>(record: Record<Key, Value>, key: Key, empty: NoInfer<Value>): Value {
  record[key] ??= empty;
  return record[key];
}
