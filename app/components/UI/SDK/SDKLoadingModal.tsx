import { BottomSheet, Spinner, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { useCloseScreen } from '~/util/navigation/useCloseScreen';
import { SDKSelectorsIDs as ids } from './testIds';

/** Shown while an app is being connected. It closes by itself. */
export function SDKLoadingModal() {
  return (
    <BottomSheet onClose={useCloseScreen()} accessibilityLabel={strings('sdk.loading.title')} testID={ids.LOADING}>
      <SDKLoading />
    </BottomSheet>
  );
}

export function SDKLoading() {
  const tw = useTailwind();
  return (
    <View style={tw('items-start gap-4 px-6 pb-4 pt-6')}>
      <View>
        <Spinner accessibilityLabel={strings('sdk.loading.title')} />
      </View>
      <View style={tw('gap-1')}>
        <Text variant={TextVariant.HeadingMd} accessibilityRole="header">
          {strings('sdk.loading.title')}
        </Text>
        <Text color={TextColor.TextAlternative}>{strings('sdk.loading.description')}</Text>
      </View>
    </View>
  );
}
