import { Screen, Text, TextVariant } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { DestinationRow } from '~/components/UI/DestinationRow';
import { strings } from '~/locales/i18n';
import { DeveloperRows } from '~/screens/developer/routes';
import { SETTINGS_ROWS } from './settingsRows';
import { SettingsViewSelectorsIDs as IDs } from './testIds';

export function SettingsIndex() {
  const { goBack } = useNavigation();
  return (
    <Screen testID={IDs.SETTINGS_SCROLL_ID} onBack={goBack} backButtonProps={{ testID: IDs.BACK_BUTTON }}>
      <Text
        variant={TextVariant.PageHeading}
        accessibilityRole="header"
        twClassName="mb-4"
        testID={IDs.SETTINGS_HEADER}
      >
        {strings('app_settings.title')}
      </Text>
      {SETTINGS_ROWS.map((row) => (
        <DestinationRow key={row.testID} {...row} />
      ))}
      <DeveloperRows />
    </Screen>
  );
}
