/*
 * Sends payment links into the app in three ways: at its start, while it runs, and as text pasted
 * into the scanner. Each one leads to a sheet that asks first, and following it fills in the
 * amount screen. The recipient's balance on the chain shows when money has really moved.
 */
import { connectToChain, testWallets, tokens } from 'local-world';
import { erc20Abi, getAddress } from 'viem';
import { expect, it } from 'vitest';
import { confirmScreen } from '../drivers/confirm';
import { homeScreen } from '../drivers/home';
import { linkSheet } from '../drivers/links';
import { loginScreen } from '../drivers/login';
import { scannerScreen } from '../drivers/scanner';
import { sendAmountScreen } from '../drivers/send';
import { setStage } from '../support/openApp';
import { openLink } from '../support/phone';

const wallet = testWallets.funded;
const MAYA = getAddress(`0x${'7c4e'.repeat(10)}`);
/**
 * The amount is in the token's smallest units: 1.5e6 with six decimals is 1.5 LUSD.
 */
const PAYMENT = `ethereum:${tokens.dollar.address}@1/transfer?address=${MAYA}&uint256=1.5e6`;
const PATIENT = { timeout: 30_000 };

it('follows a payment link from the locked wallet to the chain, once', async () => {
  const { world, openPhone } = await setStage();
  const chain = connectToChain({ worldUrl: world.url, chainId: 1 });
  const readHers = () =>
    chain.readContract({ address: tokens.dollar.address, abi: erc20Abi, functionName: 'balanceOf', args: [MAYA] });
  const page = await openPhone({ wallet, isLocked: true });
  page.setDefaultTimeout(PATIENT.timeout);
  const [login, sheet, confirm] = [loginScreen(page), linkSheet(page), confirmScreen(page)];

  // The link starts the app.
  await page.goto(`${page.url()}?link=${encodeURIComponent(PAYMENT)}`);
  await login.waitFor();
  // The same link arrives a second time while the wallet is locked. Nothing may show before the
  // unlock, and afterwards one sheet has to answer for both.
  await openLink(page, PAYMENT);
  expect(await sheet.container.count()).toBe(0);
  await login.unlock(wallet.password);
  expect(await sheet.read()).toContain('a payment, for you to check first');
  await sheet.follow();
  await expect.poll(sendAmountScreen(page).readAmount, PATIENT).toBe('1.5 LUSD');
  // A second sheet here would mean that the repeated link was kept as another request.
  expect(await sheet.container.count()).toBe(0);
  await sendAmountScreen(page).proceed();
  await expect.poll(confirm.readAmount, PATIENT).toBe('1.5 LUSD');
  expect(await confirm.readRecipient()).toContain(MAYA.slice(0, 6));
  // Nothing may reach the chain before the confirmation.
  expect(await readHers()).toBe(0n);
  await confirm.confirm();
  await expect.poll(readHers, PATIENT).toBe(1_500_000n);

  // While the app runs, a refused link leaves everything as it was.
  await homeScreen(page).open();
  await openLink(page, PAYMENT);
  await sheet.leave();
  await sheet.container.waitFor({ state: 'detached' });
  await homeScreen(page).openScanner();
  // The value is in wei, and 2.5e17 of 1e18 is 0.25 ETH.
  await scannerScreen(page).paste(`ethereum:${MAYA}?value=2.5e17`);
  await sheet.follow();
  await expect.poll(sendAmountScreen(page).readAmount, PATIENT).toBe('0.25 ETH');
  // Had the refused link been carried out, this would be 3_000_000n.
  expect(await readHers()).toBe(1_500_000n);
});
