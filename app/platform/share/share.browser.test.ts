/*
 * Checks what `share.file` hands to the browser. The `download` helper catches the link that it
 * clicks, and the tests read the link's address and file name.
 */
import { expect, it, vi } from 'vitest';
import { share } from '~/platform/share';

async function download(name: string, content: string | Uint8Array<ArrayBuffer> = '') {
  // The link is never added to the page, so the helper finds it as the `this` of the mocked click.
  // The mock also keeps a real download from starting.
  const click = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockReturnValue();
  await share.file({ name, mimeType: 'image/png', content });
  const link = click.mock.contexts[0] as HTMLAnchorElement;
  click.mockRestore();
  return link;
}

it('shares the exact bytes with their type', async () => {
  const answer = await fetch((await download('card.png', Uint8Array.of(137, 0, 255))).href);
  expect(answer.headers.get('content-type')).toBe('image/png');
  expect([...new Uint8Array(await answer.arrayBuffer())]).toEqual([137, 0, 255]);
});

// In the last case, the final 1000 letters are 996 times "a" and ".apk". The first 48 and the last
// 12 of them stay, which makes 56 times "a" before ".apk".
it.each([
  ['Übersicht (2).csv', 'Übersicht (2).csv'],
  ['../../persistStore/vault', '_.._persistStore_vault'],
  ['%2e%2e%2fvault', '_2e_2e_2fvault'],
  ['..', 'file'],
  ['bill\u202efdp.apk', 'bill_fdp.apk'],
  [`${'a'.repeat(5000)}.apk`, `${'a'.repeat(56)}.apk`],
])('sanitises an untrusted file name: case %#', async (name, plain) => {
  expect((await download(name)).download).toBe(plain);
});
