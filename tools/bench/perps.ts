/*
 * Scrolls the list of perps markets and types into the order form, each with resting and with
 * changing prices. The local world gets its crowd of markets before the app opens. The list is
 * measured first, and a click on the BTC row then leads to the page on which the form is measured.
 * In both parts a quiet run comes before a busy one in each round, and the medians give the bare
 * figure and the value.
 */
import { controlWorld, startLocalWorld, testWallets } from 'local-world';
import { chromium, type Page } from 'playwright-core';
import { HomepageActionButtonsGridTestIds } from '~/components/UI/Homepage/testIds';
import {
  getPerpsMarketRowTestId,
  PerpsHomeViewSelectorsIDs,
  PerpsMarketListViewSelectorsIDs,
  PerpsProMarketViewSelectorsIDs,
  PerpsProOrderFormSelectorsIDs,
} from '~/components/UI/Perps/testIds';
import { CHROMIUM_ARGS, ensureChromium } from '../lib/chromium';
import { serveApp } from '../lib/serve';
import { typeFigures } from './insideForms';
import { scrollDownAndUp } from './insideLists';
import { type Measure, median } from './measure';
import { moveCrowd } from './moveCrowd';
import { newPhone, openWallet } from './openWallet';
import { built } from './startup';

const MARKETS = 300;
const UPDATES_A_SECOND = 100;
/**
 * Ten a second means a timer of 1,000 / 10 = 100 ms.
 */
const BOOKS_A_SECOND = 10;
const ROUNDS = 3;
const SOON = { timeout: 60_000 };
const wallet = testWallets.funded;

/** Compares typing a size while the order book and the chart change with typing while they rest. The page shows BTC. */
export async function measureProForm(page: Page, control: ReturnType<typeof controlWorld>): Promise<Measure> {
  await page.getByTestId(`${PerpsProMarketViewSelectorsIDs.MODE}pro`).click(SOON);
  await page.getByTestId(PerpsProMarketViewSelectorsIDs.CHART_BUTTON).click(SOON);
  // Waits for a bid, so that loading the order book does not count as typing.
  await page.getByTestId(`${PerpsProMarketViewSelectorsIDs.ORDER_BOOK_ROW}bid`).first().waitFor(SOON);
  const size = page.getByTestId(PerpsProOrderFormSelectorsIDs.SIZE);
  const still: number[] = [];
  const moving: number[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    // The quiet run comes while no timer is active.
    still.push(await size.evaluate(typeFigures));
    let price = 65_000;
    let last: Promise<unknown> = Promise.resolve();
    const timer = setInterval(() => {
      // Switches between two prices, beginning with 65,010, so each update differs from the one
      // before.
      price = price === 65_000 ? 65_010 : 65_000;
      last = control.run('hyperliquid', 'setPrice', { coin: 'BTC', price });
    }, 1_000 / BOOKS_A_SECOND);
    moving.push(await size.evaluate(typeFigures));
    clearInterval(timer);
    // Waits for the latest update to settle before the next quiet run begins.
    await last;
  }
  const name = `perps: a key in the pro form, ${BOOKS_A_SECOND} books a second`;
  return { name, unit: 'ms', value: median(moving), bare: median(still), aim: 1.5 };
}

/** Compares scrolling through the perps markets with and without changing prices. */
export async function measurePerps(): Promise<Measure[]> {
  const world = await startLocalWorld({});
  const control = controlWorld(world.url);
  await control.run('hyperliquid', 'crowd', { count: MARKETS });
  const app = await serveApp({ folder: await built('web', '.'), worldUrl: world.url });
  const browser = await chromium.launch({ executablePath: ensureChromium(), args: CHROMIUM_ARGS });
  try {
    const page = await newPhone(browser);
    await openWallet(page, app.url, { wallet });
    await page.getByTestId(HomepageActionButtonsGridTestIds.PERPS_BUTTON).click(SOON);
    await page.getByTestId(PerpsHomeViewSelectorsIDs.SEARCH_BUTTON).click(SOON);
    // Playwright refuses to wait for a locator that matches several elements, so `last` picks one.
    await page.getByTestId(getPerpsMarketRowTestId('BTC')).last().waitFor(SOON);
    const list = page.getByTestId(PerpsMarketListViewSelectorsIDs.LIST);

    const still: number[] = [];
    const moving: number[] = [];
    for (let round = 0; round < ROUNDS; round++) {
      still.push(await list.evaluate(scrollDownAndUp));
      // With ticks of 100 ms, 100 updates a second make 10 changed prices for each tick.
      const stop = moveCrowd(control, { of: 'hyperliquid', updatesASecond: UPDATES_A_SECOND });
      moving.push(await list.evaluate(scrollDownAndUp));
      // Must be awaited, as it ends the timer and waits for its latest change. Otherwise the next
      // quiet run would still see moving prices.
      await stop();
    }
    const name = `perps: a frame of ${MARKETS} markets, ${UPDATES_A_SECOND} prices a second`;
    const frame = { name, unit: 'ms', value: median(moving), bare: median(still), aim: 1.3 };
    // Leaves the list, so it has to come after the scrolling. `measureProForm` needs the page of
    // this market to be open.
    await page.getByTestId(getPerpsMarketRowTestId('BTC')).last().click(SOON);
    return [frame, await measureProForm(page, control)];
  } finally {
    // Runs after a failure too, since a browser or server left open could keep the process alive.
    await Promise.all([browser.close(), app.stop(), world.stop()]);
  }
}
