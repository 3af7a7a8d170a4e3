import { expect, it } from 'vitest';
import { convertApiTokenToBridgeToken, tokenMatchesQuery } from './index';

const SOLANA = 'solana:5eykt4UsFv8P8NJdTREpY1vzqKqZKvdp';
const MINT = 'EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v';
const TETHER = 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t';

it.each([
  {
    assetId: 'eip155:1/erc20:0xa0b86991c6218b36c1d19d4a2e9eb0ce3606eb48',
    address: '0xA0b86991c6218b36c1d19D4a2e9Eb0cE3606eB48',
    sought: '0xa0b86991c6218b36c1d19d4a2e9eb0ce3606eb48',
  },
  { assetId: `${SOLANA}/token:${MINT}`, address: `${SOLANA}/token:${MINT}`, sought: MINT },
  {
    assetId: `tron:728126428/trc20:${TETHER}`,
    address: `tron:728126428/trc20:${TETHER}`,
    sought: TETHER,
  },
] as const)('lists $assetId of a service, and finds it by its address', ({ assetId, address, sought }) => {
  const token = convertApiTokenToBridgeToken({ assetId, symbol: 'DLR', name: 'Dollar', decimals: 6 });
  expect(token).toMatchObject({ address, assetId });
  expect(tokenMatchesQuery(token, ` ${sought} `)).toBe(true);
  expect(tokenMatchesQuery(token, sought.slice(0, -1))).toBe(false);
});
