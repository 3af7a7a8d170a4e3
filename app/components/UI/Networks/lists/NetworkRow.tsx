/*
 * Turns a processed network into a list row whose additional parts depend on two derived values.
 * The first, openMenu, exists only with a menu and an EVM chain id, and serves both the long press
 * and the menu button. The second, endpoint, exists only if there are several endpoints and adds a
 * second line. That line is a button for changing the default if the menu is available, and plain
 * text otherwise.
 */
import {
  AvatarNetwork,
  ButtonIcon,
  IconColor,
  ListItem,
  Tag,
  TextButton,
  TextColor,
  TextVariant,
} from '@nembra/design-system';
import { getHexEvmChainId } from '@nembra/primitives';
import type { ReactNode } from 'react';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { getGasFeesSponsoredNetworkEnabled } from '~/selectors/featureFlagController/gasFeesSponsored';
import { formatRpcUrlForDisplay } from '~/util/networks';
import type { NetworkMenu } from '../menu/useNetworkMenu';
import type { ProcessedNetwork } from './useNetworksByNamespace';

export type NetworkRowProps = {
  network: ProcessedNetwork;
  isSelected: boolean;
  onPress: () => void;
  /** Without it, the row has no menu button. */
  menu?: NetworkMenu;
  value?: ReactNode;
  testID: string;
};

/** A row for choosing a network, with its menu and, if there are several endpoints, a button to change the default. */
export function NetworkRow({ network, menu, ...props }: NetworkRowProps) {
  const { name, imageSource, caipChainId, hasMultipleRpcs, networkTypeOrRpcUrl = '' } = network;
  // May be undefined for a network that is not EVM; such a row has no menu, even if the caller
  // passes one.
  const chainId = getHexEvmChainId(caipChainId);
  // The selector returns a function, which is called with the hex chain id or, failing that, with
  // the CAIP id.
  const isSponsored = useSelector(getGasFeesSponsoredNetworkEnabled)(chainId ?? caipChainId);
  const openMenu = menu && chainId ? () => menu.openMenu(chainId) : undefined;
  // The stored address is formatted first, as it may contain an API key. A network with one
  // endpoint has no second line.
  const endpoint = hasMultipleRpcs ? formatRpcUrlForDisplay(networkTypeOrRpcUrl) : undefined;

  return (
    <ListItem
      {...props}
      variant={endpoint ? 'two-lines' : 'one-line'}
      onLongPress={openMenu}
      avatar={<AvatarNetwork name={name} src={imageSource} />}
      title={name}
      titleEndAccessory={isSponsored ? <Tag severity="success">{strings('networks.no_network_fee')}</Tag> : undefined}
      description={
        endpoint && menu && chainId ? (
          <TextButton
            endIconName="ArrowDown"
            twClassName="shrink"
            textProps={{ variant: TextVariant.BodySm, color: TextColor.TextAlternative, numberOfLines: 1 }}
            onPress={() => menu.openRpcModal(chainId)}
          >
            {endpoint}
          </TextButton>
        ) : (
          endpoint
        )
      }
      endAccessory={openMenu ? <NetworkMenuButton name={name} onPress={openMenu} /> : undefined}
    />
  );
}

/**
 * The name is used only in the label, by which a screen reader can tell the buttons of several
 * rows apart.
 */
export function NetworkMenuButton({ name, ...props }: { name: string; onPress: () => void; testID?: string }) {
  return (
    <ButtonIcon
      {...props}
      iconName="MoreVertical"
      iconProps={{ color: IconColor.IconAlternative }}
      accessibilityLabel={strings('networks.menu_of', { name })}
    />
  );
}
