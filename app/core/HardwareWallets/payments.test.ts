import { FeatureId, type QuoteResponse } from '@nembra/bridge-controller';
import { ConnectionStatus, ErrorCode } from '@nembra/hardware-wallet-sdk';
import { type Hex, isUserRejection, toHex, ZERO_ADDRESS } from '@nembra/primitives';
import { connectToChain, controlWorld, fundAccount, type LocalWorld, testWallets, tokens } from 'local-world';
import { erc20Abi, parseEther } from 'viem';
import { afterAll, beforeAll, expect, it, onTestFinished, vi } from 'vitest';
import { addLedgerAccount } from '~/test/addLedgerAccount';
import { startAppWorld } from '~/test/startAppWorld';
import { type RunningWallet, startEngine, tokenPayment } from '~/test/startEngine';

const BNB = 56;
let world: LocalWorld;
let wallet: RunningWallet;
let hardware: typeof import('~/core/HardwareWallets');
let from: Hex;
let feeToken: Hex | undefined;
const recipient: Hex = '0x00000000000000000000000000000000000b0b02';

beforeAll(async () => {
  ({ world } = await startAppWorld(1, BNB));
  wallet = await startEngine();
  hardware = await import('~/core/HardwareWallets');
  // Takes the place of the sheet.
  hardware.hardwareWalletSession.subscribe(() => {});
  from = await addLedgerAccount(hardware);
  await fundAccount({ worldUrl: world.url, address: from });
}, 180_000);
afterAll(async () => {
  await wallet?.Engine.destroyEngine();
  await world.stop();
});

async function pay() {
  const { transactionMeta, result } = await wallet.add({ from, to: recipient, value: '0x1' });
  result.catch(() => undefined);
  const outcome = wallet.approve(transactionMeta.id).then(
    () => 'sent',
    (error) => (isUserRejection(error) ? 'rejected' : error),
  );
  return { id: transactionMeta.id, outcome };
}
const shown = () => hardware.hardwareWalletSession.getState().connectionState;
const see = (state: object) => vi.waitFor(() => expect(shown()).toMatchObject(state), 30_000);
/** A node counts a payment before its block is there. */
const seeCount = (chain: ReturnType<typeof connectToChain>, count: number) =>
  vi.waitFor(async () => expect(await chain.getTransactionCount({ address: from })).toBe(count), 30_000);

it('sends only what the device signed for this very account, and no failure blocks the next payment', async () => {
  const { hardwareWalletSession: session } = hardware;
  const control = controlWorld(world.url);
  const chain = connectToChain({ worldUrl: world.url, chainId: 1 });

  await control.setScenario('ledger', 'waits');
  const cancelled = await pay();
  await see({ status: ConnectionStatus.AwaitingConfirmation });
  session.cancel();
  expect(await cancelled.outcome).toBe('rejected');

  await control.setScenario('ledger', 'refuses');
  const refused = await pay();
  expect(await refused.outcome).toBe('rejected');
  expect(shown().status).toBe(ConnectionStatus.Disconnected);

  await control.setScenario('ledger', 'another-phrase');
  const foreign = await pay();
  expect(await foreign.outcome).toBe('rejected');
  await see({ error: { code: ErrorCode.DeviceMismatch } });
  session.cancel();

  await control.setScenario('ledger', 'locked');
  const locked = await pay();
  await see({ error: { code: ErrorCode.AuthenticationDeviceLocked } });
  expect(await chain.getTransactionCount({ address: from })).toBe(0);
  // After the unlock, the waiting payment continues.
  await control.setScenario('ledger', 'normal');
  await session.retry();
  expect(await locked.outcome).toBe('sent');
  await seeCount(chain, 1);
  for (const { id } of [cancelled, refused, foreign]) expect(wallet.read(id)).toBeUndefined();
});

it('says that blind signing is off, as on a new device, when that keeps the device from signing', async () => {
  const control = controlWorld(world.url);
  await control.setScenario('ledger', 'blind-signing-off');
  const params = tokenPayment({ from, token: tokens.dollar.address, to: recipient, units: 0n });
  const { transactionMeta, result } = await wallet.add(params);
  result.catch(() => undefined);
  await expect(wallet.approve(transactionMeta.id)).rejects.toThrow();
  await see({ error: { code: ErrorCode.DeviceStateBlindSignNotSupported } });
  hardware.hardwareWalletSession.cancel();
  await control.setScenario('ledger', 'normal');
});

it('a payment that waited for its device when the app ended waits for its owner, and holds up no other', async () => {
  const { hardwareWalletSession: session } = hardware;
  const control = controlWorld(world.url);
  const chain = connectToChain({ worldUrl: world.url, chainId: 1 });
  const count = await chain.getTransactionCount({ address: from });
  await control.setScenario('ledger', 'waits');
  const { id } = await pay();
  await see({ status: ConnectionStatus.AwaitingConfirmation });
  await wallet.Engine.destroyEngine();
  session.cancel();
  wallet = await startEngine({ isNew: false });
  expect(wallet.read(id)).toMatchObject({ status: 'approved', isAwaitingSigner: true });

  await control.setScenario('ledger', 'normal');
  expect(await (await pay()).outcome).toBe('sent');
  await seeCount(chain, count + 1);
  const { TransactionController } = wallet.Engine.context;
  await control.setScenario('ledger', 'refuses');
  await expect(TransactionController.signWaitingTransaction(id)).rejects.toThrow();
  expect(wallet.read(id)?.isAwaitingSigner).toBe(true);
  expect(await chain.getTransactionCount({ address: from })).toBe(count + 1);

  await control.setScenario('ledger', 'normal');
  await TransactionController.signWaitingTransaction(id);
  await seeCount(chain, count + 2);
  await expect(TransactionController.signWaitingTransaction(id)).rejects.toThrow('does not wait');
});

it('asks once for a payment, also if a relay accepts several forms of it', async () => {
  const control = controlWorld(world.url);
  const chain = connectToChain({ worldUrl: world.url, chainId: BNB });
  await chain.setBalance({ address: from, value: parseEther('1') });
  const networkClientId = wallet.Engine.context.NetworkController.findNetworkClientIdByChainId(toHex(BNB));
  await control.setScenario('ledger', 'waits');
  const { transactionMeta } = await wallet.add({ from, to: recipient, value: '0x1' }, { networkClientId });
  const sent = wallet.approve(transactionMeta.id);
  await vi.waitFor(async () => expect(await control.run('ledger', 'press', { approve: true })).toBe(true), 30_000);
  await sent;
  await seeCount(chain, 1);
  await control.setScenario('ledger', 'normal');
});

it('places an order for perps once the device has signed it, and none that the user has refused', async () => {
  const control = controlWorld(world.url);
  const { accountTreeInitService } = await import('~/core/AccountTreeInitService');
  await accountTreeInitService.initializeAccountTree();
  const { AccountsController, AccountTreeController, PerpsController } = wallet.Engine.context;
  const { id } = AccountsController.getAccountByAddress(from)!;
  const { wallets } = AccountTreeController.state.accountTree;
  const groups = Object.values(wallets).flatMap((one) => Object.values(one.groups));
  AccountTreeController.setSelectedAccountGroup(groups.find(({ accounts }) => accounts.includes(id))!.id);
  await control.run('hyperliquid', 'credit', { wallet: from, dollars: '1000' });
  await PerpsController.init();
  const order = { symbol: 'ETH', isBuy: true, size: '0.1', orderType: 'market', currentPrice: 2500 } as const;

  await control.setScenario('ledger', 'refuses');
  expect(await PerpsController.placeOrder(order)).toMatchObject({ success: false });
  expect(await PerpsController.getPositions()).toEqual([]);

  await control.setScenario('ledger', 'waits');
  const placed = PerpsController.placeOrder(order);
  await vi.waitFor(async () => expect(await control.run('ledger', 'press', { approve: true })).toBe(true), 30_000);
  expect(await placed).toMatchObject({ success: true, filledSize: '0.1' });
  await control.setScenario('ledger', 'normal');
  expect(await PerpsController.closePosition({ symbol: 'ETH' })).toMatchObject({ success: true });
});

/** Adds a payment whose fee is paid in a token, because the account has no coins. */
async function addTokenPayment(chain: ReturnType<typeof connectToChain>) {
  feeToken ??= await chain.deploy('Token', ['Bundle Dollar', 'BUSD', 6]);
  const token = feeToken;
  await chain.mint({ token, to: from, amount: 1_000_000_000n });
  await controlWorld(world.url).run('vigilo', 'offer', { chainId: BNB, feeToken: token });
  await chain.setBalance({ address: from, value: 0n });
  const networkClientId = wallet.Engine.context.NetworkController.findNetworkClientIdByChainId(toHex(BNB));
  const params = tokenPayment({ from, token, to: recipient, units: 5_000_000n });
  const { transactionMeta, result } = await wallet.add(params, { networkClientId });
  result.catch(() => undefined);
  const { id } = transactionMeta;
  await vi.waitFor(() => expect(wallet.read(id)?.selectedGasFeeToken).toBe(token), 30_000);
  return { id, networkClientId };
}

it('does not send a payment whose fee was not signed when the app ended, and frees its nonce', async () => {
  const { hardwareWalletSession: session } = hardware;
  const control = controlWorld(world.url);
  const chain = connectToChain({ worldUrl: world.url, chainId: BNB });
  const count = await chain.getTransactionCount({ address: from });
  await control.setScenario('ledger', 'waits');
  const { id, networkClientId } = await addTokenPayment(chain);
  wallet.approve(id).catch(() => undefined);
  await vi.waitFor(async () => expect(await control.run('ledger', 'press', { approve: true })).toBe(true), 30_000);
  await vi.waitFor(() => expect(wallet.read(id)?.status).toBe('signed'), 30_000);
  await see({ status: ConnectionStatus.AwaitingConfirmation });
  await wallet.Engine.destroyEngine();
  session.cancel();

  wallet = await startEngine({ isNew: false });
  await control.setScenario('ledger', 'normal');
  await vi.waitFor(() => expect(wallet.read(id)?.status).toBe('failed'), 60_000);
  await chain.setBalance({ address: from, value: parseEther('1') });
  const next = await wallet.add({ from, to: recipient, value: '0x1' }, { networkClientId });
  await wallet.approve(next.transactionMeta.id);
  expect(Number(wallet.read(next.transactionMeta.id)?.txParams.nonce)).toBe(count);
  await seeCount(chain, count + 1);
});

it('sends the next payment after a relay has dropped the one before', async () => {
  const control = controlWorld(world.url);
  const chain = connectToChain({ worldUrl: world.url, chainId: BNB });
  const count = await chain.getTransactionCount({ address: from });
  await control.setScenario('smart-transactions', 'held');
  onTestFinished(async () => {
    await control.setScenario('smart-transactions', 'normal');
  });
  const { id, networkClientId } = await addTokenPayment(chain);
  wallet.approve(id).catch(() => undefined);
  await vi.waitFor(() => expect(wallet.read(id)?.relay?.uuid).toBeDefined(), 30_000);

  await chain.setBalance({ address: from, value: parseEther('1') });
  const next = await wallet.add({ from, to: recipient, value: '0x1' }, { networkClientId });
  const sent = wallet.approve(next.transactionMeta.id);
  await new Promise((resolve) => setTimeout(resolve, 2000));
  expect(wallet.read(next.transactionMeta.id)?.txParams.nonce).toBeUndefined();
  await control.run('smart-transactions', 'abandon', {});
  await sent;
  expect(wallet.read(id)?.status).toBe('failed');
  await seeCount(chain, count + 1);
});

it('asks for an approval and a trade as two signatures, and sends nothing more when the second is refused', async () => {
  const { hardwareWalletSession: session } = hardware;
  const { BatchSignTracker } = await import('~/core/Swaps');
  const control = controlWorld(world.url);
  const chain = connectToChain({ worldUrl: world.url, chainId: 1 });
  const { BridgeController, BridgeStatusController, TransactionController } = wallet.Engine.context;
  const balanceOf = (token: Hex) =>
    chain.readContract({ address: token, abi: erc20Abi, functionName: 'balanceOf', args: [from] });
  const trade = async (srcTokenAmount: string) => {
    const tokensOfTrade = { srcTokenAddress: tokens.dollar.address, destTokenAddress: ZERO_ADDRESS, srcTokenAmount };
    const params = { ...tokensOfTrade, srcChainId: '0x1', destChainId: '0x1', walletAddress: from, slippage: 0.5 };
    await BridgeController.updateBridgeQuoteRequestParams(params, { feature_id: FeatureId.UNIFIED_SWAP_BRIDGE });
    await vi.waitFor(() => expect(BridgeController.state.quotesLoadingStatus).toBe('fetched'), 60_000);
    const quote = BridgeController.state.quotes.find(({ approval }) => approval) as QuoteResponse;
    return BridgeStatusController.submitTx(from, quote, false).then(
      () => 'sent',
      (error) => (isUserRejection(error) ? 'rejected' : error),
    );
  };
  const before = await balanceOf(tokens.dollar.address);
  const count = await chain.getTransactionCount({ address: from });
  const history = TransactionController.state.transactions.length;

  await control.setScenario('ledger', 'waits');
  const refused = trade('3000000');
  const press = (approve: boolean) =>
    vi.waitFor(async () => expect(await control.run('ledger', 'press', { approve })).toBe(true), 30_000);
  await Promise.race([press(true), refused.then((outcome) => expect(outcome).toBe('not yet known'))]);
  await press(false);
  expect(await refused).toBe('rejected');
  expect(await balanceOf(tokens.dollar.address)).toBe(before);
  expect(await chain.getTransactionCount({ address: from })).toBe(count + 1);
  expect(TransactionController.state.transactions.length).toBeGreaterThan(history);
  expect(session.getState().connectionState.status).toBe(ConnectionStatus.Disconnected);

  // If the trade is withdrawn while the approval is being mined, the device is not asked for it.
  await control.setBlocks({ chainId: 1, blocks: 'manual' });
  const withdrawn = trade('4000000');
  await press(true);
  await vi.waitFor(() => expect(TransactionController.state.transactions.at(-1)?.status).toBe('submitted'), 30_000);
  BridgeStatusController.cancelSubmission();
  expect(await withdrawn).toBe('rejected');
  await control.setBlocks({ chainId: 1, blocks: 'instant' });
  expect(session.getState().connectionState.status).toBe(ConnectionStatus.Disconnected);

  await control.setScenario('ledger', 'normal');
  expect(await trade('5000000')).toBe('sent');
  await vi.waitFor(async () => expect(await balanceOf(tokens.dollar.address)).toBe(before - 5_000_000n), 30_000);

  // If the wallet locks between two steps, it does not ask for the rest after the unlock.
  await control.setBlocks({ chainId: 1, blocks: 'manual' });
  const tracker = new BatchSignTracker({ fromAddress: from, onEvent: () => {} });
  onTestFinished(() => tracker.stop());
  const { length } = TransactionController.state.transactions;
  const cutOff = trade('6000000');
  await vi.waitFor(() => expect(TransactionController.state.transactions[length]?.status).toBe('submitted'), 60_000);
  const { KeyringController } = wallet.Engine.context;
  await KeyringController.setLocked();
  expect(await cutOff).toBe('rejected');
  await KeyringController.submitPassword(testWallets.funded.password);
}, 240_000);
