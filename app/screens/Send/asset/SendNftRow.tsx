import { ListItem } from '@nembra/design-system';
import type { Nft } from '@nembra/nft-controller';
import { useSelector } from 'react-redux';
import { getNftName, NftMediaView } from '~/components/UI/NftMedia';
import { selectNftContractName } from '~/selectors/nftController';
import type { RootState } from '~/store/types';
import { renderShortAddress } from '~/util/address';
import { selectNameOfAnyNetwork } from '../selectNameOfAnyNetwork';
import { SendAssetSelectorsIDs } from '../testIds';

const PICTURE = { width: 40, height: 40, borderRadius: 8 };

export function SendNftRow({ nft, onPress }: { nft: Nft; onPress(): void }) {
  const contractName = useSelector((state: RootState) => selectNftContractName(state, nft));
  const networkName = useSelector((state: RootState) => selectNameOfAnyNetwork(state, nft.chainId));
  const isSeveral = nft.balance !== undefined && nft.balance !== '1';
  return (
    <ListItem
      testID={SendAssetSelectorsIDs.nft(nft.tokenId)}
      onPress={onPress}
      avatar={<NftMediaView collectible={nft} small style={PICTURE} />}
      title={getNftName(nft)}
      description={nft.collection?.name || contractName || renderShortAddress(nft.address)}
      value={isSeveral ? `×${nft.balance}` : ''}
      subvalue={networkName}
    />
  );
}
