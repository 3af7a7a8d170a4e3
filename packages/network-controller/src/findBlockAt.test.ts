/*
 * Runs findBlockAt on chains in memory, and checks both the block it finds and how few requests it
 * needs. The answers have the hex form of a real node, so the parsing is covered too.
 */
import { findBlockAt } from '@nembra/network-controller';
import { expect, it, vi } from 'vitest';

/** A chain with blocks at these times in seconds. It counts the requests to its node. */
function playChain(seconds: readonly number[]) {
  const state = { asked: 0 };
  const request = async ({ params }: { params?: unknown }) => {
    state.asked += 1;
    const [block] = params as [string];
    const number = block === 'latest' ? seconds.length - 1 : Number(block);
    return { number: `0x${number.toString(16)}`, timestamp: `0x${seconds[number]!.toString(16)}` };
  };
  return { state, provider: { request: request as never } };
}

const regular = Array.from({ length: 50_000 }, (_, index) => 1000 + index * 12);
const idle = [10, 20, 30, 90_000, 90_001, 90_002, 180_000];

// On the idle chain, block 5 has the time 90,002 s but may have been made as late as 90,003 s. At
// 90,002.5 s only block 4 certainly existed.
it.each([
  { chain: 'makes blocks at one pace', seconds: regular, atMs: (1000 + 49_700 * 12) * 1000 + 5_000, block: 49_700 },
  { chain: 'is idle for long', seconds: idle, atMs: 90_002_500, block: 4 },
  { chain: 'has made no block since', seconds: idle, atMs: 200_000_000, block: 6 },
  { chain: 'is younger', seconds: idle, atMs: 5_000, block: 0 },
])('finds the newest block at a time on a chain that $chain', async ({ atMs, block, seconds }) => {
  const { provider, state } = playChain(seconds);
  expect(Number(await findBlockAt(provider, atMs))).toBe(block);
  expect(state.asked).toBeLessThan(10);
});

it('stops at a node that always returns its newest block', async () => {
  // If the search did not stop by itself, it would use up the fifty answers and then fail with
  // this other message instead of hanging.
  const request = vi.fn().mockRejectedValue(new Error('Asked for ever'));
  for (let answer = 0; answer < 50; answer += 1) {
    request.mockResolvedValueOnce({ number: '0x100', timestamp: '0x1000' });
  }
  await expect(findBlockAt({ request }, 60_000)).rejects.toThrow('another block');
});
