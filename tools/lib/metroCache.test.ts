/*
 * Checks which store an entry lands in, with maps in place of file stores and one `shared` map
 * between two checkouts.
 */
import { createRequire } from 'node:module';
import { expect, it } from 'vitest';

const { shareBetweenCheckouts } = createRequire(import.meta.url)('./metroCache.cjs');

it('hands code to another checkout unless it names the checkout that made it', async () => {
  const shared = new Map();
  const first = shareBetweenCheckouts({ own: new Map(), shared, checkout: '/src/first' });
  const second = shareBetweenCheckouts({ own: new Map(), shared, checkout: '/src/second' });
  const plain = { output: [{ data: { code: 'exports.a = 1' } }] };
  const placed = { output: [{ data: { code: 'var _jsxFileName = "/src/first/app/App.tsx"' } }] };

  first.set('plain', plain);
  first.set('placed', placed);

  // `placed` contains `/src/first`, so it went to the first checkout's own map, where the second
  // can't find it.
  expect([await second.get('plain'), await second.get('placed')]).toEqual([plain, undefined]);
  expect(await first.get('placed')).toEqual(placed);
});
