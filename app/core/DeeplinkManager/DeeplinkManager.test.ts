import { signLink } from 'local-world/links';
import { expect, it } from 'vitest';
import { getUtmAttributesFromDeeplinkUrl } from './attribution';
import { createDeepLinkUsedEventBuilder, extractRouteFromUrl } from './DeepLinkAnalytics';
import { extractURLParams } from './extractURLParams';
import { verifyDeeplinkSignature } from './signature';
import {
  isAllowedPredictDeeplink,
  isInternalDeepLink,
  isSDKServiceDeeplink,
  readAction,
  toUniversalLink,
} from './util/deeplinks';

const HOST = 'https://link.vornel.example';
const ADDRESS = '0x70997970C51812dc3A010C7d01b50e0d17dc79C8';
const WC = 'wc:7f6e504bfad60b485450578e05678ed3e8e8c4751d3c6160be17160d63ec90f9@2?relay-protocol=irn&symKey=5a5e';

it.each<[text: string, action?: string, universal?: string]>([
  ['nembra://home?openNetworkSelector=true', 'home', `${HOST}/home?openNetworkSelector=true`],
  ['VORNEL://Buy', 'buy', `${HOST}/Buy`],
  ['vornel://', 'home', `${HOST}/`],
  [`${HOST}/privacy/`, 'privacy', `${HOST}/privacy/`],
  [`ethereum:${ADDRESS}@1?value=1`, 'send', `${HOST}/send/${ADDRESS}@1?value=1`],
  [WC, 'wc', `${HOST}/wc?uri=${encodeURIComponent(WC)}`],
  ['dapp://app.example.org/a?b=c', 'dapp', `${HOST}/dapp/app.example.org/a?b=c`],
  // Hosts that only look like ours are treated as ordinary sites.
  ...[
    `${HOST}.evil.example/send`,
    `${HOST}@evil.example/send`,
    `https://user@link.vornel.example/send`,
    `${HOST}:8443/send`,
    `https://evil.example/send?${HOST}/send`,
    `https://evil.example\\.link.vornel.example/send`,
    `https://notlink.vornel.example/send`,
    'http://link.vornel.example/send',
  ].map((url): [string, string, string] => [url, 'dapp', `${HOST}/dapp/${url}`]),
  ['javascript:alert(1)'],
  ['plain words'],
  ['https://'],
  [`vornel://home?a=${'x'.repeat(5_000_000)}`],
  [`vornel://${'x/'.repeat(10_000)}`],
])('%.60s asks for %s', (text, action, universal) => {
  expect([readAction(text), toUniversalLink(text)]).toEqual([action, universal]);
});

it('recognises links that the browser hands over, and those that need running services', () => {
  expect([`${HOST}/buy`, WC, 'https://example.org', `${HOST}.evil.example`].map(isInternalDeepLink)).toEqual([
    true,
    true,
    false,
    false,
  ]);
  expect([WC, 'vornel://connect/mwp?p=1', 'vornel://home'].map(isSDKServiceDeeplink)).toEqual([true, true, false]);
});

it('accepts only links to predictions as such', () => {
  const links = ['nembra://predict/a', `${HOST}//predict?market=1`];
  const others = [
    'nembra://swap/predict',
    `http${HOST.slice(5)}/predict`,
    `${HOST}.evil.example/predict`,
    'predict',
    '',
    null,
  ];
  expect([links.every(isAllowedPredictDeeplink), others.some(isAllowedPredictDeeplink)]).toEqual([true, false]);
});

it('accepts a signature only for the text that was signed', () => {
  const signed = signLink(`${HOST}/send/${ADDRESS}@1?value=1e18`);
  expect(verifyDeeplinkSignature(signed)).toBe('valid');
  expect(verifyDeeplinkSignature(`${HOST}/home`)).toBe('missing');
  const changed = [...signed].flatMap((sign, index) =>
    [sign === '1' ? '2' : '1', sign.toUpperCase()].map(
      (other) => signed.slice(0, index) + other + signed.slice(index + 1),
    ),
  );
  const accepted = changed.filter((url) => url !== signed && verifyDeeplinkSignature(url) === 'valid');
  expect(accepted).toEqual([]);
  for (const more of ['&value=2e18', '#x', `&${signed.split('&').at(-1)}`]) {
    expect(verifyDeeplinkSignature(signed + more)).toBe('invalid');
  }
});

it.each([
  { query: '', told: { hr: false, channelId: '' } },
  { query: 'hr=1&message=a+b%20c', told: { hr: true, message: 'a+b+c' } },
  { query: 'hr=true&channelId[]=nembra&uri[a]=b', told: { hr: false, channelId: '', uri: '' } },
  { query: 'ids[99]=x', told: { ids: ['x'] } },
  { query: 'ids[100]=x', told: { ids: { 100: 'x' } } },
  { query: '__proto__[hr]=1&constructor[prototype][hr]=1&a=%zz%', told: { hr: false, a: '%zz%' } },
])('reads the query "$query"', ({ query, told }) => {
  expect(extractURLParams(`${HOST}/home?${query}`).params).toMatchObject(told);
  expect(({} as { hr?: unknown }).hr).toBeUndefined();
});

it('reads the site of a dapp link without its scheme', () => {
  const { urlObj } = extractURLParams(`${HOST}/dapp/https://app.example.org/swap?to=https://a.example`);
  expect(urlObj.href).toBe(`${HOST}/dapp/app.example.org/swap?to=https://a.example`);
});

it.each([
  { url: `${HOST}/SWAP?from=eth`, route: 'swap' },
  { url: `${HOST}/`, route: 'home' },
  { url: `${HOST}/deposit/5a5e`, route: 'invalid', target: `${HOST}/deposit` },
  { url: `${HOST}/${'5a'.repeat(32)}`, route: 'invalid', target: `${HOST}/` },
  { url: toUniversalLink(WC)!, route: 'wc' },
  { url: WC, route: 'invalid' },
])('reports $url as $route, and no key with it', async ({ url, route, target }) => {
  const urlParams = { ...extractURLParams(url).params, utm_source: 'letter' };
  const facts = { url, urlParams, signatureStatus: 'missing', interstitialShown: true, branchParams: {} } as const;
  const event = (await createDeepLinkUsedEventBuilder({ ...facts, route: extractRouteFromUrl(url) })).build();
  expect(event.properties).toMatchObject({ route, interstitial: 'not shown', utm_source: 'letter' });
  expect(event.properties.target).toBe(target);
  expect(JSON.stringify(event)).not.toContain('5a5');
});

it.each([
  ['utm_source=letter&attributionId=%20&attribution_id=%20a1%20', { utm_source: 'letter', attribution_id: 'a1' }],
  ['utm_source[]=letter&attribution_id=a&attribution_id=b', undefined],
  [`utm_campaign=${'x'.repeat(1000)}`, undefined],
  ['from=eth', undefined],
])('stores the campaign "%.40s" as %o', (query, attributes) => {
  expect(getUtmAttributesFromDeeplinkUrl(`vornel://home?${query}`)).toEqual(attributes);
});
