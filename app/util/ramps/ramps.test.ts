import type { RampsOrderStatus } from '@nembra/ramps-controller';
import { expect, it } from 'vitest';
import {
  extractOrderCode,
  getEvmHexChainId,
  getRedirectPathsAndParams,
  isBailedOrderStatus,
  isRampsServiceDisruptionActive,
  mergeDisplayOrders,
  parseRampIntent,
  timeToDescription,
} from '.';

const TOKEN = '0x9cfD2b89CB80a7421d33C562c89Ce9f8B3E87259';
const COIN = `0x${'0'.repeat(40)}`;

it.each([
  { fields: {}, intent: undefined },
  { fields: { chainId: '137', address: COIN }, intent: { assetId: 'eip155:137/slip44:.' } },
  { fields: { address: TOKEN.toLowerCase() }, intent: { assetId: `eip155:1/erc20:${TOKEN}` } },
  { fields: { assetId: 'a', chainId: '5', address: TOKEN, amount: '7' }, intent: { assetId: 'a', amount: '7' } },
  { fields: { address: '0x12', currency: 'usd' }, intent: { currency: 'usd' } },
])('a link with $fields means $intent', ({ fields, intent }) => {
  expect(parseRampIntent(fields)).toEqual(intent);
});

it.each([
  { remainder: '//activity?a=1&a=%202', read: [['activity'], { a: ' 2' }] },
  { remainder: '/activity/orders', read: [['activity', 'orders']] },
  { remainder: '//a b', read: [[]] },
])('$remainder leads to $read', ({ remainder, read }) => {
  expect(getRedirectPathsAndParams(remainder)).toEqual(read);
});

it.each([
  { regions: [' US '], region: 'US-ca', isActive: true },
  { regions: ['us-ca'], region: 'us', isActive: false },
  { regions: ['us'], region: 'usa', isActive: false },
  { regions: ['us'], region: 'de', detected: 'US', isActive: false },
  { regions: ['us'], region: '', detected: 'US', isActive: false },
  { regions: ['us'], detected: 'US-NY', isActive: true },
  { regions: [' '], region: 'us', isActive: false },
])('a disruption in $regions for $region, seen in $detected: $isActive', ({ regions, region, detected, isActive }) => {
  const userRegion = region === undefined ? null : { regionCode: region };
  expect(isRampsServiceDisruptionActive(regions, userRegion, detected)).toBe(isActive);
});

it.each([
  { delay: [0, 0], words: ['instant'] },
  { delay: [0, 1], words: ['less_than', '1', 'minute'] },
  { delay: [5, 10], words: ['5', 'separator', '10', 'minutes'] },
  { delay: [0, 1500], words: ['less_than', '2', 'business_days'] },
  { delay: [2880, 4320], words: ['2', 'separator', '3', 'business_days'] },
] as const)('a delivery within $delay minutes is $words', ({ delay, words }) => {
  expect(timeToDescription(delay)).toEqual(words);
});

it('reads order ids and chain ids in every form', () => {
  const ids = ['/providers/a/orders/7', '7', '/providers/a/orders/'];
  expect(ids.map(extractOrderCode)).toEqual(['7', '7', '']);
  const chains = ['eip155:137', '137', '0x89', 'bip122:000000000019d6689c085ae165831e93', 'mars', ''];
  expect(chains.map(getEvmHexChainId)).toEqual(['0x89', '0x89', '0x89', undefined, undefined, undefined]);
});

it('lists every order once, newest first, without unpaid checkouts', () => {
  const order = (providerOrderId: string, createdAt: number, status: RampsOrderStatus) => ({
    providerOrderId,
    createdAt,
    status,
  });
  const legacy = [
    { id: '/providers/paylane/orders/both', createdAt: 2 },
    { id: 'old', createdAt: 1 },
  ];
  const ramps = [order('both', 2, 'PENDING'), order('looked-at', 4, 'PRECREATED'), order('new', 3, 'COMPLETED')];
  expect(mergeDisplayOrders(legacy, ramps).map(({ id }) => id)).toEqual(['new', 'both', 'old']);
});

it('returns to the amount only for orders that are surely unpaid', () => {
  const statuses: RampsOrderStatus[] = ['PRECREATED', 'ID_EXPIRED', 'UNKNOWN', 'CREATED', 'PENDING', 'COMPLETED'];
  expect(statuses.filter(isBailedOrderStatus)).toEqual(['PRECREATED', 'ID_EXPIRED']);
});
