import { afterEach, expect, it, vi } from 'vitest';
import { RouteNames } from '~/navigation/routes';
import { renderScreen } from '~/test/renderScreen';
import { SimpleWebview } from './SimpleWebview';

afterEach(() => vi.restoreAllMocks());

it.each([
  { url: 'https://example.com/terms', opens: true },
  { url: 'javascript:alert(1)', opens: false },
  { url: 'file:///data/vault', opens: false },
  { url: 'no address', opens: false },
])('opens $url: $opens', async ({ url, opens }) => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  const screen = await renderScreen(SimpleWebview, { name: RouteNames.WEBVIEW.SIMPLE, params: { url } });
  await expect.element(screen.getByText(opens ? 'Opened in a new tab' : "This page can't be opened")).toBeVisible();
  expect(open.mock.calls.map(([opened]) => opened)).toEqual(opens ? [url] : []);
});
