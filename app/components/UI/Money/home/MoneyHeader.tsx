import { ButtonIcon, Text, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import {
  BOTTOM_SHEET_NAMES,
  COMPONENT_NAMES,
  MONEY_BUTTON_INTENTS,
  MONEY_BUTTON_TYPES,
  SCREEN_NAMES,
  useMoneyAnalytics,
} from '../analytics';
import { openMoneySheet } from '../navigation';
import { MoneyHeaderTestIds as ids } from '../testIds';

export function MoneyHeader() {
  const tw = useTailwind();
  const { trackButtonClicked } = useMoneyAnalytics({ screenName: SCREEN_NAMES.MONEY_HOME });
  const openMenu = () => {
    trackButtonClicked({
      button_type: MONEY_BUTTON_TYPES.ICON,
      button_intent: MONEY_BUTTON_INTENTS.OPEN_MORE_MENU,
      component_name: COMPONENT_NAMES.MONEY_HEADER,
      redirect_target: BOTTOM_SHEET_NAMES.MORE_SHEET,
    });
    openMoneySheet(RouteNames.MONEY.MODALS.MORE_SHEET);
  };
  return (
    <View style={tw('min-h-14 flex-row items-center justify-between gap-4 px-6')} testID={ids.CONTAINER}>
      <Text variant={TextVariant.HeadingSm} accessibilityRole="header" testID={ids.TITLE}>
        {strings('money.title')}
      </Text>
      <ButtonIcon
        iconName="MoreHorizontal"
        accessibilityLabel={strings('money.menu')}
        onPress={openMenu}
        twClassName="-mr-2"
        testID={ids.MENU_BUTTON}
      />
    </View>
  );
}
