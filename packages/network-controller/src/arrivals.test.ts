/*
 * Checks against a local chain that incoming payments are found, both for a single transaction and
 * as a sum since a noted balance. The setup deploys a token and a paying contract that the tests
 * share, and balances carry over between tests, so each test takes its own note before it sends
 * anything.
 */
import { findArrival, noteBalance, sumArrivals } from '@nembra/network-controller';
import { ZERO_ADDRESS } from '@nembra/primitives';
import { compileContract, connectToChain, type LocalWorld, startLocalWorld } from 'local-world';
import { encodeFunctionData, erc20Abi, type Hex } from 'viem';
import { afterAll, beforeAll, expect, it } from 'vitest';

const account: Hex = '0x00000000000000000000000000000000000a11ce';
const stranger: Hex = '0x0000000000000000000000000000000000000b0b';

let world: LocalWorld;
let chain: ReturnType<typeof connectToChain>;
let token: Hex;
let till: { address: Hex; abi: object[] };
beforeAll(async () => {
  world = await startLocalWorld({ blocks: 'instant' });
  chain = connectToChain({ worldUrl: world.url, chainId: 1 });
  token = await chain.deploy('Token', ['Dollar', 'USD', 6]);
  // The coins reach the account through an inner call, so the transaction's own `to` is the
  // contract and its value alone does not show the payment.
  const contract = await compileContract(
    'contract Till { function pay(address payable to) external payable { to.transfer(msg.value); } }',
  );
  till = { address: await chain.deploy(contract), abi: contract.abi as object[] };
});
afterAll(() => world.stop());

/** A node without traces, and one with them. */
const nodes = [true, false].map((hasTraces) => ({
  hasTraces,
  provider: {
    request: async ({ method, params = [] }: { method: string; params?: unknown }) => {
      // The rejection makes `findArrival` fall back to comparing the account's balance before and
      // after the block.
      if (method.startsWith('debug_') && !hasTraces) throw new Error('The method does not exist');
      return chain.request({ method, params } as never) as never;
    },
  },
}));

async function sendAs(from: Hex, to: Hex, data: Hex, value = 0n): Promise<Hex> {
  await chain.impersonateAccount({ address: from });
  const hash = await chain.sendUnsignedTransaction({ from, to, data, value });
  // Waiting for the receipt matters, because `findArrival` gives undefined for a transaction that
  // is not mined.
  await chain.waitForTransactionReceipt({ hash });
  return hash;
}
const pay = (to: Hex, amount: bigint) =>
  encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [to, amount] });

it.each(nodes)('finds coins that a contract pays out (traces: $hasTraces)', async ({ provider }) => {
  await chain.setBalance({ address: stranger, value: 10n ** 20n });
  const money = { provider, account, token: ZERO_ADDRESS };
  const note = await noteBalance(money);
  const payOut = (to: Hex) =>
    sendAs(stranger, till.address, encodeFunctionData({ abi: till.abi, functionName: 'pay', args: [to] }), 7n);
  await expect(findArrival({ ...money, txHash: await payOut(account) })).resolves.toMatchObject({ amount: 7n });
  const other = await findArrival({ ...money, txHash: await payOut(stranger) });
  // With traces the amount is 0, without them it is undefined because the account's balance has
  // not grown.
  expect(other?.amount ?? 0n).toBe(0n);
  await expect(findArrival({ ...money, txHash: `0x${'1'.repeat(64)}` })).resolves.toBeUndefined();
  await expect(sumArrivals({ ...money, note })).resolves.toBe(7n);
});

it('counts received tokens even if they were sent on at once', async () => {
  const [{ provider }] = nodes as [(typeof nodes)[0]];
  await chain.setBalance({ address: account, value: 10n ** 20n });
  await chain.mint({ token, to: account, amount: 100n });
  await chain.mint({ token, to: stranger, amount: 100n });
  const money = { provider, account, token };
  // The minted 100 are already in this note, and logs are searched only from the block after it.
  const note = await noteBalance(money);
  const txHash = await sendAs(stranger, token, pay(account, 50n));
  // The balance goes from 100 to 150 to 70, so it has changed by -30 since the note. The logs show
  // 50 received, and the larger figure wins.
  await sendAs(account, token, pay(stranger, 80n));
  await expect(findArrival({ ...money, txHash })).resolves.toMatchObject({ amount: 50n });
  await expect(sumArrivals({ ...money, note })).resolves.toBe(50n);
});
