/*
 * Follows a reward from its origin to its use: a friend's purchase earns VORN, the wallet
 * withdraws part of it and then stakes most of that. The purchases and the daily settlement are
 * made through the world's controls before the app opens. From then on the user interface does the
 * work, and the chain confirms the balance after the withdrawal and after the stake.
 */
import { connectToChain, controlWorld, testWallets, VORN_CHAIN_ID, VORN_ROOT_WALLET, vornTokens } from 'local-world';
import { erc20Abi, parseEther, parseUnits } from 'viem';
import { expect, it } from 'vitest';
import { confirmScreen } from '../drivers/confirm';
import { ecosystemScreen } from '../drivers/ecosystem';
import { earningSections, yieldScreen } from '../drivers/vornEarning';
import { setStage } from '../support/openApp';

const wallet = testWallets.funded;
const [ME] = wallet.addresses;
const [FRIEND] = testWallets.manyAccounts.addresses;
const { vorn } = vornTokens;
const PATIENT = { timeout: 30_000 };

it('earns with a friend that buys, takes that out of the daily pool, and stakes it', async () => {
  const { world, openPhone } = await setStage();
  const chain = connectToChain({ worldUrl: world.url, chainId: VORN_CHAIN_ID });
  const { run } = controlWorld(world.url);
  // The redemption, the withdrawal and the staking are transactions on this chain and need its
  // coin for fees.
  await chain.setBalance({ address: ME, value: parseEther('1') });
  const readVorn = async () =>
    await chain.readContract({ address: vorn.address, abi: erc20Abi, functionName: 'balanceOf', args: [ME] });
  // Only a wallet that was invited can invite others.
  await run('vorn', 'recordPurchase', { wallet: ME, inviter: VORN_ROOT_WALLET, usdt: '1000' });
  await run('vorn', 'recordPurchase', { wallet: FRIEND, inviter: ME, usdt: '2000' });
  // Comes after both purchases, so that the day's earnings cover them.
  await run('vorn', 'settleDay', {});

  const page = await openPhone({ wallet });
  page.setDefaultTimeout(PATIENT.timeout);
  const [ecosystem, sections, earned, confirm] = [
    ecosystemScreen(page),
    earningSections(page),
    yieldScreen(page),
    confirmScreen(page),
  ];
  await earned.open();
  // Two dollars from the own position, 0.4 for the friend and 0.2 for the community, at half a dollar a VORN.
  await expect.poll(() => earned.total.innerText(), PATIENT).toMatch(/^5\.2\s*VORN$/);
  // Counts the friend's 2,000 and not the wallet's own 1,000.
  expect(await earned.community.innerText()).toContain('2,000 USDT');
  await earned.category('referral').click();
  // The friend's 0.4 dollars at half a dollar a VORN give 0.8, in a single entry.
  await expect.poll(() => earned.entries.allInnerTexts(), PATIENT).toEqual([expect.stringContaining('+0.8 VORN')]);
  await page.goBack();

  await ecosystem.open();
  await ecosystem.closeNews();
  await sections.pool.click();
  // Typed with a decimal comma. Two and a half dollars at half a dollar each make the 5 VORN named
  // on the button below.
  await sections.poolAmount.fill('2,5');
  await expect.poll(() => sections.poolFee.innerText(), PATIENT).toContain('0.0001 ETH');
  await page.getByRole('button', { name: 'Redeem for 5 VORN' }).click();
  await confirm.waitFor();
  await confirm.confirm();
  // Redeeming and withdrawing are separate transactions with a confirmation each, and the balance
  // is checked after the second.
  await sections.withdraw.click();
  await confirm.waitFor();
  await confirm.confirm();
  await expect.poll(readVorn, PATIENT).toBe(parseUnits('5', 18));

  await sections.staking.click();
  await sections.stakeButton.click();
  await sections.stakeAmount.fill('4');
  await sections.submitStake.click();
  // The stake takes two confirmations in a row. The loop values just name them, and waiting for
  // the sheet each time keeps the second press from coming too early.
  for (const _transaction of ['approval', 'stake']) {
    await confirm.waitFor();
    await confirm.confirm();
  }
  await expect.poll(() => sections.staked.innerText(), PATIENT).toMatch(/^4\s*VORN$/);
  // Of the 5 withdrawn, 4 are staked and 1 is left in the wallet.
  expect(await readVorn()).toBe(parseUnits('1', 18));
});
