import { buildEvmCaip19AssetId, type Hex } from '@nembra/primitives';
import { useQuery } from '@tanstack/react-query';
import { BigNumber } from 'bignumber.js';
import { useSelector } from 'react-redux';
import { MINUTE } from '~/constants/time';
import { apiClient } from '~/core/apiClient';
import { useHideFiatForTestnet } from '~/hooks/useHideFiatForTestnet';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { useERC20Tokens } from '../names/useERC20Tokens';
import { useConfirmationRequest } from '../request/useConfirmationRequest';

/**
 * The price of a listed token in the user's currency, for tokens that the account does not hold yet. An unlisted token
 * gets none, because its trader can set any price.
 */
export function useListedPrice(address: Hex | undefined): BigNumber | undefined {
  const { chainId = '0x0' } = useConfirmationRequest();
  const currency = useSelector(selectCurrentCurrency);
  const isHidden = useHideFiatForTestnet(chainId);
  const [listed] = useERC20Tokens(address && !isHidden ? [{ value: address, variation: chainId }] : []);
  const assetIds = address && listed?.name ? [buildEvmCaip19AssetId(address, chainId)] : [];
  const options = apiClient.prices.getV3SpotPricesQueryOptions(assetIds, { currency }, { staleTime: MINUTE });
  const [market] = Object.values(useQuery(options).data ?? {});
  return market?.price ? new BigNumber(market.price) : undefined;
}
