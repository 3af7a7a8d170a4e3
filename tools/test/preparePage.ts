import { vi } from 'vitest';
import { type Locator, page } from 'vitest/browser';
import { worldUrl } from '~/test/worldUrl';
import { CLOCK_FAST_MS, moveClock } from './moveClock';

if (CLOCK_FAST_MS) moveClock(CLOCK_FAST_MS);

// Reanimated and the phone runtime read this name before any module has run.
Object.assign(globalThis, { global: globalThis });

// The build settings are read when they are first imported, which is after this.
process.env.EXPO_PUBLIC_LOCAL_WORLD = worldUrl;

// The content fills the window, as on the app's own page.
const style = document.createElement('style');
style.textContent = 'html, body, body > div { height: 100%; margin: 0 } body > div { display: flex }';
document.head.append(style);

// A test with such a call would pass alone. In a whole run, it would miss modules that are already loaded, or change
// them for other files.
for (const name of ['mock', 'doMock', 'resetModules'] as const) {
  vi[name] = () => {
    throw new Error(`Screen tests share their modules, so vi.${name} has no place in them: use vi.spyOn on an object.`);
  };
}

const bareWords: string[] = [];
const logError = console.error;
console.error = (...parts: unknown[]) => {
  const words = /^Unexpected text node: (.*\S.*)\. A text node/s.exec(String(parts[0]))?.[1];
  if (words) bareWords.push(words);
  logError(...parts);
};

/** The words that have been drawn outside a Text since the last call. A browser shows them; a phone does not. */
export const takeBareWords = () => bareWords.splice(0);

/**
 * Makes the error of a missing element end with the words on the page. Otherwise it prints the page's elements, which are
 * nested so deeply that only the outermost fit.
 */
export function printPageText(error: { message: string; stack?: string }): void {
  if (!error.message.startsWith('Cannot find element')) return;
  const [, elements = ''] = /(\n\n.*)/s.exec(error.message) ?? [];
  // biome-ignore lint/performance/useDomNodeTextContent: the text of hidden screens must not be printed.
  const words = `. The page says: ${document.body.innerText.replace(/\s*\n\s*/g, ' | ')}`;
  error.stack = error.stack?.replace(elements, () => words);
  error.message = error.message.replace(elements, () => words);
}

// Shorter timers are kept: a library that batches its work would wait forever without its timer.
const LONG_MS = 1000;
const longTimers: number[] = [];
for (const name of ['setTimeout', 'setInterval'] as const) {
  const start: Window['setTimeout'] = window[name].bind(window);
  const startAndNote: typeof start = (handler, delayMs = 0, ...args) => {
    const id = start(handler, delayMs, ...args);
    if (delayMs >= LONG_MS) longTimers.push(id);
    return id;
  };
  Object.assign(window, { [name]: startAndNote });
}

/**
 * Cancels timers that a test has left, such as the one that empties the clipboard after a minute: they would fire in
 * another test.
 */
export function cancelLongTimers(): void {
  for (const id of longTimers.splice(0)) clearTimeout(id);
}

// On a busy machine, the browser sometimes loses a press for which it had to scroll, or a button is disabled just before the
// press arrives. Then press again, as a user would.
let pressCount = 0;
const notePress = ({ target }: Event) => {
  if (!(target as Element).closest(':disabled, [aria-disabled=true]')) pressCount++;
};
document.addEventListener('pointerdown', notePress, true);
const locators: Locator = Object.getPrototypeOf(page.getByTestId(''));
for (const name of ['click', 'dblClick'] as const) {
  const press = locators[name];
  locators[name] = async function (options) {
    const before = pressCount;
    await orSoonAfter(name.toLowerCase(), press.call(this, options));
    if (pressCount === before) await press.call(this, options);
  };
}

const ANSWER_PATIENCE_MS = 500;

/**
 * Waits for a press, but not much longer than until it has arrived on the page. A busy machine can take seconds to report
 * that, and a toast that the press has shown would be gone by then.
 */
async function orSoonAfter(event: string, press: Promise<void>): Promise<void> {
  const listening = new AbortController();
  const arrived = new Promise<void>((resolve) => {
    const wait = () => void setTimeout(resolve, ANSWER_PATIENCE_MS);
    document.addEventListener(event, wait, { capture: true, signal: listening.signal });
  });
  await Promise.race([press, arrived]).finally(() => listening.abort());
}
