import { Icon, Screen, SelectableRow, Text, useAppTheme, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { KestlyticsEvents } from '~/core/Analytics';
import { getConnectedDevicesCount } from '~/core/HardwareWallets';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { SelectHardwareWalletSelectorsIDs as Ids } from '../testIds';
import { trackHardwareEvent } from '../trackHardwareEvent';
import { getHardwareThemeAssets } from './getHardwareThemeAssets';
import { KeystoneLogo, LedgerLogo, OneKeyLogo } from './makerLogos';

/** Asks which kind of device the user has. */
export function SelectHardwareWallet() {
  const navigation = useNavigation<NavigationReference>();
  const { logoColor, qrIconClassName } = getHardwareThemeAssets(useAppTheme().themeAppearance);
  const selectLedger = () => {
    void trackSelection('Ledger');
    navigation.navigate(RouteNames.HW.CONNECT_LEDGER);
  };
  const selectQrDevice = () => {
    void trackSelection('QR Hardware');
    navigation.navigate(RouteNames.HW.CONNECT_QR_DEVICE);
  };
  return (
    <Screen onBack={navigation.goBack}>
      <PageTitle
        title={strings('hardware_wallet.selection.title')}
        description={strings('hardware_wallet.selection.description')}
      />
      <View>
        {renderHardwareButton({
          leadingIcon: (
            <Tile>
              <LedgerLogo color={logoColor} />
            </Tile>
          ),
          title: 'Ledger',
          testID: Ids.LEDGER_BUTTON,
          onPress: selectLedger,
        })}
        {renderHardwareButton({
          leadingIcon: (
            <Tile>
              <KeystoneLogo color={logoColor} />
            </Tile>
          ),
          title: 'Keystone',
          testID: Ids.KEYSTONE_BUTTON,
          onPress: selectQrDevice,
        })}
        {renderHardwareButton({
          leadingIcon: (
            <Tile>
              <OneKeyLogo color={logoColor} />
            </Tile>
          ),
          title: 'OneKey',
          testID: Ids.ONEKEY_BUTTON,
          onPress: selectQrDevice,
        })}
        {renderHardwareButton({
          leadingIcon: (
            <Tile>
              <Icon name="QrCode" twClassName={qrIconClassName} />
            </Tile>
          ),
          title: strings('hardware_wallet.selection.other_qr'),
          testID: Ids.OTHER_QR_BUTTON,
          onPress: selectQrDevice,
        })}
      </View>
    </Screen>
  );
}

type HardwareButton = { leadingIcon: ReactNode; title: string; testID: string; onPress(): void };

export function renderHardwareButton({ leadingIcon, onPress, testID, title }: HardwareButton) {
  return (
    <SelectableRow key={testID} testID={testID} accessibilityLabel={title} onPress={onPress}>
      <View style={{ flexDirection: 'row', alignItems: 'center', gap: 16, minHeight: 72 }}>
        {leadingIcon}
        <Text fontWeight="medium" style={{ flex: 1 }}>
          {title}
        </Text>
        <Icon name="ArrowRight" color="icon-alternative" />
      </View>
    </SelectableRow>
  );
}

function Tile({ children }: { children: ReactNode }) {
  const tw = useTailwind();
  const { qrIconTileClassName } = getHardwareThemeAssets(useAppTheme().themeAppearance);
  return <View style={tw('h-10 w-10 items-center justify-center rounded-lg', qrIconTileClassName)}>{children}</View>;
}

/** Runs in the background; a failure has no effect. */
async function trackSelection(deviceType: string): Promise<void> {
  const count = await getConnectedDevicesCount().catch(() => undefined);
  if (count === undefined) return;
  const properties = { device_type: deviceType, connected_device_count: String(count) };
  trackHardwareEvent(KestlyticsEvents.CONNECT_HARDWARE_WALLET, properties);
}
