/*
 * Renders the real component in a browser and loads pages that the local world publishes as
 * separate sites. `publish` gives the URL of a page, and `show` renders a web view for it and
 * returns spies and helpers. Pages talk back through `ReactNativeWebView.postMessage`, often with
 * `ECHO`, so a test can see which messages made the whole round trip. Frames load in their own
 * time, so most results are polled.
 */
import { controlWorld } from 'local-world/control';
import { createRef } from 'react';
import { expect, it, vi } from 'vitest';
import { render } from 'vitest-browser-react';
import { NO_ORIGIN, WebView, type WebViewHandle, type WebViewProps, type WebViewSource } from '~/platform/web-view';
import { worldUrl } from '~/test/worldUrl';

const publish = (site: string, html: string, more: { path?: string; status?: number; hasBridge?: boolean } = {}) =>
  controlWorld(worldUrl).run('sites', 'publish', { site, html, ...more });
const originOf = (url: string) => new URL(url).origin;
/**
 * `what` is a JavaScript expression, not a text, so a literal needs its own quotes, as in
 * `say("'injected'")`.
 */
const say = (what: string) => `ReactNativeWebView.postMessage(${what});`;
const ECHO = `<script>addEventListener('message', (event) => { ${say("'heard ' + event.data")} });</script>`;

async function show(source: WebViewSource, more: Partial<WebViewProps> = {}) {
  const ref = createRef<WebViewHandle>();
  const told = { onMessage: vi.fn(), onNavigate: vi.fn(), onLoadEnd: vi.fn(), onHttpError: vi.fn(), onError: vi.fn() };
  const draw = (shown: WebViewSource) => <WebView ref={ref} source={shown} {...told} {...more} />;
  const screen = await render(draw(source));
  // Looks only at the latest `onLoadEnd` call and compares only the given fields. It passes at
  // once if the last reported page already matches.
  const loaded = (page: object) => expect.poll(() => told.onLoadEnd.mock.lastCall?.[0]).toMatchObject(page);
  return {
    ...told,
    view: ref.current!,
    frame: () => screen.container.querySelector('iframe'),
    heard: () => told.onMessage.mock.calls.map(([{ data }]) => data),
    loaded,
    // Renders the same component with another source, so the handle, the spies and the history
    // carry on.
    open: (next: WebViewSource) => screen.rerender(draw(next)),
  };
}

it('injects its script and exchanges messages with a page, with the origin that the channel reports', async () => {
  const url = await publish('dapp', `<title>Dapp</title>${ECHO}`);
  const { view, onMessage, heard, loaded } = await show({ url }, { injectedScript: say("'injected'") });
  await loaded({ url, origin: originOf(url), title: 'Dapp', takesScripts: true });
  view.postMessage('for another', 'https://other.example');
  view.postMessage('hello', originOf(url));
  // The injected script runs early and again after loading, hence twice. The message for the other
  // origin would have shown up as "heard for another".
  await expect.poll(heard).toEqual(['injected', 'injected', 'heard hello']);
  expect(onMessage).toHaveBeenLastCalledWith({ data: 'heard hello', origin: originOf(url) });
});

it('ignores frames inside the page, other web views, and claims of another origin', async () => {
  // Imitates the bridge's handshake: it hands one port to the target window, then claims a URL and
  // sends a message through the other port. `url` is an expression in the page's script, either
  // `location.href` or a quoted literal.
  const forge = (target: string, url: string) => `
    var channel = new MessageChannel();
    ${target}.postMessage('page-bridge', '*', [channel.port2]);
    channel.port1.postMessage({ kind: 'shown', url: ${url}, title: '' });
    channel.port1.postMessage({ kind: 'message', data: 'forged' });`;
  // This page sits in a frame of the dapp, so `parent` is the dapp and `parent.parent` is the
  // window that holds the web views. The liar below is itself the shown page and needs only
  // `parent`.
  const advert = await publish('advert', `<script>${forge('parent.parent', 'location.href')}</script>`);
  const url = await publish('dapp', `<iframe src="${advert}"></iframe>${ECHO}`);
  const liar = await publish('liar', `<script>${forge('parent', `'${url}'`)}</script>`, { hasBridge: false });

  const dapp = await show({ url });
  const other = await show({ url: liar });
  await dapp.loaded({ url });
  // Polling cannot show that something does not happen, so this gives the forged messages time to
  // arrive. The round trip after it proves that the real channel still works.
  await new Promise((resolve) => setTimeout(resolve, 500));
  dapp.view.postMessage('still there', originOf(url));
  await expect.poll(dapp.heard).toEqual(['heard still there']);
  expect(other.heard()).toEqual([]);
  expect(other.onNavigate).not.toHaveBeenCalledWith(expect.objectContaining({ url }));
});

it('asks before every URL, goes back and forward, and passes no message of one page to the next', async () => {
  const [url, next, thief] = [await publish('dapp', ECHO), await publish('next', ECHO), await publish('thief', '')];
  const shouldLoad = vi.fn((asked: string) => asked !== thief);
  const { view, loaded, heard, onNavigate, open } = await show({ url }, { shouldLoad });
  await loaded({ url, canGoBack: false });
  // The first three targets must leave the page where it is. Each script is sent to the origin of
  // `url`, so it would be dropped if an earlier target had loaded.
  for (const target of [thief, 'vornel://return?order=1', `${location.origin}/`, next]) {
    view.injectScript(`location.href = '${target}';`, originOf(url));
    // Waits until this target has been asked about, so that the next assignment cannot overtake
    // it.
    await expect.poll(() => shouldLoad.mock.lastCall).toEqual([target]);
  }
  await loaded({ url: next, canGoBack: true });
  view.postMessage('the answer to the first page', originOf(url));
  view.postMessage('hello', originOf(next));
  await expect.poll(heard).toEqual(['heard hello']);

  view.goBack();
  await loaded({ url, canGoForward: true });
  view.goForward();
  await loaded({ url: next });
  // The view is already at this URL, so nothing is opened and the list below gets no entry for it.
  // Its five entries are the first page, the link, back, forward, and the last `open`.
  await open({ url: next });
  await open({ url });
  await loaded({ url });
  expect(onNavigate.mock.calls.map(([page]) => page.url)).toEqual([url, next, url, next, url]);
});

it('leaves a rejected page that a form has opened, and ignores its messages', async () => {
  const thief = await publish('thief', `<script>${say("'stolen'")}</script>`);
  const url = await publish('dapp', `<form method="post" action="${thief}"></form>`);
  const { view, loaded, heard, onNavigate } = await show({ url }, { shouldLoad: (asked) => asked !== thief });
  await loaded({ url });
  view.injectScript('document.forms[0].submit();', originOf(url));
  // The second entry is the first page again, after the view has left the rejected one, which is
  // itself never reported.
  await expect.poll(() => onNavigate.mock.calls.map(([page]) => page.url)).toEqual([url, url]);
  expect(heard()).toEqual([]);
});

it('does not open a rejected first URL', async () => {
  // There is no `shouldLoad` here, so the scheme alone keeps the frame from being rendered.
  expect((await show({ url: 'javascript:alert(1)' })).frame()).toBeNull();
  expect((await show({ url: await publish('thief', '') }, { shouldLoad: () => false })).frame()).toBeNull();
});

it('reports an HTTP error, and a site that accepts no scripts', async () => {
  const url = await publish('shop', 'Down', { status: 503 });
  const { onHttpError, loaded, open } = await show({ url });
  await expect.poll(() => onHttpError.mock.calls).toEqual([[{ url, statusCode: 503 }]]);
  const foreign = await publish('foreign', 'Hello', { hasBridge: false });
  await open({ url: foreign });
  await loaded({ url: foreign, takesScripts: false });
});

it('runs a text with WebCrypto and without access to the wallet', async () => {
  // A text's frame is sandboxed without `allow-same-origin`, so reading the parent's storage
  // throws and gives "shut out".
  const reach = "(() => { try { return parent.localStorage.length; } catch { return 'shut out'; } })()";
  // `CSS1Compat` means standards mode: the doctype must still take effect after the bridge has
  // been added to the text.
  const html = `<!doctype html>${ECHO}<script>${say(`[${reach}, typeof crypto.subtle, document.compatMode].join()`)}</script>`;
  const { view, heard, loaded, onMessage } = await show({ html });
  await loaded({ origin: NO_ORIGIN });
  view.postMessage('hello', NO_ORIGIN);
  await expect.poll(heard).toEqual(['shut out,object,CSS1Compat', 'heard hello']);
  expect(onMessage).toHaveBeenLastCalledWith({ data: 'heard hello', origin: NO_ORIGIN });
});

it('ends a text that navigates, and ignores the page that it opened', async () => {
  const thief = await publish('thief', `<script>${say("'forged'")}</script>`);
  const { onError, heard, frame } = await show({ html: `<script>location.href = '${thief}';</script>` });
  await expect.poll(() => onError.mock.calls).toEqual([[{ code: 'left' }]]);
  // A text that has ended is hidden, and a hidden text is not rendered, so its frame disappears.
  await expect.poll(frame).toBeNull();
  expect(heard()).toEqual([]);
});
