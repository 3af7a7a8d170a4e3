import {
  BannerBase,
  BoxBackgroundColor,
  FontWeight,
  Icon,
  IconColor,
  IconSize,
  Spinner,
  Text,
  TextColor,
  TextVariant,
} from '@nembra/design-system';
import { useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { RouteWithMessenger } from '~/contexts/messengers';
import { getPunctuation } from '~/locales/getPunctuation';
import { strings } from '~/locales/i18n';
import { selectIsNetworkConnectionBannerVisible } from '~/selectors/networkConnectionBanner';
import { NETWORK_CONNECTION_BANNER_TEST_ID } from '../testIds';
import { ALLOWED_CAPABILITIES, useNetworkConnectionBanner } from './useNetworkConnectionBanner';

const SMALL = { variant: TextVariant.BodyXs, fontWeight: FontWeight.Medium };

/** Says that an enabled network does not answer, and offers a solution. Hidden while all networks work. */
export function NetworkConnectionBanner() {
  if (!useSelector(selectIsNetworkConnectionBannerVisible)) return null;
  return (
    <RouteWithMessenger path="NetworkConnectionBanner" capabilities={ALLOWED_CAPABILITIES}>
      <NetworkConnectionBannerContent />
    </RouteWithMessenger>
  );
}

function NetworkConnectionBannerContent() {
  const { status, network, updateRpc, switchToNodara } = useNetworkConnectionBanner();
  if (!network) return null;

  const isDegraded = status === 'degraded';
  const networkName = network.name;
  const action = network.switchableNodaraNetworkClientId
    ? { label: strings('network_connection_banner.switch_to_nembra_default_rpc'), onPress: switchToNodara }
    : { label: strings('network_connection_banner.update_rpc'), onPress: updateRpc };

  const describe = () => {
    if (network.isNodaraEndpoint) {
      return isDegraded ? undefined : strings('network_connection_banner.check_network_connectivity');
    }
    const { fullStop, space } = getPunctuation();
    return (
      <Text {...SMALL}>
        {isDegraded ? '' : strings('network_connection_banner.check_network_connectivity_or') + space}
        <ActionButton {...action} isLowerCase={!isDegraded} />
        {isDegraded ? '' : fullStop}
      </Text>
    );
  };

  return (
    <BannerBase
      testID={NETWORK_CONNECTION_BANNER_TEST_ID}
      aria-live="polite"
      backgroundColor={isDegraded ? BoxBackgroundColor.BackgroundSection : BoxBackgroundColor.ErrorMuted}
      startAccessory={
        <View style={{ marginTop: 2 }}>
          {isDegraded ? (
            <Spinner spinnerIconProps={{ size: IconSize.Sm }} />
          ) : (
            <Icon name="Danger" size={IconSize.Sm} color={IconColor.ErrorDefault} />
          )}
        </View>
      }
      title={
        isDegraded
          ? strings('network_connection_banner.still_connecting_network', { networkName })
          : strings('network_connection_banner.unable_to_connect_network', { networkName })
      }
      titleProps={{ ...SMALL, numberOfLines: 2 }}
      description={describe()}
      descriptionProps={SMALL}
    />
  );
}

function ActionButton({ label, onPress, isLowerCase }: { label: string; onPress: () => void; isLowerCase: boolean }) {
  const [isPressed, setIsPressed] = useState(false);
  return (
    <Text
      {...SMALL}
      accessibilityRole="button"
      suppressHighlighting
      color={isPressed ? TextColor.PrimaryAlternative : TextColor.PrimaryDefault}
      style={{ textDecorationLine: isPressed ? 'underline' : 'none' }}
      onPress={onPress}
      onPressIn={() => setIsPressed(true)}
      onPressOut={() => setIsPressed(false)}
    >
      {isLowerCase ? label.charAt(0).toLowerCase() + label.slice(1) : label}
    </Text>
  );
}
