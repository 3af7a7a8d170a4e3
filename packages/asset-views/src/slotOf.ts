/** What a record holds under a key; `empty` is put there first if it holds nothing. */
export function slotOf<Key extends string, Value>(record: Record<Key, Value>, key: Key, empty: NoInfer<Value>): Value {
  record[key] ??= empty;
  return record[key];
}
