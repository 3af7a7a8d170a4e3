/*
 * Checks that `links.open` hands accepted URLs to `window.open`, and rejects the others before
 * reaching it.
 */
import { beforeEach, expect, it, type MockInstance, vi } from 'vitest';
import { links } from '~/platform/links';

let open: MockInstance<typeof window.open>;
beforeEach(() => {
  open = vi.spyOn(window, 'open').mockReturnValue(null);
});

it.each(['https://example.org/a?b=c', 'mailto:help@example.org', 'wc:7f6e@2?relay-protocol=irn'])(
  'opens %s in a page that cannot reach this one',
  async (url) => {
    await links.open(url);
    expect(open).toHaveBeenCalledWith(url, '_blank', expect.stringContaining('noopener'));
  },
);

// Covers mixed case, a leading space and a line break inside the scheme, which browsers would
// ignore, and texts without any scheme, which fail because they are incomplete.
it.each([
  'javascript:alert(1)',
  'JavaScript:alert(1)',
  ' javascript:alert(1)',
  'java\nscript:alert(1)',
  'data:text/html,<script>alert(1)</script>',
  'file:///etc/hosts',
  'example.org',
  '',
])('refuses %j', async (url) => {
  await expect(links.open(url)).rejects.toMatchObject({ name: 'LinkError', code: 'refused' });
  expect(open).not.toHaveBeenCalled();
});
