/** The entries of the given symbols, without missing ones. */
export function pickSymbols<Value>(
  values: Readonly<Record<string, Value>>,
  symbols: readonly string[],
): Record<string, Value> {
  const picked: Record<string, Value> = {};
  for (const symbol of symbols) {
    const value = values[symbol];
    if (value !== undefined) picked[symbol] = value;
  }
  return picked;
}
