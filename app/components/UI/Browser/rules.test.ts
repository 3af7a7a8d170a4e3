/*
 * Checks the browser's rules without drawing anything: stored state, the choice of mounted tabs,
 * page search, messages from pages, gesture decisions and dapp links. Most cases call plain
 * functions with small inputs placed at or next to a limit; the first runs real actions through a
 * store, and the message test uses a host made of mocks.
 */
import { expect, it, vi } from 'vitest';
import { addBookmark, removeBookmark } from '~/actions/bookmarks';
import { addToHistory, closeTab, createNewTab, forgetBrowser } from '~/actions/browser';
import type { OpenedLink } from '~/core/DeeplinkManager';
import { selectBrowserHistoryWithType } from '~/selectors/browser';
import { createStore } from '~/store/createStore';
import { pickPersisted, rehydrate } from '~/store/rootReducer';
import { alerts } from '~/util/alert';
import { AppLogger } from '~/util/logger';
import { dappLink } from './dappLink';
import { beginGesture, decideTouch, isComplete } from './gestures/rules';
import { type PageResult, searchPages } from './search/searchPages';
import { MAX_MESSAGE_LENGTH, type MessageHost, onMessage } from './tab/onMessage';
import { getMountedTabIds } from './tabs/getMountedTabIds';

it('keeps tabs, history and favorites after a restart, and never gives two tabs the same id', () => {
  const store = createStore();
  // The clock stands still during the dispatches, so the expected order cannot come from differing
  // timestamps.
  vi.useFakeTimers();
  for (const action of [
    createNewTab('https://a.example/'),
    createNewTab('https://b.example/'),
    closeTab(2),
    createNewTab('https://c.example/'),
    addToHistory({ url: 'https://a.example/', name: '' }),
    addToHistory({ url: 'https://c.example/', name: 'C' }),
    addToHistory({ url: 'https://a.example/', name: 'A' }),
    addBookmark({ url: 'https://a.example/', name: 'A' }),
    addBookmark({ url: 'https://a.example/', name: 'Again' }),
    addBookmark({ url: 'https://c.example/', name: 'C' }),
    removeBookmark({ url: 'https://a.example/' }),
  ])
    store.dispatch(action);
  vi.useRealTimers();
  const next = createStore();
  // The trip through JSON drops whatever text cannot hold, as saving and reading the state would.
  next.dispatch(rehydrate(JSON.parse(JSON.stringify(pickPersisted(store.getState())))));
  const { browser, bookmarks } = next.getState();
  // Tab 2 was closed before the third was created, and the new tab still gets 3, not the free
  // number.
  expect([browser.tabs.map(({ id }) => id), browser.activeTab]).toEqual([[1, 3], 3]);
  // A was added twice, and one removal leaves no trace of it.
  expect(bookmarks).toEqual([{ url: 'https://c.example/', name: 'C' }]);
  // A was visited before and after C but appears once, in first place and under its later name.
  expect(selectBrowserHistoryWithType(next.getState()).map(({ name }) => name)).toEqual(['A', 'C']);
  next.dispatch(forgetBrowser());
  // Forgetting the browser clears the bookmarks too, although they are a separate part of the
  // state.
  expect(next.getState()).toMatchObject({ bookmarks: [], browser: { tabs: [], history: [], activeTab: null } });
});

it('keeps the most recently used pages loaded, and always the active one', () => {
  // Ids run from 1 to 7, and a higher number means more recent use. Tab 3 has no time at all.
  const tabs = [7, 6, undefined, 4, 3, 2, 1].map((lastActiveAt, index) => ({ id: index + 1, lastActiveAt }));
  // Tab 3 ranks behind those with a time, so tab 6 gets the fifth place.
  expect([...getMountedTabIds(tabs, 1, 5)]).toEqual([1, 2, 4, 5, 6]);
  // As the active tab, 3 takes that place from 6 despite having no time.
  expect([...getMountedTabIds(tabs, 3, 5)]).toEqual([1, 2, 4, 5, 3]);
  // No tab has the id 99, so no place is held back for an active one.
  expect([...getMountedTabIds(tabs, 99, 5)]).toEqual([1, 2, 4, 5, 6]);
});

it('finds a visited page by a misspelt name or a part of its address', () => {
  const pages: PageResult[] = [
    { category: 'recents', name: 'Harbor', url: 'https://app.harbor.example/' },
    { category: 'recents', name: 'Lantern', url: 'https://lantern.example/' },
    { category: 'favorites', name: 'Harbor', url: 'https://app.harbor.example/' },
  ];
  // The missing letter still matches, and the same page is returned once under each category that
  // holds it.
  expect(searchPages(pages, 'habor')).toEqual([
    { category: 'recents', pages: [pages[0]] },
    { category: 'favorites', pages: [pages[2]] },
  ]);
  expect(searchPages(pages, 'lantern.ex')).toEqual([{ category: 'recents', pages: [pages[1]] }]);
  expect(searchPages(pages, '')).toHaveLength(2);
});

it('passes provider messages on, handles the others itself, and tolerates anything that a page posts', () => {
  const logged = vi.spyOn(AppLogger, 'error').mockReturnValue();
  // Checked with satisfies and not annotated, so the members keep their mock types and isInFront
  // can be overridden below.
  const host = {
    getSite: () => 'harbor.example',
    isInFront: vi.fn(() => true),
    hear: vi.fn(),
    injectScript: vi.fn(),
    onScroll: vi.fn(),
    onFrames: vi.fn(),
    onDocumentUrl: vi.fn(),
    onIcon: vi.fn(),
  } satisfies MessageHost;
  // Strings are sent as they are, which allows broken JSON; other values are encoded first.
  const post = (data: unknown) =>
    onMessage({ data: typeof data === 'string' ? data : JSON.stringify(data), origin: 'https://harbor.example' }, host);
  // Pads the message until its JSON text has exactly the requested length.
  const sized = (length: number) => {
    const message = { name: 'x', pad: '' };
    return { ...message, pad: 'a'.repeat(length - JSON.stringify(message).length) };
  };

  for (const nothing of [
    'null',
    '7',
    '{}',
    { name: '' },
    { type: 'SOMETHING' },
    { type: 'IFRAME_DETECTED', iframeUrls: [' ', 5] },
  ])
    post(nothing);
  post(sized(MAX_MESSAGE_LENGTH + 1));
  // Useless or overlong messages are dropped without a log entry, unlike the malformed JSON that
  // follows.
  expect([host.hear, host.onFrames, logged].map((spy) => spy.mock.calls.length)).toEqual([0, 0, 0]);
  post('{');
  post('{');
  // Two broken messages make one entry, so a page cannot flood the log by repeating itself.
  expect(logged).toHaveBeenCalledExactlyOnceWith(expect.anything(), 'Browser::onMessage on harbor.example');

  // A message of exactly the maximum length still passes; one character more was dropped above.
  post(sized(MAX_MESSAGE_LENGTH));
  post({ type: 'IFRAME_DETECTED', iframeUrls: [], name: 'x' });
  post({ type: 'DOCUMENT_URL_FOR_URL_BAR', name: 'x', payload: { url: 'a' } });
  post({ type: 'SCROLL_POSITION' });
  // Two of the last four posts reach hear. The scroll message carries no position and counts as 0.
  expect(host.hear).toHaveBeenCalledTimes(2);
  expect(host.onDocumentUrl).toHaveBeenCalledExactlyOnceWith({ url: 'a' });
  expect(host.onScroll).toHaveBeenCalledExactlyOnceWith(0);
  // An oversized share gets an answer and not silence: the injected script carries the request's
  // id and an error.
  post(`{"type":"WEB_SHARE","payload":{"id":"abc","text":"${'a'.repeat(200_000)}"}}`);
  const [script] = host.injectScript.mock.calls[0] as [string];
  for (const word of ['"abc"', '"error"', '"Share data too large"']) expect(script).toContain(word);

  // A page's dialogs cover everything else, so it may open only one at a time, and none while hidden or just after a
  // rejection.
  const save = { type: 'WEB_DOWNLOAD', payload: { name: '../map.txt', content: '' } };
  // Applies to the next call alone; after that the mock returns true again.
  host.isInFront.mockReturnValueOnce(false);
  post(save);
  expect(alerts.getShown()).toBeUndefined();
  for (let count = 0; count < 3; count += 1) post(save);
  const question = alerts.getShown()!;
  alerts.answer(question, question.buttons?.[0]);
  post(save);
  // Covers two rules at once: the repeated posts queued no further question behind the first, and
  // the post after the rejection opened none.
  expect(alerts.getShown()).toBeUndefined();
});

it('distinguishes a swipe, a pull and a touch that is meant for the page', () => {
  const screen = { width: 400, scrollY: 0 };
  // With a width of 400 the right edge zone starts at 380. The fourth touch fails because a scroll
  // of 6 is over the limit of 5, the last because it lands below the top 50 points.
  expect([
    beginGesture({ x: 5, y: 300 }, screen),
    beginGesture({ x: 395, y: 300 }, screen),
    beginGesture({ x: 200, y: 30 }, screen),
    beginGesture({ x: 200, y: 30 }, { ...screen, scrollY: 6 }),
    beginGesture({ x: 200, y: 300 }, screen),
  ]).toEqual(['back', 'forward', 'pending_refresh', null, null]);
  // A move of 9 is under the activation distance of 10. At 15 across and 12 down the sideways part
  // is larger, so the page keeps the touch.
  expect([
    decideTouch('pending_refresh', { x: 0, y: 9 }),
    decideTouch('pending_refresh', { x: 15, y: 12 }),
    decideTouch('pending_refresh', { x: 3, y: 12 }),
    decideTouch('pending_refresh', { x: 0, y: -12 }),
  ]).toEqual(['wait', 'leave', 'take', 'leave']);
  // The limits are inclusive: 0.3 of 400 is 120, so 119 falls short and 120 completes, as 80 does
  // for a pull.
  expect([
    isComplete('back', { x: 119, y: 0 }, 400),
    isComplete('back', { x: 120, y: 0 }, 400),
    isComplete('forward', { x: -120, y: 0 }, 400),
    isComplete('refresh', { x: 0, y: 79 }, 400),
    isComplete('refresh', { x: 0, y: 80 }, 400),
  ]).toEqual([false, true, true, false, true]);
});

// The rows cover an intact address, one that lost a slash, one without a scheme, and an http
// address with a port, which comes out as https without it.
it.each([
  ['https://harbor.example/swap?to=0x1#now', 'https://harbor.example/swap?to=0x1#now'],
  ['https:/harbor.example', 'https://harbor.example/'],
  ['harbor.example/swap', 'https://harbor.example/swap'],
  ['http://harbor.example:99/', 'https://harbor.example/'],
  ['javascript:alert(1)', undefined],
  ['', undefined],
])('opens the address that follows a dapp link: %s', (address, page) => {
  const browserCallBack = vi.fn();
  const url = `https://link.vornel.example/dapp/${address}`;
  // The cast suffices because open reads just these two fields.
  dappLink.open({ url, browserCallBack } as unknown as OpenedLink);
  // A refused address must not reach the callback; open shows an alert for it.
  expect(browserCallBack.mock.calls).toEqual(page ? [[page]] : []);
});
