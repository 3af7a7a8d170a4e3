import { expect, it } from 'vitest';
import { AllProperties, maskObject } from './maskObject';
import { rewriteReport } from './rewriteReport';

it.each([
  {
    text: 'Failed to set item for persist:AnalyticsController No space left on device',
    key: 'persist:AnalyticsController',
  },
  { text: "Out of space: 'persistStore/persist-root'", key: 'persist:root' },
  { text: 'out of space in storageService-x', key: 'moxel_storage' },
  { text: 'out of space', key: 'unknown' },
])('groups reports of a full storage under $key, also before the store exists', ({ text, key }) => {
  expect(rewriteReport({ exception: { values: [{ value: text }] } })).toEqual({
    exception: { values: [{ value: `Device storage full: failed to persist ${key}` }] },
    fingerprint: ['disk-space-full', key],
    tags: { error_category: 'disk_full', persist_key: key },
    contexts: { appState: {} },
  });
});

it('replaces the values of the state by their types, except where the mask allows them', () => {
  const state = { a: 1, b: { c: 'text', d: null }, e: ['text'], f: { g: 1, h: 2 } };
  expect(maskObject(state, { a: true, b: { c: false }, f: { [AllProperties]: true, h: false } })).toEqual({
    a: 1,
    b: { c: 'string', d: 'null' },
    e: 'object',
    f: { g: 1, h: 'number' },
  });
});
