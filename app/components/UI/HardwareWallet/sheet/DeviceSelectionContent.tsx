import {
  Box,
  Button,
  Content,
  Icon,
  SelectableRow,
  Spinner,
  Text,
  TextButton,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import type { HardwareWalletType } from '@nembra/hardware-wallet-sdk';
import { View } from 'react-native';
import { getHardwareWalletName, type HardwareWalletDevice } from '~/core/HardwareWallets';
import { strings } from '~/locales/i18n';
import { HardwareWalletSheetTestIds } from '../testIds';
import { CancelButton, SheetPage } from './pieces';

type DeviceSelectionContentProps = {
  devices: readonly HardwareWalletDevice[];
  selectedDevice?: HardwareWalletDevice;
  isScanning: boolean;
  deviceType: HardwareWalletType;
  onSelect(device: HardwareWalletDevice): void;
  onConfirm(): void;
  onRescan(): void;
  onCancel(): void;
};

export function DeviceSelectionContent({
  devices,
  selectedDevice,
  isScanning,
  deviceType,
  onSelect,
  onConfirm,
  onRescan,
  onCancel,
}: DeviceSelectionContentProps) {
  const tw = useTailwind();
  const device = getHardwareWalletName(deviceType);
  return (
    <SheetPage
      title={strings('hardware_wallet.device_selection.title', { device })}
      description={strings('hardware_wallet.device_selection.description', { device })}
      buttons={[
        <CancelButton key="cancel" onPress={onCancel} />,
        <Button
          key="connect"
          size="lg"
          isFullWidth
          isDisabled={!selectedDevice}
          testID={HardwareWalletSheetTestIds.CONTINUE_BUTTON}
          onPress={onConfirm}
        >
          {strings('hardware_wallet.device_selection.connect')}
        </Button>,
      ]}
    >
      <Box twClassName="mt-4">
        {devices.length === 0 ? (
          <EmptyList isScanning={isScanning} device={device} />
        ) : (
          devices.map((item) => (
            <DeviceRow
              key={item.id}
              item={item}
              isSelected={item.id === selectedDevice?.id}
              onPress={() => onSelect(item)}
            />
          ))
        )}
        <View style={tw('mt-2 h-11 flex-row items-center gap-2')}>
          {isScanning && devices.length > 0 ? (
            <>
              <Spinner />
              <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
                {strings('hardware_wallet.device_selection.scanning')}
              </Text>
            </>
          ) : null}
          {isScanning ? null : (
            <TextButton onPress={onRescan}>{strings('hardware_wallet.device_selection.rescan')}</TextButton>
          )}
        </View>
      </Box>
    </SheetPage>
  );
}

type DeviceRowProps = { item: HardwareWalletDevice; isSelected: boolean; onPress(): void };

function DeviceRow({ item: { id, name, metadata }, isSelected, onPress }: DeviceRowProps) {
  const title = name || strings('hardware_wallet.device_selection.unknown_device');
  return (
    <SelectableRow
      testID={`device-selection-item-${id}`}
      aria-selected={isSelected}
      accessibilityLabel={isSelected ? strings('hardware_wallet.device_selection.selected', { name: title }) : title}
      onPress={onPress}
    >
      <Content
        avatar={<Icon name="Hardware" size="lg" color={isSelected ? 'primary-default' : 'icon-default'} />}
        title={title}
        description={
          metadata?.rssi === undefined
            ? undefined
            : strings('hardware_wallet.device_selection.signal_strength', { rssi: String(metadata.rssi) })
        }
        endAccessory={isSelected ? <Icon name="Check" color="primary-default" /> : undefined}
      />
    </SelectableRow>
  );
}

function EmptyList({ isScanning, device }: { isScanning: boolean; device: string }) {
  return (
    <Box twClassName="items-center gap-3 py-6" testID={HardwareWalletSheetTestIds.DEVICE_SELECTION_EMPTY}>
      {isScanning ? <Spinner /> : <Icon name="Search" size="lg" color="icon-alternative" />}
      <Text>
        {strings(
          isScanning
            ? 'hardware_wallet.device_selection.scanning'
            : 'hardware_wallet.device_selection.no_devices_found',
        )}
      </Text>
      {isScanning ? null : (
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} style={{ textAlign: 'center' }}>
          {strings('hardware_wallet.device_selection.no_devices_hint', { device })}
        </Text>
      )}
    </Box>
  );
}
