/*
 * Checks that both allMids schemas, for requests and for the feed, drop unreadable prices (null
 * and exponent notation), keep the others, and refuse an array.
 */
import * as v from 'valibot';
import { expect, it } from 'vitest';
import { feedSchemas, infoSchemas } from './answerSchemas';

it('reads the prices of all coins beside one without a readable price', () => {
  const mids = { BTC: '60000.5', '@107': null, '@108': '1e-7', ETH: '3000' };
  const readable = { BTC: '60000.5', ETH: '3000' };
  expect(v.parse(infoSchemas.allMids!, mids)).toEqual(readable);
  expect(v.parse(feedSchemas.allMids!, { mids })).toEqual({ mids: readable });
  expect(v.is(infoSchemas.allMids!, [])).toBe(false);
});
