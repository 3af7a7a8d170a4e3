/*
 * Fixes how addresses are read, built and shown, mostly as tables of input and expected output.
 * Nearly all cases pass through readSiteAddress, so a change to its patterns shows up in several
 * tests at once. The localhost cases hold only while environmentKind is 'local'.
 */
import { expect, it } from 'vitest';
import {
  buildPortfolioUrl,
  getHost,
  getMaskedUrl,
  isDisallowedExplicitPort,
  sanitizeUrlInput,
  toPageUrl,
  toSecurePageUrl,
} from './addresses';

// The host part ends at the first slash, question mark, hash or backslash, and the host follows
// the last "@" within that part. An "@" further on therefore belongs to the path.
it.each([
  ['https://harbor.example/a?b#c', 'harbor.example'],
  // Address bars have shown the wrong host for each of these.
  ['https://bank.example@evil.example/', 'evil.example'],
  ['https://evil.example/x@bank.example', 'evil.example'],
  ['https://evil.example\\@bank.example', 'evil.example'],
  ['https://evil.example?@bank.example', 'evil.example'],
  ['https://b\u0430nk.example/', 'xn--bnk-6cd.example'],
  ['HTTPS://Harbor.Example:443/', 'harbor.example'],
  ['http://harbor.example:8080', 'harbor.example:8080'],
  ['javascript:alert(1)', undefined],
  ['https://', undefined],
])('the host of %s is %s', (address, host) => {
  expect(getHost(address)).toBe(host);
});

// Control characters go before the scheme is tested, so a line break cannot hide "javascript:".
// The text "1.5" is searched for because the last label of a site name may not start with a digit.
it.each([
  ['harbor.example', 'https://harbor.example/'],
  ['harbor.example/swap?a=1', 'https://harbor.example/swap?a=1'],
  ['http://harbor.example', 'http://harbor.example/'],
  ['dapp.localhost:8787/x', 'http://dapp.localhost:8787/x'],
  ['  ', undefined],
  ['java\nscript:alert(1)', undefined],
  [' \u0001JavaScript:alert(1)', undefined],
  ['data:text/html,hi', 'https://search.brave.com/search?q=data%3Atext%2Fhtml%2Chi'],
  ["what's 1.5 ETH", "https://search.brave.com/search?q=what's%201.5%20ETH"],
  ['1.5', 'https://search.brave.com/search?q=1.5'],
])('typing %j leads to %s', (typed, url) => {
  expect(toPageUrl(typed, 'Brave')).toBe(url);
});

it('keeps the port and the http protocol of a link only for localhost', () => {
  expect(toSecurePageUrl('http://harbor.example:8080/a')).toBe('https://harbor.example/a');
  expect(toSecurePageUrl('http://localhost:8080/a')).toBe('http://localhost:8080/a');
  expect(toSecurePageUrl('harbor.example')).toBe('https://harbor.example/');
  // 443 is the default for https, so it is read as an empty port and does not count as explicit.
  expect(
    ['https://harbor.example:8443/', 'https://harbor.example:443/', 'http://localhost:8080'].map(
      isDisallowedExplicitPort,
    ),
  ).toEqual([true, false, false]);
  expect(sanitizeUrlInput("a'b\r\nc")).toBe('a%27bc');
});

it('replaces a gateway address by the name that was resolved to it', () => {
  // An id is matched as the path segment after the gateway's kind, or as the first label of the
  // host. For tide.eth the id is the name itself, as an ipns path can carry a name.
  const names = new Map([
    ['sea.eth', 'bafyabc'],
    ['tide.eth', 'tide.eth'],
  ]);
  for (const [url, kept] of [
    ['https://gateway.example/ipfs/bafyabc/chart?x=1', 'https://sea.eth/chart?x=1'],
    ['https://bafyabc.ipfs.gateway.example/', 'https://sea.eth/'],
    ['https://gateway.example/ipns/tide.eth', 'https://tide.eth/'],
    ['https://gateway.example/ipfs/other/', 'https://gateway.example/ipfs/other/'],
  ] as const) {
    expect(getMaskedUrl(url, names)).toBe(kept);
  }
});

// Old pairs of a given name are dropped and the new ones follow the kept x=1, still before the
// fragment. An undefined value adds nothing.
it.each([
  ['https://vornel.example', 'https://vornel.example?metricsEnabled=false&from=the%20menu'],
  [
    'https://vornel.example/a?x=1&metricsEnabled=true#top',
    'https://vornel.example/a?x=1&metricsEnabled=false&from=the%20menu#top',
  ],
])('adds parameters to %s', (baseUrl, expected) => {
  expect(buildPortfolioUrl(baseUrl, { metricsEnabled: false, from: 'the menu', missing: undefined })).toBe(expected);
});
