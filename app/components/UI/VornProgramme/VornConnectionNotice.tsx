import { BannerAlert, BannerAlertSeverity } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { VornProgrammeSelectorsIDs } from './testIds';
import type { VornConnection } from './useVornConnection';

/** Explains why the wallet cannot use the programme, with a button that fixes it. */
export function VornConnectionNotice({ connection }: { connection: VornConnection }) {
  const { missing, isConnecting, hasFailed, connect } = connection;
  if (!missing) return null;
  return (
    <BannerAlert
      severity={hasFailed ? BannerAlertSeverity.Warning : BannerAlertSeverity.Neutral}
      description={strings(hasFailed ? 'vorn.connection_failed' : `vorn.missing_${missing}`)}
      actionButtonLabel={strings(`vorn.mend_${missing}`)}
      actionButtonOnPress={connect}
      actionButtonProps={{ isLoading: isConnecting }}
      testID={VornProgrammeSelectorsIDs.CONNECTION}
    />
  );
}
