/*
 * Takes a VORN position through its whole life: bought with two tokens, partly released, topped up
 * with claimed points and partly redeemed for USDT. The app is reloaded between the two payments,
 * so the purchase has to resume where it stopped. Each stage changes the balances the next one
 * builds on, and these are read from the chain rather than from the app.
 */
import { connectToChain, controlWorld, testWallets, VORN_CHAIN_ID, vornPlaces, vornTokens } from 'local-world';
import { erc20Abi, type Hex, parseEther, parseUnits } from 'viem';
import { expect, it } from 'vitest';
import { VornRegistrationSelectorsIDs } from '~/components/UI/VornRegistration/testIds';
import { confirmScreen } from '../drivers/confirm';
import { ecosystemScreen } from '../drivers/ecosystem';
import { loginScreen } from '../drivers/login';
import { setStage } from '../support/openApp';

const wallet = testWallets.funded;
const [ME] = wallet.addresses;
const { vorn, usdt, wld, zelk } = vornTokens;
const PATIENT = { timeout: 30_000 };

it('buys VORN in two payments, through a restart, takes some out, claims points and redeems', async () => {
  const { world, openPhone } = await setStage();
  const chain = connectToChain({ worldUrl: world.url, chainId: VORN_CHAIN_ID });
  await chain.setBalance({ address: ME, value: parseEther('1') });
  // These are the starting amounts from which the balances after the purchase are worked out.
  for (const [token, amount] of [
    [wld, '1000'],
    [zelk, '100000'],
  ] as const) {
    await chain.mint({ token: token.address, to: ME, amount: parseUnits(amount, token.decimals) });
  }
  // Converts raw units to a plain number for easy comparison. A JavaScript number keeps about 15
  // digits, which is enough for the amounts used here.
  const balanceOf = async ({ address, decimals }: { address: Hex; decimals: number }, owner: Hex = ME) =>
    Number(await chain.readContract({ address, abi: erc20Abi, functionName: 'balanceOf', args: [owner] })) /
    10 ** decimals;
  // The collecting address may already hold WLD, so its balance is noted now and the increase is
  // compared later.
  const collected = await balanceOf(wld, vornPlaces.collector);

  const page = await openPhone({ wallet, isLocked: true });
  page.setDefaultTimeout(PATIENT.timeout);
  const [ecosystem, confirm] = [ecosystemScreen(page), confirmScreen(page)];
  await loginScreen(page).unlock(wallet.password);
  await ecosystem.open();
  await page.getByTestId(VornRegistrationSelectorsIDs.WITHOUT_INVITER_BUTTON).click();
  await ecosystem.closeNews();
  await ecosystem.orderAmount.fill('500');
  await ecosystem.orderButton.click();
  await page.getByRole('button', { name: 'Buy in two payments' }).click();
  await confirm.waitFor();
  expect(await confirm.readAmount()).toBe('140 WLD');
  await confirm.confirm();
  // The second sheet follows the first without another press. It is left unconfirmed, so the
  // reload happens with one payment made and the other open.
  await confirm.waitFor();
  expect(await confirm.readAmount()).toBe('3,750 ZELK');

  await page.reload();
  await loginScreen(page).unlock(wallet.password);
  await ecosystem.open();
  // Only the ZELK part is offered again, as the WLD part was paid before the reload.
  await page.getByRole('button', { name: 'Pay 3,750 ZELK' }).click();
  await confirm.waitFor();
  await confirm.confirm();
  await expect.poll(() => ecosystem.next.innerText(), PATIENT).toContain('Your position is open');
  // The order of 500 yields 1,000 VORN, which makes half a dollar each.
  await expect.poll(() => ecosystem.held.innerText(), PATIENT).toContain('1,000');
  // One payment of 140 leaves 860 of the 1,000 WLD. A second charge after the restart would leave
  // 720.
  expect(await balanceOf(wld)).toBe(860);
  expect((await balanceOf(wld, vornPlaces.collector)) - collected).toBe(140);
  // 100,000 less 3,750 is 96,250.
  expect(await balanceOf(zelk)).toBe(96_250);

  await ecosystem.positions.click();
  await ecosystem.position.click();
  await ecosystem.releaseAmount.fill('200,5');
  await ecosystem.releaseButton.click();
  // The comma entry is taken as 200.5. No confirmation sheet is handled for this release, nor for
  // the claim below.
  await expect.poll(() => balanceOf(vorn), PATIENT).toBe(200.5);
  await ecosystem.positions.click();

  // The points are credited while the app is running, so the poll below waits until the screen
  // picks them up.
  await controlWorld(world.url).run('vorn', 'creditPoints', { wallet: ME, points: '40' });
  await page.getByRole('button', { name: 'Buy more' }).click();
  await expect.poll(() => ecosystem.points.innerText(), PATIENT).toContain('40 to claim');
  await ecosystem.points.click();
  await ecosystem.claimAmount.fill('30');
  await ecosystem.claimButton.click();
  await page.getByRole('button', { name: 'Claim 3 VORN' }).click();
  // Ten points make one VORN, so 30 of the 40 points add 3 to the 200.5 already released.
  await expect.poll(() => balanceOf(vorn), PATIENT).toBe(203.5);
  await ecosystem.points.click();

  await ecosystem.redeem.click();
  await ecosystem.redemptionAmount.fill('100');
  await ecosystem.redemptionButton.click();
  await page.getByRole('button', { name: 'Redeem 100 VORN' }).click();
  await confirm.waitFor();
  await confirm.confirm();
  await expect.poll(() => ecosystem.redemptionNext.innerText(), PATIENT).toContain('49.5 USDT has arrived');
  // 100 of the 203.5 VORN are gone and 49.5 USDT have come in, where the purchase rate would have
  // given 50.
  expect([await balanceOf(vorn), await balanceOf(usdt)]).toEqual([103.5, 49.5]);
});
