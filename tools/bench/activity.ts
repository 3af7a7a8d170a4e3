import { ActivityReader, groupActivityListItems, TransactionGroupIndex } from '@nembra/activity-formatting';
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

const LONG = 10_000;
const SHORT = 400;
const ROUNDS = 3;
const wallet = testWallets.funded;

/** The activity with a long history, beside the same with a short one. */
export async function measureActivity(): Promise<Measure[]> {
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
    for (let round = 0; round < ROUNDS; round++) {
      short.push(await visit(browser, app.url, SHORT));
      long.push(await visit(browser, app.url, LONG));
      await control.setScenario('flags', 'older-activity');
      older.push(await visit(browser, app.url, LONG));
      await control.setScenario('flags', 'normal');
    }
  } finally {
    await Promise.all([browser.close(), app.stop(), world.stop()]);
  }
  const compare = (name: keyof Visit) => ({
    value: median(long.map((round) => round[name])),
    bare: median(short.map((round) => round[name])),
  });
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

/** Confirmed payments, one an hour up to now. */
function createRecords(count: number): TransactionMeta[] {
  const now = Date.now();
  return Array.from({ length: count }, (_, nonce) => ({
    id: `payment-${nonce}`,
    chainId: '0x1',
    networkClientId: 'mainnet',
    type: 'simpleSend',
    status: 'confirmed',
    time: now - (count - nonce) * 3_600_000,
    hash: toHex(nonce, { size: 32 }),
    txParams: {
      from: wallet.addresses[0],
      to: toHex(nonce + 1, { size: 20 }),
      value: toHex(10n ** 15n * BigInt(nonce + 1)),
      nonce: toHex(nonce),
    },
    txReceipt: { status: '0x1', gasUsed: '0x5208', effectiveGasPrice: '0x3b9aca00' },
  }));
}

/** From the changed records to the entries of the list, in microseconds. */
function timeNewTransaction(count: number): number {
  const records = createRecords(count + 300);
  const local = new TransactionGroupIndex();
  const reader = new ActivityReader({
    address: wallet.addresses[0],
    getNativeAssetSymbol: () => 'ETH',
    isVouchedFor: () => true,
    getTokenMetadata: () => undefined,
  });
  const times: number[] = [];
  for (let length = count; length <= records.length; length++) {
    const changed = records.slice(0, length);
    const start = performance.now();
    groupActivityListItems(reader.read({ local: local.update(changed), api: [] }, { limit: 50 }).items);
    times.push((performance.now() - start) * 1000);
  }
  return median(times);
}

type Visit = { firstRowsMs: number; frameMs: number };

async function visit(browser: Browser, url: string, count: number): Promise<Visit> {
  const page = await newPhone(browser);
  const history = JSON.stringify({ transactions: createRecords(count) });
  await openWallet(page, url, { wallet, files: { 'persist-TransactionController': history } });
  const result = await page
    .getByRole('tab', { name: 'Activity' })
    .evaluate(openAndScroll, ActivityListSelectorsIDs.CONTAINER);
  await page.close();
  return result;
}

/** Runs in the page. */
async function openAndScroll(tab: HTMLElement, listId: string): Promise<Visit> {
  const frames = 180;
  const nextFrame = () => new Promise(requestAnimationFrame);
  await new Promise((resolve) => requestIdleCallback(resolve));
  const pressedAt = performance.now();
  tab.click();
  while (!document.querySelector('[data-testid="transaction-item-1"]')) await nextFrame();
  await nextFrame();
  const shownAt = performance.now();
  const list = document.querySelector(`[data-testid="${listId}"]`);
  if (!list) throw new Error('The list is not there');
  for (let frame = 0; frame < frames; frame++) {
    list.scrollTop += 60;
    await nextFrame();
  }
  if (list.scrollTop < frames * 30) throw new Error(`The list has scrolled by ${list.scrollTop} points only`);
  return { firstRowsMs: shownAt - pressedAt, frameMs: (performance.now() - shownAt) / frames };
}
