/*
 * Runs the generated reply scripts in separate contexts against fake windows, and compares what
 * each window heard.
 */
import { runInNewContext } from 'node:vm';
import { expect, it } from 'vitest';
import { JS_IFRAME_POST_MESSAGE_TO_PROVIDER, JS_POST_MESSAGE_TO_PROVIDER } from './index';

const SITE = 'https://harbor.example';
/**
 * The data would end a string literal, a statement or a script element if it were inserted
 * unescaped.
 */
const message = { name: 'nembra-provider', data: '"}); stolen(); //\n\u2028</script>' };

function openWindow(origin: string) {
  const heard: unknown[] = [];
  const window = {
    location: { origin },
    frames: [] as object[],
    MessageEvent: class {
      constructor(
        readonly type: string,
        readonly init: { data: unknown; source: unknown },
      ) {}
    },
    postMessage: (data: unknown, target: string) => heard.push([data, target]),
    // Records the origin only if the event names this window as its source, and false otherwise.
    dispatchEvent: ({ init }: { init: { data: unknown; source: unknown } }) =>
      heard.push([init.data, init.source === window && origin]),
  };
  return { window, read: () => JSON.parse(JSON.stringify(heard)) };
}

it('delivers a message unchanged, and only to the intended page', () => {
  // The other origin begins with the whole of SITE, so a comparison of prefixes would wrongly
  // accept it.
  const [site, other] = [openWindow(SITE), openWindow(`${SITE}.thief.example`)];
  for (const { window } of [site, other]) runInNewContext(JS_POST_MESSAGE_TO_PROVIDER(message, SITE), { window });
  expect([site.read(), other.read()]).toEqual([[[message, SITE]], []]);
});

it('finds the frame of an origin among inaccessible frames of other origins', () => {
  const [page, frame] = [openWindow('https://top.example'), openWindow(SITE)];
  const closed = Object.defineProperty({}, 'location', {
    get() {
      throw new Error('Blocked a frame from accessing a cross-origin frame');
    },
  });
  // The inaccessible frame comes first, so the script must survive its error to reach the right
  // one.
  page.window.frames.push(closed, frame.window);
  runInNewContext(JS_IFRAME_POST_MESSAGE_TO_PROVIDER(message, SITE), { window: page.window });
  expect([page.read(), frame.read()]).toEqual([[], [[message, SITE]]]);
});
