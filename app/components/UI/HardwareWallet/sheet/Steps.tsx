import { Box, Icon, Spinner, Text, TextColor, useTailwind } from '@nembra/design-system';
import { HardwareWalletType } from '@nembra/hardware-wallet-sdk';
import { View } from 'react-native';
import { strings, type TextKey } from '~/locales/i18n';

const STEPS = ['connect', 'app', 'approve'] as const;
type Step = (typeof STEPS)[number];

const TEXTS: Record<Step, { doing: TextKey; done: TextKey }> = {
  connect: { doing: 'hardware_wallet.steps.connecting', done: 'hardware_wallet.steps.connected' },
  app: { doing: 'hardware_wallet.steps.opening_app', done: 'hardware_wallet.steps.app_open' },
  approve: { doing: 'hardware_wallet.steps.approving', done: 'hardware_wallet.steps.approving' },
};

/** Progress through the steps until the signature. */
export function Steps({ walletType, current }: { walletType: HardwareWalletType; current: Step }) {
  const tw = useTailwind();
  if (walletType === HardwareWalletType.Qr) return null;
  const reached = STEPS.indexOf(current);
  return (
    <Box twClassName="mt-6 gap-3">
      {STEPS.slice(0, reached + 1).map((step, place) => (
        <View key={step} style={tw('flex-row items-center gap-3')}>
          <View style={tw('w-6 items-center')}>
            {place < reached ? <Icon name="Check" color="success-default" /> : <Spinner color="primary-default" />}
          </View>
          <Text color={place < reached ? TextColor.TextAlternative : TextColor.TextDefault} style={tw('flex-1')}>
            {strings(TEXTS[step][place < reached ? 'done' : 'doing'])}
          </Text>
        </View>
      ))}
    </Box>
  );
}
