import { ButtonIcon } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { openExplore } from '~/util/navigation/openExplore';
import { EXPLORE_BUTTON_TEST_ID } from './testIds';

/** Opens Explore from the wallet's home. */
export function ExploreButton() {
  const { navigate } = useNavigation<NavigationReference>();
  return (
    <ButtonIcon
      iconName="Search"
      accessibilityLabel={strings('trending.title')}
      onPress={() => openExplore(navigate, { source: 'home_header' })}
      testID={EXPLORE_BUTTON_TEST_ID}
    />
  );
}
