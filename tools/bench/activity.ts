/*
 * Times the Activity list with 10,000 entries against one with 400, and the older look against the
 * normal one. The cost of one new transaction is timed first, in this process and without a
 * browser. Then each visit opens the web build in a new page, and a function that runs inside that
 * page reports the times. Both ways take their entries from `createHistory`, which spreads them
 * over the wallet's own records, the service, orders and bets.
 */
import {
  type ActivityItem,
  ActivityReader,
  groupActivityListItems,
  TransactionGroupIndex,
} from '@nembra/activity-formatting';
import type { AccountTransaction } from '@nembra/api-platform-client';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { controlWorld, startLocalWorld, testWallets } from 'local-world';
import { type Browser, chromium } from 'playwright-core';
import { toHex } from 'viem';
import { ActivityListSelectorsIDs } from '~/components/UI/Activity/testIds';
import { CHROMIUM_ARGS, ensureChromium } from '../lib/chromium';
import { serveApp } from '../lib/serve';
import { type Measure, median } from './measure';
import { newPhone, openWallet } from './openWallet';
import { built } from './startup';

/**
 * The names of the measures spell out 10,000, so they have to change together with this number.
 */
const LONG = 10_000;
const SHORT = 400;
const ROUNDS = 3;
const wallet = testWallets.funded;

/** Measures Activity with a long history from all sources, and with a short one for comparison. */
export async function measureActivity(): Promise<Measure[]> {
  // The result is dropped. This run only warms up the code, so that the long history, which is
  // timed first, does not pay for compilation.
  timeNewTransaction(SHORT);
  const news = { value: timeNewTransaction(LONG), bare: timeNewTransaction(SHORT) };

  const world = await startLocalWorld({});
  const app = await serveApp({ folder: await built('web', '.'), worldUrl: world.url });
  const browser = await chromium.launch({ executablePath: ensureChromium(), args: CHROMIUM_ARGS });
  const long: Visit[] = [];
  const short: Visit[] = [];
  const older: Visit[] = [];
  const control = controlWorld(world.url);
  try {
    // The kinds of visit take turns within a round, so that a slow spell of the machine does not
    // fall on one kind alone.
    for (let round = 0; round < ROUNDS; round++) {
      short.push(await visit(browser, app.url, SHORT));
      long.push(await visit(browser, app.url, LONG));
      // The scenario belongs to the world that all visits share. It has to return to normal before
      // the next round, or the short and long visits would show the older look too.
      await control.setScenario('flags', 'older-activity');
      older.push(await visit(browser, app.url, LONG));
      await control.setScenario('flags', 'normal');
    }
  } finally {
    await Promise.all([browser.close(), app.stop(), world.stop()]);
  }
  // Sets the long history against the short one, each by the median of its rounds.
  const compare = (name: keyof Visit) => ({
    value: median(long.map((round) => round[name])),
    bare: median(short.map((round) => round[name])),
  });
  // For the older look the long history in the normal look is the comparison, so that both sides
  // have the same length and only the look differs.
  const firstRows = (visits: Visit[]) => median(visits.map(({ firstRowsMs }) => firstRowsMs));
  return [
    {
      name: 'activity of 10,000 in the older look: first rows',
      unit: 'ms',
      value: firstRows(older),
      bare: firstRows(long),
      aim: 1.5,
    },
    { name: 'activity of 10,000: first rows', unit: 'ms', ...compare('firstRowsMs'), aim: 2 },
    { name: 'activity of 10,000: a frame of scrolling', unit: 'ms', ...compare('frameMs'), aim: 1.3 },
    { name: 'activity of 10,000: one new transaction', unit: 'µs', ...news, aim: 2 },
  ];
}

/** The sources of ten entries in a row. */
const SOURCES = ['wallet', 'service', 'wallet', 'order', 'wallet', 'service', 'wallet', 'bet', 'wallet', 'service'];
const HOUR_MS = 3_600_000;
const [me] = wallet.addresses;

/** One entry an hour up to now, of all sources in turn. */
function createHistory(count: number) {
  // Place 0 is the oldest entry. With a count of 400 it lies 400 hours back, and place 399 lies
  // one hour back.
  const now = Date.now();
  const places = Array.from({ length: count }, (_, place) => place);
  // Picks the places of one source by their position within ten. Of 10,000 entries 5,000 are the
  // wallet's, 3,000 the service's, 1,000 orders and 1,000 bets. A place belongs to one source
  // only, so hashes made from places do not collide between sources.
  const of = <Entry>(source: string, toEntry: (place: number, time: number) => Entry) =>
    places
      .filter((place) => SOURCES[place % SOURCES.length] === source)
      .map((place) => toEntry(place, now - (count - place) * HOUR_MS));
  // Records and orders stay oldest first, while the service's transactions and the bets are turned
  // to newest first. `timeNewTransaction` relies on this when it cuts new records off the end.
  return {
    records: of('wallet', createRecord),
    reported: of('service', createReported).reverse(),
    orders: of('order', createOrder),
    bets: of('bet', createBet).reverse(),
  };
}

/**
 * An outgoing payment. Recipient and amount follow from the place, so no two are alike: place 4
 * sends 5 × 10^15 wei, which is 0.005 ETH.
 */
const createRecord = (place: number, time: number): TransactionMeta => ({
  id: `payment-${place}`,
  chainId: '0x1',
  networkClientId: 'mainnet',
  type: 'simpleSend',
  status: 'confirmed',
  time,
  hash: toHex(place, { size: 32 }),
  txParams: {
    from: me,
    to: toHex(place + 1, { size: 20 }),
    value: toHex(10n ** 15n * BigInt(place + 1)),
    nonce: toHex(place),
  },
  txReceipt: { status: '0x1', gasUsed: '0x5208', effectiveGasPrice: '0x3b9aca00' },
});

/**
 * An incoming payment. The inner transfer repeats the sender and the amount of the transaction, so
 * both describe the same movement.
 */
function createReported(place: number, timestamp: number): AccountTransaction {
  const [from, value] = [toHex(place + 1, { size: 20 }), String(10n ** 15n)];
  return {
    chainId: 'eip155:1',
    hash: toHex(place, { size: 32 }),
    timestamp,
    from,
    to: me,
    value,
    isError: false,
    gasUsed: '21000',
    effectiveGasPrice: '1000000000',
    valueTransfers: [{ from, to: me, amount: value, transferType: 'normal' }],
  };
}

const createOrder = (place: number, createdAt: number) => ({
  providerOrderId: `order-${place}`,
  walletAddress: me,
  status: 'COMPLETED' as const,
  orderType: 'BUY',
  createdAt,
  cryptoAmount: '0.5',
  fiatAmount: 1250,
  totalFeesFiat: 5,
  cryptoCurrency: { assetId: 'eip155:1/slip44:60', symbol: 'ETH', decimals: 18 },
  fiatCurrency: { symbol: 'USD' },
  network: { chainId: 'eip155:1', name: 'Ethereum' },
});

/**
 * The timestamp is in whole seconds, unlike the milliseconds of the other sources, so readers have
 * to multiply it by 1000.
 */
const createBet = (place: number, time: number) => ({
  type: 'TRADE',
  side: 'BUY',
  timestamp: Math.floor(time / 1000),
  price: 0.5,
  usdcSize: 10,
  size: 20,
  conditionId: toHex(place, { size: 32 }),
  outcomeIndex: 0,
  asset: String(place),
  transactionHash: toHex(place, { size: 32 }),
  title: `Question ${place}`,
  outcome: 'Yes',
  icon: '',
});

/** Measures the time from changed records to the items of the list, in microseconds. */
function timeNewTransaction(count: number): number {
  const news = 300;
  // Half of the entries are wallet records, so 600 extra entries add the 300 records that arrive
  // one by one. For a count of 400 there are 500 records, and the loop goes from 200 to 500 of
  // them.
  const { bets, orders, records, reported: api } = createHistory(count + 2 * news);
  // The index and the reader live through all passes, so anything they keep from one pass can
  // serve the next, as in a running app.
  const local = new TransactionGroupIndex();
  const reader = new ActivityReader({
    address: me,
    getNativeAssetSymbol: () => 'ETH',
    isVouchedFor: () => true,
    getTokenMetadata: () => undefined,
  });
  const toItems = (type: 'buy' | 'predictionPlaced', times: number[]) => ({
    items: times.map((timestamp): ActivityItem => {
      return { id: `${type}-${timestamp}`, type, chainId: 'eip155:1', status: 'success', timestamp, data: {} };
    }),
  });
  // Both lists are newest first: the orders need turning, the bets already come that way.
  const others = [
    toItems('buy', orders.map(({ createdAt }) => createdAt).reverse()),
    toItems(
      'predictionPlaced',
      bets.map(({ timestamp }) => timestamp * 1000),
    ),
  ];
  const times: number[] = [];
  // The first pass meets an index that has seen nothing yet. It is one of 301, so the median hides
  // it.
  for (let length = records.length - news; length <= records.length; length++) {
    // Copied before the clock starts, so that the cost of the copy, which grows with the history,
    // is not counted.
    const changed = records.slice(0, length);
    const start = performance.now();
    groupActivityListItems(reader.read({ local: local.update(changed), api, others }, { limit: 50 }).items);
    times.push((performance.now() - start) * 1000);
  }
  return median(times);
}

type Visit = { firstRowsMs: number; frameMs: number };

async function visit(browser: Browser, url: string, count: number): Promise<Visit> {
  const page = await newPhone(browser);
  const { bets, orders, records: transactions, reported } = createHistory(count);
  // Serves one slice of a list per request. With an offset of 100 and a limit of 50 it answers
  // entries 100 to 149. Without a cursor or offset it starts at 0, since `Number(null)` is 0, and
  // without a limit it answers all the rest.
  const answerPage = (path: string, all: readonly object[], toAnswer: (page: object[], end: number) => object) =>
    page.route(path, (route) => {
      const query = new URL(route.request().url()).searchParams;
      const start = Number(query.get('cursor') ?? query.get('offset'));
      const end = start + Number(query.get('limit') ?? all.length);
      return route.fulfill({ json: toAnswer(all.slice(start, end), end) });
    });
  // The cursor is the index at which the next page starts, as text, and comes back in the next
  // request. The last page is reached when the end is not below the length.
  await answerPage('**/multiaccount/transactions**', reported, (data, end) => ({
    data,
    pageInfo: { hasNextPage: end < reported.length, endCursor: String(end) },
  }));
  await answerPage('**/polymarket/data/activity**', bets, (found) => found);
  // Records and orders come from the phone's files, the other two sources from the routes above.
  // Both have to be ready before the wallet opens.
  const files = {
    'persist-TransactionController': JSON.stringify({ transactions }),
    'persist-RampsController': JSON.stringify({ orders }),
  };
  await openWallet(page, url, { wallet, files });
  const result = await page
    .getByRole('tab', { name: 'Activity' })
    .evaluate(openAndScroll, ActivityListSelectorsIDs.CONTAINER);
  await page.close();
  return result;
}

/** Runs in the page. */
async function openAndScroll(tab: HTMLElement, listId: string): Promise<Visit> {
  // The browser gets this function as text, so it can use only its arguments and the globals of
  // the page, not the constants of this module.
  const frames = 180;
  const nextFrame = () => new Promise(requestAnimationFrame);
  // Waits until the page is idle, so that leftover work of the unlock is not counted as opening
  // the tab.
  await new Promise((resolve) => requestIdleCallback(resolve));
  const pressedAt = performance.now();
  tab.click();
  while (!document.querySelector('[data-testid="transaction-item-1"]')) await nextFrame();
  // The row is in the document now, but may not be painted. One more frame lets that happen before
  // the time is taken.
  await nextFrame();
  const shownAt = performance.now();
  const list = document.querySelector(`[data-testid="${listId}"]`);
  if (!list) throw new Error('The list is not there');
  for (let frame = 0; frame < frames; frame++) {
    list.scrollTop += 60;
    await nextFrame();
  }
  // Full scrolling covers 180 × 60 = 10,800 points, and at least 5,400 are required. A list that
  // stands still would otherwise pass for a very fast one.
  if (list.scrollTop < frames * 30) throw new Error(`The list has scrolled by ${list.scrollTop} points only`);
  // The time of a frame is an average over all frames, waiting for the next frame included.
  return { firstRowsMs: shownAt - pressedAt, frameMs: (performance.now() - shownAt) / frames };
}
