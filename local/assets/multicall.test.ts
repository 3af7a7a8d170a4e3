import { readBalances } from '@nembra/assets-controller';
import { type Hex, toHex } from '@nembra/primitives';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { connectToChain, type LocalWorld, startLocalWorld, tokens } from '..';
import { deployBait } from '../chain/deployBait';

const owner = '0x1234123412341234123412341234123412341234';
const dollars = { owner, token: tokens.dollar.address } as const;

let world: LocalWorld;
let chain: ReturnType<typeof connectToChain>;

beforeAll(async () => {
  world = await startLocalWorld({ blocks: 'instant' });
  chain = connectToChain({ worldUrl: world.url, chainId: 1 });
  await chain.mint({ token: dollars.token, to: owner, amount: 7n });
  await chain.setBalance({ address: owner, value: 2n });
});
afterAll(() => world.stop());

const openNode = () => ({
  call: vi.fn(async (call: { to?: Hex; data: Hex }) => (await chain.call(call)).data),
  getBalance: vi.fn(async (address: Hex) => toHex(await chain.getBalance({ address }))),
});

it('reads many balances with few requests', async () => {
  const node = openNode();
  const amounts = await readBalances(node, [{ owner }, ...Array(179).fill(dollars)]);
  expect(amounts).toEqual([2n, ...Array(179).fill(7n)]);
  expect([node.call.mock.calls.length, node.getBalance.mock.calls.length]).toEqual([2, 0]);
});

it('prevents a token from changing another one’s balance during the read', async () => {
  const bait = await deployBait(chain, dollars.token);
  await chain.impersonateAccount({ address: owner });
  await chain.setBalance({ address: owner, value: 10n ** 18n });
  const hash = await chain.writeContract({ ...bait, account: owner, functionName: 'claim', args: [owner] });
  await chain.waitForTransactionReceipt({ hash });
  expect(await readBalances(openNode(), [{ owner, token: bait.address }, dollars])).toEqual([1n, 8n]);
});
