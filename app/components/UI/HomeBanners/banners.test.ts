import { expect, it } from 'vitest';
import { isAllowedBrazeDeeplink } from '~/core/Marketing';
import { orderByCardPlacement } from './carousel/orderByCardPlacement';
import { getRawBooleanProp, getRawStringOrImageProp, getRawStringProp } from './marketing/rawProps';

it.each([
  [
    [2, undefined, 1, undefined],
    ['2', '0', '1', '3'],
  ],
  [
    [3, undefined],
    ['1', '0'],
  ],
  [[1, 1], ['1']],
  [
    ['2', 'abc', -5],
    ['2', '0', '1'],
  ],
  [
    [1e12, undefined],
    ['1', '0'],
  ],
  [
    [2.7, undefined, undefined],
    ['1', '0', '2'],
  ],
])('orders slides with the placements %j as %j', (placements, order) => {
  const slides = placements.map((cardPlacement, index) => ({ id: String(index), cardPlacement }));
  expect(orderByCardPlacement(slides).map(({ id }) => id)).toEqual(order);
});

it.each([
  ['https://link.vornel.example/rewards', true],
  ['nembra://swap', true],
  ['VORNEL://home', true],
  ['https://evil.example/rewards', false],
  ['http://link.vornel.example/rewards', false],
  ['https://link.vornel.example@evil.example/', false],
  ['nembra://connect/mwp?p=1', false],
  [' NEMBRA://connect/mwp?p=1', false],
  ['nembra:///connect//mwp', false],
  ['nembra://CONNECT/mwp', false],
  ['nembra://home/../connect/mwp?p=1', false],
  ['vornel://home/%2e%2e/wc?uri=wc:1@2', false],
  ['https://link.vornel.example/wc?uri=wc:1@2', false],
  ['wc:1@2', false],
  ['javascript:alert(1)', false],
  ['not a link', false],
  ['', false],
  [undefined, false],
])('lets a banner open %s: %s', (link, isAllowed) => {
  expect(isAllowedBrazeDeeplink(link)).toBe(isAllowed);
});

it('reads a property by its type, also when it is nested one level deeper', () => {
  const inner = {
    on: { type: 'boolean', value: 'true' },
    odd: { type: 'string', value: 7 },
    picture: { type: 'image', value: 'https://a.example/b.png' },
  };
  for (const banner of [{ properties: inner }, { properties: { properties: inner } }]) {
    expect([
      getRawBooleanProp(banner, 'on'),
      getRawStringProp(banner, 'odd'),
      getRawStringProp(banner, 'picture'),
      getRawStringOrImageProp(banner, 'picture'),
      getRawStringProp(banner, 'constructor'),
    ]).toEqual([true, null, null, 'https://a.example/b.png', null]);
  }
});
