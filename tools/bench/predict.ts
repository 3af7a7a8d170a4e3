/*
 * Scrolls a feed of prediction cards in the running app, with prices at rest and with prices that
 * change. The local world is filled with cards before the app starts, and the wallet is unlocked
 * before the feed is opened. After one scroll that is not timed, each round takes a quiet run and
 * then a busy one on the same list. The medians of both become one measure.
 */
import { controlWorld, startLocalWorld, testWallets } from 'local-world';
import { chromium } from 'playwright-core';
import { HomepageActionButtonsGridTestIds } from '~/components/UI/Homepage/testIds';
import { PredictFeedViewSelectorsIDs } from '~/components/UI/Predict/testIds';
import { CHROMIUM_ARGS, ensureChromium } from '../lib/chromium';
import { serveApp } from '../lib/serve';
import { scrollDownAndUp } from './insideLists';
import { type Measure, median } from './measure';
import { moveCrowd } from './moveCrowd';
import { newPhone, openWallet } from './openWallet';
import { built } from './startup';

const CARDS = 100;
/**
 * At ticks of 100 ms this changes 5 prices for each tick.
 */
const UPDATES_A_SECOND = 50;
const ROUNDS = 3;
const SOON = { timeout: 60_000 };
const wallet = testWallets.funded;

/** Compares scrolling through a feed of predictions with and without changing prices. */
export async function measurePredict(): Promise<Measure[]> {
  const world = await startLocalWorld({});
  const control = controlWorld(world.url);
  await control.run('polymarket', 'crowd', { count: CARDS });
  const app = await serveApp({ folder: await built('web', '.'), worldUrl: world.url });
  const browser = await chromium.launch({ executablePath: ensureChromium(), args: CHROMIUM_ARGS });
  try {
    const page = await newPhone(browser);
    await openWallet(page, app.url, { wallet });
    await page.getByTestId(HomepageActionButtonsGridTestIds.PREDICT_BUTTON).click(SOON);
    await page.getByTestId('predict-home-trending-header').click(SOON);
    const list = page.getByTestId(PredictFeedViewSelectorsIDs.MARKET_LIST);
    // The list must be there before a function can measure it, and the feed may take a while to
    // load.
    await list.waitFor(SOON);
    // The first scrolling loads the pages of the feed, so it is not measured.
    await list.evaluate(scrollDownAndUp);

    const still: number[] = [];
    const moving: number[] = [];
    for (let round = 0; round < ROUNDS; round++) {
      still.push(await list.evaluate(scrollDownAndUp));
      // Starts only after the quiet run has ended.
      const stop = moveCrowd(control, { of: 'polymarket', updatesASecond: UPDATES_A_SECOND });
      moving.push(await list.evaluate(scrollDownAndUp));
      // Awaited so that the latest change has arrived before the next quiet run.
      await stop();
    }
    const name = `predict: a frame of ${CARDS} cards, ${UPDATES_A_SECOND} prices a second`;
    // An aim of 1.3 allows a busy frame of 13 ms where a quiet one takes 10 ms.
    return [{ name, unit: 'ms', value: median(moving), bare: median(still), aim: 1.3 }];
  } finally {
    await Promise.all([browser.close(), app.stop(), world.stop()]);
  }
}
