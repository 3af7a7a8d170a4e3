import { ActionListItem, type BottomSheetRef } from '@nembra/design-system';
import type { Nft } from '@nembra/nft-controller';
import { useRef, useState } from 'react';
import { useDispatch, useSelector } from 'react-redux';
import { removeFavoriteCollectible } from '~/actions/collectibles';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { getNftName } from '~/components/UI/NftMedia';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { selectNftOwner } from '~/selectors/nftController';
import { showAlert } from '~/util/alert';
import { AppLogger } from '~/util/logger';
import { openInBrowser } from '~/util/navigation/openInBrowser';
import { NftTestIds as ids } from '../testIds';
import { getMarketLink } from './marketLink';

type NftOptionsProps = { nft: Nft; onClose: () => void; onRemoved?: () => void };

/** Further actions for an NFT. */
export function NftOptions({ nft, onClose, onRemoved }: NftOptionsProps) {
  const sheet = useRef<BottomSheetRef>(null);
  const dispatch = useDispatch();
  const owner = useSelector(selectNftOwner);
  const [isRemoving, setRemoving] = useState(false);
  const marketLink = getMarketLink(nft);

  async function remove(): Promise<void> {
    if (isRemoving || !owner) return;
    setRemoving(true);
    try {
      const { NetworkController, NftController } = EngineHolder.context;
      const clientId = NetworkController.findNetworkClientIdByChainId(nft.chainId);
      await NftController.removeAndIgnoreNft(nft.address, nft.tokenId, clientId);
      dispatch(removeFavoriteCollectible(owner, nft.chainId, nft));
      showAlert({
        title: strings('wallet.collectible_removed_title'),
        message: strings('wallet.collectible_removed_desc'),
      });
      sheet.current?.onCloseBottomSheet(onRemoved);
    } catch (error) {
      AppLogger.error(error, 'An NFT could not be removed');
      showAlert({ title: strings('wallet.collectible_not_removed') });
      setRemoving(false);
    }
  }

  return (
    <TitledSheet ref={sheet} title={getNftName(nft)} onClose={onClose}>
      {marketLink ? (
        <ActionListItem
          iconName="Export"
          label={strings('nft_details.view_on_market')}
          onPress={() => sheet.current?.onCloseBottomSheet(() => openInBrowser(marketLink))}
          testID={ids.MARKET_OPTION}
        />
      ) : null}
      <ActionListItem
        iconName="Trash"
        isDanger
        label={strings('nft_details.remove')}
        description={strings('nft_details.remove_desc')}
        isDisabled={isRemoving}
        onPress={remove}
        testID={ids.REMOVE_OPTION}
      />
    </TitledSheet>
  );
}
