import { type Hex, QuantitySchema, toHex } from '@nembra/primitives';
import * as v from 'valibot';
import type { Provider } from './types';

/** `timeMs` is the latest time at which the block can have been made. */
type Block = { number: number; timeMs: number };

/** On a fast chain, any block within this time is close enough. */
const CLOSE_MS = 1_000;

/** The newest block that certainly existed at a time, in milliseconds since 1970. */
export async function findBlockAt(provider: Pick<Provider, 'request'>, timeMs: number): Promise<Hex> {
  const newest = await readBlock(provider, 'latest');
  let [before, after] = [newest, newest];
  for (let depth = 16; before.timeMs > timeMs && before.number > 0; depth *= 8) {
    after = before;
    before = await readBlock(provider, Math.max(0, newest.number - depth));
  }
  for (let looks = 0; after.number - before.number > 1 && timeMs - before.timeMs > CLOSE_MS; looks += 1) {
    // Most chains make blocks at a constant rate, so the position is interpolated. Every second step halves the
    // range, which also works on other chains.
    const share = looks % 2 ? 0.5 : (timeMs - before.timeMs) / (after.timeMs - before.timeMs);
    const guess = before.number + Math.floor((after.number - before.number) * share);
    const middle = await readBlock(provider, Math.min(Math.max(guess, before.number + 1), after.number - 1));
    if (middle.timeMs > timeMs) after = middle;
    else before = middle;
  }
  return toHex(before.number);
}

const BlockSchema = v.object({ number: QuantitySchema, timestamp: QuantitySchema });

async function readBlock(provider: Pick<Provider, 'request'>, block: number | 'latest'): Promise<Block> {
  const params = [block === 'latest' ? block : toHex(block), false];
  const { number, timestamp } = v.parse(
    BlockSchema,
    await provider.request({ method: 'eth_getBlockByNumber', params }),
  );
  // With another block than the requested one, the search would never end.
  if (block !== 'latest' && Number(number) !== block) throw new Error('The node returned another block');
  // Block times are in whole seconds.
  return { number: Number(number), timeMs: (Number(timestamp) + 1) * 1000 };
}
