import { BottomSheet, BottomSheetHeader, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';

/** Explains what regular time means. */
export function PredictRegTimeInfoSheet({ onClose }: { onClose: () => void }) {
  const tw = useTailwind();
  return (
    <BottomSheet isScrollable onClose={onClose}>
      <BottomSheetHeader>{strings('predict.reg_time_info.title')}</BottomSheetHeader>
      <View style={tw('px-4 pb-4')}>
        <Text variant={TextVariant.BodyMd} color={TextColor.TextAlternative}>
          {strings('predict.reg_time_info.description')}
        </Text>
      </View>
    </BottomSheet>
  );
}
