/*
 * Drives a `PhoneChannel` without a phone: the tests play the native events by hand and check what
 * reaches the props and the view. `open` attaches a view made of spies, opens the source and lets
 * its page arrive, so a test starts with an origin that is already accepted. After that, `arrive`
 * changes the page and `hear` plays a message from a frame.
 */
import { runInNewContext } from 'node:vm';
import { expect, it, vi } from 'vitest';
import { PhoneChannel } from './PhoneChannel';
import { NO_ORIGIN, type WebViewSource } from './types';

const DAPP = 'https://dapp.example';
const THIEF = 'https://thief.example';
const TEXT = 'https://1234.invalid';

/** Simulates the web view, based on its Android source code. */
function open(source: WebViewSource) {
  const props = {
    source,
    shouldLoad: vi.fn((url: string) => !url.startsWith(THIEF)),
    onMessage: vi.fn(),
    onNavigate: vi.fn(),
    onError: vi.fn(),
  };
  const setHidden = vi.fn();
  const channel = new PhoneChannel({ getProps: () => props, setHidden }, TEXT);
  const view = {
    injectJavaScript: vi.fn(),
    goBack: vi.fn(),
    goForward: vi.fn(),
    reload: vi.fn(),
    stopLoading: vi.fn(),
  };
  channel.view = view;
  // `canGoBack` is true, so a rejected page must lead to `goBack` and not only to `stopLoading`.
  const arrive = (url: string) => channel.arrive({ url, title: '', canGoBack: true, canGoForward: false });
  // A text arrives as `about:blank`, which has no web origin. The channel then assumes the text's
  // own origin, so this does not count as navigating away.
  if (channel.open(source)) arrive('url' in source ? source.url : 'about:blank');
  return { ...props, channel, view, setHidden, arrive };
}

it.each([
  { who: 'the page', url: DAPP, heardAs: DAPP },
  { who: 'an advert inside it', url: 'https://advert.example' },
  { who: 'a frame whose name begins alike', url: `${DAPP}.thief.example` },
  { who: 'a frame on another port', url: `${DAPP}:8443` },
  { who: 'a sandboxed frame', url: 'null' },
  { who: 'any frame on an old phone, which names the top page', url: `${DAPP}/`, heardAs: NO_ORIGIN },
])('reports the origin of $who as $heardAs', ({ url, heardAs }) => {
  const { channel, onMessage } = open({ url: `${DAPP}/` });
  channel.hear({ data: 'hello', url });
  expect(onMessage.mock.calls).toEqual(heardAs ? [[{ data: 'hello', origin: heardAs }]] : []);
});

it('opens a link for a new window in the same view, but no script URL', () => {
  const { channel, view } = open({ url: DAPP });
  // The quote in the second URL must come out escaped, or it would end the string literal inside
  // the script.
  for (const url of ['javascript:steal()', `${DAPP}/terms?"`]) channel.openHere(url);
  expect(view.injectJavaScript.mock.calls).toEqual([[`location.href = "${DAPP}/terms?\\"";\ntrue;`]]);
});

it('ignores messages of the previous page', () => {
  const { channel, arrive, onMessage } = open({ url: DAPP });
  arrive('https://next.example/');
  channel.hear({ data: 'late', url: DAPP });
  expect(onMessage).not.toHaveBeenCalled();
});

it('sends a message unchanged to its origin, and not to a page that has loaded meanwhile', () => {
  const { channel, view } = open({ url: DAPP });
  // If this were pasted into the script without escaping, the quote would end the string and
  // `stolen()` would run as code.
  const data = '"}); stolen(); //\n\u2028</script>';
  channel.handle.postMessage(data, DAPP);
  channel.handle.postMessage('for another', THIEF);
  const runAt = (origin: string) => {
    const heard: string[] = [];
    const page = { location: { origin }, MessageEvent, dispatchEvent: (event: MessageEvent) => heard.push(event.data) };
    // The page object serves as the script's global scope. Only the message for `DAPP` became a
    // script, as the channel drops the other at once. Running that script at `THIEF` shows that it
    // also checks the origin itself.
    for (const [script] of view.injectJavaScript.mock.calls) runInNewContext(script, page);
    return heard;
  };
  expect(runAt(DAPP)).toEqual([data]);
  expect(runAt(THIEF)).toEqual([]);
});

it.each(['file:///data/vault', 'intent://pay#Intent;end', 'javascript:steal()', 'vornel://return'])(
  'tells of %s and never loads it',
  (url) => {
    const { channel, shouldLoad } = open({ url: DAPP });
    // The `shouldLoad` spy would allow these URLs, so the refusal comes from their scheme. It is
    // still asked first, which is how the app learns of such a link.
    expect([channel.mayLoad(url), channel.open({ url })]).toEqual([false, false]);
    expect(shouldLoad).toHaveBeenLastCalledWith(url);
  },
);

it.each([
  { how: 'by a POST, unasked', wasAsked: false },
  { how: 'because the answer came too late', wasAsked: true },
])('leaves a rejected page that has loaded $how', ({ wasAsked }) => {
  const { channel, arrive, view, setHidden, shouldLoad, onMessage, onNavigate } = open({ url: `${DAPP}/` });
  if (wasAsked) channel.mayLoad(`${THIEF}/`);
  arrive(`${THIEF}/`);
  channel.hear({ data: 'hello', url: THIEF });
  // One question for each page in both cases: `arrive` reuses the last answer if it was for the
  // same address, and asks otherwise.
  expect(shouldLoad.mock.calls.flat()).toEqual([`${DAPP}/`, `${THIEF}/`]);
  expect(onMessage).not.toHaveBeenCalled();
  expect(onNavigate).toHaveBeenCalledOnce();
  expect(setHidden).toHaveBeenLastCalledWith(true);
  expect(view.goBack).toHaveBeenCalledOnce();
  arrive(`${DAPP}/`);
  expect(setHidden).toHaveBeenLastCalledWith(false);
});

it.each(['mayLoad', 'arrive'] as const)('ends a text that navigates, seen by %s', (seenBy) => {
  const { channel, arrive, onMessage, onError, view } = open({ html: '<p>Chart</p>' });
  channel.hear({ data: 'ready', url: TEXT });
  // The answer is false even though `shouldLoad` would allow this URL, since a text may not
  // navigate at all.
  if (seenBy === 'mayLoad') expect(channel.mayLoad(DAPP)).toBe(false);
  arrive(DAPP);
  for (const url of [DAPP, 'null']) channel.hear({ data: 'forged', url });
  channel.handle.postMessage('secret', NO_ORIGIN);
  expect(onMessage.mock.calls).toEqual([[{ data: 'ready', origin: NO_ORIGIN }]]);
  // After `mayLoad`, the later `arrive` sees the same navigation again. The origin is already
  // cleared by then, so the error is not repeated.
  expect(onError.mock.calls).toEqual([[{ code: 'left' }]]);
  expect(view.injectJavaScript).not.toHaveBeenCalled();
});

it('ignores frames inside a text, and the text itself once a URL has been opened', () => {
  const { channel, onMessage } = open({ html: '<p>Chart</p>' });
  for (const url of ['null', THIEF]) channel.hear({ data: 'forged', url });
  channel.hear({ data: 'on an old phone', url: 'about:blank' });
  // No page arrives after this. Opening a URL clears the text's origin at once, so the late
  // message finds none to match.
  channel.open({ url: DAPP });
  channel.hear({ data: 'late', url: TEXT });
  expect(onMessage.mock.calls).toEqual([[{ data: 'on an old phone', origin: NO_ORIGIN }]]);
});
