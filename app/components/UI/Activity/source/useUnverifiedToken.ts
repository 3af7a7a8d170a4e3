import {
  type ActivityItem,
  type ActivityTokenAmount,
  getActivityTokenAddress,
  getKnownTokenMetadata,
  getLocalGroup,
  getMainToken,
} from '@nembra/activity-formatting';
import { canComeUnasked, isListedToken } from '@nembra/assets-controller';
import {
  areAddressesEqual,
  type CaipAssetType,
  type CaipChainId,
  getChainIdOfAsset,
  safeNormalizeAssetId,
} from '@nembra/primitives';
import { TransactionType } from '@nembra/transaction-controller';
import { useQuery } from '@tanstack/react-query';
import { useSelector } from 'react-redux';
import { SECOND } from '~/constants/time';
import { apiClient } from '~/core/apiClient';
import { selectIsTokenUnverified } from '~/selectors/assets/vouchedAssets';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import type { RootState } from '~/store/types';
import { useItemNft } from './useItemNft';

const ASK_AGAIN_MS = 5 * SECOND;

/**
 * An unverified token of an item. An unknown contract can announce either side of a trade, so every token of the item
 * is checked. For a collectible, the contract is not known.
 */
export function useUnverifiedToken(item: ActivityItem): { address?: string } | undefined {
  const { token, destinationToken, sourceToken, soldTokens = [], paymentToken } = item.data;
  const tokens = isOwnTrade(item)
    ? [getMainToken(item)]
    : [token, destinationToken, sourceToken, ...soldTokens, paymentToken];
  const address = useUnverifiedContract(tokens.flatMap((one) => readContract(one)));
  const isCollectibleInDoubt = useIsCollectibleInDoubt(item);
  if (isCollectibleInDoubt) return {};
  return address ? { address } : undefined;
}

/** Whether the trade was made with the wallet's own Swap, where the user chose the token to sell. */
function isOwnTrade(item: ActivityItem): boolean {
  const type = getLocalGroup(item)?.initialTransaction.type;
  return type === TransactionType.swap || type === TransactionType.bridge;
}

/**
 * Whether the item's collectible is unverified. A collection can be named "+3,000 USDC", and its name stands where an
 * amount would.
 */
function useIsCollectibleInDoubt(item: ActivityItem): boolean {
  const isListed = useItemNft(item) !== undefined;
  const { token, paymentToken } = item.data;
  if (!token || token.assetId) return false;
  if (item.type === 'receive') return true;
  // An NFT that the account paid for or minted itself is trusted. A payment of zero proves nothing, because anybody can
  // announce one.
  const isPaid = Number(paymentToken?.amount ?? 0) > 0;
  return item.type === 'nftMint' && !isPaid && !(isListed && isOwnTransaction(item));
}

/** Whether the account sent the transaction itself, from this phone or another one. */
export function isOwnTransaction(item: ActivityItem): boolean {
  const { data, raw } = item;
  if (raw?.type !== 'apiEvmTransaction') return getLocalGroup(item) !== undefined;
  const account = data.token?.direction === 'in' ? data.to : data.from;
  return areAddressesEqual(raw.data.from, account);
}

type Contract = { chainId: CaipChainId; address: string | undefined; assetId: string | undefined };

function readContract(token: ActivityTokenAmount | undefined): Contract[] {
  const assetId = token?.assetId && safeNormalizeAssetId(token.assetId);
  const chainId = assetId && getChainIdOfAsset(assetId);
  if (!assetId || !chainId || !canComeUnasked(assetId as CaipAssetType)) return [];
  return [{ chainId, address: getActivityTokenAddress({ assetId }), assetId }];
}

export const useIsContractUnverified = (contract: Contract): boolean => useUnverifiedContract([contract]) !== undefined;

function useUnverifiedContract(contracts: readonly Contract[]): string | undefined {
  // Joined to a text, so that the selector's result only changes with its content.
  const doubted = useSelector((state: RootState) =>
    contracts
      .filter(
        ({ chainId, address }) =>
          !getKnownTokenMetadata(chainId, address) && selectIsTokenUnverified(state, { address, chainId }),
      )
      .map(({ address }) => address)
      .join(),
  );
  const inDoubt = contracts.filter(({ address }) => address && doubted.split(',').includes(address));
  const assetIds = inDoubt.flatMap(({ assetId }) => assetId ?? []);
  // The wallet only has data of tokens that it has held, and the history may contain others.
  const { data: told } = useQuery({
    ...apiClient.token.getV3AssetsQueryOptions(assetIds),
    enabled: useSelector(selectBasicFunctionalityEnabled) && assetIds.length > 0,
    // Try again after a lost answer, or the token would stay unverified for as long as the list is open.
    refetchInterval: ({ state }) => state.status === 'error' && ASK_AGAIN_MS,
  });
  const isListed = ({ assetId }: Contract) =>
    told?.some((asset) => asset.assetId.toLowerCase() === assetId?.toLowerCase() && isListedToken(asset));
  return inDoubt.find((contract) => !isListed(contract))?.address;
}
