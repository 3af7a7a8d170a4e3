import { getDefaultAccountTreeControllerState } from '@nembra/account-tree-controller';
import { SolScope } from '@nembra/primitives';
import { sampleAccount, sampleSolanaAccount } from '@nembra/test-kit';
import { expect, it } from 'vitest';
import { ETH, POL, stateWithAssets, toAssetsState } from '~/test/assetsState';
import { selectWalletWorth } from './selectWalletWorth';

const WALLET_ID = 'entropy:sample';
const groups = Object.fromEntries(
  [sampleAccount, sampleSolanaAccount].map(({ id }, index) => {
    const groupId = `${WALLET_ID}/${index}`;
    return [groupId, { id: groupId, accounts: [id], metadata: { name: `Account ${index + 1}` } }];
  }),
);
const tree = { ...getDefaultAccountTreeControllerState(), accountTree: { wallets: { [WALLET_ID]: { groups } } } };

const EMPTY = { [SolScope.Mainnet]: 'fresh' } as const;

it.each([
  { what: 'has an unread account', worth: undefined },
  { what: 'is read', second: EMPTY, worth: 3300 },
  { what: 'is not read on every network', second: EMPTY, polygon: 'unread', worth: undefined },
  { what: 'is not read again on every network', second: EMPTY, polygon: 'read earlier', worth: 3300 },
])('values a wallet that $what at $worth', ({ second, polygon, worth }) => {
  const holdings = polygon === 'read earlier' ? [ETH, { ...POL, amount: '0' }] : [ETH];
  const assets = toAssetsState(holdings, { 'eip155:1': 'fresh', ...(!polygon && { 'eip155:137': 'fresh' }) });
  if (second) assets.balanceStatus[sampleSolanaAccount.id] = second;
  const state = stateWithAssets(assets, { controllers: { AccountTreeController: tree } });
  expect(selectWalletWorth(WALLET_ID)(state)?.totalBalanceInUserCurrency).toBe(worth);
});
