import { TextButton, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { buildSettings } from '~/platform/build-settings';
import { createWebviewNavDetails } from '~/screens/WebPage';
import { whenIdle } from '~/util/whenIdle';

/** Opens the venue's page on how markets are decided. */
export function ResolutionDetailsButton() {
  const tw = useTailwind();
  const { navigate } = useNavigation<NavigationReference>();
  const title = strings('predict.market_details.resolution_details');
  const open = () =>
    whenIdle(() => navigate(...createWebviewNavDetails({ url: buildSettings.polymarketResolutionUrl, title })));
  return (
    <View style={tw('items-start pb-4')}>
      <TextButton onPress={open} testID="predict-resolution-details">
        {title}
      </TextButton>
    </View>
  );
}
