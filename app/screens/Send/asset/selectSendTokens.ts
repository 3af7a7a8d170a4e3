import { isTronSpecialAsset } from '@nembra/asset-views';
import { type CaipChainId, isHex } from '@nembra/primitives';
import { createSelector } from 'reselect';
import { TokenStandard } from '~/constants/tokens';
import { selectAssetsBySelectedAccountGroup, selectEnabledChainIds } from '~/selectors/assets/assetList';
import { selectNonEvmNetworkConfigurationsByChainId } from '~/selectors/multichainNetworkController';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { selectShowFiatInTestnets } from '~/selectors/settings';
import { isWalletAssetTestNetwork } from '~/util/assets';
import type { SendAsset } from '../types';

export type SendToken = {
  asset: SendAsset & Required<Pick<SendAsset, 'chainId' | 'name' | 'symbol'>>;
  networkName: string;
  /** In whole units. */
  balance: string;
  fiat?: { balance: number; currency: string };
};

/** The tokens that the selected account can send on the enabled networks, the most valuable first. */
export const selectSendTokens = createSelector(
  [
    selectAssetsBySelectedAccountGroup,
    selectEnabledChainIds,
    selectEvmNetworkConfigurationsByChainId,
    selectNonEvmNetworkConfigurationsByChainId,
    selectShowFiatInTestnets,
  ],
  (chains, enabledChainIds, networks, otherNetworks, showsTestFiat): SendToken[] =>
    enabledChainIds
      .flatMap((chainId) => {
        const network = isHex(chainId) ? networks[chainId] : otherNetworks[chainId as CaipChainId];
        if (!network) return [];
        const hasValue = showsTestFiat || !isWalletAssetTestNetwork(chainId);
        return (chains[chainId] ?? [])
          .filter(({ assetId, rawBalance }) => BigInt(rawBalance) > 0n && !isTronSpecialAsset(assetId))
          .map(({ assetId: address, balance, decimals, fiat, image, isNative, name, symbol }) => {
            const standard = isNative || !isHex(chainId) ? undefined : TokenStandard.ERC20;
            const asset = { address, chainId, standard, decimals, isNative, name, symbol, image };
            return { asset, networkName: network.name, balance, fiat: hasValue ? fiat : undefined };
          });
      })
      .sort((one, other) => (other.fiat?.balance ?? 0) - (one.fiat?.balance ?? 0)),
);
