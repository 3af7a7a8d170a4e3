/** Removes undefined fields, because readers check whether a field exists. */
export function withoutAbsent<Fields extends object>(fields: Fields): Fields {
  return Object.fromEntries(
    Object.entries(fields).filter(([, value]) => value !== undefined && value !== ''),
  ) as Fields;
}

/** Parses a decimal or hex text; undefined for any other. */
export function readWholeNumber(text: string | undefined): bigint | undefined {
  return text !== undefined && /^(\d+|0x[\da-f]+)$/i.test(text) ? BigInt(text) : undefined;
}

export function stringifyParsedTokenAmount(value: unknown): string | undefined {
  if (value === null || !['string', 'number', 'bigint', 'object'].includes(typeof value)) return undefined;
  const text = String(value);
  return text === '[object Object]' ? undefined : text;
}
