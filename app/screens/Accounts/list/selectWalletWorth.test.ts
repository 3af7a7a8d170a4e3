import { getDefaultAccountTreeControllerState } from '@nembra/account-tree-controller';
import { SolScope } from '@nembra/primitives';
import { sampleAccount, sampleSolanaAccount } from '@nembra/test-kit';
import { expect, it } from 'vitest';
import { ETH, stateWithAssets, toAssetsState } from '~/test/assetsState';
import { selectWalletWorth } from './selectWalletWorth';

const WALLET_ID = 'entropy:sample';
const groups = Object.fromEntries(
  [sampleAccount, sampleSolanaAccount].map(({ id }, index) => {
    const groupId = `${WALLET_ID}/${index}`;
    return [groupId, { id: groupId, accounts: [id], metadata: { name: `Account ${index + 1}` } }];
  }),
);
const tree = { ...getDefaultAccountTreeControllerState(), accountTree: { wallets: { [WALLET_ID]: { groups } } } };

it.each([
  { second: 'unread', worth: undefined },
  { second: 'empty', worth: 3300 },
])('values a wallet whose second account is $second at $worth', ({ second, worth }) => {
  const assets = toAssetsState([ETH]);
  if (second === 'empty') assets.balanceStatus[sampleSolanaAccount.id] = { [SolScope.Mainnet]: 'fresh' };
  const state = stateWithAssets(assets, { controllers: { AccountTreeController: tree } });
  expect(selectWalletWorth(WALLET_ID)(state)?.totalBalanceInUserCurrency).toBe(worth);
});
