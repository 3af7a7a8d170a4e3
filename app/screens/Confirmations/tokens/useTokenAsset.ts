import { type Hex, isSameHex, toChecksumAddress } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { useSelector } from 'react-redux';
import { AssetType, NATIVE_DECIMALS, TokenStandard } from '~/constants/tokens';
import { useMoneyShareWorth } from '~/hooks/useMoneyShareWorth';
import { strings } from '~/locales/i18n';
import { selectIsTokenKnown } from '~/selectors/assets/vouchedAssets';
import { selectConversionRateBySymbol } from '~/selectors/currencyRateController';
import { selectMoneyAccountVaultConfig } from '~/selectors/moneyAccountController';
import { selectTokenMarketData } from '~/selectors/tokenRatesController';
import { selectSingleTokenByAddressAndChainId } from '~/selectors/tokensController';
import type { RootState } from '~/store/types';
import { useNativeCurrency } from '../amounts/useNativeCurrency';
import { useConfirmationRequest } from '../request/useConfirmationRequest';
import { useGetTokenStandardAndDetails } from './useGetTokenStandardAndDetails';

export type TokenAsset = {
  /** Undefined while it loads, and if the contract does not tell. */
  type?: AssetType;
  displayName: string;
  name?: string;
  image?: string;
  decimals?: number;
  /** The price of one whole token in the user's currency. */
  fiatRate?: BigNumber;
  /** Whether the token is the native coin, or a listed or default token, so that its name can be trusted. */
  isVouchedFor: boolean;
  isPending: boolean;
};

/** A token on the confirmation's network; without an address, the native coin. */
export function useTokenAsset(tokenAddress: Hex | undefined): TokenAsset {
  const { chainId = '0x0', networkClientId = '' } = useConfirmationRequest();
  const native = useNativeCurrency(chainId);
  const known = useSelector((state: RootState) => selectSingleTokenByAddressAndChainId(state, tokenAddress, chainId));
  const isVouchedFor = useSelector((state: RootState) => selectIsTokenKnown(state, tokenAddress, chainId));
  const priceInCoins = useSelector(
    (state: RootState) =>
      tokenAddress && selectTokenMarketData(state)[chainId]?.[toChecksumAddress(tokenAddress)]?.price,
  );
  const { details, isPending } = useGetTokenStandardAndDetails(tokenAddress, networkClientId);
  const shareRate = useMoneyShareRate(tokenAddress, chainId);

  if (!tokenAddress) {
    const { symbol, fiatRate } = native;
    return {
      type: AssetType.Native,
      displayName: symbol,
      decimals: NATIVE_DECIMALS,
      fiatRate,
      isVouchedFor: true,
      isPending: false,
    };
  }
  // The contract's decimals take precedence: those of an imported token were typed by the user.
  const standard = details.standard ?? (known && TokenStandard.ERC20);
  return {
    type: standard === TokenStandard.none ? undefined : standard,
    displayName: known?.symbol ?? details.symbol ?? details.name ?? strings('token.unknown'),
    name: known?.name ?? details.name,
    image: known?.image,
    decimals: standard === TokenStandard.ERC20 ? (details.decimals ?? known?.decimals) : undefined,
    fiatRate: priceInCoins ? native.fiatRate?.times(new BigNumber(priceInCoins)) : shareRate,
    isVouchedFor,
    isPending,
  };
}

/** The market has no price for a share of the money account's vault, so it is calculated here. */
function useMoneyShareRate(tokenAddress: Hex | undefined, chainId: Hex): BigNumber | undefined {
  const vault = useSelector(selectMoneyAccountVaultConfig);
  const isShare = isSameHex(tokenAddress, vault?.boringVault) && isSameHex(chainId, vault?.chainId);
  const dollar = useSelector((state: RootState) => selectConversionRateBySymbol(state, 'usd'));
  const worth = useMoneyShareWorth({ isNeeded: isShare });
  return dollar > 0 ? worth?.times(dollar) : undefined;
}

export const isCollectible = ({ type }: Pick<TokenAsset, 'type'>) =>
  type === AssetType.ERC721 || type === AssetType.ERC1155;
