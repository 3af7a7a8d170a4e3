/*
 * Renders the body of a security alert: the message, the textual evidence from the response and,
 * if a report address can be built, a link that opens it. Without the checked request or its chain
 * id there is no address, and the link is left out.
 */
import { TextButton } from '@nembra/design-system';
import type { SecurityAlertResponse } from '@nembra/transaction-controller';
import { useMemo } from 'react';
import { strings } from '~/locales/i18n';
import { openHelpLink } from '~/util/openHelpLink';
import { useNetworkInfo } from '../../names/useNetworkInfo';
import { useConfirmationRequest } from '../../request/useConfirmationRequest';
import { BlockaidAlertContentTestIds } from '../../testIds';
import { AlertText } from '../AlertModal';
import { getReportUrl } from './getReportUrl';

/** A security verdict with the service's evidence, and a link to contest it. */
export function BlockaidAlertContent({ message, response }: { message: string; response: SecurityAlertResponse }) {
  const { name } = useNetworkInfo(useConfirmationRequest().chainId);
  // Building the address serialises and compresses the whole report, so it is repeated only for
  // another response or network name.
  const reportUrl = useMemo(() => getReportUrl(response, name), [response, name]);
  // Anything but an array counts as no evidence, and entries that are not strings are dropped
  // below.
  const features = Array.isArray(response.features) ? response.features : [];
  return (
    <>
      <AlertText message={message} alertDetails={features.filter((feature) => typeof feature === 'string')} />
      {reportUrl ? (
        <TextButton
          twClassName="self-start"
          onPress={() => openHelpLink(reportUrl)}
          testID={BlockaidAlertContentTestIds.REPORT_ISSUE_BUTTON}
        >
          {strings('blockaid_banner.report_issue')}
        </TextButton>
      ) : null}
    </>
  );
}
