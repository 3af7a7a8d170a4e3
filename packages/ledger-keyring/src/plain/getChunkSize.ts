/**
 * The number of a transaction's bytes in one command. If a chunk of a legacy transaction ends right before the chain
 * id, the Ethereum app treats it as one without a chain id, and signs something else.
 */
export function getChunkSize({
  transaction,
  pathLength,
  most,
}: {
  transaction: Uint8Array;
  pathLength: number;
  most: number;
}): number {
  const isLegacy = transaction[0]! >= 0xc0;
  const length = pathLength + transaction.length;
  if (!isLegacy || length <= most) return most;
  // The chain id, and two bytes for the empty signature.
  const tail = transaction.length - findChainId(transaction);
  let size = most;
  while ((length - tail) % size === 0) size -= 1;
  return size;
}

function findChainId(transaction: Uint8Array): number {
  let place = readHead(transaction, 0).content;
  for (let field = 0; field < 6; field++) place = readHead(transaction, place).end;
  return place;
}

function readHead(bytes: Uint8Array, start: number): { content: number; end: number } {
  const first = bytes[start]!;
  if (first < 0x80) return { content: start, end: start + 1 };
  const short = first - (first < 0xc0 ? 0x80 : 0xc0);
  if (short <= 55) return { content: start + 1, end: start + 1 + short };
  const content = start + 1 + short - 55;
  const length = bytes.subarray(start + 1, content).reduce((sum, byte) => sum * 256 + byte, 0);
  return { content, end: content + length };
}
