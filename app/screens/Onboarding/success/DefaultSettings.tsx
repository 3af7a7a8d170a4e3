/*
 * Shows three switches for basic functionality, backup and sync, and the sharing of usage data,
 * each applied as soon as it is moved. There is no save step, so going back keeps the changes. The
 * first takes its value from the store and the second from its own hook, while the third keeps a
 * local copy of what analytics reports.
 */
import { Box, Screen, Switch, type SwitchProps, Text, TextColor, TextVariant } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { useDispatch, useSelector } from 'react-redux';
import { toggleBasicFunctionality } from '~/actions/settings';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { useBackupAndSyncToggle } from '~/components/UI/BackupAndSync';
import { strings } from '~/locales/i18n';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { useAnalytics } from '~/util/analytics';
import { AppLogger } from '~/util/logger';

/** Privacy settings that a careful user may want to change before the home screen opens. */
export function DefaultSettings() {
  const { goBack } = useNavigation();
  const dispatch = useDispatch();
  const { isEnabled, enable } = useAnalytics();
  const { isOn: isSyncing, toggle: toggleSyncing, error: syncError } = useBackupAndSyncToggle();
  // The function itself is passed, so React calls it for the first render only; later changes
  // reach the switch through shareUsage.
  const [sharesUsage, setSharesUsage] = useState(isEnabled);

  async function shareUsage(isOn: boolean): Promise<void> {
    // A failure is logged and not thrown on, so the line below still runs.
    await enable(isOn).catch((error) => AppLogger.error(error, 'The choice about usage data could not be stored'));
    // Asks analytics again instead of trusting isOn. If the user switches on but the choice is not
    // taken over, the switch shows off.
    setSharesUsage(isEnabled());
  }

  return (
    <Screen onBack={goBack}>
      <PageTitle
        title={strings('onboarding_success.default_settings')}
        description={strings('onboarding_success.default_settings_description')}
      />
      <Setting
        label={strings('onboarding_success.basic_functionality')}
        description={strings('onboarding_success.basic_functionality_description')}
        isOn={useSelector(selectBasicFunctionalityEnabled)}
        onValueChange={(isOn) => dispatch(toggleBasicFunctionality(isOn))}
      />
      <Setting
        label={strings('backupAndSync.enable.title')}
        description={strings(syncError ? 'backupAndSync.failed' : 'backupAndSync.enable.description')}
        isOn={isSyncing}
        onValueChange={toggleSyncing}
      />
      <Setting
        label={strings('onboarding_success.usage_data')}
        description={strings('onboarding_success.usage_data_description')}
        isOn={sharesUsage}
        onValueChange={shareUsage}
      />
    </Screen>
  );
}

/**
 * The description is taken out and drawn below; everything else, such as label, isOn and
 * onValueChange, goes to the switch unchanged.
 */
function Setting({ description, ...props }: SwitchProps & { description: string }) {
  return (
    <Box twClassName="mb-8 gap-2">
      <Switch {...props} />
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="mr-16">
        {description}
      </Text>
    </Box>
  );
}
