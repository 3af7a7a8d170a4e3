/*
 * Shows networks in a bottom sheet, reports the pressed one through onSelect and then closes the
 * sheet. The mark on the current network depends only on selectedChainId, so the caller must pass
 * the new value for the mark to move.
 */
import { AvatarNetwork, type BottomSheetRef, ListItem } from '@nembra/design-system';
import { type ReactNode, useRef } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import { getNetworkImageSource } from '~/util/networks';
import { NETWORK_LIST_BOTTOM_SHEET } from '../testIds';

/**
 * The type parameter gives onSelect the same kind of id as the list has, without a cast. The ids
 * also serve as row keys, so they must be unique. If selectedChainId matches no network, no row is
 * marked.
 */
export type NetworkListBottomSheetProps<ChainId extends string> = {
  networks: readonly { chainId: ChainId; name: string }[];
  selectedChainId: string | undefined;
  onSelect: (chainId: ChainId) => void;
  onClose: () => void;
  /** Additional rows above and below the networks. */
  header?: ReactNode;
  footer?: ReactNode;
};

/** Lets the user choose a network. It changes nothing itself. */
export function NetworkListBottomSheet<ChainId extends string>({
  networks,
  selectedChainId,
  onSelect,
  onClose,
  header,
  footer,
}: NetworkListBottomSheetProps<ChainId>) {
  const sheet = useRef<BottomSheetRef>(null);
  return (
    <TitledSheet
      ref={sheet}
      testID={NETWORK_LIST_BOTTOM_SHEET}
      title={strings('networks.select_network')}
      onClose={onClose}
    >
      {header}
      {networks.map(({ chainId, name }) => (
        <ListItem
          key={chainId}
          variant="one-line"
          avatar={<AvatarNetwork size="sm" name={name} src={getNetworkImageSource({ chainId })} />}
          title={name}
          isSelected={chainId === selectedChainId}
          onPress={() => {
            onSelect(chainId);
            // Does not wait for a promise that onSelect may return.
            sheet.current?.onCloseBottomSheet();
          }}
        />
      ))}
      {footer}
    </TitledSheet>
  );
}
