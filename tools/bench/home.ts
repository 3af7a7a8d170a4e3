import { connectToChain, controlWorld, homeFlags, mainNetworks, remoteFlags, startLocalWorld } from 'local-world';
import { type Browser, chromium } from 'playwright-core';
import { HomepageDiscoveryPillsTestIds } from '~/components/UI/DiscoveryPills/pills';
import { HomepageBalanceBreakdownTestIds } from '~/components/UI/Homepage/testIds';
import { writePhoneFiles } from '../../e2e/support/phone';
import { CHROMIUM_ARGS, ensureChromium } from '../lib/chromium';
import { serveApp } from '../lib/serve';
import { importFromApp } from './importFromApp';
import { type Measure, median } from './measure';
import { timeUnlock } from './openWallet';
import { built } from './startup';

const TOKENS = 500;
const FEW_TOKENS = 10;
const ROUNDS = 5;

type Visit = {
  url: string;
  files: Record<string, string>;
  password: string;
  /** The home is complete only when it shows this. */
  total?: string;
  /** Fails if the flags did not add the sections below the tokens, because both homes would then be the same. */
  hasSections?: boolean;
};

/**
 * Measures the home with many tokens on ten networks, twice. First it shows stored data while no network answers,
 * compared with a home that has only the networks' coins. Then, at a first unlock, it loads everything from the local
 * back ends, whose own time is included.
 */
export async function measureHome(): Promise<Measure[]> {
  const { filesWithTokens, measureUpdates, wallet } =
    await importFromApp<typeof import('./insideHome')>('./tools/bench/insideHome.ts');
  const folder = await built('web', '.');
  const world = await startLocalWorld({ blocks: 'instant' });
  const [silent, answering] = await Promise.all([serveApp({ folder }), serveApp({ folder, worldUrl: world.url })]);
  const browser = await chromium.launch({ executablePath: ensureChromium(), args: CHROMIUM_ARGS });
  try {
    const visit = { url: silent.url, password: wallet.password };
    const bare = await measureUnlock(browser, { ...visit, files: await filesWithTokens(0) });
    const full = await measureUnlock(browser, { ...visit, files: await filesWithTokens(TOKENS) });
    const files500 = await filesWithTokens(TOKENS);
    const plain = await measureUnlock(browser, { ...visit, files: { ...files500, ...withFlags(SECTIONS_OFF) } });
    const whole = await measureUnlock(browser, {
      ...visit,
      files: { ...files500, ...withFlags({}) },
      hasSections: true,
    });
    const total = await giveTokens(world.url, wallet.addresses[0]!);
    const { 'persist-AssetsController': _, ...files } = await filesWithTokens(0);
    const first = await measureUnlock(browser, { ...visit, url: answering.url, files, total });
    const few = await measureUpdates(FEW_TOKENS);
    const updates = await measureUpdates(TOKENS);
    return [
      { name: `unlock to a home of ${TOKENS} remembered tokens`, unit: 'ms', value: full.ms, bare: bare.ms },
      { name: 'the same with every section, and with none', unit: 'ms', value: whole.ms, bare: plain.ms, aim: 1.15 },
      { name: `first unlock to ${TOKENS} tokens read and priced`, unit: 'ms', value: first.ms },
      { name: `memory with ${TOKENS} remembered tokens`, unit: 'MB', value: full.megabytes, bare: bare.megabytes },
      { name: `memory with ${TOKENS} tokens read and priced`, unit: 'MB', value: first.megabytes },
      { name: `one balance update among ${TOKENS} tokens`, unit: 'ms', value: updates.balance },
      {
        name: `one pushed balance among ${TOKENS} tokens, and ${FEW_TOKENS}`,
        unit: 'ms',
        value: updates.push,
        bare: few.push,
      },
      { name: `new prices for all ${TOKENS} tokens`, unit: 'ms', value: updates.prices },
    ];
  } finally {
    await Promise.all([browser.close(), silent.stop(), answering.stop(), world.stop()]);
  }
}

const off = { enabled: false, minimumVersion: '0.0.0' };
/** Flags that switch off the home's sections below the tokens. */
const SECTIONS_OFF = {
  ...Object.fromEntries(Object.keys(homeFlags).map((flag) => [flag, undefined])),
  perpsEnabled: off,
  predictEnabled: off,
  moneyEnableMoneyAccount: off,
  moneyHubEnabled: off,
};

/** The flags that the phone remembers from its last run. */
const withFlags = (flags: object) => ({
  'persist-RemoteFeatureFlagController': JSON.stringify({
    remoteFeatureFlags: { ...remoteFlags, ...flags },
    cacheTimestamp: Date.now(),
  }),
});

/** Gives the owner one unit of each of many new tokens, and no coins. Returns their value as the home shows it. */
async function giveTokens(worldUrl: string, owner: `0x${string}`): Promise<string> {
  await controlWorld(worldUrl).setScenario('prices', 'everything');
  const prices = await Promise.all(
    mainNetworks.map(async ({ chainId }) => {
      const chain = connectToChain({ worldUrl, chainId });
      await chain.setBalance({ address: owner, value: 0n });
      const assetIds: string[] = [];
      while (assetIds.length < TOKENS / mainNetworks.length) {
        const token = await chain.deploy('Token', [`Token ${assetIds.length}`, `T${assetIds.length}`, 0]);
        await chain.mint({ token, to: owner, amount: 1n });
        assetIds.push(`eip155:${chainId}/erc20:${token.toLowerCase()}`);
      }
      // The stand-ins index a chain at its first request. That time must not be counted as the wallet's.
      await fetch(`${worldUrl}/tokens/tokens/${chainId}`);
      const answer = await fetch(`${worldUrl}/prices/v3/spot-prices?vsCurrency=usd&assetIds=${assetIds}`);
      return Object.values((await answer.json()) as Record<string, { price: number }>);
    }),
  );
  const total = prices.flat().reduce((sum, { price }) => sum + price, 0);
  return total.toLocaleString('en-US', { style: 'currency', currency: 'USD' });
}

async function measureUnlock(browser: Browser, { url, files, password, total, hasSections }: Visit) {
  const rounds: { ms: number; megabytes: number }[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    const page = await browser.newPage({ viewport: { width: 412, height: 915 } });
    await writePhoneFiles(page, url, files);
    await page.goto(url);
    const figure = `document.querySelector('[data-testid="${HomepageBalanceBreakdownTestIds.HERO_CONTENT}"]')`;
    const isComplete = total && `${figure}?.textContent === '${total}'`;
    const ms = await timeUnlock(page, { password, rows: 10, isComplete });
    if (hasSections) await page.getByTestId(HomepageDiscoveryPillsTestIds.CONTAINER).waitFor({ state: 'attached' });
    const devTools = await page.context().newCDPSession(page);
    await devTools.send('HeapProfiler.collectGarbage');
    rounds.push({ ms, megabytes: (await devTools.send('Runtime.getHeapUsage')).usedSize / 2 ** 20 });
    await page.close();
  }
  return { ms: median(rounds.map(({ ms }) => ms)), megabytes: median(rounds.map(({ megabytes }) => megabytes)) };
}
