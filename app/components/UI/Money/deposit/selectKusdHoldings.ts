import { createSelector } from 'reselect';
import { KUSD_TOKEN_ADDRESS_BY_CHAIN } from '~/constants/kusd';
import { selectAssetsBySelectedAccountGroup } from '~/selectors/assets/assetList';
import { isKusdToken } from '~/util/assets';

/** The kUSD of the selected account, by chain. */
export const selectKusdHoldings = createSelector([selectAssetsBySelectedAccountGroup], (assets) =>
  Object.keys(KUSD_TOKEN_ADDRESS_BY_CHAIN)
    .flatMap((chainId) => assets[chainId] ?? [])
    .filter(({ address, balance }) => isKusdToken(address) && Number(balance) > 0),
);
