import { Button, ButtonSize, Screen, Text, TextColor, TextVariant } from '@nembra/design-system';
import { useDispatch, useSelector } from 'react-redux';
import { retryStartup } from '~/actions/user';
import { strings } from '~/locales/i18n';
import { selectStartupFailure } from '~/selectors/user';

/** Covers the app if the wallet cannot be started. */
export function StartupFailedScreen() {
  const dispatch = useDispatch();
  const isDiskFull = useSelector(selectStartupFailure) === 'disk-full';
  return (
    <Screen
      testID="startup-failed"
      footer={
        <Button size={ButtonSize.Lg} isFullWidth onPress={() => dispatch(retryStartup())}>
          {strings('startup.retry')}
        </Button>
      }
    >
      <Text variant={TextVariant.PageHeading}>{strings('startup.failed_title')}</Text>
      <Text color={TextColor.TextAlternative} twClassName="mt-3">
        {strings(isDiskFull ? 'storage.device_full_alert' : 'startup.failed_description')}
      </Text>
    </Screen>
  );
}
