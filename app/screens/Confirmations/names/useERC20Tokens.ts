import { isListedToken } from '@nembra/assets-controller';
import { buildEvmCaip19AssetId, type Hex } from '@nembra/primitives';
import { useQuery } from '@tanstack/react-query';
import { useSelector } from 'react-redux';
import { apiClient } from '~/core/apiClient';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';

/** `value` is the address, `variation` its chain id. */
export type NameRequest = { value: string; variation: Hex; preferContractSymbol?: boolean };

/**
 * The token service's name for each contract, in the order of the requests. For an unlisted token this is only the
 * token's own claim.
 */
export function useERC20Tokens(requests: NameRequest[]): { name?: string; image?: string }[] {
  const assetIds = requests.map(({ value, variation }) => buildEvmCaip19AssetId(value, variation));
  const isAllowed = useSelector(selectBasicFunctionalityEnabled);
  const { data } = useQuery({
    ...apiClient.token.getV3AssetsQueryOptions(assetIds),
    enabled: isAllowed && assetIds.length > 0,
  });
  return requests.map(({ preferContractSymbol }, index) => {
    const token = data
      ?.filter(isListedToken)
      .find(({ assetId }) => assetId.toLowerCase() === assetIds[index]?.toLowerCase());
    return { name: (preferContractSymbol && token?.symbol) || token?.name, image: token?.iconUrl };
  });
}
