import { Text, TextColor, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';

/** Explains isolated margin, the only available mode. */
export function PerpsMarginModeBottomSheet({ onClose }: { onClose: () => void }) {
  const tw = useTailwind();
  return (
    <TitledSheet title={strings('perps.position.isolated_margin')} goBack={onClose}>
      <View style={tw('gap-3 pb-4')}>
        <Text>{strings('perps.pro.isolated_text')}</Text>
        <Text color={TextColor.TextAlternative}>{strings('perps.pro.isolated_only')}</Text>
      </View>
    </TitledSheet>
  );
}
