/*
 * Types letters into the token search of the swap screen and times each one until the browser is
 * idle. The same steps run in a new page for a short and for a long list of tokens, with the app's
 * server and the browser shared. Each page yields the median of its letters, and the short list
 * serves as the bare figure.
 */
import { type Browser, chromium } from 'playwright-core';
import {
  BridgeTokenSelectorSelectorsIDs as Selector,
  BridgeViewSelectorsIDs as View,
} from '~/components/UI/Bridge/testIds';
import { HomepageActionButtonsGridTestIds } from '~/components/UI/Homepage/testIds';
import { loginScreen } from '../../e2e/drivers/login';
import { writePhoneFiles } from '../../e2e/support/phone';
import { CHROMIUM_ARGS, ensureChromium } from '../lib/chromium';
import { serveApp } from '../lib/serve';
import { importFromApp } from './importFromApp';
import { type Measure, median } from './measure';
import { built } from './startup';

const MANY = 5000;
const FEW = 50;
/**
 * Seven characters in five rounds give 35 times for each list, and the median is the eighteenth of
 * them in order.
 */
const TYPED = 'token 1';
const ROUNDS = 5;

/** Measures a letter in the search of the swap screen's token selector, until the list is drawn and the app is idle. */
export async function measureSelector(): Promise<Measure[]> {
  const { filesWithTokens, wallet } = await importFromApp<typeof import('./insideHome')>('./tools/bench/insideHome.ts');
  const app = await serveApp({ folder: await built('web', '.') });
  const browser = await chromium.launch({ executablePath: ensureChromium(), args: CHROMIUM_ARGS });
  const measure = async (count: number) =>
    measureKeystroke(browser, { url: app.url, files: await filesWithTokens(count), password: wallet.password });
  try {
    const bare = await measure(FEW);
    const value = await measure(MANY);
    return [{ name: `a letter in the search of ${MANY} tokens, not ${FEW}`, unit: 'ms', value, bare, aim: 1.5 }];
  } finally {
    await Promise.all([browser.close(), app.stop()]);
  }
}

type Visit = { url: string; files: Record<string, string>; password: string };

async function measureKeystroke(browser: Browser, { url, files, password }: Visit): Promise<number> {
  const page = await browser.newPage({ viewport: { width: 412, height: 915 } });
  // The files must be written before the app opens, so that it starts with these tokens.
  await writePhoneFiles(page, url, files);
  await page.goto(url);
  await loginScreen(page).unlock(password);
  await page.getByTestId(HomepageActionButtonsGridTestIds.SWAP_BUTTON).click();
  await page.getByTestId(View.SOURCE_TOKEN).click();
  const search = page.getByTestId(Selector.SEARCH_INPUT);
  // The index starts at zero, so this waits for the sixth row and with it for a list that is
  // really drawn.
  await page.locator('[data-testid^="bridge-token-"]').nth(5).waitFor();
  const times: number[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    // Empties the field outside the timing, so each round types the same text from the start.
    await search.fill('');
    await search.focus();
    for (const letter of TYPED) {
      times.push(
        await page.evaluate(async (text) => {
          // The clock runs in the page, so the way between Node and the browser is not counted.
          const start = performance.now();
          // Inserts at the cursor and fires input events as typing does. It acts on the focused
          // field, hence the `focus` above.
          document.execCommand('insertText', false, text);
          // The callback runs once the browser has no more urgent work, which includes the work
          // that the letter has caused.
          await new Promise((resolve) => requestIdleCallback(resolve));
          return performance.now() - start;
        }, letter),
      );
    }
  }
  await page.close();
  return median(times);
}
