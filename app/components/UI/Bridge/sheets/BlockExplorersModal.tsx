import { type BottomSheetRef, Icon, ListItem } from '@nembra/design-system';
import { formatChainIdToCaip, formatChainIdToHex, isNonEvmChainId } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { useSelector } from 'react-redux';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { trackBlockExplorerLinkClicked } from '~/core/Analytics';
import { useBridgeTxHistoryData } from '~/hooks/useBridgeTxHistoryData';
import { strings } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { createWebviewNavDetails } from '~/screens/WebPage';
import { selectEvmNetworkConfigurationsByChainId, selectNetworkConfigurations } from '~/selectors/networkController';
import { useAnalytics } from '~/util/analytics';
import { goBackIfFocused, useParams } from '~/util/navigation/navUtils';
import { findBlockExplorerUrlForChain, getTransactionUrl, hostnameOf } from '~/util/networks';
import { BlockExplorersModalSelectorsIDs } from '../testIds';

/** Links to a bridge in the block explorers of both networks. */
export function BlockExplorersModal() {
  const navigation = useNavigation();
  const { trackEvent, createEventBuilder } = useAnalytics();
  const { evmTxMeta, multiChainTx } = useParams<{
    evmTxMeta?: Pick<TransactionMeta, 'id' | 'hash'>;
    multiChainTx?: { id: string };
  }>();
  const { bridgeTxHistoryItem: trade } = useBridgeTxHistoryData({
    evmTxMeta: (evmTxMeta ?? (multiChainTx && { ...multiChainTx, hash: multiChainTx.id })) as TransactionMeta,
  });
  const explorers = useSelector(selectEvmNetworkConfigurationsByChainId);
  const networks: Record<string, { name: string } | undefined> = useSelector(selectNetworkConfigurations);
  const sheet = useRef<BottomSheetRef>(null);

  const { srcChain, destChain } = trade?.status ?? {};
  const links = [srcChain, destChain].flatMap((side) => {
    if (!side?.txHash || side.chainId === undefined) return [];
    const chain = String(side.chainId);
    if (isNonEvmChainId(chain)) {
      const chainId = formatChainIdToCaip(chain);
      return [{ url: getTransactionUrl(side.txHash, chainId) ?? '', text: networks[chainId]?.name ?? chainId }];
    }
    const chainId = formatChainIdToHex(chain);
    const explorer = findBlockExplorerUrlForChain(chainId, explorers)?.replace(/\/+$/, '');
    const url = explorer ? `${explorer}/tx/${encodeURIComponent(side.txHash)}` : '';
    return [{ url, text: networks[chainId]?.name ?? chainId }];
  });

  const open = ({ url, text }: { url: string; text: string }) => {
    if (!url) return;
    const location = 'bridge_transaction_details';
    trackBlockExplorerLinkClicked(trackEvent, createEventBuilder, { location, text, url });
    const details = createWebviewNavDetails({ url, title: hostnameOf(url) });
    sheet.current?.onCloseBottomSheet(() => NavigationHolder.navigation?.navigate(...details));
  };
  return (
    <TitledSheet
      ref={sheet}
      title={strings('bridge_transaction_details.view_on_block_explorer')}
      goBack={() => goBackIfFocused(navigation)}
      testID={BlockExplorersModalSelectorsIDs.SHEET}
    >
      {links.map((link) => (
        <ListItem
          key={link.text}
          variant="one-line"
          title={link.text}
          description={hostnameOf(link.url)}
          endAccessory={<Icon name="Export" />}
          isDisabled={!link.url}
          onPress={() => open(link)}
        />
      ))}
    </TitledSheet>
  );
}
