import { FontWeight, Icon, IconColor, Text, Touchable, useTailwind } from '@nembra/design-system';
import type { StyleProp, ViewStyle } from 'react-native';
import { useTooltipModal } from '~/component-library/hooks';
import { strings } from '~/locales/i18n';
import {
  MARKETCLOSED_ACTIONBUTTON_CLOCKICON_TEST_ID,
  MARKETCLOSED_ACTIONBUTTON_ICON_TEST_ID,
  MARKETCLOSED_ACTIONBUTTON_LABEL_TEST_ID,
  MARKETCLOSED_ACTIONBUTTON_TEST_ID,
} from '../testIds';

/** Says that the market of the token's underlying asset is closed. A press explains it. */
export function MarketClosedActionButton({ style }: { style?: StyleProp<ViewStyle> }) {
  const tw = useTailwind();
  const { openTooltipModal } = useTooltipModal();
  const label = strings('asset_overview.market_closed');
  return (
    <Touchable
      onPress={() => openTooltipModal(label, strings('asset_overview.market_closed_description'))}
      style={[tw('h-15 flex-row items-center gap-3 rounded-xl bg-muted px-4'), style]}
      pressedStyle={tw('bg-background-muted-pressed')}
      testID={MARKETCLOSED_ACTIONBUTTON_TEST_ID}
    >
      <Icon name="Clock" testID={MARKETCLOSED_ACTIONBUTTON_CLOCKICON_TEST_ID} />
      <Text fontWeight={FontWeight.Medium} twClassName="flex-1" testID={MARKETCLOSED_ACTIONBUTTON_LABEL_TEST_ID}>
        {label}
      </Text>
      <Icon name="Info" color={IconColor.IconAlternative} testID={MARKETCLOSED_ACTIONBUTTON_ICON_TEST_ID} />
    </Touchable>
  );
}
