import {
  AvatarAccount,
  BadgeNetwork,
  BadgeWrapper,
  ButtonIcon,
  FontFamily,
  IconColor,
  ListItem,
  useTailwind,
} from '@nembra/design-system';
import { renderShortAddress } from '@nembra/primitives';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { getAvatarAccountVariant } from '~/screens/Accounts';
import { selectNetworkConfigurationByChainId } from '~/selectors/networkController';
import { selectAvatarAccountType } from '~/selectors/settings';
import type { RootState } from '~/store/types';
import { getNetworkImageSource } from '~/util/networks';
import { ContactsViewSelectorIDs } from '../testIds';

type Handler = (address: string, chainId: string) => void;

export type ContactHandlers = { onAccountPress: Handler; onIconPress?: Handler; onAccountLongPress?: Handler };

export type ContactAddressRowProps = ContactHandlers & {
  address: string;
  name: string;
  chainId: string;
  isAmbiguousAddress?: boolean;
  displayNetworkBadge?: boolean;
};

export function ContactAddressRow({ address, name, chainId, displayNetworkBadge, ...props }: ContactAddressRowProps) {
  const tw = useTailwind();
  const networkName = useSelector((state: RootState) => selectNetworkConfigurationByChainId(state, chainId)?.name);
  const variant = getAvatarAccountVariant(useSelector(selectAvatarAccountType));
  const avatar = <AvatarAccount address={address} variant={variant} />;
  const image = displayNetworkBadge ? getNetworkImageSource({ chainId }) : undefined;
  const badge = <BadgeNetwork testID={ContactsViewSelectorIDs.NETWORK_BADGE} name={networkName ?? ''} src={image} />;

  return (
    <View style={tw('flex-row items-center gap-4')}>
      <View style={tw('flex-1')}>
        <ListItem
          avatar={image ? <BadgeWrapper badge={badge}>{avatar}</BadgeWrapper> : avatar}
          title={name || renderShortAddress(address)}
          description={renderShortAddress(address)}
          descriptionProps={{ fontFamily: FontFamily.Mono }}
          subvalue={displayNetworkBadge ? networkName : undefined}
          onPress={() => props.onAccountPress(address, chainId)}
          onLongPress={() => props.onAccountLongPress?.(address, chainId)}
        />
      </View>
      {props.isAmbiguousAddress ? (
        <ButtonIcon
          iconName="Danger"
          iconProps={{ color: IconColor.WarningDefault }}
          accessibilityLabel={strings('address_book.ambiguous_title')}
          onPress={() => props.onIconPress?.(address, chainId)}
        />
      ) : null}
    </View>
  );
}
