import { type ActivityItem, getHumanReadableTokenAmount, getMainToken } from '@nembra/activity-formatting';
import { FeatureId } from '@nembra/bridge-controller';
import { AccountCreationType } from '@nembra/keyring-controller';
import { HandlerType } from '@nembra/moxel-utils';
import { Side } from '@nembra/predict-controller';
import { type Hex, type KeyringAccount, ORIGIN_NEMBRA, ZERO_ADDRESS } from '@nembra/primitives';
import type { TransactionType } from '@nembra/transaction-controller';
import { polymarketContracts, stablecoins, testWallets, tokens, VORN_CHAIN_ID, vornTokens } from 'local-world';
import { MONEY_CHAIN_ID } from 'local-world/addresses';
import { encodeFunctionData, erc20Abi, parseEther, toHex } from 'viem';
import { mnemonicToAccount } from 'viem/accounts';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { startAppWorld } from '~/test/startAppWorld';
import { tokenPayment } from '~/test/startEngine';
import { type Payer, startPayer } from '~/test/startPayer';

// Mocked, because these modules import components that Node cannot load.
vi.mock('~/components/UI/Ramp', () => ({ getProviderSupportUrl: () => undefined, toWebPage: () => undefined }));

const me = testWallets.funded.addresses[0].toLowerCase() as Hex;
const friend = mnemonicToAccount(testWallets.manyAccounts.recoveryPhrase);
const SHOP = `0x${'77'.repeat(20)}` as const;
const PERPS_BRIDGE = '0x2df1c51e09aecf9cacb7bc98cb1742757f163df7';
const SOLANA = 'solana:5eykt4UsFv8P8NJdTREpY1vzqKqZKvdp';

let stage: Awaited<ReturnType<typeof startStage>>;
let wallet: Payer;

const startStage = () => startAppWorld(1, 42161, 137, MONEY_CHAIN_ID, VORN_CHAIN_ID);

beforeAll(async () => {
  stage = await startStage();
  const [, arbitrum, polygon, , vorn] = stage.chains;
  for (const chain of [arbitrum, polygon, vorn]) await chain.setBalance({ address: me, value: parseEther('5') });
  await polygon.mint({ token: polymarketContracts.pusd, to: me, amount: 100_000_000n });
  await vorn.mint({ token: vornTokens.usdt.address, to: me, amount: 1_000_000_000n });
  await open();
}, 240_000);
afterAll(async () => {
  await wallet?.stop();
  await stage?.world.stop();
});

async function open(options?: { isNew: boolean }): Promise<void> {
  const [{ sandboxHost }, { createWorkerSandboxes }] = await Promise.all([
    import('~/core/Moxels'),
    import('@nembra/test-kit'),
  ]);
  Object.assign(sandboxHost, createWorkerSandboxes());
  // Clear the query cache, as a restart of the app would.
  const { reactQueryService } = await import('~/core/ReactQueryService');
  reactQueryService.queryClient.clear();
  wallet = await startPayer(options);
  const [{ gatherTestTables }, { usePerpsActivityItems }, { usePredictActivityItems }, { useRampActivityItems }] =
    await Promise.all([
      import('~/test/gatherTestTables'),
      import('~/components/UI/Perps/activity/usePerpsActivityItems'),
      import('~/components/UI/Predict/activity/usePredictActivityItems'),
      import('~/components/UI/RampOrders/activity/useRampActivityItems'),
    ]);
  gatherTestTables({
    activity: () => ({
      sources: { orders: () => useRampActivityItems },
      placesElsewhere: { predictions: () => usePredictActivityItems, perps: () => usePerpsActivityItems },
    }),
  });
  await wallet.PerpsController.init();
}

async function settle(id: string): Promise<void> {
  await wallet.approve(id);
  await wallet.settle(id, { status: 'confirmed' });
}

/** Returns what the trade's transaction is called in a notification. */
async function trade(changes: object): Promise<string | undefined> {
  const { BridgeController, BridgeStatusController } = wallet;
  const request = {
    srcChainId: '0x1',
    destChainId: '0x1',
    srcTokenAddress: ZERO_ADDRESS,
    destTokenAddress: stablecoins.usdc.address,
    walletAddress: me,
    slippage: 1,
    ...changes,
  };
  await BridgeController.updateBridgeQuoteRequestParams(request as never, {
    feature_id: FeatureId.UNIFIED_SWAP_BRIDGE,
  });
  await vi.waitFor(() => expect(BridgeController.state.quotesLoadingStatus).toBe('fetched'), 30_000);
  const { id } = await BridgeStatusController.submitTx(me, BridgeController.state.quotes[0]! as never, false);
  const find = () => Object.values(BridgeStatusController.state.txHistory).find((one) => one.txMetaId === id);
  await vi.waitFor(() => expect(find()?.status.status).toBe('COMPLETE'), 30_000);
  const { findOwnItem } = await import('./source/useActivitySources');
  const { ReduxService } = await import('~/core/redux/ReduxService');
  return findOwnItem(ReduxService.store.getState(), id)?.type;
}

async function buyForMoney(): Promise<void> {
  const { RampsController } = wallet;
  const [providerCode, walletAddress] = ['/providers/paylane', me];
  await RampsController.init();
  const { success } = await RampsController.getQuotes({
    assetId: `eip155:1/erc20:${tokens.dollar.address}`,
    amount: 100,
    walletAddress,
    providers: [providerCode],
    paymentMethods: ['/payments/debit-credit-card'],
  });
  const { orderId: code = '' } = await RampsController.getBuyWidgetUrl(success[0]?.quote.buyURL ?? '');
  RampsController.addPrecreatedOrder({ orderId: code!, providerCode, walletAddress, chainId: '1' });
  await stage.control.run('on-ramp', 'pay', { code: code! });
  const callback = `https://content.example/regions/fake-callback?orderId=${code}`;
  RampsController.addOrder(await RampsController.getOrderFromCallback(providerCode, callback, walletAddress));
  for (const _ of ['paid', 'delivered']) await stage.control.run('on-ramp', 'move', { code: code! });
  RampsController.stopOrderPolling();
  RampsController.startOrderPolling();
  await vi.waitFor(() => expect(RampsController.state.orders[0]?.status).toBe('COMPLETED'), 30_000);
}

/** Enters the amount of a payment to or from predictions. */
async function setAmount(transactionId: string, amount: bigint): Promise<void> {
  const { updateEditableParams } = await import('~/util/transaction-controller');
  const { networkClientId, txParams } = wallet.read(transactionId)!;
  const { gas: _, ...params } = txParams;
  const recipient = `0x${txParams.data!.slice(34, 74)}` as Hex;
  const data = encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [recipient, amount] });
  const { gas } = await wallet.TransactionController.estimateGasBuffered({ ...params, data }, 1.5, networkClientId);
  await updateEditableParams(transactionId, { data, gas, updateType: false });
}

/** Deposits money, bets on the outcome that will win, claims the winnings, and withdraws a part. */
async function predict(): Promise<void> {
  const { PredictController } = wallet;
  const { transactionId } = await PredictController.depositWithConfirmation();
  await setAmount(transactionId, 60_000_000n);
  await settle(transactionId);

  const marketId = '20005';
  const { outcomes } = await PredictController.getMarket({ marketId });
  const token = { marketId, outcomeId: outcomes[0]!.id, outcomeTokenId: outcomes[0]!.tokens[0]!.id };
  await stage.control.run('polymarket', 'setPrice', { market: token.outcomeTokenId, price: 0.24 });
  const preview = await PredictController.previewOrder({ ...token, side: Side.BUY, size: 10 });
  expect(await PredictController.placeOrder({ preview })).toMatchObject({ status: 'success' });
  await stage.control.run('polymarket', 'resolve', { market: token.outcomeTokenId, winner: 0 });
  await vi.waitFor(
    async () => expect(await PredictController.getPositions({ claimable: true })).toHaveLength(1),
    30_000,
  );
  await settle((await PredictController.claimWithConfirmation()).transactionId);
  const withdrawal = await PredictController.prepareWithdraw();
  await setAmount(withdrawal.transactionId, 5_000_000n);
  await settle(withdrawal.transactionId);
}

/** Pays 30 dollars into the money account, and takes 7 out. */
async function saveMoney(): Promise<void> {
  const money = await import('~/core/MoneyAccount');
  const { updateAtomicBatchData } = await import('~/util/transaction-controller');
  const { selectPrimaryMoneyAccount } = await import('~/selectors/moneyAccountController');
  const { ReduxService } = await import('~/core/redux/ReduxService');
  const from = selectPrimaryMoneyAccount(ReduxService.store.getState())!.address;
  const add = async (
    calls: Awaited<ReturnType<typeof money.getMoneyAccountDepositTransactionsData>>,
    types: readonly TransactionType[],
    enterAmount: typeof money.updateMoneyAccountDepositTokenAmount,
    amount: string,
  ) => {
    const transactions = calls.map((params, index) => ({ params, type: types[index] }));
    const transaction = await money.addMoneyBatch({ from, chainId: '0x8f', transactions });
    for (const update of await enterAmount(transaction, amount)) {
      const { nestedTransactionIndex: transactionIndex, transactionData } = update;
      await updateAtomicBatchData({ transactionId: transaction.id, transactionIndex, transactionData });
    }
    return transaction.id;
  };
  const deposit = await add(
    await money.getMoneyAccountDepositTransactionsData('0x8f', '0'),
    ['tokenMethodApprove', 'moneyAccountDeposit'],
    money.updateMoneyAccountDepositTokenAmount,
    '30',
  );
  await wallet.payWith(deposit, ZERO_ADDRESS);
  await settle(deposit);
  const withdrawal = await add(
    await money.getMoneyAccountWithdrawTransactionsData('0x8f', '0'),
    ['moneyAccountWithdraw', 'tokenMethodTransfer'],
    money.updateMoneyAccountWithdrawTokenAmount,
    '7',
  );
  await settle(withdrawal);
}

async function buyVorn(): Promise<void> {
  const { getVornInviterPolicy, registerVornWallet, signVornMessage } = await import('~/util/vorn');
  const { answerInTurn, openProgramme } = await import('~/test/startVornPhone');
  const { getVornDirectExchange } = await import('~/core/VornExchange');
  await registerVornWallet({ wallet: me, policy: await getVornInviterPolicy(), signMessage: signVornMessage });
  const exchange = getVornDirectExchange(await openProgramme(), me);
  await exchange.load();
  answerInTurn(['yes', 'yes']);
  await exchange.quote(250_000_000n);
  await exchange.buy();
  expect(exchange.state.error).toBeUndefined();
  answerInTurn([]);
}

async function sendOnSolana(): Promise<void> {
  const { ApprovalController, KeyringController, MoxelController, MoxelInterfaceController } = wallet;
  const { Engine } = await import('~/core/Engine');
  const messenger = Engine.controllerMessenger;
  messenger.subscribe('ApprovalController:stateChange', () => {
    for (const { id, origin, type } of Object.values(ApprovalController.state.pendingApprovals)) {
      if (type.startsWith('moxel_dialog')) void MoxelInterfaceController.resolveInterface(origin, id, true);
    }
  });
  const moxelId = 'npm:@nembra/solana-wallet-moxel';
  await messenger.call('MoxelAccountService:ensureReady', moxelId);
  const entropySource = KeyringController.state.keyrings[0]!.metadata.id;
  const [account] = (await KeyringController.withKeyringV2(
    { filter: (keyring: object) => (keyring as { moxelId?: string }).moxelId === moxelId },
    ({ keyring }) =>
      keyring.createAccounts({
        type: AccountCreationType.Bip44DeriveIndexRange,
        entropySource,
        range: { from: 0, to: 0 },
      }),
  )) as KeyringAccount[];
  const params = { toAddress: testWallets.new.solana, assetId: `${SOLANA}/slip44:501`, amount: '1.5' };
  await MoxelController.handleRequest({
    moxelId,
    origin: ORIGIN_NEMBRA,
    handler: HandlerType.OnClientRequest,
    request: { method: 'confirmSend', params: { ...params, fromAccountId: account!.id } as never },
  });
}

const FILTERS = ['sent', 'received', 'swaps', 'buy_sell', 'perps', 'predictions', 'approvals', 'other'] as const;

/**
 * Waits until the list shows these items, each with the filters that include it. The list is closed afterwards: no screen
 * outlives its run of the app.
 */
async function expectActivity(expected: { entries: unknown; gap?: string }, timeoutMs: number): Promise<void> {
  const { runHook } = await import('~/test/runHook');
  const { useActivity } = await import('./source/useActivity');
  const { matchesTypeFilter } = await import('./filters/typeFilter');
  const { ReduxService } = await import('~/core/redux/ReduxService');
  const isShown = (item: ActivityItem) => matchesTypeFilter(item, { type: 'all', perps: 'all' });
  const hook = runHook(() => useActivity(isShown), ReduxService.store);
  const read = () => {
    const { gap, items, showMore } = hook.read();
    // All items fit on a screen, so the end of the list is visible.
    showMore();
    const [entries, times] = [[] as string[], [] as number[]];
    for (const item of items) {
      // The local chains mint their test money, so these items are skipped.
      const isMinted = item.data.from === ZERO_ADDRESS && item.type !== 'predictionsWithdrawFunds';
      if (isMinted || (item.type === 'receive' && item.chainId === SOLANA)) continue;
      const filters = FILTERS.filter((type) => matchesTypeFilter(item, { type, perps: 'all' }));
      const token = getMainToken(item);
      const amount = token && `${getHumanReadableTokenAmount(token)} ${token.symbol}`;
      entries.push([filters.join(), item.type, item.status, amount].filter(Boolean).join(' '));
      times.push(item.timestamp);
    }
    expect(times).toEqual(times.toSorted((one, other) => other - one));
    // The order of the entries is not compared, because the clocks of the chain and the phone may differ.
    return { entries: entries.toSorted(), gap };
  };
  try {
    await vi.waitFor(() => expect(read()).toEqual(expected), timeoutMs);
  } finally {
    hook.stop();
  }
}

const holds = async (index: 0 | 1, token: Hex) => {
  const call = { address: token, abi: erc20Abi, functionName: 'balanceOf', args: [me] } as const;
  return Number(await stage.chains[index].readContract(call)) / 1e6;
};

it('lists everything that one wallet does exactly once, before and after the accounts service reports it, after a restart and on another phone', async () => {
  const [ethereum] = stage.chains;
  const { usdc, arbitrumUsdc } = stablecoins;
  const call = (to: Hex, data: Hex) => wallet.add({ from: me, to, data });
  await settle(await wallet.add({ from: me, to: SHOP, value: toHex(parseEther('0.1')) }));
  await ethereum.sendTransaction({ account: friend, to: me, value: parseEther('1.5') });
  const allowed = encodeFunctionData({ abi: erc20Abi, functionName: 'approve', args: [SHOP, 100_000_000n] });
  await settle(await call(tokens.dollar.address, allowed));
  await settle(await wallet.add({ from: me, data: '0x600a600c600039600a6000f3602a60005260206000f3' }));
  expect(await trade({ srcTokenAmount: String(parseEther('0.5')) })).toBe('swap');
  const swapped = await holds(0, usdc.address);
  const there = { destChainId: '0xa4b1', destTokenAddress: arbitrumUsdc.address };
  expect(await trade({ ...there, srcTokenAmount: String(parseEther('0.25')) })).toBe('bridge');
  const bridged = await holds(1, arbitrumUsdc.address);
  await buyForMoney();
  const deposit = tokenPayment({ from: me, token: arbitrumUsdc.address, to: PERPS_BRIDGE, units: 50_000_000n });
  const depositId = await wallet.add(deposit, { networkClientId: 'arbitrum-mainnet', type: 'perpsDeposit' });
  await wallet.payWith(depositId, ZERO_ADDRESS);
  await settle(depositId);
  const order = { symbol: 'ETH', isBuy: true, size: '0.01', orderType: 'market', currentPrice: 2500 } as const;
  expect(await wallet.PerpsController.placeOrder(order)).toMatchObject({ success: true });
  await predict();
  await saveMoney();
  await buyVorn();
  await sendOnSolana();

  const received = 'received receive success 1.5 ETH';
  const entries = [
    'sent send success 1.5 SOL',
    'swaps swap success 495 VORN',
    'approvals approveSpendingCap success 250 USDT',
    'other moneyAddFunds success 30 kUSD',
    'other moneyWithdrawFunds success 7 kUSD',
    'predictions predictionClaimWinnings success 40 USDC',
    'predictions predictionPlaced success 10 USDC',
    'predictions predictionsAddFunds success 60 USDC',
    'predictions predictionsWithdrawFunds success 5 USDC',
    'perps marketLong success',
    'perps perpsAddFunds success 50 USDC',
    'buy_sell buy success 97.5 LUSD',
    `swaps bridge success ${bridged} USDC`,
    `swaps swap success ${swapped} USDC`,
    'other contractDeployment success',
    'approvals approveSpendingCap success 100 LUSD',
    received,
    'sent send success 0.1 ETH',
  ].toSorted();
  await expectActivity({ entries }, 30_000);

  await stage.control.setScenario('accounts', 'down');
  await wallet.stop();
  await open({ isNew: false });
  const own = entries.filter((entry) => entry !== received);
  await expectActivity({ entries: own, gap: 'unreachable' }, 60_000);

  await stage.control.setScenario('accounts', 'normal');
  await expectActivity({ entries }, 60_000);

  // Another phone with the same recovery phrase has no records of these payments.
  await wallet.stop();
  await open();
  const found = expect.arrayContaining(entries.filter((entry) => /^predictions|moneyWithdraw/.test(entry)));
  await expectActivity({ entries: found }, 60_000);
}, 400_000);
