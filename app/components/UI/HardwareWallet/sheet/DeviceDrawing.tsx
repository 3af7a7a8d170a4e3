import { Icon, Mark, useTailwind, useThemeColors } from '@nembra/design-system';
import { HardwareWalletType } from '@nembra/hardware-wallet-sdk';
import { View } from 'react-native';

const DOTS = Array.from({ length: 8 }, (_, place) => place);

/** Shows the phone and the device, with dots between them that are coloured while they are connected. */
export function DeviceDrawing({
  walletType,
  isLinked = true,
}: {
  walletType?: HardwareWalletType;
  isLinked?: boolean;
}) {
  const tw = useTailwind();
  const colors = useThemeColors();
  const outline = { borderWidth: 2, borderColor: colors['text-default'] };
  return (
    <View style={tw('flex-row items-center')} aria-hidden>
      <View style={[tw('items-center justify-center'), outline, { width: 50, height: 90, borderRadius: 12 }]}>
        <Mark size={32} />
      </View>
      <View style={tw('flex-1 flex-row items-center justify-center gap-2')}>
        {DOTS.map((place) => (
          <View
            key={place}
            style={{
              width: 3,
              height: 3,
              borderRadius: 2,
              backgroundColor: colors[isLinked ? 'primary-default' : 'icon-muted'],
            }}
          />
        ))}
      </View>
      {walletType === HardwareWalletType.Qr ? (
        <View style={[tw('items-center justify-center'), outline, { width: 104, height: 104, borderRadius: 18 }]}>
          <Icon name="QrCode" size="xl" />
        </View>
      ) : (
        <View style={[tw('flex-row items-center gap-3 px-3'), outline, { height: 82, borderRadius: 20 }]}>
          <View
            style={{
              width: 116,
              height: 52,
              borderRadius: 8,
              backgroundColor: colors['text-default'],
              padding: 12,
              justifyContent: 'space-between',
            }}
          >
            <View style={{ width: 50, height: 5, borderRadius: 3, backgroundColor: colors['background-default'] }} />
            <View style={{ height: 3, borderRadius: 2, backgroundColor: colors['icon-muted'] }} />
          </View>
          <View
            style={{
              width: 40,
              height: 40,
              borderRadius: 20,
              alignItems: 'center',
              justifyContent: 'center',
              backgroundColor: colors[isLinked ? 'primary-default' : 'icon-muted'],
            }}
          >
            <View
              style={{
                width: 18,
                height: 18,
                borderRadius: 9,
                borderWidth: 2,
                borderColor: colors['background-default'],
              }}
            />
          </View>
        </View>
      )}
    </View>
  );
}
