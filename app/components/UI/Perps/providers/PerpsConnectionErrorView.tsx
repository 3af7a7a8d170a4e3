import { ButtonVariant, IconAlertSeverity } from '@nembra/design-system';
import { PERPS_EVENT_PROPERTY, PERPS_EVENT_VALUE } from '@nembra/perps-controller';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { NoticeAction, NoticeScreen } from '~/components/UI/NoticeScreen';
import { KestlyticsEvents } from '~/core/Analytics';
import { strings } from '~/locales/i18n';
import { translatePerpsError } from '~/util/perps';
import { usePerpsAnalyticsTracker } from '../hooks/usePerpsAnalyticsTracker';

export const PerpsConnectionErrorViewSelectorsIDs = {
  CONTAINER: 'perps-connection-error-view',
  RETRY_BUTTON: 'perps-connection-error-view-retry-button',
  BACK_BUTTON: 'perps-connection-error-view-back-button',
} as const;

type PerpsConnectionErrorViewProps = {
  /** An error code or message of the connection. */
  error: string;
  /** The number of failed retries. */
  retryAttempts: number;
  onRetry(): Promise<void>;
  /** False if the view is only a part of another screen. */
  hasBackButton?: boolean;
};

/** Replaces the perps screens while the exchange cannot be reached. */
export function PerpsConnectionErrorView({
  error,
  retryAttempts,
  onRetry,
  hasBackButton,
}: PerpsConnectionErrorViewProps) {
  const { track } = usePerpsAnalyticsTracker();
  const navigation = useNavigation();
  const [isRetrying, setIsRetrying] = useState(false);

  const retry = async () => {
    track(KestlyticsEvents.PERPS_UI_INTERACTION, {
      [PERPS_EVENT_PROPERTY.INTERACTION_TYPE]: PERPS_EVENT_VALUE.INTERACTION_TYPE.TAP,
      [PERPS_EVENT_PROPERTY.ACTION]: PERPS_EVENT_VALUE.ACTION.CONNECTION_RETRY,
      [PERPS_EVENT_PROPERTY.ATTEMPT_NUMBER]: retryAttempts + 1,
      [PERPS_EVENT_PROPERTY.ERROR_MESSAGE]: error,
    });
    setIsRetrying(true);
    await onRetry();
    setIsRetrying(false);
  };

  return (
    <NoticeScreen
      severity={IconAlertSeverity.Danger}
      title={strings('perps.connection_error.title')}
      description={translatePerpsError(error)}
      testID={PerpsConnectionErrorViewSelectorsIDs.CONTAINER}
    >
      <NoticeAction
        label={strings('perps.connection_error.retry')}
        isLoading={isRetrying}
        onPress={retry}
        testID={PerpsConnectionErrorViewSelectorsIDs.RETRY_BUTTON}
      />
      {hasBackButton && navigation.canGoBack() ? (
        <NoticeAction
          variant={ButtonVariant.Secondary}
          label={strings('perps.connection_error.back')}
          onPress={() => navigation.goBack()}
          testID={PerpsConnectionErrorViewSelectorsIDs.BACK_BUTTON}
        />
      ) : null}
    </NoticeScreen>
  );
}
