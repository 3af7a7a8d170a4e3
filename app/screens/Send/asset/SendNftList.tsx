import { Text, TextColor, useTailwind } from '@nembra/design-system';
import type { Nft } from '@nembra/nft-controller';
import { useSelector } from 'react-redux';
import { RecycledList } from '~/component-library/components/List/RecycledList';
import { getNftName } from '~/components/UI/NftMedia';
import { strings } from '~/locales/i18n';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { toNftSendAsset } from '../transfer/toNftSendAsset';
import type { SendAsset } from '../types';
import { SendNftRow } from './SendNftRow';

type SendNftListProps = { nfts: readonly Nft[]; query: string; onSelect(asset: SendAsset): void };

/** The NFTs whose name, collection or id matches the search. */
export function SendNftList({ nfts, query, onSelect }: SendNftListProps) {
  const tw = useTailwind();
  const networks = useSelector(selectEvmNetworkConfigurationsByChainId);
  const wanted = query.trim().toLowerCase();
  const found = nfts.filter((nft) =>
    `${getNftName(nft)} ${nft.collection?.name ?? ''} ${nft.tokenId} ${networks[nft.chainId]?.name}`
      .toLowerCase()
      .includes(wanted),
  );
  return (
    <RecycledList
      data={found}
      keyExtractor={({ address, chainId, tokenId }) => `${chainId} ${address} ${tokenId}`}
      renderItem={({ item }) => <SendNftRow nft={item} onPress={() => onSelect(toNftSendAsset(item))} />}
      ListEmptyComponent={<Text color={TextColor.TextAlternative}>{strings('send.no_nft_match')}</Text>}
      maintainVisibleContentPosition={{ disabled: true }}
      keyboardShouldPersistTaps="handled"
      showsVerticalScrollIndicator={false}
      contentContainerStyle={tw('px-6 pb-8')}
    />
  );
}
