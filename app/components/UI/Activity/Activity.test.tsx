import type { ActivityItem } from '@nembra/activity-formatting';
import type { AccountTransaction } from '@nembra/api-platform-client';
import { SolScope } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { POLYGON_PUSD_ADDRESS } from '@nembra/transaction-pay-controller';
import { stablecoins, tokens } from 'local-world/addresses';
import { testWallets } from 'local-world/wallets';
import { useState } from 'react';
import { View } from 'react-native';
import { encodeFunctionData, erc20Abi, maxUint256, toHex, zeroAddress } from 'viem';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { Notification } from '~/components/UI/Notification';
import { KUSD_TOKEN_ADDRESS_BY_CHAIN } from '~/constants/kusd';
import { Engine } from '~/core/Engine';
import { EngineService } from '~/core/EngineService';
import { NotificationManager } from '~/core/NotificationManager';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import type { RootState } from '~/store/types';
import { addMoxelAccount, SOL, SOLANA_ADDRESS } from '~/test/addMoxelAccount';
import { addPayingAccount } from '~/test/addPayingAccount';
import { renderScreen } from '~/test/renderScreen';
import { type StartedWallet, startSignedInWallet } from '~/test/startWallet';
import { ActivityDetails } from './details/ActivityDetails';
import { formatActivityListDateHeader } from './formatDates';
import {
  ActivityListItemRow,
  type ActivityRowProps,
  type ActivitySource,
  ActivityView,
  AssetActivityList,
} from './index';
import { TransactionDetailsSheet } from './older/TransactionDetailsSheet';
import { getBumpParamsForCancelSpeedup } from './replace/getBumpParamsForCancelSpeedup';
import { getPendingTxActionVisibility } from './replace/getPendingTxActionVisibility';
import { TransactionsView } from './TransactionsView';
import {
  ActivityDetailsSelectorsIDs,
  ActivityListSelectorsIDs,
  ActivityScreenSelectorsIDs,
  TransactionDetailsSelectorIDs,
} from './testIds';

const ME = testWallets.new.addresses[0];
const FRIEND = `0x${'22'.repeat(20)}` as const;
const TOKEN = `0x${'33'.repeat(20)}` as const;
const ETHER = String(10n ** 18n);
const SOLANA_FRIEND = '7EcDhSYGxXyscszYEp35KHN8vvw3svAuLKTzXwCFLtV';

let wallet: StartedWallet;
/** The history that the accounts service returns; undefined while it is down. */
let history: AccountTransaction[] | undefined;
/** What the service waits for before it answers. */
let silence: Promise<void> | undefined;
let requestCount: number;

function payment(number: number, changes: Partial<AccountTransaction> = {}): AccountTransaction {
  const { from = FRIEND, to = ME } = changes;
  return {
    chainId: 'eip155:1',
    hash: toHex(number, { size: 32 }),
    timestamp: new Date(2025, 2, 5, 12).getTime() - number * 1000,
    from,
    to,
    value: ETHER,
    isError: false,
    gasUsed: '21000',
    effectiveGasPrice: '1000000000',
    valueTransfers: [{ from, to, amount: ETHER, transferType: 'normal' }],
    ...changes,
  };
}

beforeEach(async () => {
  requestCount = 0;
  silence = undefined;
  const realFetch = fetch;
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (url, init) => {
    // Staking data come from slow local chains, whose requests would use up all the browser's connections to one host.
    if (String(url).includes('/staking/')) return new Response('', { status: 503 });
    if (!String(url).includes('/multiaccount/transactions')) return realFetch(url, init);
    requestCount += 1;
    await silence;
    if (!history) return new Response('', { status: 503 });
    const query = new URL(String(url)).searchParams;
    const start = Number(query.get('cursor'));
    const end = start + Number(query.get('limit'));
    const pageInfo = { hasNextPage: end < history.length, endCursor: String(end) };
    return Response.json({ data: history.slice(start, end), pageInfo });
  });
  wallet = await startSignedInWallet(testWallets.new);
  chooseLook({ isNewer: true });
});

/** The wallet's state, with changed parts of some controllers. */
function changeState(changes: Record<string, object>): RootState {
  const state = wallet.store.getState();
  const backgroundState: Record<string, object> = { ...state.engine.backgroundState };
  for (const [name, change] of Object.entries(changes)) backgroundState[name] = { ...backgroundState[name], ...change };
  return { ...state, engine: { backgroundState } as unknown as typeof state.engine };
}

function chooseLook({ isNewer }: { isNewer: boolean }): void {
  for (const flag of ['tmcuActivityRedesignEnabled', 'tmcuTransactionsRedesignEnabled']) {
    Engine.context.RemoteFeatureFlagController.setFlagOverride(flag, isNewer);
  }
  EngineService.flushState();
}

afterEach(async () => {
  vi.useRealTimers();
  await wallet.stop();
  vi.restoreAllMocks();
});

it("does not call the history empty while the service is down, and opens an item's details from its row", async () => {
  history = undefined;
  const screen = await renderScreen(ActivityView, { store: wallet.store });
  const notice = page.getByTestId(ActivityListSelectorsIDs.NOTICE);
  await expect.element(notice).toHaveTextContent('payments to you may be missing');
  await expect.element(page.getByTestId(ActivityScreenSelectorsIDs.EMPTY_STATE)).not.toBeInTheDocument();

  let answer = () => {};
  silence = new Promise((resolve) => {
    answer = resolve;
  });
  await notice.getByRole('button').click();
  await expect.element(notice.getByRole('button')).toHaveAttribute('aria-busy', 'true');
  history = [payment(1)];
  answer();
  await expect.element(page.getByText('Mar 5, 2025')).toBeVisible();
  await expect.element(notice).not.toBeInTheDocument();
  await page.getByRole('button', { name: /Received, \+1 ETH.*from 0x2222/ }).click();
  expect(screen.getRoute()).toMatchObject({
    name: RouteNames.ACTIVITY_DETAILS,
    params: { chainId: 'eip155:1', txIdentifier: history[0]?.hash },
  });
});

const orders = [1, 3].map(
  (number): ActivityItem => ({
    id: `order-${number}`,
    type: 'stake',
    chainId: 'eip155:1',
    status: 'success',
    timestamp: payment(number).timestamp,
    data: {},
  }),
);

function useOrders(): ActivitySource {
  const [items, setItems] = useState(orders.slice(0, 1));
  const older = { isLoading: false, hasFailed: false, load: () => setItems(orders) };
  return items === orders ? { items, gap: 'unreachable' } : { items, older };
}

const OrderRow = (props: ActivityRowProps) => <ActivityListItemRow {...props} content={{ title: props.item.id }} />;

it("lists a feature's entries in their own rows among the others, loads older ones, and reports when its service is down", async () => {
  history = [payment(2)];
  const activity = { sources: { orders: () => useOrders }, rows: { stake: () => OrderRow } };
  const screen = await renderScreen(ActivityView, { store: wallet.store, tables: { activity: () => activity } });

  const topOf = (text: string) =>
    page.getByText(text, { exact: true }).query()?.getBoundingClientRect().top ?? Number.NaN;
  await expect.poll(() => topOf('order-1') < topOf('+1 ETH') && topOf('+1 ETH') < topOf('order-3')).toBe(true);
  await expect.element(page.getByTestId(ActivityListSelectorsIDs.NOTICE)).toBeVisible();
  await page.getByText('order-3').click();
  expect(screen.getRoute()).toMatchObject({ params: { txIdentifier: 'order-3' } });
});

const olderOrders = { outcome: '', requestCount: 0 };

function useUnreliableOrders(): ActivitySource {
  const { outcome, requestCount } = olderOrders;
  const [items, setItems] = useState(orders.slice(0, 1));
  const [isLoading, setLoading] = useState(false);
  const load = () => {
    olderOrders.requestCount += 1;
    setLoading(true);
    if (outcome !== 'never answers') setTimeout(() => setLoading(false), 50);
    if (outcome === 'is cancelled three times' && requestCount === 3) setItems(orders);
  };
  const hasFailed = outcome === 'fails' && requestCount > 0 && !isLoading;
  return items === orders ? { items } : { items, older: { isLoading, hasFailed, load } };
}

it.each([
  { outcome: 'never answers', request: 1, isComplete: false },
  { outcome: 'fails', request: 1, isComplete: false },
  { outcome: 'is cancelled three times', request: 4, isComplete: true },
])(
  "lists the other sources' entries when a request for a feature's older ones $outcome",
  async ({ outcome, request, isComplete }) => {
    history = [payment(2)];
    Object.assign(olderOrders, { outcome, requestCount: 0 });
    const activity = { sources: { orders: () => useUnreliableOrders }, rows: { stake: () => OrderRow } };
    await renderScreen(ActivityView, { store: wallet.store, tables: { activity: () => activity } });
    await expect.element(page.getByText('+1 ETH')).toBeVisible();
    await expect.element(page.getByText('order-1')).toBeVisible();
    await expect.poll(() => page.getByText('order-3').elements().length).toBe(isComplete ? 1 : 0);
    expect(olderOrders.requestCount).toBe(request);
  },
);

it('searches a few pages back for an asset by itself, and further when asked', async () => {
  const transfer = { from: FRIEND, to: ME, amount: '7000000', decimal: 6, symbol: 'TOK', contractAddress: TOKEN };
  history = Array.from({ length: 420 }, (_, number) => payment(number));
  history[400] = payment(400, { valueTransfers: [{ ...transfer, transferType: 'erc20' }] });
  await renderScreen(() => <AssetActivityList assetId={`eip155:1/erc20:${TOKEN}`} />, { store: wallet.store });

  const further = page.getByRole('button', { name: 'Look further back' });
  await expect.element(further).toBeVisible();
  expect(requestCount).toBe(6);
  await further.click();
  await expect.element(page.getByText('+7 TOK')).toBeVisible();
  await expect.element(page.getByText('+1 ETH')).not.toBeInTheDocument();
});

it('marks transfers announced by unknown contracts as unverified, but no listed token', async () => {
  const dollars = { from: FRIEND, to: ME, decimal: 6, symbol: 'LUSD', contractAddress: TOKEN, transferType: 'erc20' };
  const forgedPrice = { ...dollars, from: ME, to: FRIEND, amount: '1', symbol: 'JUNK', contractAddress: FRIEND };
  history = [
    // This token is listed, although the wallet has never held it.
    [{ ...dollars, amount: '1000000', contractAddress: tokens.dollar.address }],
    [{ ...dollars, amount: '2000000' }],
    [{ ...dollars, name: '+3 LUSD', tokenId: '1', transferType: 'erc721' }],
    [forgedPrice, { ...dollars, amount: '4000000' }],
    [forgedPrice, { ...dollars, amount: '5000000', contractAddress: tokens.dollar.address }],
    [{ ...dollars, from: zeroAddress, name: '+6 LUSD', tokenId: '1', transferType: 'erc721' }],
    [
      { ...dollars, from: ME, to: FRIEND, name: '+7 LUSD', tokenId: '1', transferType: 'erc721' },
      { ...dollars, amount: '500000', contractAddress: tokens.dollar.address },
    ],
    [
      { ...dollars, from: ME, to: zeroAddress, amount: '0', contractAddress: tokens.dollar.address },
      { ...dollars, from: zeroAddress, name: '+8 LUSD', tokenId: '1', transferType: 'erc721' },
    ],
  ].map((valueTransfers, number) => payment(number, { value: '0', valueTransfers }));
  history.push(payment(9));
  // An NFT that the account minted itself, free of charge.
  const minted = { ...dollars, from: zeroAddress, name: 'Horizon', tokenId: '2', transferType: 'erc721' };
  history.push(payment(10, { from: ME, to: TOKEN, value: '0', methodId: '0x1249c58b', valueTransfers: [minted] }));
  const found = { address: TOKEN, tokenId: '2', chainId: '0x1', standard: 'ERC721', metadata: {} } as const;
  await Engine.context.NftController.addNfts([found], ME);
  EngineService.flushState();
  await renderScreen(ActivityView, { store: wallet.store });
  // Tokens count as unverified until the token list has answered, which takes a while on a busy machine.
  const row = (amount: string) => expect.element(page.getByRole('button', { name: amount }), { timeout: 40_000 });
  for (const amount of [2, 3, 4, 5, 6, 8].map((number) => `+${number} LUSD`))
    await row(amount).toHaveTextContent('Not verified');
  for (const amount of ['+1 LUSD', '+1 ETH', 'Horizon']) await row(amount).not.toHaveTextContent('Not verified');
  // Only the payment is certain when a stranger announces a sale.
  await row('Received, +0.5 LUSD').not.toHaveTextContent('Not verified');
  await expect.element(page.getByText('+7 LUSD')).not.toBeInTheDocument();
});

it('marks a sold token as unverified unless the user chose it in Swap', async () => {
  const [made, announced] = ['swap', 'contractInteraction'].map((type): ActivityItem => {
    const transaction = { ...pending, id: type, status: 'confirmed', type } as TransactionMeta;
    const records = { initialTransaction: transaction, primaryTransaction: transaction, transactions: [transaction] };
    return {
      type: 'swap',
      chainId: 'eip155:1',
      status: 'success',
      timestamp: 1,
      raw: { type: 'localTransaction', data: { ...records, hasCancelled: false, hasRetried: false } },
      data: {
        sourceToken: { direction: 'out', symbol: type, amount: '7', decimals: 0, assetId: `eip155:1/erc20:${TOKEN}` },
        destinationToken: { direction: 'in', symbol: 'ETH', amount: '1', decimals: 0, assetId: 'eip155:1/slip44:60' },
      },
    };
  });
  await renderScreen(
    () =>
      [made, announced].map((item, index) => (
        <ActivityListItemRow
          key={item!.data.sourceToken?.symbol}
          item={item!}
          index={index}
          onPress={() => undefined}
        />
      )),
    { store: wallet.store },
  );
  const row = (sold: string) => expect.element(page.getByRole('button', { name: `${sold} to ETH` }));
  await row('contractInteraction').toHaveTextContent('Not verified');
  await row('swap').toHaveTextContent('-7 swap');
});

it.each([
  {
    name: 'a kUSD at one dollar while its price is not known',
    chainId: 'eip155:1',
    token: { symbol: 'kUSD', contractAddress: KUSD_TOKEN_ADDRESS_BY_CHAIN['0x1'] },
    assetsPrice: { 'eip155:1/slip44:60': { price: 2000, usdPrice: 2000 } },
  },
  {
    name: 'a dollar of predictions at one dollar, whatever its price is',
    chainId: 'eip155:137',
    token: { symbol: 'pUSD', contractAddress: POLYGON_PUSD_ADDRESS },
    assetsPrice: {
      'eip155:137/slip44:966': { price: 0.25, usdPrice: 0.25 },
      [`eip155:137/erc20:${POLYGON_PUSD_ADDRESS}`]: { price: 0.98, usdPrice: 0.98 },
    },
  },
] as const)('values $name', async ({ assetsPrice, chainId, token }) => {
  const transfer = { from: ME, to: FRIEND, decimal: 6, transferType: 'erc20', amount: '7000000', ...token };
  history = [payment(1, { chainId, from: ME, value: '0', valueTransfers: [transfer] })];
  await renderScreen(ActivityView, { state: changeState({ AssetsController: { assetsPrice } }) });
  await expect
    .element(page.getByRole('button', { name: new RegExp(`-7 ${token.symbol}`) }))
    .toHaveTextContent('-$7.00');
});

it('adds the fee to the amount sent, and opens the explorer inside the app', async () => {
  const sent = payment(1, { from: ME, to: FRIEND });
  history = [sent];
  const screen = await renderScreen(ActivityDetails, {
    name: RouteNames.ACTIVITY_DETAILS,
    params: { chainId: sent.chainId, txIdentifier: sent.hash },
    store: wallet.store,
  });
  await expect.element(page.getByTestId(ActivityDetailsSelectorsIDs.FEE_ROW)).toHaveTextContent('0.000021 ETH');
  await expect.element(page.getByTestId(ActivityDetailsSelectorsIDs.TOTAL_ROW)).toHaveTextContent('1.000021 ETH');
  await page.getByRole('button', { name: 'View on block explorer' }).click();
  expect(JSON.stringify(screen.getRoute())).toContain(`/tx/${sent.hash}`);
});

it('links a wrapped coin to wrapping more of it', async () => {
  const weth = '0xc02aaa39b223fe8d0a0e5c4f27ead9083c756cc2';
  const wrapped = payment(1, { from: ME, to: weth, methodId: '0xd0e30db0' });
  history = [wrapped];
  const screen = await renderScreen(ActivityDetails, {
    name: RouteNames.ACTIVITY_DETAILS,
    params: { chainId: wrapped.chainId, txIdentifier: wrapped.hash },
    store: wallet.store,
  });
  await page.getByRole('button', { name: 'Wrap again' }).click();
  const params = { sourceToken: { symbol: 'ETH' }, destToken: { symbol: 'WETH' } };
  expect(screen.getRoute()).toMatchObject({ params: { params } });
});

const Main = () => (
  <View testID="main">
    <Notification />
  </View>
);

it('lists the same items in the older layout, by time and in tabs, and opens them in a sheet', async () => {
  chooseLook({ isNewer: false });
  const sent = payment(1, { from: ME, to: FRIEND });
  history = [sent, payment(2)];
  const screen = await renderScreen(TransactionsView, { store: wallet.store });
  await expect.element(page.getByRole('button', { name: /Received, \+1 ETH/ })).toBeVisible();
  await expect.element(page.getByTestId('transaction-status-1')).toHaveTextContent('Confirmed');
  await page.getByRole('tab', { name: 'Orders' }).click();
  await expect.element(page.getByTestId(ActivityScreenSelectorsIDs.EMPTY_STATE)).toBeVisible();
  await page.getByRole('tab', { name: 'Transactions' }).click();
  await page.getByRole('button', { name: /Sent, -1 ETH/ }).click();
  const { params } = screen.getRoute()!.params as { params: object };
  expect(params).toEqual({ chainId: sent.chainId, txIdentifier: sent.hash });

  const sheet = await renderScreen(TransactionDetailsSheet, { store: wallet.store, params });
  await expect.element(page.getByTestId(ActivityDetailsSelectorsIDs.TOTAL_ROW)).toHaveTextContent('1.000021 ETH');
  await page.getByRole('button', { name: 'View on block explorer' }).click();
  expect(JSON.stringify(sheet.getRoute())).toContain(`/tx/${sent.hash}`);

  const ofCoin = await renderScreen(() => <AssetActivityList assetId="eip155:1/slip44:60" />, { store: wallet.store });
  await expect.element(page.getByTestId('transaction-status-1')).toHaveTextContent('Confirmed');
  await page.getByRole('button', { name: /View full history on/ }).click();
  expect(JSON.stringify(ofCoin.getRoute())).toContain(`/address/${ME}`);
});

it('names a removed network, hides the cost of a payment, and reports an id without a record', async () => {
  history = undefined;
  const nembraPay = { totalFiat: '103.2', targetFiat: '100', networkFeeFiat: '3.2' };
  const made = { ...pending, chainId: '0x64', status: 'confirmed', type: 'perpsDeposit', nembraPay };
  const state = changeState({
    PreferencesController: { privacyMode: true },
    TransactionController: { transactions: [made] },
  });
  const open = (txIdentifier: string) =>
    renderScreen(ActivityDetails, { state, params: { chainId: 'eip155:100', txIdentifier } });
  await open('pending');
  await expect.element(page.getByTestId(ActivityDetailsSelectorsIDs.NETWORK_ROW)).toHaveTextContent('Gnosis');
  await expect.element(page.getByTestId(ActivityDetailsSelectorsIDs.TOTAL_ROW)).toHaveTextContent('••••••');
  await open('nobody');
  await expect.element(page.getByText(strings('activity_details.not_found'))).toBeVisible();
});

it('opens a transaction of an account that is not selected, as a site can ask for one', async () => {
  history = [];
  const txParams = { from: FRIEND, to: TOKEN, value: toHex(10n ** 18n) };
  const transactions = [{ ...pending, status: 'confirmed', txParams }];
  const state = changeState({ TransactionController: { transactions } });
  await renderScreen(ActivityDetails, { state, params: { chainId: 'eip155:1', txIdentifier: 'pending' } });
  await expect.element(page.getByTestId(ActivityDetailsSelectorsIDs.AMOUNT_HEADER)).toHaveTextContent('-1 ETH');
});

it('can speed up the transaction with which the money of a deposit leaves', async () => {
  history = [];
  const deposit = { ...pending, id: 'deposit', type: 'perpsDeposit', nembraPay: { totalFiat: '10' } };
  const txParams = { ...pending.txParams, nonce: '0x0' };
  const step = { ...pending, txParams, type: 'perpsRelayDeposit', paysFor: 'deposit' };
  const createState = (...transactions: object[]) => changeState({ TransactionController: { transactions } });
  const state = createState({ ...deposit, status: 'signed', isExternalSign: true }, step);
  const screen = await renderScreen(ActivityView, { state });
  await page.getByRole('button', { name: 'Speed up' }).click();
  expect(screen.getRoute()).toMatchObject({ params: { params: { transactionId: 'pending', isCancel: false } } });

  const faster = { ...step, id: 'faster', time: 1, type: 'retry', status: 'confirmed' };
  const settled = createState({ ...deposit, status: 'confirmed' }, { ...step, status: 'dropped' }, faster);
  await renderScreen(ActivityDetails, { state: settled, params: { chainId: 'eip155:1', txIdentifier: 'deposit' } });
  await expect.element(page.getByTestId(TransactionDetailsSelectorIDs.SUMMARY)).toHaveTextContent('2 of 2 steps done');
});

it("names the tokens that a site's batch may still take after its payment", async () => {
  const { chain, from } = await addPayingAccount();
  Engine.setSelectedAddress(from);
  EngineService.flushState();
  const approval = { abi: erc20Abi, functionName: 'approve', args: [FRIEND, maxUint256] } as const;
  await chain.impersonateAccount({ address: from });
  const hash = await chain.writeContract({ ...approval, address: tokens.dollar.address, account: from, chain: null });
  await chain.mine({ blocks: 1 });
  await Engine.context.NetworkController.getNetworkClientById('mainnet').blockTracker.checkForLatestBlock();
  const nestedTransactions = [
    { to: FRIEND, value: toHex(1n) },
    { to: tokens.dollar.address, data: encodeFunctionData(approval) },
  ];
  const transactions = [
    {
      ...pending,
      status: 'confirmed',
      hash,
      origin: 'https://a.site',
      txParams: { from, to: from },
      nestedTransactions,
    },
  ];
  const state = changeState({ TransactionController: { transactions } });
  const params = { chainId: 'eip155:1', txIdentifier: 'pending' };
  await renderScreen(ActivityDetails, { state, params });
  await expect
    .element(page.getByTestId(TransactionDetailsSelectorIDs.OPEN_ALLOWANCE))
    .toHaveTextContent(/^Unlimited (LUSD|0x\w+…\w+) can still be taken/);
});

it.each([
  { name: 'RelayGaveUpError', outcome: 'pay_failed' },
  { name: 'RelayOvertakenError', outcome: 'dropped' },
] as const)('does not say that a payment has cost nothing after a $name', async ({ name, outcome }) => {
  const error = { name, message: 'Not sent' };
  const transactions = [{ ...pending, status: 'failed', error }];
  const state = changeState({ TransactionController: { transactions } });
  const params = { chainId: 'eip155:1', txIdentifier: 'pending' };
  await renderScreen(ActivityDetails, { state, params });
  const shown = page.getByTestId(ActivityDetailsSelectorsIDs.OUTCOME);
  await expect.element(shown).toHaveTextContent(strings(`activity_details.outcomes.${outcome}.text`));
});

it('shows toasts one after the other, and none while the wallet is locked', async () => {
  await renderScreen(Main, { store: wallet.store });
  await expect.element(page.getByTestId('main')).toBeInTheDocument();
  NotificationManager.showSimpleNotification({ status: 'import_success', title: 'First', duration: 500 });
  NotificationManager.showSimpleNotification({ status: 'simple_notification', title: 'Second', duration: 60_000 });
  const second = () => expect.element(page.getByText('Second'));
  await expect.element(page.getByText('First')).toBeInTheDocument();
  await second().toBeInTheDocument();

  await Engine.context.KeyringController.setLocked();
  await second().not.toBeInTheDocument();
  await Engine.context.KeyringController.submitPassword(testWallets.new.password);
  await second().toBeInTheDocument();
});

it('labels days by the calendar date', () => {
  vi.setSystemTime(new Date(2025, 2, 7, 0, 30));
  const days = [new Date(2025, 2, 7, 0, 1), new Date(2025, 2, 6, 0, 1), new Date(2025, 2, 5, 23, 59)];
  expect(days.map((day) => formatActivityListDateHeader(day.getTime()))).toEqual(['Today', 'Yesterday', 'Mar 5, 2025']);
});

it('shows a bridge as pending until the money is on the other chain, or has come back', async () => {
  history = [];
  const toAsset = (chainId: number, { address, decimals, symbol }: (typeof stablecoins)['usdt' | 'arbitrumUsdc']) => {
    return { assetId: `eip155:${chainId}/erc20:${address}`, address, chainId, decimals, symbol };
  };
  const quote = {
    srcChainId: 1,
    destChainId: 42161,
    srcAsset: toAsset(1, stablecoins.usdt),
    destAsset: toAsset(42161, stablecoins.arbitrumUsdc),
    srcTokenAmount: '25000000',
    destTokenAmount: '24000000',
    feeData: {},
  };
  const made = {
    ...pending,
    status: 'confirmed',
    type: 'bridge',
    txParams: { from: ME, to: TOKEN, data: '0x12345678' },
  };
  const createState = (end: object) => {
    const status = { srcChain: { chainId: 1 }, ...end };
    return changeState({
      TransactionController: { transactions: [made] },
      BridgeStatusController: { txHistory: { pending: { account: ME, txMetaId: 'pending', status, quote } } },
    });
  };
  const screen = await renderScreen(ActivityView, { state: createState({ status: 'PENDING' }) });
  await page.getByRole('button', { name: /Bridging, \+24 USDC, .25 USDT, USDT to USDC/ }).click();
  const { params } = screen.getRoute()!;
  expect(params).toMatchObject({ txIdentifier: 'pending' });
  const refunded = createState({ status: 'FAILED', refund: { txHash: '0x06' } });
  await renderScreen(ActivityDetails, { state: refunded, params });
  await expect.element(page.getByText('The money came back')).toBeVisible();
});

const pending: TransactionMeta = {
  id: 'pending',
  chainId: '0x1',
  networkClientId: 'mainnet',
  status: 'submitted',
  time: 0,
  txParams: { from: ME, maxFeePerGas: toHex(10e9), maxPriorityFeePerGas: toHex(1e9) },
};

it('offers a replacement only for transactions that the wallet itself has published', () => {
  const changes: Partial<TransactionMeta>[] = [
    {},
    { status: 'approved' },
    { isSmartTransaction: true },
    { type: 'bridge' },
    { selectedGasFeeToken: TOKEN },
  ];
  const offered = changes.map((change) => getPendingTxActionVisibility({ ...pending, ...change }).showSpeedUpCancel);
  expect(offered).toEqual([true, false, false, false, false]);
});

it('raises each fee to the market price, and by at least a tenth', () => {
  const medium = { suggestedMaxFeePerGas: '5', suggestedMaxPriorityFeePerGas: '2' };
  const gasFeeEstimates = { low: medium, medium, high: medium, estimatedBaseFee: '1' };
  const market = { gasEstimateType: 'fee-market', gasFeeEstimates } as const;
  const legacy = { ...pending, txParams: { from: ME, gasPrice: toHex(1e9) } };
  expect(getBumpParamsForCancelSpeedup(pending, false, market)?.gasValues).toEqual({
    maxFeePerGas: toHex(11e9),
    maxPriorityFeePerGas: toHex(2e9),
  });
  expect(getBumpParamsForCancelSpeedup(legacy, true, market)?.gasValues).toEqual({ gasPrice: toHex(5e9) });
  expect(getBumpParamsForCancelSpeedup(legacy, true, undefined)?.gasValues).toEqual({ gasPrice: toHex(1.1e9) });
});

it('shows a payment on another chain, first as pending and then as confirmed', async () => {
  history = [];
  const asset = { fungible: true, type: SOL, unit: 'SOL', amount: '1.50' };
  const payout = {
    id: '5'.repeat(88),
    chain: SolScope.Mainnet,
    type: 'send',
    from: [{ address: SOLANA_ADDRESS, asset }],
    to: [{ address: SOLANA_FRIEND, asset }],
    fees: [{ type: 'base', asset: { ...asset, amount: '0.000005' } }],
  };
  let told = { status: 'submitted', timestamp: null as number | null };
  const { account } = await addMoxelAccount({
    keyring_listAccountTransactions: ({ id }) => ({ data: [{ ...payout, ...told, account: id }], next: null }),
  });
  const update = () => Engine.context.MultichainTransactionsController.updateTransactionsForAccount(account.id);
  await update();
  const screen = await renderScreen(ActivityView, { store: wallet.store });
  const row = page.getByRole('button', { name: /-1\.5 SOL/ });
  const spinner = page.getByTestId(/^activity-pending-spinner/);
  await expect.element(row).toBeVisible();
  await expect.element(spinner).toBeVisible();
  told = { status: 'confirmed', timestamp: 1_741_176_000 };
  await update();
  await expect.element(spinner).not.toBeInTheDocument();
  await row.click();
  const { params } = screen.getRoute()!;
  expect(params).toEqual({ chainId: SolScope.Mainnet, txIdentifier: payout.id });
  const details = await renderScreen(ActivityDetails, { store: wallet.store, params });
  await expect.element(page.getByText('Confirmed')).toBeVisible();
  await expect.element(page.getByText('Solana').first()).toBeVisible();
  await page.getByRole('button', { name: SOLANA_FRIEND }).click();
  await page.getByRole('button', { name: /^Show 7EcD.* in the explorer$/ }).click();
  expect(details.getRoute()).toMatchObject({
    params: { params: { url: `https://solscan.io/account/${SOLANA_FRIEND}` } },
  });

  // The explorer has the complete history of this chain.
  const list = await renderScreen(() => <AssetActivityList assetId={SOL} />, { store: wallet.store });
  await expect.element(row).toBeVisible();
  await page.getByRole('button', { name: 'View full history on Solscan' }).click();
  expect(JSON.stringify(list.getRoute()?.params)).toContain(`/account/${SOLANA_ADDRESS}`);
});

it('loads older payments on another chain only for a user who scrolls to them, and opens one', async () => {
  history = [];
  const payments = Array.from({ length: 35 }, (_, index) => {
    const asset = { fungible: true, type: SOL, unit: 'SOL', amount: `${35 - index}` };
    return {
      id: `${35 - index}`.padStart(88, '5'),
      chain: SolScope.Mainnet,
      status: 'confirmed',
      timestamp: 1_741_176_000 - index,
      type: 'receive',
      from: [{ address: SOLANA_FRIEND, asset }],
      to: [{ address: SOLANA_ADDRESS, asset }],
      fees: [],
    };
  });
  const { account, asked } = await addMoxelAccount({
    keyring_listAccountTransactions: ({ id, pagination }) => {
      const { limit, next } = pagination as { limit: number; next?: string };
      const [start, end] = [Number(next ?? 0), Number(next ?? 0) + limit];
      const data = payments.slice(start, end).map((payment) => ({ ...payment, account: id }));
      return { data, next: end < payments.length ? `${end}` : null };
    },
  });
  await Engine.context.MultichainTransactionsController.updateTransactionsForAccount(account.id);
  const countPages = () => asked.filter(({ method }) => method === 'keyring_listAccountTransactions').length;
  const pageCount = countPages();
  const screen = await renderScreen(ActivityView, { store: wallet.store });
  const row = (coins: number) => page.getByRole('button', { name: new RegExp(`Received, \\+${coins} SOL`) });
  await expect.element(row(35)).toBeVisible();
  await new Promise((resolve) => setTimeout(resolve, 2_500));
  expect(countPages()).toBe(pageCount);

  const scrollDown = () => {
    const list = page.getByTestId(ActivityListSelectorsIDs.CONTAINER).element();
    list.scrollTop = list.scrollHeight;
    return row(1).elements().length;
  };
  await expect.poll(scrollDown).toBe(1);
  expect(countPages()).toBe(pageCount + 1);
  await row(1).click();
  const { params } = screen.getRoute()!;
  expect(params).toMatchObject({ txIdentifier: payments.at(-1)!.id });
  await renderScreen(ActivityDetails, { store: wallet.store, params });
  await expect.element(page.getByText('Confirmed')).toBeVisible();
});
