import { type ActivityItem, getLocalGroup } from '@nembra/activity-formatting';
import type { Nft, NftIdentity } from '@nembra/nft-controller';
import { areAddressesEqual, getHexEvmChainId, type Hex } from '@nembra/primitives';
import { parseStandardTokenTransactionData } from '@nembra/transaction-controller';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { selectNft } from '~/selectors/nftController';
import type { RootState } from '~/store/types';
import { getTokenTransferData } from '~/util/transactions';

/** The NFT of an item, as listed in the wallet. Undefined for spam, and if the user has removed it. */
export function useItemNft(item: ActivityItem): Nft | undefined {
  const identity = useMemo(() => readNftIdentity(item), [item]);
  return useSelector((state: RootState) => identity && selectNft(state, identity));
}

function readNftIdentity(item: ActivityItem): NftIdentity | undefined {
  const { chainId: caipChainId, data, raw } = item;
  const chainId = getHexEvmChainId(caipChainId);
  if (!chainId) return undefined;
  if (raw?.type === 'apiEvmTransaction') {
    const moved = raw.data.valueTransfers.find(
      ({ from, to, tokenId }) => tokenId && areAddressesEqual(from, data.from) && areAddressesEqual(to, data.to),
    );
    const { contractAddress, tokenId } = moved ?? {};
    return contractAddress && tokenId ? { chainId, address: contractAddress as Hex, tokenId } : undefined;
  }
  const group = getLocalGroup(item);
  const transfer = group && getTokenTransferData(group.initialTransaction);
  const { _tokenId, _id, _value } = (parseStandardTokenTransactionData(transfer?.data)?.args ?? {}) as Ids;
  // The data of `transferFrom` do not say whether the number is an id or an amount. Tokens are never found among the
  // NFTs.
  const tokenId = _tokenId ?? _id ?? _value;
  return transfer && tokenId !== undefined ? { chainId, address: transfer.to, tokenId: tokenId.toString() } : undefined;
}

type Ids = Partial<Record<'_tokenId' | '_id' | '_value', bigint>>;
