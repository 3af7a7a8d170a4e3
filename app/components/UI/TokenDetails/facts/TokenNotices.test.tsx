/*
 * Checks that a held token in no list gets the unverified warning, and that a single list is
 * enough to prevent it. The cases differ only in the aggregators put into the store.
 */
import { expect, it } from 'vitest';
import { stateWithAssets, toAssetsState, USDC, USDC_ADDRESS } from '~/test/assetsState';
import { renderScreen } from '~/test/renderScreen';
import { TokenNotices, type TokenNoticesProps } from './TokenNotices';

it.each([
  { aggregators: [], isMarked: true },
  { aggregators: ['A list'], isMarked: false },
])('warns about a held token that is in no token list: $aggregators', async ({ aggregators, isMarked }) => {
  const state = stateWithAssets(toAssetsState([{ ...USDC, info: { ...USDC.info, aggregators } }]));
  // The amount makes the token count as held, without which neither case would show the warning.
  // The token is matched to the stored asset by chain and address.
  const props = {
    token: { chainId: '0x1', address: USDC_ADDRESS, symbol: 'USDC', isNative: false },
    network: { isInWallet: true, name: 'Ethereum', ticker: 'ETH' },
    balance: { amount: USDC.amount },
  } as TokenNoticesProps;
  const screen = await renderScreen(() => <TokenNotices {...props} />, { state });
  expect(screen.getByText(`Its contract is ${USDC_ADDRESS}`).query() !== null).toBe(isMarked);
});
