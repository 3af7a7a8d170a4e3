/*
 * Draws an icon button that navigates to the accounts menu and keeps no state. Its test ID belongs
 * to the menu's own set, and the menu tests use it to get in.
 */
import { ButtonIcon } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { AccountsMenuSelectorsIDs } from './testIds';

/** Opens the menu; shown at the end of a tab's top bar. */
export function MenuButton() {
  const { navigate } = useNavigation<NavigationReference>();
  return (
    <ButtonIcon
      iconName="Menu"
      accessibilityLabel={strings('controls.menu')}
      onPress={() => navigate(RouteNames.ACCOUNTS_MENU)}
      twClassName="-mr-2"
      testID={AccountsMenuSelectorsIDs.OPEN_BUTTON}
    />
  );
}
