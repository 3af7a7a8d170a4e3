import { type Address, erc20Abi, parseAbi, parseUnits } from 'viem';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { connectToChain, LENDING_POOL, type LocalWorld, lentTokens, startLocalWorld, testWallets } from '../..';

const [alice] = testWallets.manyAccounts.addresses;

const poolAbi = parseAbi([
  'function supply(address asset, uint256 amount, address onBehalfOf, uint16 referralCode)',
  'function withdraw(address asset, uint256 amount, address to) returns (uint256)',
  'function borrow(address asset, uint256 amount, uint256 rateMode, uint16 referralCode, address onBehalfOf)',
  'function getUserAccountData(address user) view returns (uint256, uint256, uint256, uint256, uint256, uint256)',
]);

let world: LocalWorld;
beforeAll(async () => {
  world = await startLocalWorld({ blocks: 'instant' });
});
afterAll(() => world.stop());

it.each([1, 8453])('chain %i pays interest to lenders, and lends against their deposits', async (chainId) => {
  const chain = connectToChain({ worldUrl: world.url, chainId });
  const { token, receipt } = lentTokens[chainId]!.at(-1)!;
  const amount = parseUnits('500', token.decimals);
  const balanceOf = (address: Address) =>
    chain.readContract({ address, abi: erc20Abi, functionName: 'balanceOf', args: [alice] });
  const pool = { address: LENDING_POOL, abi: poolAbi, account: alice } as const;

  await chain.mint({ token: token.address, to: alice, amount });
  const approval = { abi: erc20Abi, functionName: 'approve', args: [LENDING_POOL, amount] } as const;
  await chain.writeContractSync({ ...approval, address: token.address, account: alice });
  await chain.writeContractSync({ ...pool, functionName: 'supply', args: [token.address, amount, alice, 0] });

  await chain.increaseTime({ seconds: 365 * 86_400 });
  await chain.mine({ blocks: 1 });
  const worth = await balanceOf(receipt.address);
  expect(Number(worth) / Number(amount)).toBeCloseTo(1.029, 2);

  const loan = [token.address, amount / 2n, 2n, 0, alice] as const;
  await chain.writeContractSync({ ...pool, functionName: 'borrow', args: loan });
  const [, debt, , , , healthFactor] = await chain.readContract({
    ...pool,
    functionName: 'getUserAccountData',
    args: [alice],
  });
  // The debt grows from the first second.
  expect(Number(debt) / 1e8).toBeCloseTo(250, 4);
  expect(healthFactor).toBeGreaterThan(parseUnits('1.7', 18));
});
