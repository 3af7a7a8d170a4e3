/*
 * Builds the wallet, a bare app and a baseline app for the web and for Android, and turns every
 * build into figures that stand side by side. The Android bundles run in a simulated phone that
 * counts their work. The web bundles are served to Chromium, where a first button is pressed, and
 * the files of both are weighed. The three apps travel together as an `Each`, which forEach and
 * figures map app by app, so value, bare and baseline of a row come from the same step.
 */
import { readdirSync, readFileSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { type Browser, chromium } from 'playwright-core';
import { bundle } from '../lib/bundle';
import { CHROMIUM_ARGS, ensureChromium } from '../lib/chromium';
import { serveApp } from '../lib/serve';
import { readAndroidBundle } from '../simulated-android/AndroidBundle';
import { countCalls } from '../simulated-android/countCalls';
import { countStart, MOST_WORK, type StartWork } from '../simulated-android/countStart';
import { SimulatedAndroid } from '../simulated-android/SimulatedAndroid';
import type { StartPoint } from '../simulated-android/startPoints';
import { type Measure, median } from './measure';
import { newPhone } from './openWallet';

const ROUNDS = 7;
/**
 * Typed by the keys of StartWork, so a new counter there does not compile until it has a label
 * here. The order of the entries is the order of the rows.
 */
const WORK: Record<keyof StartWork, string> = {
  calls: 'calls of functions',
  modulesDefined: 'modules defined',
  addressesParsed: 'addresses parsed',
  storeChangesTold: 'store changes told',
  drawings: 'drawings',
};

/**
 * One value for each compared app. Steps that must wait go through forEach, plain calculations
 * through figures.
 */
type Each<Value> = { wallet: Value; bare: Value; baseline: Value };
type Start = { ms: number; busyMs: number; megabytes: number };

/** Compares the app's start with that of a bare app of the same runtime and of the baseline app. */
export async function measureStartup(): Promise<Measure[]> {
  const projects = { wallet: '.', bare: 'tools/bare-app', baseline: 'tools/baseline-app' };
  const web = await forEach(projects, (project) => built('web', project));
  const android = await forEach(projects, (project) => built('android', project));
  const starts = await measureStarts(web);
  // Takes the median of each field on its own, so the milliseconds and the megabytes of a row may
  // come from different rounds.
  const compare = (name: keyof Start) => figures(starts, (rounds) => median(rounds.map((start) => start[name])));
  const sizes = (folders: Each<string>, list: (folder: string) => string[]) =>
    figures(folders, (folder) => sizeOf(folder, list(folder)));
  return [
    ...(await countWork(android)),
    { name: 'time to the first answered press', unit: 'ms', ...compare('ms') },
    { name: 'work of the main thread until then', unit: 'ms', ...compare('busyMs') },
    { name: 'memory after start', unit: 'MB', ...compare('megabytes') },
    { name: 'web bundle, as loaded at start', unit: 'KB', ...sizes(web, scriptsOfPage) },
    { name: 'web bundle, with all loaded later', unit: 'KB', ...sizes(web, filesEndingIn('.js')) },
    { name: 'Android bytecode', unit: 'KB', ...sizes(android, filesEndingIn('.hbc')) },
  ];
}

/**
 * Throws with the bundler's output if the build fails, so no figure is taken from a folder that is
 * incomplete.
 */
export async function built(platform: 'web' | 'android', project: string): Promise<string> {
  const { folder, exitCode, output } = await bundle({ platform, project });
  if (exitCode !== 0) throw new Error(`${platform} bundle of ${project} failed:\n${output}`);
  return folder;
}

/** The work of the script engine predicts a phone's start better than any time in a browser. */
async function countWork(folders: Each<string>): Promise<Measure[]> {
  // Counting begins before the phone exists and is read after the press, so calls made while it is
  // constructed belong to the sum. The spread comes first, so that `calls` replaces a value of
  // that name in phone.work.
  const workOfOther = async (folder: string): Promise<StartWork> => {
    const bundle = readAndroidBundle(folder);
    const takeCalls = countCalls();
    const phone = new SimulatedAndroid(bundle);
    await phone.waitFor('press');
    return { ...phone.work, calls: takeCalls() };
  };
  // The other two apps are counted once, until the press. Every start point of the wallet is then
  // set against these same figures, while the limit differs from point to point.
  const bare = await workOfOther(folders.bare);
  const baseline = await workOfOther(folders.baseline);
  const wallet = readAndroidBundle(folders.wallet);
  const measures: Measure[] = [];
  for (const point of Object.keys(MOST_WORK) as StartPoint[]) {
    const { work } = await countStart(wallet, point);
    for (const [key, name] of Object.entries(WORK) as [keyof StartWork, string][]) {
      const against = { bare: bare[key], baseline: baseline[key], limit: MOST_WORK[point][key] };
      measures.push({ name: `until the ${point}: ${name}`, unit: '', value: work[key], ...against });
    }
  }
  return measures;
}

/** The apps start in turns, so that other load on the machine affects them equally. */
async function measureStarts(folders: Each<string>): Promise<Each<Start[]>> {
  const servers = await forEach(folders, (folder) => serveApp({ folder }));
  const browser = await chromium.launch({ executablePath: ensureChromium(), args: CHROMIUM_ARGS });
  const rounds: Each<Start>[] = [];
  try {
    // One round starts each app once, so seven rounds make 21 starts. No two overlap, because
    // forEach waits for one before it begins the next.
    while (rounds.length < ROUNDS) rounds.push(await forEach(servers, ({ url }) => measureStart(browser, url)));
  } finally {
    // Runs after a failed start too, or the browser and the three servers would outlive the
    // measurement.
    await Promise.all([browser.close(), forEach(servers, (server) => server.stop())]);
  }
  // Turns the list of rounds, each with three apps, into one list of starts per app.
  const of = (app: keyof Each<Start>) => rounds.map((round) => round[app]);
  return { wallet: of('wallet'), bare: of('bare'), baseline: of('baseline') };
}

async function forEach<From, To>(each: Each<From>, work: (from: From) => Promise<To>): Promise<Each<To>> {
  // The awaits inside the literal run one after the other. With Promise.all, the apps would
  // compete for the processor while they are timed.
  return { wallet: await work(each.wallet), bare: await work(each.bare), baseline: await work(each.baseline) };
}

function figures<From>(each: Each<From>, read: (from: From) => number) {
  return { value: read(each.wallet), bare: read(each.bare), baseline: read(each.baseline) };
}

async function measureStart(browser: Browser, url: string): Promise<Start> {
  const page = await newPhone(browser);
  const devTools = await page.context().newCDPSession(page);
  // The thread's own clock stands still while other programs have the processor.
  await devTools.send('Performance.enable', { timeDomain: 'threadTicks' });
  // Goes on as soon as the document begins to load, so the script below is already looking for a
  // button while the app still starts.
  await page.goto(url, { waitUntil: 'commit' });
  const ms = await page.evaluate(pressUntilAnswered);
  // Read before the garbage collection below, whose work would otherwise count as work of the
  // start. A missing metric becomes NaN, which shows in the output, where a zero would look like a
  // result.
  const { metrics } = await devTools.send('Performance.getMetrics');
  const busySeconds = metrics.find(({ name }) => name === 'TaskDuration')?.value ?? Number.NaN;
  // Without this, the heap would also contain garbage whose amount depends on when the engine last
  // cleaned up.
  await devTools.send('HeapProfiler.collectGarbage');
  const { usedSize } = await devTools.send('Runtime.getHeapUsage');
  await page.close();
  return { ms, busyMs: busySeconds * 1000, megabytes: usedSize / 2 ** 20 };
}

/** Runs in the page. Presses the first button, and resolves with the time at which the page has responded. */
function pressUntilAnswered(): Promise<number> {
  // Playwright sends this function to the page as source text, so it cannot use imports or
  // constants of this module.
  return new Promise((resolve, reject) => {
    // Once the promise has resolved, this late rejection has no effect, so the timer need not be
    // cleared.
    setTimeout(() => reject(new Error('The page has not answered a press')), 60_000);
    const tick = () => {
      const target = document.querySelector<HTMLElement>('#root [role="button"], #root [tabindex="0"]');
      // No button has been drawn yet, so it looks again in the next frame.
      if (!target) return void requestAnimationFrame(tick);
      // Only changed text counts as an answer: an animation changes the page with or without the press.
      const words = document.body.textContent;
      const observer = new MutationObserver(() => {
        if (document.body.textContent === words) return;
        observer.disconnect();
        resolve(performance.now());
      });
      // Observes before the click, so that a change made during the click itself is noticed as
      // well.
      observer.observe(document.body, { subtree: true, childList: true, characterData: true });
      target.click();
    };
    tick();
  });
}

function scriptsOfPage(folder: string): string[] {
  // The lookbehind keeps only the path. A path such as /a.js still lands inside the folder,
  // because join does not treat a later leading slash as a root. A page without such tags gives an
  // empty list, and so a size of 0.
  return readFileSync(join(folder, 'index.html'), 'utf8').match(/(?<=<script src=")[^"]+/g) ?? [];
}

/**
 * Returns a function, so that it fits the `list` parameter of sizes. The names are relative to the
 * folder, as sizeOf expects.
 */
function filesEndingIn(extension: string) {
  return (folder: string) =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' }).filter((name) => name.endsWith(extension));
}

function sizeOf(folder: string, names: string[]): number {
  // Sums bytes and divides once: files of 1024 and 2048 bytes give 3.
  return names.reduce((sum, name) => sum + statSync(join(folder, name)).size, 0) / 1024;
}
