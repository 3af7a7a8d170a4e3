/*
 * Opens a trader's position through a link and scrolls its trades with the pinned chart hidden and
 * then shown. The wallet has to be unlocked before the link is followed, and the chart's frame has
 * to exist before the first round. Page, list and chart stay the same throughout, so the two
 * series differ only in whether the chart is displayed.
 */
import { startLocalWorld, testWallets } from 'local-world';
import { chromium } from 'playwright-core';
import { TraderPositionViewSelectorsIDs as ids } from '~/components/UI/SocialTrading/testIds';
import { linkSheet } from '../../e2e/drivers/links';
import { openLink } from '../../e2e/support/phone';
import { CHROMIUM_ARGS, ensureChromium } from '../lib/chromium';
import { serveApp } from '../lib/serve';
import { scrollDownAndUp } from './insideLists';
import { type Measure, median } from './measure';
import { newPhone, openWallet } from './openWallet';
import { built } from './startup';

const ROUNDS = 3;
const SOON = { timeout: 60_000 };
const wallet = testWallets.funded;
/** The oldest position of the stand-in, with two hundred trades. */
const POSITION = 'position-1';

/** Compares scrolling through a position's trades with and without the pinned chart above them. */
export async function measureSocial(): Promise<Measure[]> {
  const world = await startLocalWorld({});
  const app = await serveApp({ folder: await built('web', '.'), worldUrl: world.url });
  const browser = await chromium.launch({ executablePath: ensureChromium(), args: CHROMIUM_ARGS });
  try {
    const page = await newPhone(browser);
    await openWallet(page, app.url, { wallet });
    await openLink(page, `nembra://social-trader-position?positionId=${POSITION}`);
    await linkSheet(page).follow();
    const chart = page.getByTestId(ids.PINNED_CHART_OVERLAY);
    // Without this wait the chart could appear in the middle of a round.
    await chart.locator('iframe').waitFor(SOON);
    const list = page.getByTestId(ids.SCROLL);
    // Changes only the style, so the chart stays in the document and its frame is not loaded again
    // when it returns.
    const show = (isShown: boolean) =>
      chart.evaluate(
        (overlay, display) => {
          (overlay as HTMLElement).style.display = display;
        },
        isShown ? 'flex' : 'none',
      );

    // `bare` holds the runs without the chart, `whole` those with it. With three rounds the median
    // is the middle one, so a single slow run does not decide the result.
    const bare: number[] = [];
    const whole: number[] = [];
    for (let round = 0; round < ROUNDS; round++) {
      // Each round sets the display anew, since the one before ends with the chart shown.
      await show(false);
      bare.push(await list.evaluate(scrollDownAndUp));
      await show(true);
      whole.push(await list.evaluate(scrollDownAndUp));
    }
    const name = 'traders: a frame of 200 trades below a chart';
    return [{ name, unit: 'ms', value: median(whole), bare: median(bare), aim: 1.3 }];
  } finally {
    await Promise.all([browser.close(), app.stop(), world.stop()]);
  }
}
