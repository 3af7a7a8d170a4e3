/*
 * Checks how pending payments are sped up and cancelled, in the current activity list and in the
 * older one. openWithPending signs the payments outside the app, publishes them on a local chain
 * that mines on demand, and opens the wallet with them already in its stored state. Each flow then
 * acts in the wallet, and those that mine a block also compare the shop's balance on the chain
 * with what the wallet shows.
 */
import type { TransactionMeta } from '@nembra/transaction-controller';
import { connectToChain, controlWorld, testWallets, tokens } from 'local-world';
import { encodeFunctionData, erc20Abi, type Hex, parseEther, parseGwei, toHex } from 'viem';
import { mnemonicToAccount } from 'viem/accounts';
import { expect, it } from 'vitest';
import {
  CancelSpeedupSelectorsIDs,
  TransactionDetailsModalSelectorsIDs,
  UnifiedTransactionsViewSelectorsIDs,
} from '~/components/UI/Activity/testIds';
import { strings } from '~/locales/i18n';
import { activityDetailsScreen, activityScreen, cancelSpeedupSheet, notificationCard } from '../drivers/activity';
import { setStage } from '../support/openApp';

const wallet = testWallets.funded;
const me = mnemonicToAccount(wallet.recoveryPhrase);
const friend = mnemonicToAccount(testWallets.manyAccounts.recoveryPhrase);
/**
 * The flows compare this address's whole balance with the payments that arrived, so nothing else
 * may send to it.
 */
const SHOP = `0x${'77'.repeat(20)}` as const;

type Payment = { to?: Hex; value?: bigint; data?: Hex; gas?: bigint; isLegacy?: boolean };

/** A wallet that has published these payments, none of which is in a block yet. Blocks come when the flow mines one. */
async function openWithPending(payments: Payment[], { flags = 'normal' } = {}) {
  const { world, openPhone } = await setStage();
  const control = controlWorld(world.url);
  // Set before the phone opens, so that the app starts with these flags.
  await control.setScenario('flags', flags);
  const chain = connectToChain({ worldUrl: world.url, chainId: 1 });
  // Has to come before the first payment. With automatic blocks a payment would be mined at once,
  // and there would be nothing left to speed up or cancel.
  await control.setBlocks({ chainId: 1, blocks: 'manual' });
  await chain.sendTransaction({ account: friend, to: me.address, value: parseEther('1.5') });
  // Puts the friend's payment in a block now, so that it counts as received while the wallet's own
  // payments stay pending.
  await chain.mine({ blocks: 1 });

  const transactions: TransactionMeta[] = [];
  // The position in the list is the nonce, so the wallet must not have sent anything before, and a
  // later payment cannot be mined ahead of an earlier one. The default of 21,000 gas is exactly
  // what a plain payment of ether uses.
  for (const [nonce, { to = SHOP, value = 0n, data, gas = 21_000n, isLegacy }] of payments.entries()) {
    const price = parseGwei('30');
    // A legacy payment has a single gas price. The others have a limit of 30 gwei, of which at
    // most 1 goes to the block's producer.
    const fees = isLegacy ? { gasPrice: price } : { maxFeePerGas: price, maxPriorityFeePerGas: parseGwei('1') };
    const rawTx = await me.signTransaction({ chainId: 1, nonce, to, value, data, gas, ...fees });
    // The stored record holds its numbers as hex: 30 gwei becomes 0x6fc23ac00.
    const hexFees = Object.fromEntries(Object.entries(fees).map(([name, wei]) => [name, toHex(wei)]));
    const numbers = { value: toHex(value), gas: toHex(gas), nonce: toHex(nonce), ...hexFees };
    // Imitates the record of a payment the wallet has submitted. The hash is the chain's answer to
    // publishing it, and the signed bytes are kept so that a flow can publish the same payment
    // again.
    transactions.push({
      id: `payment-${nonce}`,
      chainId: '0x1',
      networkClientId: 'mainnet',
      type: data ? 'tokenMethodTransfer' : 'simpleSend',
      status: 'submitted',
      time: Date.now(),
      submittedTime: Date.now(),
      hash: await chain.sendRawTransaction({ serializedTransaction: rawTx }),
      rawTx,
      txParams: { from: me.address, to, data, type: isLegacy ? '0x0' : '0x2', ...numbers },
    });
  }
  // The records are handed over as a stored file when the phone is opened, so the wallet finds the
  // payments instead of sending them.
  const page = await openPhone({
    wallet,
    files: { 'persist-TransactionController': JSON.stringify({ transactions }) },
  });
  // The wallet polls for new blocks only every 20 seconds.
  page.setDefaultTimeout(45_000);
  const activity = activityScreen(page);
  await activity.open();
  const [details, sheet, card] = [activityDetailsScreen(page), cancelSpeedupSheet(page), notificationCard(page)];
  return { page, chain, transactions, activity, details, sheet, card };
}

it('speeds one payment up, cancels another, and lists them with what was sent, received and failed', async () => {
  // The token has six decimals, so this is the 250 LUSD looked for below. Its 23,000 gas is enough
  // for the transfer to be accepted into a block but not to run, so it fails there.
  const transfer = encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [SHOP, 250_000_000n] });
  const { chain, transactions, activity, details, sheet, card } = await openWithPending([
    { value: parseEther('0.25') },
    { value: parseEther('0.5'), isLegacy: true },
    { value: parseEther('0.125') },
    { to: tokens.dollar.address, data: transfer, gas: 23_000n },
  ]);
  await activity.row('Received', '+1.5 ETH', 'from 0xf39F').waitFor();

  // Opening the sheet does not change the fee.
  await activity.speedUp('Sending', '-0.25 ETH');
  const fee = await sheet.readNewFee();
  await sheet.close();
  await activity.speedUp('Sending', '-0.25 ETH');
  expect(await sheet.readNewFee()).toBe(fee);
  await sheet.confirm();
  await card.waitFor('Speeding up your transaction');

  await activity.row('Sending', '-0.5 ETH').click();
  // The first payment is still pending, and this one has the next nonce.
  await details.waitFor('It waits for an earlier transaction');
  await details.cancel();
  await sheet.confirm();
  await details.waitFor('Your cancel is on its way');
  // One block takes all four nonces: the faster first payment, the cancel in place of the second,
  // the third payment and the failing transfer.
  await chain.mine({ blocks: 1 });
  await details.waitFor('Stopped in time');
  await details.back();

  await activity.row('Sent', '-0.25 ETH').waitFor();
  await activity.row('Sent', '-0.125 ETH').waitFor();
  await activity.row('Cancelled', '0.5 ETH').waitFor();
  // 0.25 + 0.125 = 0.375. The cancelled 0.5 never arrived, and the first payment was paid once,
  // not twice.
  expect(await chain.getBalance({ address: SHOP })).toBe(parseEther('0.375'));
  // The faster payment has a hash of its own and took the nonce, so the first hash never gets a
  // receipt, and viem throws when there is none.
  await expect(chain.getTransactionReceipt({ hash: transactions[0]!.hash! })).rejects.toThrow();

  await activity.row('Not sent', '250 LUSD').click();
  await details.waitFor('The fee limit was too low');
  await details.back();

  await activity.filterByType('sent');
  // The wallet's own four payments remain, the cancelled and the failed one included. The received
  // one is filtered out.
  await expect.poll(() => activity.rows.count()).toBe(4);
  await activity.search('lusd');
  await expect.poll(() => activity.rows.count()).toBe(1);
  // 8453 is Base, where this wallet has no payments, so the list becomes empty. The button there
  // has to clear the type filter as well, or the received payment would stay hidden.
  await activity.filterByNetwork('eip155:8453');
  await activity.emptyState.getByRole('button').click();
  await activity.row('Received', '+1.5 ETH').waitFor();
});

it('shows a payment as sent when its cancel came too late', async () => {
  const { page, chain, transactions, activity, details, sheet, card } = await openWithPending([
    { value: parseEther('2') },
  ]);

  await activity.cancel('Sending');
  await sheet.readNewFee();
  // Refuses only the publishing of a transaction. Other calls still reach the chain, so the wallet
  // can go on reading it. The answer repeats the request's id, by which JSON-RPC matches the two.
  await page.route('**/chains/**', (route) => {
    const { id, method } = route.request().postDataJSON();
    const error = { code: -32000, message: 'replacement transaction underpriced' };
    return method === 'eth_sendRawTransaction'
      ? route.fulfill({ json: { jsonrpc: '2.0', id, error } })
      : route.continue();
  });
  await sheet.submit();
  expect(await sheet.readProblem()).toContain('Try again');
  // Waits for handlers that are still running and removes the route, so that the second attempt
  // reaches the chain.
  await page.unrouteAll({ behavior: 'wait' });
  await sheet.confirm();
  await activity.row('Cancelling').waitFor();

  // The block comes from a node that never received the cancel.
  await chain.request({ method: 'anvil_dropAllTransactions' } as never);
  // The payment and its cancel share nonce 0. With the pool emptied, the same signed bytes are
  // accepted again, and once they are mined the cancel can no longer be.
  await chain.sendRawTransaction({ serializedTransaction: transactions[0]!.rawTx! });
  await chain.mine({ blocks: 1 });

  await card.waitFor('The cancel came too late');
  await card.view();
  await details.waitFor('The network had already taken this transaction');
  await details.back();
  await activity.row('Sent', '-2 ETH').waitFor();
  // count does not wait, so it is read only after the row above shows the final state.
  expect(await activity.row('Cancel').count()).toBe(0);
  expect(await chain.getBalance({ address: SHOP })).toBe(parseEther('2'));
});

it('offers the cancel where a payment of everything leaves nothing for a higher fee', async () => {
  // The wallet holds 101.5 ETH, 1.5 of it from the friend. The fee of 21,000 × 30 gwei is 0.00063
  // ETH, so payment and fee together use up everything. A higher fee cannot be paid on top, while
  // a cancel gives up the payment and so frees the money for it.
  const { activity, sheet } = await openWithPending([{ value: parseEther('101.5') - 21_000n * parseGwei('30') }]);
  await activity.speedUp('Sending');
  // On a busy machine the balance may not have been read yet.
  await expect.poll(sheet.readProblem, { timeout: 30_000 }).toContain('You can cancel it and send it again');
  await sheet.close();
  await activity.cancel('Sending');
  await sheet.confirm();
  await activity.row('Cancelling').waitFor();
});

it('speeds up and cancels from the older list and its sheet too', async () => {
  const { page, chain, activity, sheet } = await openWithPending(
    [{ value: parseEther('0.25') }, { value: parseEther('0.5') }],
    { flags: 'older-activity' },
  );
  // This list shows a payment in a modal with its own test id, so a locator takes the place of the
  // details driver.
  const details = page.getByTestId(TransactionDetailsModalSelectorsIDs.BODY);
  // Looks inside the older list's own container, so the flow cannot go on with the newer list by
  // mistake.
  await page.getByTestId(UnifiedTransactionsViewSelectorsIDs.CONTAINER).getByText('#1 -').waitFor();
  await activity.row('Received', '+1.5 ETH').waitFor();
  await activity.speedUp('Sending', '-0.25 ETH');
  await sheet.confirm();

  await activity.row('Sending', '-0.5 ETH').click();
  await details.getByTestId(CancelSpeedupSelectorsIDs.CANCEL_BUTTON).waitFor();
  await details.getByTestId(CancelSpeedupSelectorsIDs.CANCEL_BUTTON).click();
  await sheet.confirm();
  await details.filter({ hasText: 'Your cancel is on its way' }).waitFor();
  // Mines the faster payment and the cancel together, as their nonces 0 and 1 follow each other.
  await chain.mine({ blocks: 1 });
  await details.filter({ hasText: 'Stopped in time' }).waitFor();
  await details
    .getByRole('button', { name: strings('controls.close') })
    .last()
    .click();
  await activity.row('Sent', '-0.25 ETH').waitFor();
  await activity.row('Cancelled', '0.5 ETH').waitFor();
  // Only the first payment arrived; the cancel took the nonce of the 0.5.
  expect(await chain.getBalance({ address: SHOP })).toBe(parseEther('0.25'));
});
