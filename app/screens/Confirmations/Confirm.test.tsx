import { wait } from '@nembra/controller-host';
import { dismissToast } from '@nembra/design-system';
import {
  ApprovalType,
  buildEvmCaip19AssetId,
  type Hex,
  providerErrors,
  renderShortAddress,
  ZERO_ADDRESS,
} from '@nembra/primitives';
import { NoLongerDueError } from '@nembra/transaction-controller';
import {
  BATCH_EXECUTOR,
  collections,
  scannedAddresses,
  scannedSites,
  screenedAddresses,
  tokens,
} from 'local-world/addresses';
import { controlWorld } from 'local-world/control';
import {
  concat,
  encodeFunctionData,
  erc20Abi,
  maxUint256,
  parseAbi,
  parseEther,
  parseGwei,
  stringToHex,
  toHex,
  verifyMessage,
} from 'viem';
import { generatePrivateKey, privateKeyToAddress } from 'viem/accounts';
import { afterEach, expect, it, onTestFinished, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { showTransactionNotification } from '~/actions/notification';
import { BaseNotificationTestIds } from '~/components/UI/Notification/testIds';
import { stakingVaults } from '~/constants/earn';
import { Engine } from '~/core/Engine';
import { NotificationManager } from '~/core/NotificationManager';
import { startScreening, validateRequest } from '~/core/SecurityAlerts';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { expectRoute } from '~/test/currentRoute';
import { openPayingWallet } from '~/test/openPayingWallet';
import { worldUrl } from '~/test/worldUrl';
import { AppLogger } from '~/util/logger';
import { addTransactionBatch } from '~/util/transaction-controller';
import { requestConfirmation } from './index';
import {
  AlertModalSelectorsIDs as AlertIDs,
  ApproveComponentIDs as CapIDs,
  GasFeeModalSelectorsIDs as FeeIDs,
  ConfirmationSelectorsIDs as IDs,
  ConfirmationInfoComponentIDs as Infos,
  ConfirmationRowComponentIDs as Rows,
  ScamQuestionnaireSelectorsIDs as ScamIDs,
} from './testIds';

afterEach(() => vi.restoreAllMocks());

const SITE = 'https://harbor.example';

const byId = (testId: string) => page.getByTestId(testId);
const see = (testId: string, text: string | RegExp) => expect.element(byId(testId)).toHaveTextContent(text);
const gone = (testId: string) => expect.element(byId(testId)).not.toBeInTheDocument();
const stranger = () => privateKeyToAddress(generatePrivateKey());
const coins = (amount: string) => toHex(parseEther(amount));
const transfer = (to: Hex, amount: bigint) =>
  encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [to, amount] });

async function reject() {
  await byId(IDs.CANCEL_BUTTON).click();
  await gone(IDs.CONTAINER);
}

it('sends the amount that it shows, at the typed fee, and remembers that fee', async () => {
  const { ask, chain, from, readTokenBalance } = await openPayingWallet();
  const to = stranger();
  const { result } = await ask({ to, value: coins('0.25') });
  await see(Rows.HERO_AMOUNT, '0.25 ETH');
  await see(Rows.HERO, '10% of your ETH');
  await see(Rows.RECIPIENT, to.slice(22));
  await see(Rows.NETWORK, 'Ethereum');
  await see(Rows.GAS_FEES_DETAILS, 'Normal');
  await see(Rows.HERO, '$625');

  await byId(FeeIDs.EDIT_BUTTON).click();
  await byId(FeeIDs.option('custom')).click();
  await byId(FeeIDs.input('maxFeePerGas')).fill('50');
  await byId(FeeIDs.input('maxPriorityFeePerGas')).fill('51');
  await expect.element(byId(FeeIDs.SAVE_BUTTON)).toBeDisabled();
  await byId(FeeIDs.input('maxPriorityFeePerGas')).fill('2,5');
  await byId(FeeIDs.SAVE_BUTTON).click();
  await gone(FeeIDs.CONTAINER);
  await byId(IDs.CONFIRM_BUTTON).click();
  await gone(IDs.CONTAINER);
  await expectRoute(RouteNames.TRANSACTIONS_VIEW);
  await expect.element(byId(BaseNotificationTestIds.CONTAINER)).toHaveTextContent(/Payment complete\s*0\.25 ETH to 0x/);
  expect(await chain.getTransaction({ hash: (await result) as Hex })).toMatchObject({
    to: to.toLowerCase(),
    value: parseEther('0.25'),
    maxFeePerGas: parseGwei('50'),
    maxPriorityFeePerGas: parseGwei('2.5'),
  });
  expect(Engine.context.PreferencesController.state.advancedGasFee['0x1']).toEqual({
    [from.toLowerCase()]: { userFeeLevel: 'custom', maxBaseFee: '50', priorityFee: '2.5' },
  });

  for (const [token, amount, text] of [
    [tokens.dollar, 12_345_678n, '12.345678 LUSD'],
    [tokens.ticket, 7n, '7 LTICKET'],
  ] as const) {
    await ask({ to: token.address, data: transfer(to, amount) });
    await see(Rows.HERO_AMOUNT, text);
    await see(Rows.RECIPIENT, to.slice(22));
    await byId(IDs.CONFIRM_BUTTON).click();
    await gone(IDs.CONTAINER);
    await expect.poll(() => readTokenBalance(token.address, to)).toBe(amount);
  }
});

it('holds back notifications while a request is open, and loses none', async () => {
  const { ask } = await openPayingWallet();
  const news = { status: 'simple_notification', duration: 60_000 } as const;
  NotificationManager.showSimpleNotification({ ...news, title: 'It came before' });
  await see(BaseNotificationTestIds.CONTAINER, 'It came before');
  await ask({ to: stranger(), value: coins('0.1') });
  await see(Rows.HERO_AMOUNT, '0.1 ETH');
  await gone(BaseNotificationTestIds.CONTAINER);
  NotificationManager.showSimpleNotification({ ...news, title: 'It came meanwhile' });
  await wait(500);
  await gone(BaseNotificationTestIds.CONTAINER);
  await reject();
  await see(BaseNotificationTestIds.CONTAINER, 'It came before');
  dismissToast();
  await see(BaseNotificationTestIds.CONTAINER, 'It came meanwhile');
});

it("does not repeat an earlier transaction's notification after the next request, to which it would seem to belong", async () => {
  const { app, ask } = await openPayingWallet();
  const transaction = { id: 'earlier', chainId: '0x1' } as const;
  app.store.dispatch(showTransactionNotification({ status: 'error', transaction, autodismiss: 60_000 }));
  await see(BaseNotificationTestIds.CONTAINER, 'Transaction failed');
  await wait(2000);
  await ask({ to: stranger(), value: coins('0.1') });
  await see(Rows.HERO_AMOUNT, '0.1 ETH');
  await reject();
  await wait(500);
  await gone(BaseNotificationTestIds.CONTAINER);
  expect(app.store.getState().notification.notifications).toEqual([]);
});

it("warns of a fee far above the market's, and drops the fee preference when its payment is cancelled", async () => {
  const { ask, chain } = await openPayingWallet();
  const typeFee = async (gwei: string) => {
    await byId(FeeIDs.EDIT_BUTTON).click();
    await byId(FeeIDs.option('custom')).click();
    await byId(FeeIDs.input('maxFeePerGas')).fill(gwei);
    await byId(FeeIDs.input('maxPriorityFeePerGas')).fill(gwei);
    await byId(FeeIDs.SAVE_BUTTON).click();
    await gone(FeeIDs.CONTAINER);
  };
  await ask({ to: stranger(), value: coins('0.1') });
  await typeFee('9999');
  await see(Rows.GAS_FEES_DETAILS, 'The network fee is very high');
  await reject();
  expect(Engine.context.PreferencesController.state.advancedGasFee).toEqual({});

  const price = toHex(parseGwei('9999'));
  const fees = { maxFeePerGas: price, maxPriorityFeePerGas: price };
  const to = stranger();
  const control = controlWorld(worldUrl);
  onTestFinished(async () => {
    await control.setScenario('gas', 'normal');
  });
  await control.setScenario('gas', 'silent');
  // Wait until the last gas estimates are no longer reused.
  await wait(4_000);
  await ask({ to, value: '0x1', ...fees }, { origin: SITE });
  await expect.element(byId(IDs.CONFIRM_BUTTON)).toBeEnabled();
  expect(byId(Rows.GAS_FEES_DETAILS).element().textContent).toContain('The network fee is very high');
  await byId(IDs.CONFIRM_BUTTON).click();
  await see(AlertIDs.CONTAINER, /You would pay \$52\d\.\d\d in fees/);
  await byId(AlertIDs.GOT_IT_BUTTON).click();
  await gone(AlertIDs.CONTAINER);
  expect(await chain.getBalance({ address: to })).toBe(0n);
  await reject();
});

it('makes the user scroll through the whole request before confirming, when enlarged text hides a part of it', async () => {
  document.documentElement.style.fontSize = '32px';
  // Some phones do not report when a scroll ends.
  const hideScrolling = (event: Event) => event.stopImmediatePropagation();
  window.addEventListener('scroll', hideScrolling, true);
  const tellOfScrolling = () => window.removeEventListener('scroll', hideScrolling, true);
  onTestFinished(tellOfScrolling);
  const { ask, chain } = await openPayingWallet();
  const to = stranger();
  await ask({ to, value: coins('0.1') });
  const readOn = byId(IDs.READ_ON_BUTTON);
  await expect.element(readOn).toBeVisible();
  expect(byId(IDs.CONFIRM_BUTTON).query()).toBeNull();
  await vi.waitFor(async () => {
    (readOn.query() as HTMLElement | null)?.click();
    await expect.element(readOn, { timeout: 500 }).not.toBeInTheDocument();
  });
  await byId(IDs.CONFIRM_BUTTON).click();
  await expect.poll(() => chain.getBalance({ address: to })).toBe(parseEther('0.1'));

  tellOfScrolling();
  await ask({ to, value: coins('0.1') });
  await expect.element(readOn).toBeVisible();
  await vi.waitFor(async () => {
    byId(Rows.HERO).element().parentElement?.lastElementChild?.scrollIntoView({ block: 'end' });
    await expect.element(byId(IDs.CONFIRM_BUTTON), { timeout: 500 }).toBeVisible();
  });
  await reject();
});

it('lets a maximum amount follow the fee, and reports when the network refuses a payment', async () => {
  const { ask, chain, from } = await openPayingWallet();
  const to = stranger();
  await expect(requestConfirmation(() => ask({ to: '0x12' }))).rejects.toThrow();
  await expectRoute(RouteNames.WALLET_VIEW);

  await chain.setNonce({ address: from, nonce: 5 });
  await requestConfirmation(() => ask({ to, value: coins('1'), nonce: '0x0' }));
  await byId(IDs.CONFIRM_BUTTON).click();
  await see(IDs.FAILURE, "This wasn't sent");
  await byId(IDs.FAILURE_CLOSE_BUTTON).click();
  await expectRoute(RouteNames.WALLET_VIEW);

  await requestConfirmation(() => ask({ to, value: coins('2.5') }), { maxValueMode: true });
  await see(Rows.HERO, 'All of your ETH, less the fee');
  await byId(FeeIDs.EDIT_BUTTON).click();
  await byId(FeeIDs.option('custom')).click();
  await byId(FeeIDs.input('maxFeePerGas')).fill('100');
  await byId(FeeIDs.input('gas')).fill('30000');
  await byId(FeeIDs.SAVE_BUTTON).click();
  await see(Rows.HERO_AMOUNT, '2.497 ETH');
  await byId(IDs.CONFIRM_BUTTON).click();
  await expect.poll(() => chain.getBalance({ address: to })).toBe(parseEther('2.497'));
});

/**
 * Imitates the wallet's update of a waiting transaction after a market move. The custom fee level keeps out the real
 * market.
 */
function movePrice(id: string, gwei: string): void {
  const { TransactionController } = Engine.context;
  const current = TransactionController.state.transactions.find((transaction) => transaction.id === id)!;
  const txParams = { ...current.txParams, maxFeePerGas: toHex(parseGwei(gwei)) };
  TransactionController.updateTransaction(
    { ...current, txParams, userFeeLevel: 'dappSuggested' },
    'The market has moved',
  );
}

it('never raises a maximum amount by itself, and leaves what another payment needs', async () => {
  const { ask, chain, from } = await openPayingWallet();
  const { TransactionController } = Engine.context;
  const to = stranger();
  const gas = toHex(30_000);
  const gasFeePreferences = { userFeeLevel: 'custom', maxBaseFee: '100', priorityFee: '1' };
  Engine.context.PreferencesController.setAdvancedGasFee({ account: from, chainId: '0x1', gasFeePreferences });
  const confirmButton = () => byId(IDs.CONFIRM_BUTTON).element() as HTMLElement;
  const isReady = () => expect.element(byId(IDs.CONFIRM_BUTTON)).toBeEnabled();

  // The user chose the maximum when the account held 1.003, after leaving a small payment that is slow to prepare.
  let endWait = () => {};
  const slow = new Promise<void>((resolve) => {
    endWait = resolve;
  });
  const left = requestConfirmation(() => slow.then(() => ask({ to: stranger(), value: coins('0.1') })));
  await expect.element(byId(IDs.LOADER)).toBeVisible();
  NavigationHolder.navigation?.goBack();
  await gone(IDs.LOADER);
  const everything = requestConfirmation(() => left.then(() => ask({ to, value: coins('1'), gas })), {
    maxValueMode: true,
  });
  endWait();
  await everything;
  await isReady();
  await see(Rows.RECIPIENT, to.slice(22));
  await see(Rows.HERO_AMOUNT, /^1 ETH/);
  const [{ id } = { id: '' }, ...others] = TransactionController.state.transactions;
  expect(others).toEqual([]);

  // A tap between a change and its drawing signs nothing, and neither does one just after it.
  movePrice(id, '200');
  confirmButton().click();
  await vi.waitFor(() => expect(byId(Rows.HERO_AMOUNT).element()).toHaveTextContent('0.997 ETH'), {
    interval: 5,
  });
  expect(confirmButton()).toBeDisabled();
  expect(byId(Rows.SIMULATION_DETAILS).query()).toBeNull();
  movePrice(id, '150');
  await see(Rows.GAS_FEES_DETAILS, '$11.25');
  await isReady();
  await see(Rows.HERO_AMOUNT, '0.997 ETH');
  await reject();

  // Its nonce is too high for it to be mined.
  const waiting = await ask({ to, value: coins('0.5'), nonce: '0x5', gas });
  await byId(IDs.CONFIRM_BUTTON).click();
  await waiting.result;
  // The screen closes a moment after the payment is sent.
  await gone(IDs.CONTAINER);
  await gone(IDs.LOADER);
  await requestConfirmation(() => ask({ to, value: coins('2.497'), gas }), { maxValueMode: true });
  await see(Rows.HERO_AMOUNT, '1.994 ETH');
  await reject();
  expect(await chain.getBalance({ address: from })).toBe(parseEther('2.5'));
});

it('keeps a reserve for a rising layer-1 fee when the maximum is sent', async () => {
  const { ask, from } = await openPayingWallet();
  const { PreferencesController, TransactionController } = Engine.context;
  const gasFeePreferences = { userFeeLevel: 'custom', maxBaseFee: '100', priorityFee: '1' };
  PreferencesController.setAdvancedGasFee({ account: from, chainId: '0x1', gasFeePreferences });
  const everything = { to: stranger(), value: coins('2.497'), gas: toHex(30_000) };
  await requestConfirmation(() => ask(everything), { maxValueMode: true });
  await see(Rows.HERO_AMOUNT, '2.497 ETH');
  const [transaction] = TransactionController.state.transactions;
  TransactionController.updateTransaction({ ...transaction!, layer1GasFee: coins('0.001') }, 'The oracle has answered');
  await see(Rows.HERO_AMOUNT, '2.495 ETH');
  await reject();
});

it('edits and signs one gas price where a transaction has no tip', async () => {
  const { ask, chain } = await openPayingWallet();
  const { result } = await ask({ to: stranger(), value: coins('0.1'), type: '0x0' });
  await byId(FeeIDs.EDIT_BUTTON).click();
  await byId(FeeIDs.option('high')).click();
  await gone(FeeIDs.CONTAINER);
  await see(Rows.GAS_FEES_DETAILS, 'Fast');
  await byId(FeeIDs.EDIT_BUTTON).click();
  await byId(FeeIDs.option('custom')).click();
  await gone(FeeIDs.input('maxPriorityFeePerGas'));
  await byId(FeeIDs.input('gasPrice')).fill('5');
  await byId(FeeIDs.SAVE_BUTTON).click();
  await see(Rows.GAS_FEES_DETAILS, '0.000105 ETH');
  await byId(IDs.CONFIRM_BUTTON).click();
  const sent = await chain.getTransaction({ hash: (await result) as Hex });
  expect(sent).toMatchObject({ type: 'legacy', gasPrice: parseGwei('5') });
});

it('closes every request that is not confirmed, and says what was cancelled', async () => {
  const { ask, from } = await openPayingWallet();
  const { ApprovalController, TransactionController } = Engine.context;
  const to = stranger();

  const refused = await ask({ to, value: coins('1') });
  await reject();
  await expect(refused.result).rejects.toMatchObject({ code: 4001 });

  // A new request waits behind the one that is being read.
  const first = await ask({ to, value: coins('0.1') });
  await ask({ to, value: coins('0.2') }, { origin: SITE });
  await see(Rows.HERO_AMOUNT, '0.1 ETH');
  ApprovalController.rejectRequest(first.transactionMeta.id, providerErrors.userRejectedRequest());
  await vi.waitFor(() => expect(byId(IDs.REPLACED_NOTICE).query()).not.toBeNull(), { interval: 5 });
  expect(byId(IDs.CONFIRM_BUTTON).element()).toBeDisabled();
  await see(IDs.REPLACED_NOTICE, 'Your payment was cancelled');
  await see(Rows.ORIGIN, 'harbor.example');
  await expect.element(byId(IDs.CONFIRM_BUTTON)).toBeEnabled();
  await reject();

  const withdrawn = await ask({ to, value: coins('1') });
  await see(Rows.HERO_AMOUNT, '1 ETH');
  TransactionController.cancelTransaction(withdrawn.transactionMeta.id);
  await expect(withdrawn.result).rejects.toThrow('withdrawn');
  await expectRoute(RouteNames.WALLET_VIEW);

  await expect(ApprovalController.add({ origin: SITE, type: ApprovalType.EthDecrypt })).rejects.toMatchObject({
    code: 4200,
  });
  expect(ApprovalController.state.pendingApprovals).toEqual({});

  // A site's request replaces the user's own payment on the open screen.
  await requestConfirmation(() => ask({ to, value: coins('1') }));
  await see(Rows.HERO_AMOUNT, '1 ETH');
  ApprovalController.clearRequests(providerErrors.userRejectedRequest());
  const signing = Engine.context.SignatureController.newUnsignedPersonalMessage(
    { from, data: 'Hello' },
    { origin: SITE, networkClientId: 'mainnet' },
  );
  await see(IDs.REPLACED_NOTICE, 'Your payment was cancelled');
  await byId(IDs.CONFIRM_BUTTON).click();
  await signing;
  await expectRoute(RouteNames.WALLET_VIEW);
});

it('rejects a request that it cannot draw, and continues with the next', async () => {
  const { ask } = await openPayingWallet();
  const { TransactionController } = Engine.context;
  vi.spyOn(AppLogger, 'error').mockReturnValue();
  const broken = await ask({ to: stranger(), value: coins('0.1') }, { origin: SITE });
  const refusal = expect(broken.result).rejects.toMatchObject({ code: -32603 });
  await ask({ to: stranger(), value: coins('0.2') });
  await see(Rows.HERO_AMOUNT, '0.1 ETH');

  // Wait for the simulation: if it ended later, it would repair the record that this test breaks.
  await expect.poll(() => TransactionController.state.transactions[0]?.simulationData).toBeDefined();
  const [record] = TransactionController.state.transactions;
  TransactionController.updateTransaction(
    { ...record!, simulationData: { tokenBalanceChanges: 7 } as never },
    'Spoilt',
  );
  await refusal;
  await expect.element(page.getByText("because Vornel couldn't show it")).toBeVisible();
  await see(Rows.HERO_AMOUNT, '0.2 ETH');
  await reject();
});

it('blocks requests that cannot work, and asks for acknowledgement of dangers one request at a time', async () => {
  const { ask, from, mint } = await openPayingWallet();
  const to = stranger();

  await ask({ to, value: coins('2.5') });
  await see(AlertIDs.BLOCKING_MESSAGE, /You need .* ETH more for this amount and the network fee/);
  await byId(IDs.CONFIRM_BUTTON).click();
  await see(AlertIDs.CONTAINER, 'Not enough ETH');
  await gone(AlertIDs.ALERT_MODAL_CHECKBOX);
  await userEvent.keyboard('{Escape}');
  await gone(AlertIDs.CONTAINER);
  await reject();

  await ask({ to: tokens.dollar.address, data: transfer(to, 100_000_001n) });
  await see(AlertIDs.BLOCKING_MESSAGE, 'more LUSD than the account has');
  await mint(tokens.dollar.address, 1n);
  await expect.element(byId(IDs.CONFIRM_BUTTON)).toBeEnabled();
  await gone(AlertIDs.BLOCKING_MESSAGE);
  await reject();

  await ask({ to: stranger(), data: transfer(to, 1_000_000n) }, { type: 'tokenMethodTransfer' });
  await see(Rows.HERO_AMOUNT, "The amount couldn't be read");
  await reject();

  // A failed token lookup is retried, and the number in a collectible's transfer is its id.
  const collection = {
    to: stranger(),
    data: encodeFunctionData({ abi: erc20Abi, functionName: 'transferFrom', args: [from, to, 0n] }),
  };
  await ask(collection, { type: 'tokenMethodTransferFrom' });
  await see(Rows.HERO_AMOUNT, "The amount couldn't be read");
  await reject();
  vi.spyOn(Engine.context.AssetsContractController, 'getTokenStandardAndDetails').mockResolvedValue({
    standard: 'ERC721',
    name: 'Cats',
  });
  await ask(collection, { type: 'tokenMethodTransferFrom' });
  await see(Rows.HERO_AMOUNT, 'Cats#0');
  await reject();

  const burn = { to: '0x000000000000000000000000000000000000dEaD', value: coins('0.1') } as const;
  await ask(burn);
  await ask({ ...burn, value: coins('0.2') });
  await see(IDs.CONFIRM_BUTTON, 'Review alert');
  await byId(IDs.CONFIRM_BUTTON).click();
  await byId(AlertIDs.ALERT_MODAL_CHECKBOX).click();
  await byId(AlertIDs.GOT_IT_BUTTON).click();
  await see(IDs.CONFIRM_BUTTON, 'Confirm');
  await byId(IDs.CANCEL_BUTTON).click();
  await see(Rows.HERO_AMOUNT, '0.2 ETH');
  await see(IDs.CONFIRM_BUTTON, 'Review alert');
});

it('shows the result of the security check, also when it is slow or fails', async () => {
  const { ask } = await openPayingWallet();
  const value = coins('0.5');

  await ask({ to: screenedAddresses.slow, value });
  await see(IDs.SECURITY_CHECK, 'Checking');
  // The button stays disabled for as long as the line is shown, not only during its initial delay.
  while (byId(IDs.SECURITY_CHECK).query()) {
    expect(byId(IDs.CONFIRM_BUTTON).element()).toBeDisabled();
    expect(byId(IDs.CANCEL_BUTTON).element()).toBeEnabled();
    await wait(50);
  }
  await expect.element(byId(IDs.CONFIRM_BUTTON)).toBeEnabled();
  await gone(AlertIDs.BANNER);
  await reject();

  for (const [to, words] of [
    [screenedAddresses.failing, "couldn't be checked"],
    [screenedAddresses.suspicious, 'looks suspicious'],
  ] as const) {
    await ask({ to, value });
    await see(AlertIDs.BANNER, words);
    await reject();
  }

  const { result } = await ask({ to: screenedAddresses.malicious, value });
  await see(IDs.CONTAINER, /Known theft address.*You would lose/);
  await expect.element(byId(Rows.RECIPIENT).getByTestId('trust-signal-icon')).toBeVisible();
  await expect.element(byId(IDs.CONFIRM_BUTTON)).toBeDisabled();
  await byId(IDs.ACCEPT_LOSS_CHECKBOX).click();
  await byId(IDs.CONFIRM_BUTTON).click();
  for (const answer of ['yes', 'no', 'no'] as const) {
    await byId(ScamIDs.answer(answer)).click();
    await byId(ScamIDs.NEXT_BUTTON).click();
  }
  await see(ScamIDs.WARNING, 'This is how thieves work');
  // Going back keeps the answers to the last and the first question.
  await page.getByRole('button', { name: 'Back' }).click();
  await byId(ScamIDs.NEXT_BUTTON).click();
  await byId(ScamIDs.CONTINUE_BUTTON).click();
  await expect.element(page.getByText('thieves can take 0.5 ETH')).toBeVisible();
  await expect.element(byId(AlertIDs.CONFIRM_ALERT_BUTTON)).toBeDisabled();
  await byId(AlertIDs.CONFIRM_ALERT_CHECKBOX).click();
  await byId(AlertIDs.CONFIRM_ALERT_BUTTON).click();
  await expect(result).resolves.toMatch(/^0x/);
});

it('warns of malicious sites and addresses, even if the request itself looks harmless', async () => {
  const { ask, from } = await openPayingWallet();
  const value = coins('0.5');
  for (const [to, words] of [
    [scannedAddresses.malicious, 'known for theft'],
    [scannedAddresses.suspicious, 'has been reported'],
  ] as const) {
    await ask({ to, value });
    await see(Rows.RECIPIENT, words);
    await reject();
  }
  const transactions = [stranger(), scannedAddresses.malicious].map((to) => ({
    params: { to: tokens.dollar.address, data: transfer(to, 1n) },
  }));
  const batch = addTransactionBatch({
    from,
    networkClientId: 'mainnet',
    origin: SITE,
    transactions,
    disable7702: true,
  });
  const refusal = expect(batch).rejects.toMatchObject({ code: 4001 });
  await see(IDs.CONTAINER, 'known for theft');
  await reject();
  await refusal;

  const call = { to: tokens.dollar.address, data: transfer(stranger(), 1n) };
  for (const [site, words] of [
    [scannedSites.malicious, 'known for theft'],
    [scannedSites.suspicious, 'looks suspicious'],
  ] as const) {
    await ask(call, { origin: `https://${site}.example`, type: 'contractInteraction' });
    await see(Rows.ORIGIN, words);
    await reject();
  }
  await ask(call, { origin: `https://${scannedSites.verified}.example`, type: 'contractInteraction' });
  await expect.element(byId(IDs.TITLE).getByTestId('trust-signal-icon')).toBeVisible();
});

it('waits for the verdict on an edited transaction, whatever the earlier verdict was', async () => {
  const { ask } = await openPayingWallet();
  const { transactionMeta } = await ask({ to: stranger(), value: coins('0.1') });
  await expect.element(byId(IDs.CONFIRM_BUTTON)).toBeEnabled();
  const params = [{ ...transactionMeta.txParams, to: screenedAddresses.slow }];
  void validateRequest({ method: 'eth_sendTransaction', params }, { transactionMeta });
  await expect.element(byId(IDs.SECURITY_CHECK), { timeout: 2_500 }).toBeVisible();
  expect(byId(IDs.CONFIRM_BUTTON).element()).toBeDisabled();
});

const approve = (spender: Hex, amount: bigint) =>
  encodeFunctionData({ abi: erc20Abi, functionName: 'approve', args: [spender, amount] });

it('shows what a call would move or allow, and never reads a failed simulation as "no change"', async () => {
  const { ask, chain, from, mint } = await openPayingWallet();
  const to = stranger();
  const asSite = { origin: SITE, type: 'contractInteraction' } as const;

  const callAs = async (account: Hex, ...calls: { to: Hex; data: Hex }[]) => {
    await chain.setBalance({ address: account, value: parseEther('1') });
    await chain.impersonateAccount({ address: account });
    for (const call of calls) await chain.sendTransaction({ account, chain: null, ...call });
    await chain.mine({ blocks: 1 });
  };
  const payer = stranger();
  await mint(tokens.dollar.address, 25_000_000n, payer);
  await callAs(payer, { to: tokens.dollar.address, data: approve(from, 25_000_000n) });
  const args = [payer, from, 25_000_000n] as const;
  const collect = encodeFunctionData({ abi: erc20Abi, functionName: 'transferFrom', args });
  await ask({ to: tokens.dollar.address, data: collect }, { origin: SITE });
  await see(Rows.SIMULATION_DETAILS, /^You receive.*25 LUSD/);
  await gone(Rows.HERO);
  await gone(Rows.TOTAL);
  await reject();

  const accounts = Engine.context.AccountsController.listAccounts();
  const other = accounts.find(({ address }) => address.toLowerCase() !== from.toLowerCase())!.address as Hex;
  const passes = collections.passes.address;
  const passAbi = parseAbi([
    'function mint(address, uint256, uint256, string)',
    'function setApprovalForAll(address, bool)',
    'function safeBatchTransferFrom(address, address, uint256[], uint256[], bytes)',
  ]);
  await callAs(
    other,
    { to: passes, data: encodeFunctionData({ abi: passAbi, functionName: 'mint', args: [other, 91n, 3n, ''] }) },
    { to: passes, data: encodeFunctionData({ abi: passAbi, functionName: 'setApprovalForAll', args: [from, true] }) },
  );
  const take = [other, to, [91n], [2n], '0x'] as const;
  const data = encodeFunctionData({ abi: passAbi, functionName: 'safeBatchTransferFrom', args: take });
  await ask({ to: passes, data }, { origin: SITE });
  const taken = new RegExp(`^You send-2 × Harbor #91.*Taken fromAccount 1.*To${renderShortAddress(to)}$`);
  await see(Rows.SIMULATION_DETAILS, taken);
  await reject();

  await ask({ to: tokens.dollar.address, data: transfer(to, 40_500_000n) }, asSite);
  await see(IDs.TITLE, 'harbor.example');
  await see(Rows.SIMULATION_DETAILS, /You send.*40.5 LUSD/);
  await reject();

  await ask({ to: tokens.dollar.address, data: transfer(to, 999_000_000n) }, asSite);
  await see(Rows.SIMULATION_DETAILS, 'In a trial run this transaction failed');
  await see(Rows.GAS_FEES_DETAILS, 'This will probably fail');
  await reject();

  const realFetch = fetch;
  const failing = vi
    .spyOn(globalThis, 'fetch')
    .mockImplementation((url, init) =>
      String(url).includes('/simulation/') ? Promise.resolve(new Response('', { status: 500 })) : realFetch(url, init),
    );
  await ask({ to: tokens.dollar.address, data: transfer(to, 1n) }, asSite);
  await see(Rows.SIMULATION_DETAILS, "couldn't try this out");
  failing.mockRestore();
  await reject();

  await ask({ to: tokens.coin.address, data: approve(to, maxUint256) }, { origin: SITE });
  await see(Rows.APPROVAL, /All your LCOIN.*There is no limit/);
  await see(Infos.APPROVE, tokens.coin.name);
  await reject();

  // Most collections accept several calls in one (`multicall`).
  const tell = (...calls: Hex[]) =>
    encodeFunctionData({ abi: parseAbi(['function multicall(bytes[])']), args: [calls] });
  await ask({ to: tokens.ticket.address, data: tell(approve(to, 4n)) }, asSite);
  await see(Rows.APPROVAL, 'They may take4 LTICKET');
  await reject();
  const crowd = Array.from({ length: 100 }, (_, index) => transfer(toHex(index + 1, { size: 20 }), 1n));
  await ask({ to: tokens.ticket.address, data: tell(...crowd) }, asSite);
  await see(IDs.CONTAINER, 'names too many addresses');
  await reject();

  const exit = encodeFunctionData({ abi: parseAbi(['function enterExitQueue(uint256, address)']), args: [1n, to] });
  await ask({ to: stakingVaults['0x1'], data: exit }, asSite);
  await see(IDs.CONTAINER, 'Somebody else would get your stake');
  await reject();

  const { result } = await ask({ to: tokens.ticket.address, data: approve(to, 3n) }, { origin: SITE });
  await see(Rows.APPROVAL, 'They may take3 LTICKET');
  await page.getByRole('button', { name: 'Advanced details' }).click();
  await page.getByRole('button', { name: 'Change the nonce 0' }).click();
  await page.getByRole('button', { name: 'One more' }).click();
  await page.getByRole('button', { name: 'Save' }).click();
  await byId(IDs.CONFIRM_BUTTON).click();
  expect(await chain.getTransaction({ hash: (await result) as Hex })).toMatchObject({ nonce: 1 });
  // The user returns to the screen that was open when the site asked.
  await expectRoute(RouteNames.WALLET_VIEW);
});

it('values a token that a call brings, also if the account has never held it', async () => {
  const { ask, chain, from, mint } = await openPayingWallet();
  const [payer, coin] = [stranger(), tokens.coin.address];
  const account = { account: payer, chain: null };
  await mint(coin, parseEther('250'), payer);
  await chain.setBalance({ address: payer, value: parseEther('1') });
  await chain.impersonateAccount({ address: payer });
  await chain.sendTransaction({ ...account, to: coin, data: approve(from, maxUint256) });
  await chain.mine({ blocks: 1 });
  const args = [payer, from, parseEther('250')] as const;
  const collect = encodeFunctionData({ abi: erc20Abi, functionName: 'transferFrom', args });
  await ask({ to: coin, data: collect }, { origin: SITE });
  await see(Rows.SIMULATION_DETAILS, /You receive\+250 LCOIN\$\d/);
});

it('shows the full cost of a call, and checks what a token says of itself', async () => {
  const { ask, chain, from, mint } = await openPayingWallet();
  const to = stranger();
  const dollar = tokens.dollar.address;

  const abi = parseAbi(['function increaseApproval(address, uint256)']);
  await ask({ to: dollar, data: encodeFunctionData({ abi, args: [to, maxUint256] }) }, { origin: SITE });
  await see(Rows.APPROVAL, /All your LUSD.*There is no limit/);
  await reject();

  const gasFeePreferences = { userFeeLevel: 'custom', maxBaseFee: '2', priorityFee: '1' };
  Engine.context.PreferencesController.setAdvancedGasFee({ account: from, chainId: '0x1', gasFeePreferences });
  await ask({ to: dollar, data: approve(to, 0n), value: coins('2') }, { origin: SITE });
  await see(Infos.CONTRACT_INTERACTION, '2 ETH');
  await expect.element(byId(IDs.CONFIRM_BUTTON)).toBeEnabled();
  expect(byId(IDs.CONTAINER).element()).not.toHaveTextContent(/Remove permission|Nothing any more/);
  // A saved gas price does not remove the warning; a gas limit typed for this call does.
  await see(Rows.GAS_FEES_DETAILS, 'This will probably fail');
  await byId(FeeIDs.EDIT_BUTTON).click();
  await byId(FeeIDs.option('custom')).click();
  await byId(FeeIDs.input('gas')).fill('60000');
  await byId(FeeIDs.SAVE_BUTTON).click();
  await expect.element(byId(Rows.GAS_FEES_DETAILS)).not.toHaveTextContent('This will probably fail');
  await reject();

  // The dollar token's code with a name and a symbol chosen by an attacker, which it stores in its first two slots.
  const airdrop = stranger();
  await chain.setCode({ address: airdrop, bytecode: (await chain.getCode({ address: dollar }))! });
  for (const [index, text] of ['Account 1', 'LUSD'].entries()) {
    const value = concat([stringToHex(text, { size: 31 }), toHex(2 * text.length, { size: 1 })]);
    await chain.setStorageAt({ address: airdrop, index, value });
  }
  await mint(airdrop, 100_000_000n);
  const { AccountsController, AssetsController } = Engine.context;
  const account = AccountsController.getAccountByAddress(from)!;
  const assetId = buildEvmCaip19AssetId(airdrop, '0x1');
  await vi.waitFor(async () => {
    await AssetsController.getAssets([account], { forceUpdate: true });
    expect(AssetsController.getAccountAssetByID(account.id, assetId)?.metadata?.name).toBe('Account 1');
  });
  const shortAddress = renderShortAddress(airdrop);

  await ask({ to: dollar, data: approve(airdrop, 1n) }, { origin: SITE });
  await see(Rows.APPROVAL, `Permission for${shortAddress}`);
  await reject();
  await ask({ to: airdrop, data: transfer(to, 1n) }, { origin: SITE, type: 'contractInteraction' });
  await see(Rows.SIMULATION_DETAILS, `LUSD${shortAddress}`);
  await see(Infos.CONTRACT_INTERACTION, `Contract${shortAddress}`);
  await reject();
  await ask({ to: airdrop, data: transfer(to, 1n) });
  await see(Infos.TRANSFER, `Token contract${shortAddress}`);
  await AssetsController.addCustomAsset(account.id, assetId);
  await reject();
  // This also holds once the token is in the user's list: a site may have suggested it.
  await ask({ to: dollar, data: approve(airdrop, 1n) }, { origin: SITE });
  await see(Rows.APPROVAL, `Permission for${shortAddress}`);
});

it('says why a batch has stopped, even after its screen has closed', async () => {
  const { chain, from } = await openPayingWallet();
  const to = stranger();
  const transactions = [stranger(), to].map((to) => ({ params: { to, value: coins('0.1') } }));
  const batch = addTransactionBatch({
    from,
    networkClientId: 'mainnet',
    origin: SITE,
    transactions,
    disable7702: true,
  });
  const stop = expect(batch).rejects.toMatchObject({ reason: 'would-fail' });
  await see(Rows.SIMULATION_DETAILS, '0.2 ETH');
  await expect.element(byId(IDs.CONFIRM_BUTTON)).toBeEnabled();
  // From here on, the second recipient reverts every call.
  await chain.setCode({ address: to, bytecode: '0x60006000fd' });
  await byId(IDs.CONFIRM_BUTTON).click();
  await stop;
  await expect.element(page.getByRole('alertdialog')).toHaveTextContent('The next step would have failed');
});

it('shows every step of a batch, and an account upgrade that comes with it', async () => {
  const { ask, chain, from, readTokenBalance } = await openPayingWallet();
  const to = stranger();
  const batch = {
    from,
    networkClientId: 'mainnet',
    origin: SITE,
    transactions: [
      { params: { to: tokens.dollar.address, data: approve(to, 5_000_000n) } },
      { params: { to: tokens.ticket.address, data: transfer(to, 2n) } },
      { params: { to: tokens.ticket.address, data: approve(to, 1n) } },
    ],
  };
  const seeSteps = async () => {
    await see(AlertIDs.BANNER, 'permitted in step 1, 3');
    await see('batched-call-1', 'They may take5 LUSD');
    await see('batched-call-2', '2 LTICKET');
  };

  const forThief = { params: { to: tokens.dollar.address, data: approve(screenedAddresses.malicious, 1n) } };
  const theft = addTransactionBatch({ ...batch, transactions: [...batch.transactions, forThief], disable7702: true });
  const refusal = expect(theft).rejects.toMatchObject({ code: 4001 });
  await see(IDs.CONTAINER, 'Known theft');
  // The screen is drawn again, and the security service would now be silent.
  const realFetch = fetch;
  const silent = vi
    .spyOn(globalThis, 'fetch')
    .mockImplementation((url, init) =>
      String(url).includes('/validate/') ? Promise.reject(new Error('Offline')) : realFetch(url, init),
    );
  const drawn = byId(IDs.CONTAINER).element();
  NavigationHolder.navigation?.goBack();
  await expect.poll(() => drawn.isConnected).toBe(false);
  await wait(500);
  await see(IDs.CONTAINER, 'Known theft');
  silent.mockRestore();
  await reject();
  await refusal;

  const withCoins = [...batch.transactions, { params: { to, value: coins('0.25') } }];
  const oneByOne = addTransactionBatch({ ...batch, transactions: withCoins, disable7702: true });
  await seeSteps();
  await see(Rows.SIMULATION_DETAILS, /You send-0.25 ETH.*You send-2 LTICKET/);
  await byId(IDs.CONFIRM_BUTTON).click();
  await gone(IDs.CONTAINER);
  await oneByOne;

  await expect
    .poll(() => Engine.context.RemoteFeatureFlagController.state.remoteFeatureFlags)
    .toHaveProperty('eip7702');
  const atomic = addTransactionBatch(batch);
  await seeSteps();
  await see(IDs.CONTAINER, 'This also upgrades your account');
  await see(Rows.SIMULATION_DETAILS, '2 LTICKET');
  for (const [call, limit] of [
    ['batched-call-1', '0,5'],
    ['batched-call-3', '12'],
  ] as const) {
    await byId(call).getByTestId(CapIDs.EDIT_SPENDING_CAP_BUTTON).click();
    await byId(CapIDs.SPENDING_CAP_INPUT).fill(limit);
    await byId(CapIDs.SAVE_SPENDING_CAP_BUTTON).click();
    await gone(CapIDs.EDIT_SPENDING_CAP_MODAL);
  }
  await see('batched-call-1', 'They may take0.5 LUSD');
  await see('batched-call-3', 'They may take12 LTICKET');
  await expect
    .poll(() => Engine.context.TransactionController.state.transactions.at(-1)?.securityAlertResponse)
    .toMatchObject({ result_type: 'Benign' });
  await byId(IDs.CONFIRM_BUTTON).click();
  await atomic;
  await expect.poll(() => readTokenBalance(tokens.ticket.address, to)).toBe(4n);
  expect(await chain.getCode({ address: from })).toContain(BATCH_EXECUTOR.slice(2));

  await ask({ to: from, type: '0x4', authorizationList: [{ address: ZERO_ADDRESS }] }, { type: 'revokeDelegation' });
  await see(Infos.SWITCH_ACCOUNT_TYPE, 'Standard account');
  await byId(IDs.CONFIRM_BUTTON).click();
  await expect.poll(() => chain.getCode({ address: from })).toBeUndefined();
});

it('signs the message that it shows, and warns of a sign-in for another site', async () => {
  const { app, from } = await openPayingWallet();
  const { SignatureController } = Engine.context;
  const request = { id: 7, origin: SITE, networkClientId: 'mainnet' };
  const sign = (data: string) => SignatureController.newUnsignedPersonalMessage({ from, data }, request);
  const signIn = (domain: string) =>
    `${domain} wants you to sign in with your Ethereum account:\n${from}\n\nSee your orders.\n\nURI: https://${domain}\nVersion: 1\nChain ID: 1\nNonce: q7Xd2LmA\nIssued At: 2026-01-01T09:41:00Z`;
  const refuse = async (signing: Promise<string>) => {
    const refusal = expect(signing).rejects.toMatchObject({ code: 4001 });
    await reject();
    await refusal;
  };

  const signing = sign(signIn('harbor.example'));
  await see(Infos.PERSONAL_SIGN, /It can't move your money.*See your orders.*q7Xd2LmA/);
  await byId(IDs.CONFIRM_BUTTON).click();
  expect(
    await verifyMessage({ address: from, message: signIn('harbor.example'), signature: (await signing) as Hex }),
  ).toBe(true);
  await gone(IDs.CONTAINER);

  const phishing = sign(signIn('bank.example'));
  await see(Rows.ORIGIN, 'This sign-in is for another site');
  await see(IDs.CONFIRM_BUTTON, 'Review alert');
  await refuse(phishing);

  for (const text of [`${signIn('bank.example')}\nMore`, `${stringToHex(signIn('bank.example'))}ff`]) {
    const malformed = sign(text);
    await see(Rows.ORIGIN, 'This sign-in is for another site');
    await see(AlertIDs.BANNER, "isn't in the usual form");
    await refuse(malformed);
  }

  const rewards = sign(`rewards,${from},1767260460`);
  await see(Rows.ORIGIN, 'This signs in to your rewards');
  await see(IDs.CONFIRM_BUTTON, 'Review alert');
  await refuse(rewards);

  const hash = sign(`0x${'f1'.repeat(32)}`);
  await see(Infos.PERSONAL_SIGN, "This message isn't text");
  await see(AlertIDs.BANNER, 'This can be a payment that nobody can read');
  await see(IDs.CONFIRM_BUTTON, 'Review alert');
  await refuse(hash);

  const data = [{ type: 'string', name: 'Greeting', value: 'Hello' }];
  const typed = SignatureController.newUnsignedTypedMessage({ from, data }, request, 'V1');
  await see(Infos.SIGN_TYPED_DATA_V1, /Greeting.*Hello/);
  await refuse(typed);

  const unfitting = { from, data: [{ ...data[0], value: { to: 'you' } }] };
  await expect(SignatureController.newUnsignedTypedMessage(unfitting, request, 'V1')).rejects.toMatchObject({
    code: -32602,
  });

  const theft = `Pay ${screenedAddresses.malicious}`;
  const screenAndSign = (data: string) =>
    SignatureController.newUnsignedPersonalMessage(
      { from, data },
      startScreening({ ...request, method: 'personal_sign', params: [data, from] }),
    );
  const flagged = screenAndSign(theft);
  await see(IDs.CONTAINER, 'Known theft');
  // A harmless request with the same id, which is never shown to the user.
  const { securityAlertId } = startScreening({ ...request, method: 'personal_sign', params: ['Hello', from] });
  await expect.poll(() => app.store.getState().securityAlerts.alerts[securityAlertId]?.result_type).toBe('Benign');
  await see(IDs.CONTAINER, 'Known theft');
  await refuse(flagged);
  expect(SignatureController.state.signatureRequests).toEqual({});
});

it('asks in a sheet about a token, an NFT or a network that a site suggests; closing the sheet rejects it', async () => {
  const { from, mint } = await openPayingWallet();
  await Engine.context.NetworkController.getNetworkClientById('mainnet').blockTracker.checkForLatestBlock();
  // The site has just sent this token to the account.
  await mint(tokens.dollar.address, 50_000_000n);
  const requestData = { asset: tokens.dollar, interactingAddress: from, chainId: '0x1' };
  const suggest = () =>
    Engine.context.ApprovalController.add({ origin: SITE, type: ApprovalType.WatchAsset, requestData });

  const refusal = expect(suggest()).rejects.toMatchObject({ code: 4001 });
  await see(IDs.APPROVAL_MODAL, '150 LUSD');
  await userEvent.keyboard('{Escape}');
  await refusal;

  const accepted = suggest();
  await byId(IDs.CONFIRM_BUTTON).click();
  await accepted;
  await gone(IDs.APPROVAL_MODAL);

  const tokenId = (2n ** 256n - 1n).toString();
  const nft = { asset: { address: tokens.dollar.address, name: 'Horizons', tokenId }, chainId: '0x1' };
  const listed = Engine.context.ApprovalController.add({
    origin: SITE,
    type: ApprovalType.WatchAsset,
    requestData: nft,
  });
  await see(IDs.APPROVAL_MODAL, new RegExp(`Horizons.*${tokenId}.*Ethereum`));
  await byId(IDs.CONFIRM_BUTTON).click();
  await listed;
  await gone(IDs.APPROVAL_MODAL);

  const network = { chainId: '0x2105', chainName: 'Base', ticker: 'ETH', rpcUrl: 'https://b\u0430se.example/key' };
  for (const [type, words] of [
    [ApprovalType.AddEthereumChain, /xn--bse-6cd\.example(?!\/key).*8453/],
    [ApprovalType.SwitchEthereumChain, /harbor.example.*wants to use another network.*Base/],
  ] as const) {
    const asked = Engine.context.ApprovalController.add({ origin: SITE, type, requestData: network });
    await see(IDs.APPROVAL_MODAL, words);
    await byId(IDs.CONFIRM_BUTTON).click();
    await asked;
    await gone(IDs.APPROVAL_MODAL);
  }
});

it("offers to add a site's network only after warning that the network could not be checked", async () => {
  const control = controlWorld(worldUrl);
  onTestFinished(async () => {
    await control.setScenario('chain-list', 'normal');
  });
  await control.setScenario('chain-list', 'silent');
  await openPayingWallet();
  const requestData = { chainId: '0x1e61', chainName: 'Harbor', ticker: 'ETH', rpcUrl: 'https://rpc.harbor.example' };
  const asked = Engine.context.ApprovalController.add({
    origin: SITE,
    type: ApprovalType.AddEthereumChain,
    requestData,
  });
  await expect.element(byId(IDs.CONFIRM_BUTTON)).toBeEnabled();
  expect(byId(IDs.APPROVAL_MODAL).element().textContent).toContain("this chain wasn't checked");
  await byId(IDs.CONFIRM_BUTTON).click();
  await asked;
});

it("says why a payment's request has disappeared, or why it was not sent after the user confirmed", async () => {
  const { ask } = await openPayingWallet();
  const to = stranger();
  let lapse: (reason: Error) => void = () => undefined;
  const lookAgain = () => new Promise<void>((_, reject) => (lapse = reject));
  const open = await ask({ to, value: coins('0.25') }, { lookAgain });
  await see(Rows.HERO_AMOUNT, '0.25 ETH');
  lapse(new NoLongerDueError('ended'));
  await expect.element(page.getByText('This payment is no longer awaited.')).toBeVisible();
  await expect(open.result).rejects.toThrow('ended');
  await gone(IDs.CONTAINER);

  const lookAgainOnce = vi
    .fn(async () => {})
    .mockResolvedValueOnce()
    .mockRejectedValue(new NoLongerDueError('paid'));
  const late = await ask({ to, value: coins('0.5') }, { lookAgain: lookAgainOnce });
  late.result.catch(() => undefined);
  await see(Rows.HERO_AMOUNT, '0.5 ETH');
  await byId(IDs.CONFIRM_BUTTON).click();
  await see(IDs.FAILURE, 'already been paid');
});
