import { createSelector } from 'reselect';
import { selectAssetsBalance } from './assets/assetsState';
import { selectAllNfts } from './nftController';

/** Whether any account holds a coin, a token or an NFT, with or without a known price. */
export const selectHasFunds = createSelector([selectAssetsBalance, selectAllNfts], (balancesByAccount, allNfts) => {
  const hasAssets = Object.values(balancesByAccount).some((balances) =>
    Object.values(balances).some(({ amount }) => Number(amount) > 0),
  );
  const nfts = Object.values(allNfts).flatMap((chains) => Object.values(chains).flat());
  return hasAssets || nfts.some(({ isCurrentlyOwned }) => isCurrentlyOwned);
});
