import { BannerAlert } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { useConfirmationContext } from '../ConfirmationContext';
import { AlertModalSelectorsIDs } from '../testIds';
import { useAlerts } from './AlertsContext';
import { MultipleAlertModal } from './MultipleAlertModal';
import { getBannerAlertSeverity } from './severity';
import { type Alert, AlertKeys, Severity } from './types';

/** The alerts about the whole request, and those about rows that are not drawn. */
export function AlertBanner() {
  const { showSheet } = useConfirmationContext();
  const { generalAlerts, strayAlerts } = useAlerts();
  // Blocking alerts are shown above the buttons.
  return [...generalAlerts, ...strayAlerts.filter(({ isBlocking }) => !isBlocking)]
    .filter((alert) => !hasOwnPlace(alert))
    .map(({ key, severity, title, message, content }) => (
      <BannerAlert
        key={key}
        severity={getBannerAlertSeverity(severity)}
        title={title}
        description={message}
        actionButtonLabel={content ? strings('confirm.details') : undefined}
        actionButtonOnPress={content ? () => showSheet(<MultipleAlertModal alertKey={key} />) : undefined}
        twClassName="mb-6"
        testID={AlertModalSelectorsIDs.BANNER}
      />
    ));
}

// Known theft fills the whole screen, and a running check is a line above the buttons.
const hasOwnPlace = ({ key, severity }: Alert) => key === AlertKeys.Blockaid && severity !== Severity.Warning;
