import { type Browser, chromium } from 'playwright-core';
import { WalletViewSelectorsIDs } from '~/components/UI/Tokens/testIds';
import { loginScreen } from '../../e2e/drivers/login';
import { writePhoneFiles } from '../../e2e/support/phone';
import { CHROMIUM_ARGS, ensureChromium } from '../lib/chromium';
import { serveApp } from '../lib/serve';
import { importFromApp } from './importFromApp';
import { type Measure, median } from './measure';

import { built } from './startup';

const TOKENS = 500;
const ROUNDS = 5;

type Visit = { url: string; files: Record<string, string>; password: string };

/** The home with many remembered tokens on ten networks, beside one with their coins alone. No network answers. */
export async function measureHome(): Promise<Measure[]> {
  const { filesWithTokens, measureUpdate, wallet } =
    await importFromApp<typeof import('./insideHome')>('./tools/bench/insideHome.ts');
  const folder = await built('web', '.');
  const server = await serveApp({ folder });
  const browser = await chromium.launch({ executablePath: ensureChromium(), args: CHROMIUM_ARGS });
  try {
    const visit = { url: server.url, password: wallet.password };
    const bare = await measureUnlock(browser, { ...visit, files: await filesWithTokens(0) });
    const full = await measureUnlock(browser, { ...visit, files: await filesWithTokens(TOKENS) });
    return [
      { name: `unlock to a home of ${TOKENS} tokens`, unit: 'ms', value: full.ms, bare: bare.ms },
      { name: `memory with ${TOKENS} tokens`, unit: 'MB', value: full.megabytes, bare: bare.megabytes },
      { name: `one balance update among ${TOKENS} tokens`, unit: 'ms', value: measureUpdate(TOKENS) },
    ];
  } finally {
    await browser.close();
    await server.stop();
  }
}

async function measureUnlock(browser: Browser, { url, files, password }: Visit) {
  const rounds: { ms: number; megabytes: number }[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    const page = await browser.newPage({ viewport: { width: 412, height: 915 } });
    await writePhoneFiles(page, url, files);
    await page.goto(url);
    await loginScreen(page).submit(password);
    const start = performance.now();
    const rows = `[data-testid="${WalletViewSelectorsIDs.WALLET_SCROLL_VIEW}"] [data-testid^="asset-"]`;
    await page.waitForFunction(`document.querySelectorAll('${rows}').length >= 10`);
    const ms = performance.now() - start;
    const devTools = await page.context().newCDPSession(page);
    await devTools.send('HeapProfiler.collectGarbage');
    rounds.push({ ms, megabytes: (await devTools.send('Runtime.getHeapUsage')).usedSize / 2 ** 20 });
    await page.close();
  }
  return { ms: median(rounds.map(({ ms }) => ms)), megabytes: median(rounds.map(({ megabytes }) => megabytes)) };
}
