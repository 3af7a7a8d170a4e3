/** Finds content and end of the item at `start`; undefined while its header is incomplete. */
export function readItem(bytes: Uint8Array, start: number): { content: number; end: number } | undefined {
  const first = bytes[start];
  if (first === undefined) return undefined;
  if (first < 0x80) return { content: start, end: start + 1 };
  const base = first < 0xc0 ? 0x80 : 0xc0;
  const short = first - base;
  if (short <= 55) return { content: start + 1, end: start + 1 + short };
  const content = start + 1 + (short - 55);
  if (content > bytes.length) return undefined;
  const length = bytes.subarray(start + 1, content).reduce((sum, byte) => sum * 256 + byte, 0);
  return { content, end: content + length };
}

/**
 * Whether a device takes these bytes for a complete transaction. A legacy one looks complete when a chunk ends before
 * the chain id; the device then signs a different transaction.
 */
export function seemsWhole(transaction: Uint8Array): boolean {
  const isTyped = transaction[0]! < 0x80;
  const list = readItem(transaction, isTyped ? 1 : 0);
  if (!list) return false;
  if (transaction.length >= list.end) return true;
  if (isTyped) return false;
  let end = list.content;
  for (let field = 0; field < 6; field++) end = readItem(transaction, end)?.end ?? Number.POSITIVE_INFINITY;
  return transaction.length === end;
}
