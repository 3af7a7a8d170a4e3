/*
 * Opens the wallet with a stored collection of NFTs, rests, and then scrolls the full grid in the
 * page. Each visit has a page of its own, while the app's server, the local world and the browser
 * are shared by all rounds. A visit returns the time of a frame, the number of pictures requested
 * before scrolling and the number of items in sight. The first is compared between a large and a
 * small collection, the other two with each other for the large one.
 */
import type { Nft } from '@nembra/nft-controller';
import { startLocalWorld, testWallets } from 'local-world';
import { type Browser, chromium } from 'playwright-core';
import { toHex } from 'viem';
import { homepageSectionTitleTestId } from '~/components/UI/Homepage/testIds';
import { NftTestIds } from '~/components/UI/Nfts/testIds';
import { CHROMIUM_ARGS, ensureChromium } from '../lib/chromium';
import { serveApp } from '../lib/serve';
import { type Measure, median } from './measure';
import { newPhone, openWallet } from './openWallet';
import { built } from './startup';

const MANY = 2_000;
const FEW = 30;
const ROUNDS = 3;
/** After an unlock the wallet signs in and derives the keys of its sync. That work must not disturb the scrolling. */
const REST_MS = 10_000;
/** The grid may load the pictures of at most this many screens. */
const MOST_SCREENS_AHEAD = 3;
const wallet = testWallets.funded;

/** Compares the grid of a large collection with that of a few NFTs. */
export async function measureNfts(): Promise<Measure[]> {
  const world = await startLocalWorld({});
  const app = await serveApp({ folder: await built('web', '.'), worldUrl: world.url });
  const browser = await chromium.launch({ executablePath: ensureChromium(), args: CHROMIUM_ARGS });
  const many: Visit[] = [];
  const few: Visit[] = [];
  try {
    // Small and large collections alternate, so a machine that slows down over time affects both.
    for (let round = 0; round < ROUNDS; round++) {
      few.push(await visit(browser, app.url, FEW));
      many.push(await visit(browser, app.url, MANY));
    }
  } finally {
    await Promise.all([browser.close(), app.stop(), world.stop()]);
  }
  const read = (visits: Visit[], name: keyof Visit) => median(visits.map((one) => one[name]));
  return [
    {
      name: `grid of ${MANY} NFTs, not ${FEW}: a frame of scrolling`,
      unit: 'ms',
      value: read(many, 'frameMs'),
      bare: read(few, 'frameMs'),
      aim: 1.3,
    },
    {
      unit: 'pictures',
      name: `pictures fetched for a grid of ${MANY} NFTs before it moves, and those in sight`,
      value: read(many, 'fetched'),
      bare: read(many, 'inSight'),
      aim: MOST_SCREENS_AHEAD,
    },
  ];
}

/**
 * `frameMs` is the mean of one visit, `fetched` counts distinct picture addresses, and `inSight`
 * counts items that begin above the lower edge of the window.
 */
type Visit = { frameMs: number; fetched: number; inSight: number };

const PICTURES = 'https://pictures.example/';

/**
 * The items are spread over 40 contract addresses: index 0 and index 40 both get address 1, index
 * 41 gets address 2. So 2,000 items make 50 for each contract, and 30 items have one each.
 */
function createNfts(count: number): Nft[] {
  return Array.from({ length: count }, (_, index) => ({
    address: toHex(1 + (index % 40), { size: 20 }),
    tokenId: `${index}`,
    chainId: '0x1',
    standard: 'ERC721',
    name: `Evening ${index}`,
    image: `${PICTURES}${index}.png`,
    isCurrentlyOwned: true,
  }));
}

async function visit(browser: Browser, url: string, count: number): Promise<Visit> {
  const page = await newPhone(browser);
  // A set, so a picture that is requested twice counts once.
  const fetched = new Set<string>();
  await page.route(`${PICTURES}**`, (route) => {
    fetched.add(route.request().url());
    // For an SVG the browser creates a whole document, whose time would count as the grid's.
    return route.fulfill({ path: 'app/images/polygon.png' });
  });
  // The owner's address is the key in lower case, followed by the chain. `openWallet` lets this
  // file replace one of the same name from the wallet.
  const owned = JSON.stringify({ allNfts: { [wallet.addresses[0].toLowerCase()]: { '0x1': createNfts(count) } } });
  await openWallet(page, url, { wallet, files: { 'persist-NftController': owned } });
  await page.getByTestId(homepageSectionTitleTestId('nfts')).click();
  const grid = page.getByTestId(NftTestIds.FULL_VIEW);
  await grid.getByTestId(NftTestIds.GRID_ITEM('0')).waitFor();
  await page.waitForTimeout(REST_MS);
  // Read before scrolling, because the route keeps adding to the set while the grid moves.
  const before = fetched.size;
  const result = await grid.evaluate(scroll);
  await page.close();
  return { ...result, fetched: before };
}

/** Runs in the page. A short grid is scrolled down and up again. */
async function scroll(grid: HTMLElement): Promise<Pick<Visit, 'frameMs' | 'inSight'>> {
  const frames = 180;
  const nextFrame = () => new Promise(requestAnimationFrame);
  const items = [...grid.querySelectorAll('[data-testid^="nft-grid-item-"]')];
  const inSight = items.filter((item) => item.getBoundingClientRect().top < innerHeight).length;
  // Takes the first div whose content is over 100 pixels taller than its box and whose style lets
  // it scroll.
  const list = [...grid.querySelectorAll('div')].find(
    (one) => one.scrollHeight > one.clientHeight + 100 && /auto|scroll/.test(getComputedStyle(one).overflowY),
  );
  if (!list) throw new Error('The grid cannot be scrolled');
  let step = 60;
  const start = performance.now();
  for (let frame = 0; frame < frames; frame++) {
    const place = list.scrollTop;
    list.scrollTop += step;
    // The browser keeps `scrollTop` within its range, so an unchanged place means that an end is
    // reached. With 150 pixels of room the list goes to 60, 120 and 150, stays there for one
    // frame, and then turns back to 90.
    if (list.scrollTop === place) step = -step;
    await nextFrame();
  }
  return { frameMs: (performance.now() - start) / frames, inSight };
}
