/*
 * Tests the browser form with pages published on local sites. Each page redirects as soon as its
 * script runs, and a spy on `window.open` gives the tests the tab.
 */
import { controlWorld } from 'local-world/control';
import { afterEach, expect, it, vi } from 'vitest';
import { phoneBrowser } from '~/platform/phone-browser';
import { simulatedPhone } from '~/platform/simulated-phone';
import { worldUrl } from '~/test/worldUrl';

const publish = (site: string, script: string) =>
  controlWorld(worldUrl).run('sites', 'publish', { site, html: `<script>${script}</script>` });

afterEach(() => vi.restoreAllMocks());

it('returns the URL to which the page redirects, and closes the page', async () => {
  const open = vi.spyOn(window, 'open');
  const url = await publish('pay', "location.href = 'vornel://payout'; location.href = 'vornel://pay?order=7';");
  const result = await phoneBrowser.openUntilReturn(url, 'vornel://pay');
  expect(result).toEqual({ type: 'returned', url: 'vornel://pay?order=7' });
  await expect.poll(() => open.mock.results[0]?.value.closed).toBe(true);
});

it('opens one page at a time, until the user closes it', async () => {
  const open = vi.spyOn(window, 'open');
  // This page redirects to a matching URL, but from another site than the one that was opened, so
  // it must not end the wait.
  const thief = await publish('thief', "location.href = 'vornel://pay?order=forged';");
  const url = await publish('pay', `location.href = '${thief}';`);
  const first = phoneBrowser.openUntilReturn(url, 'vornel://pay');
  await expect(phoneBrowser.openUntilReturn(url, 'vornel://pay')).rejects.toMatchObject({ code: 'failed' });
  simulatedPhone.openLink('vornel://send');
  // One second is five times the interval at which the tab is checked, which leaves time for a
  // wrong return to arrive before the tab closes.
  await new Promise((resolve) => setTimeout(resolve, 1000));
  open.mock.results[0]?.value.close();
  expect(await first).toEqual({ type: 'closed' });
});

it.each(['javascript:alert(1)', 'vornel://send', 'file:///data/vault'])('does not open %s', async (url) => {
  await expect(phoneBrowser.open(url)).rejects.toMatchObject({ code: 'refused' });
  await expect(phoneBrowser.openUntilReturn(url, 'vornel://pay')).rejects.toMatchObject({ code: 'refused' });
});
