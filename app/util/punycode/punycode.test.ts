import { expect, it } from 'vitest';
import { isValidASCIIURL, toPunycodeURL } from './index';

it.each(['https://еthereum.example/rpc', 'https://Bücher.例え.example:8545/a?b', 'https://user@😀ü.example/'])(
  'shows the host of %s as it travels',
  (url) => {
    expect(isValidASCIIURL(url)).toBe(false);
    expect(toPunycodeURL(url)).toBe(new URL(url).href);
  },
);

it('checks only the host', () => {
  expect(isValidASCIIURL('https://rpc.example/schlüssel')).toBe(true);
});
