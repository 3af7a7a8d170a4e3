/*
 * Drives the send and receive screens of the wallet in a browser, and checks the outcome on a
 * local chain instead of trusting the screens. The payment flows share one opening step, which
 * returns the page, a chain client and the screen drivers. A flow fills in a payment, reads the
 * confirmation, and then compares balances, fees and nonces in exact integers. Within a flow the
 * steps build on each other: balances, the saved contact and the transaction count carry over, so
 * moving or removing one payment changes the figures expected later. Network trouble comes from
 * scenarios of the local world or from intercepted requests.
 */
import { connectToChain, controlWorld, testWallets, tokens } from 'local-world';
import type { Page, Route } from 'playwright-core';
import { erc20Abi, getAddress, type Hex, parseEther, parseGwei } from 'viem';
import { expect, it } from 'vitest';
import { BaseNotificationTestIds } from '~/components/UI/Notification/testIds';
import { activityDetailsScreen, activityScreen, cancelSpeedupSheet, notificationCard } from '../drivers/activity';
import { confirmScreen } from '../drivers/confirm';
import { contactForm } from '../drivers/contacts';
import { homeScreen } from '../drivers/home';
import { loginScreen } from '../drivers/login';
import { receiveScreen } from '../drivers/receive';
import { scannerScreen } from '../drivers/scanner';
import { sendAlertSheet, sendAmountScreen, sendAssetScreen, sendRecipientScreen } from '../drivers/send';
import { setStage } from '../support/openApp';
import { beginPayment, preparePayment } from '../support/pay';

const wallet = testWallets.funded;
const [ME] = wallet.addresses;
/**
 * Forty hex digits, put into checksum case by getAddress. The mixed case matters: a test below
 * breaks the checksum by changing the case of one letter.
 */
const MAYA = getAddress(`0x${'7c4e'.repeat(10)}`);
const BURN = '0x000000000000000000000000000000000000dEaD';
/**
 * Passed to polls, and its timeout is also the page's default, so reads from the chain and waits
 * on the screen have the same limit.
 */
const PATIENT = { timeout: 30_000 };

/**
 * Opens the phone locked, so that beforeUnlock can install request handlers before the password is
 * entered. A handler added after the unlock could miss the first blocks that the wallet reads.
 */
async function openWallet(beforeUnlock?: (page: Page) => Promise<unknown>, locale?: string) {
  const { world, openPhone } = await setStage();
  const chain = connectToChain({ worldUrl: world.url, chainId: 1 });
  const page = await openPhone({ wallet, locale, isLocked: true });
  page.setDefaultTimeout(PATIENT.timeout);
  await beforeUnlock?.(page);
  await loginScreen(page).unlock(wallet.password);
  const confirm = confirmScreen(page);
  // 'latest' counts mined transactions only, while 'pending' adds those that wait in the node.
  // Comparing with 'pending' shows whether anything reached the node at all.
  const countSent = (blockTag: 'latest' | 'pending' = 'latest') => chain.getTransactionCount({ address: ME, blockTag });

  /** Confirms, and returns the transaction from the chain. */
  async function pay() {
    // Both are read before confirming. The nonce identifies the coming transaction, and the block
    // number is where the search starts, which also covers a chain that mines the payment at once.
    const [nonce, first] = [await countSent(), await chain.getBlockNumber()];
    await confirm.confirm();
    // Mining before the node has the transaction would give a block without it, so the pending
    // count must first rise, by exactly one.
    await expect.poll(() => countSent('pending'), PATIENT).toBe(nonce + 1);
    await chain.mine({ blocks: 1 });
    // Walks up from the block noted before the payment until one holds a transaction with this
    // sender and nonce. The loop has no bound of its own: it ends with the return, or when
    // getBlock throws for a block past the head.
    for (let blockNumber = first; ; blockNumber++) {
      const { transactions } = await chain.getBlock({ blockNumber, includeTransactions: true });
      const sent = transactions.find((one) => getAddress(one.from) === ME && one.nonce === nonce);
      if (sent) return { sent, receipt: await chain.getTransactionReceipt({ hash: sent.hash }) };
    }
  }

  return {
    world,
    page,
    chain,
    confirm,
    pay,
    countSent,
    // Balances come back as bigint in the smallest unit, so comparisons are exact to the last wei.
    coinsOf: (address: Hex) => chain.getBalance({ address }),
    tokensOf: (owner: Hex, { address }: { address: Hex }) =>
      chain.readContract({ address, abi: erc20Abi, functionName: 'balanceOf', args: [owner] }),
    home: homeScreen(page),
    amount: sendAmountScreen(page),
    recipient: sendRecipientScreen(page),
  };
}

// One wallet makes all the payments in turn, and the last two empty it of LUSD and then of ETH. A
// new payment therefore belongs before those, and changes the amounts that they expect.
it('pays what the screens said: the coin, tokens of 6 and 0 decimals, a sum of money, and everything', async () => {
  const { page, confirm, pay, coinsOf, tokensOf, home, amount, recipient } = await openWallet();

  // Ether, with a fee that the user sets.
  await preparePayment(page, { symbol: 'ETH', amount: '0.250000000000000001', to: MAYA.toLowerCase() });
  await expect.poll(confirm.readAmount, PATIENT).toBe('0.250000000000000001 ETH');
  await confirm.setFee({ maxFeePerGas: '42', maxPriorityFeePerGas: '3' });
  // Read just before paying, because the check below accounts for every wei that leaves the
  // account.
  const before = await coinsOf(ME);
  const { sent, receipt } = await pay();
  expect(sent).toMatchObject({ maxFeePerGas: parseGwei('42'), maxPriorityFeePerGas: parseGwei('3') });
  // The final 1 wei is the point: 0.250000000000000001 has more digits than a floating-point
  // number holds, so a conversion to one on the way would lose it.
  expect(await coinsOf(MAYA)).toBe(250_000_000_000_000_001n);
  // The account loses the value and the gas really used at the price really paid, which can be
  // below the maximum of 42 gwei.
  expect(await coinsOf(ME)).toBe(before - sent.value - receipt.gasUsed * receipt.effectiveGasPrice);

  // The recipient is new, so the app offers to save a contact.
  const details = activityDetailsScreen(page);
  await activityScreen(page).row('0.25').click();
  await details.saveContact();
  await contactForm(page).save({ name: 'Maya' });
  await details.waitFor('Maya');
  await details.back();

  // The keypad takes no seventh decimal.
  await beginPayment(page, { symbol: 'LUSD', amount: '12.3456789' });
  await recipient.choose('Maya');
  await expect.poll(confirm.readAmount, PATIENT).toBe('12.345678 LUSD');
  expect(await confirm.readRecipient()).toContain('Maya');
  await pay();
  // With 6 decimals, 12.345678 LUSD are 12,345,678 units.
  expect(await tokensOf(MAYA, tokens.dollar)).toBe(12_345_678n);

  // After a scan the app does not ask for the address again, and warns if the link names another network.
  await home.open();
  await home.openScanner();
  await scannerScreen(page).paste(`ethereum:${MAYA}@8453`);
  await page.getByText('Their payment link names Base').waitFor();
  await sendAssetScreen(page).choose('LTICKET');
  await amount.screen.getByText('To Maya').waitFor();
  await amount.type('2501');
  await amount.button.getByText('Not enough LTICKET').waitFor();
  expect(await amount.button.isDisabled()).toBe(true);
  // Each '<' deletes one character: four of them clear 2501, and the 7 is what remains.
  await amount.type('<<<<7');
  await amount.proceed();
  expect(await sendAlertSheet(page).read()).toContain('names Base, and you are sending on Ethereum');
  await sendAlertSheet(page).acknowledge();
  await expect.poll(confirm.readAmount, PATIENT).toBe('7 LTICKET');
  await pay();
  // LTICKET has no decimals, so 7 tokens are 7 units on the chain.
  expect(await tokensOf(MAYA, tokens.ticket)).toBe(7n);

  // Ten dollars at 1.84 are 5.434782608…: cut, not rounded.
  await home.open();
  await home.press('SEND_BUTTON');
  await sendAssetScreen(page).choose('LCOIN');
  await amount.switchUnit();
  await amount.type('10');
  // At eight decimals rounding would give 5.43478261, while cutting gives 5.43478260, shown
  // without its last zero.
  expect([await amount.readAmount(), await amount.readOtherUnit()]).toEqual(['10 USD', '5.4347826 LCOIN']);
  await amount.proceed();
  await recipient.scan();
  await scannerScreen(page).paste(`ethereum:${MAYA}@1`);
  await recipient.review();
  await expect.poll(confirm.readAmount, PATIENT).toBe('5.4347826 LCOIN');
  await pay();
  // The chain must receive the figure that was shown, not the longer quotient behind it.
  expect(await tokensOf(MAYA, tokens.coin)).toBe(parseEther('5.4347826'));

  await preparePayment(page, { symbol: 'LUSD', amount: 'everything', to: MAYA });
  await expect.poll(confirm.readAmount, PATIENT).toBe('2,487.654322 LUSD');
  await pay();
  // 2,487.654322 is what 2,500 leaves after the 12.345678 paid earlier. Maya now has both parts,
  // 2,500,000,000 units, and the sender has none.
  expect([await tokensOf(ME, tokens.dollar), await tokensOf(MAYA, tokens.dollar)]).toEqual([0n, 2_500_000_000n]);

  // When the fee changes, the amount for "everything" changes too, exact to the wei.
  const [all, hers] = [await coinsOf(ME), await coinsOf(MAYA)];
  await preparePayment(page, { symbol: 'ETH', amount: 'everything', to: MAYA });
  // With the priority fee equal to the maximum, the price paid is 15 gwei whatever the base fee
  // is. The cost is then known in advance: 21,000 gas at 15 gwei are 0.000315 ETH.
  await confirm.setFee({ maxFeePerGas: '15', maxPriorityFeePerGas: '15', gas: '21000' });
  const rest = all - 21_000n * parseGwei('15');
  // Polled, because the amount is worked out again after the fee has changed. It is parsed back to
  // wei to compare every digit.
  await expect.poll(async () => parseEther((await confirm.readAmount()).replace(' ETH', '')), PATIENT).toBe(rest);
  await pay();
  expect([await coinsOf(ME), await coinsOf(MAYA)]).toEqual([0n, hers + rest]);
});

// Runs one payment of 1.5 ETH through a chain of obstacles. The pending count stays at 0 until the
// connection is restored, so a payment that slips through earlier makes a later check fail.
it('stops at bad recipients, a refusal, a dead network and an empty account, and sends nothing by itself', async () => {
  const { world, page, chain, confirm, countSent, coinsOf, home, amount, recipient } = await openWallet();
  const alert = sendAlertSheet(page);
  const contract = await chain.deploy('Collectible', ['Art', 'ART']);
  await beginPayment(page, { symbol: 'ETH', amount: '1.5' });

  // In order: one letter in the wrong case, which breaks the checksum; a 41st digit; a Cyrillic
  // letter in place of the Latin e; a zero-width space in the middle; and a Cyrillic letter inside
  // a name. Each must give its own complaint and keep the button disabled.
  for (const [text, complaint] of [
    [MAYA.replace(/[A-F]/, (letter) => letter.toLowerCase()), 'typing mistake'],
    [`${MAYA}0`, 'typing mistake'],
    [MAYA.toLowerCase().replace('e', '\u0435'), "'\u0435' looks like 'e'"],
    [`${MAYA.slice(0, 20)}\u200b${MAYA.slice(20)}`, 'invisible character'],
    ['m\u0430ya.eth', "'\u0430' looks like 'a'"],
  ] as const) {
    await recipient.type(text);
    expect(await recipient.readError()).toContain(complaint);
    expect(await recipient.button.isDisabled()).toBe(true);
  }

  await recipient.type(contract);
  await recipient.review();
  expect(await alert.read()).toContain('This address is a contract');
  await alert.cancel();
  await recipient.type(tokens.dollar.address);
  await recipient.review();
  await alert.acknowledge();
  // Acknowledging the sheet on the recipient screen does not settle the matter: the confirmation
  // raises the contract alert once more.
  expect(await confirm.acknowledgeAlert()).toMatch(/contract/);
  await confirm.reject();

  await recipient.type('');
  await recipient.scan();
  // The number after @ is the chain id. The link names 100, which is Gnosis, while the payment is
  // on Ethereum.
  await scannerScreen(page).paste(`ethereum:${MAYA}@100`);
  await recipient.review();
  expect(await alert.read()).toContain('names Gnosis');
  await alert.cancel();

  await recipient.type(BURN);
  const loss = await recipient.readWarning();
  await recipient.review();
  // The warning beside the recipient must come back in the alert of the confirmation, in the same
  // words.
  expect(await confirm.acknowledgeAlert()).toContain(loss);
  await confirm.reject();

  const control = controlWorld(world.url);
  await recipient.type('');
  await recipient.scan();
  await scannerScreen(page).paste(`ethereum:${MAYA}@1`);
  // The node starts to fail only after the scan, so the review is the step that meets the failure.
  // It is set back to normal before the same recipient is reviewed again.
  await control.setChainScenario({ network: '1', scenario: 'failing' });
  await recipient.review();
  expect(await recipient.readFailure()).toContain('Nothing was sent');
  await control.setChainScenario({ network: '1', scenario: 'normal' });

  // Diverts only the requests that publish a transaction and lets all others through, so balances
  // and fees still load. Playwright runs the handler registered last first, which is how the
  // second use below takes over from this one.
  const onPublish = (meet: (route: Route) => Promise<void>) =>
    page.route('**/chains/**', (route) =>
      route.request().postData()?.includes('eth_sendRawTransaction') ? meet(route) : route.continue(),
    );

  // The node refuses the payment after the user has confirmed it.
  await recipient.review();
  const error = { code: -32000, message: 'transaction underpriced' };
  // The answer repeats the id of the request, since a JSON-RPC client matches answers to requests
  // by it.
  await onPublish((route) => route.fulfill({ json: { jsonrpc: '2.0', id: route.request().postDataJSON().id, error } }));
  await confirm.confirm();
  // The node's own words stay out of the first message and appear only when the details are
  // unfolded.
  expect(await confirm.readFailure()).not.toContain('underpriced');
  await confirm.unfoldFailure();
  expect(await confirm.readFailure()).toContain('underpriced');
  expect(await page.getByTestId(BaseNotificationTestIds.CONTAINER).count()).toBe(0);
  await confirm.closeFailure();
  expect(await countSent('pending')).toBe(0);

  // The typed amount is still there. Now the connection breaks after sending: the wallet follows the payment, and pays once.
  await recipient.review();
  await expect.poll(confirm.readAmount, PATIENT).toBe('1.5 ETH');
  await onPublish((route) => route.abort());
  await confirm.confirm();
  const activity = activityScreen(page);
  await notificationCard(page).waitFor('No answer from the network');
  await activity.row('Sending', '1.5 ETH').waitFor();
  await page.getByText("The network hasn't answered").waitFor();
  // The aborted request never reached the node, so the 1.5 ETH can only arrive if the wallet
  // publishes them again.
  expect(await countSent('pending')).toBe(0);
  // Removes both handlers, and 'wait' lets calls in progress finish, so none can still abort a
  // request of the next step.
  await page.unrouteAll({ behavior: 'wait' });
  // Mines on each poll, because the moment at which the wallet publishes again is not known. A
  // single block mined too early would leave the payment waiting.
  const isSent = async () => {
    await chain.mine({ blocks: 1 });
    return activity.row('Sent', '-1.5 ETH').first().isVisible();
  };
  await expect.poll(isSent, { timeout: 90_000, interval: 500 }).toBe(true);
  // A count of 1 excludes a double payment, and the empty burn address shows that the rejected
  // payment never went out.
  expect([await coinsOf(MAYA), await coinsOf(BURN), await countSent()]).toEqual([parseEther('1.5'), 0n, 1]);

  // LUSD could pay the fee, but no service says how much it would be.
  await control.setScenario('simulation', 'down');
  // 1,000 wei cannot cover the gas of any transfer at ordinary prices, so the account has tokens
  // but no usable ETH.
  await chain.setBalance({ address: ME, value: 1000n });
  await home.open();
  await home.press('SEND_BUTTON');
  await sendAssetScreen(page).choose('LUSD');
  await amount.type('5');
  expect(await amount.readNotice()).toContain('enough ETH left for the network fee');
  await amount.proceed();
  await recipient.type(MAYA);
  await recipient.review();
  expect(await confirm.readBlockingAlert()).toMatch(/ETH/);
  await confirm.reject();
  // Still the one payment from before, so the blocked one added nothing.
  expect(await countSent('pending')).toBe(1);
});

it('sends everything, and speeds a payment up, on a chain without a fee market', async () => {
  // The wallet recognises such a chain by blocks without a base fee.
  const hideFeeMarket = async (route: Route) => {
    // The text matches block requests both by number and by hash, and also a batch that contains
    // one. Everything else passes unchanged.
    if (!route.request().postData()?.includes('eth_getBlockBy')) return route.continue();
    const response = await route.fetch();
    // Keeps the status and headers of the real answer and cuts the field out of every block in the
    // body.
    return route.fulfill({ response, body: (await response.text()).replace(/"baseFeePerGas":"\w+",/g, '') });
  };
  const { world, page, chain, confirm, pay, countSent, coinsOf } = await openWallet((phone) =>
    phone.route('**/chains/**', hideFeeMarket),
  );
  // Without automatic blocks the first payment stays pending, which is the only state in which it
  // can be sped up.
  await controlWorld(world.url).setBlocks({ chainId: 1, blocks: 'manual' });
  const activity = activityScreen(page);
  const readWaiting = async () =>
    (await chain.getBlock({ blockTag: 'pending', includeTransactions: true })).transactions;

  await preparePayment(page, { symbol: 'ETH', amount: '1', to: MAYA });
  await confirm.confirm();
  await activity.speedUp('Sending');
  // Read while the sheet is open but not confirmed. Afterwards the replacement takes the place of
  // this transaction in the pending block.
  const [first] = await readWaiting();
  await cancelSpeedupSheet(page).confirm();
  const [second] = await readWaiting();
  expect([first?.type, second?.type]).toEqual(['legacy', 'legacy']);
  // Checks a rise of at least 10% without fractions: from 20 gwei the new price must reach 22, as
  // 22 × 10 = 20 × 11. Nodes commonly refuse a replacement with a smaller rise.
  expect(second!.gasPrice! * 10n).toBeGreaterThanOrEqual(first!.gasPrice! * 11n);
  // Keep the gas price: when it falls, the amount for "everything" does not grow, and some dust would be left.
  await chain.setNextBlockBaseFeePerGas({ baseFeePerGas: (await chain.getBlock()).baseFeePerGas! });
  await chain.mine({ blocks: 1 });
  await activity.row('Sent', '-1 ETH').waitFor();
  // One transaction and one ETH: the second replaced the first and was not paid on top of it.
  expect([await coinsOf(MAYA), await countSent()]).toEqual([parseEther('1'), 1]);

  const all = await coinsOf(ME);
  await preparePayment(page, { symbol: 'ETH', amount: 'everything', to: MAYA });
  const { sent } = await pay();
  // A legacy transaction pays its gas price in full, and a plain transfer uses its whole gas
  // limit, so limit times price is the exact fee.
  expect([sent.type, await coinsOf(MAYA)]).toEqual(['legacy', parseEther('1') + all - sent.gas * sent.gasPrice!]);
  await page.unrouteAll({ behavior: 'ignoreErrors' });
});

it('shows the code of the chosen account on the chosen network, and what it copies can be paid', async () => {
  const { openPhone } = await setStage();
  const page = await openPhone({ wallet });
  const [home, receive, recipient] = [homeScreen(page), receiveScreen(page), sendRecipientScreen(page)];

  await home.openScanner();
  await page.getByRole('tab', { name: 'Receive' }).click();
  await receive.chooseNetwork('Ethereum');
  await receive.back();

  await home.press('RECEIVE_BUTTON');
  expect(await receive.readCode()).toBe(ME);
  await receive.openNetworks();
  await receive.chooseNetwork('Base');
  await page.getByText('Only for the Base network').waitFor();
  // The address is the same on both networks. Only the notice about the network tells the user
  // where it may be paid.
  expect(await receive.readCode()).toBe(ME);
  await receive.copy();
  await receive.back();

  // 0x2105 is 8453, the chain id of Base, the network chosen when the address was copied.
  await beginPayment(page, { symbol: 'ETH', chainId: '0x2105', amount: '1' });
  await recipient.screen.getByText('Send on Base').waitFor();
  await recipient.paste();
  // The warning about one's own account also proves that the clipboard held the right address.
  expect(await recipient.readWarning()).toContain('the account that you are sending from');
});

it('pays exactly what is typed where the decimal mark is a comma', async () => {
  const { page, confirm, pay, home, amount, recipient } = await openWallet(undefined, 'de-DE');
  await home.press('SEND_BUTTON');
  await sendAssetScreen(page).choose('ETH');
  // With three decimals, an English reading of the comma would multiply each of these figures by a thousand.
  await amount.type('1.125');
  expect(await amount.readAmount()).toBe('1,125 ETH');
  await amount.proceed();
  await recipient.type(MAYA);
  await recipient.review();
  await expect.poll(confirm.readAmount, PATIENT).toBe('1,125 ETH');
  // Here the comma is typed into the fee fields: 42,500 must mean 42.5 gwei, not 42,500.
  await confirm.setFee({ maxFeePerGas: '42,500', maxPriorityFeePerGas: '1,125' });
  expect((await pay()).sent).toMatchObject({
    value: parseEther('1.125'),
    maxFeePerGas: parseGwei('42.5'),
    maxPriorityFeePerGas: parseGwei('1.125'),
  });
});
