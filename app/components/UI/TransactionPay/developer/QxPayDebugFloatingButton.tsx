import { ButtonIcon } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { useConfirmationContext } from '~/screens/Confirmations';
import { QxPayDebugModal } from './QxPayDebugModal';
import { useIsQxPayDebugVisible } from './useIsQxPayDebugVisible';

/** Opens the data of a payment, for developers. */
export function QxPayDebugFloatingButton() {
  const { showSheet } = useConfirmationContext();
  if (!useIsQxPayDebugVisible()) return null;
  return (
    <View style={{ position: 'absolute', top: 16, left: 16, zIndex: 20 }}>
      <ButtonIcon
        iconName="Code"
        accessibilityLabel={strings('pay.debug.open')}
        onPress={() => showSheet(<QxPayDebugModal onClose={() => showSheet(null)} />)}
        testID="qx-pay-debug-button"
      />
    </View>
  );
}
