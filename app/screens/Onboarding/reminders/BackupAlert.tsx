import { BannerAlert, BannerAlertSeverity } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { useSelector } from 'react-redux';
import { KestlyticsEvents } from '~/core/Analytics';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { useAnalytics } from '~/util/analytics';
import { ProtectWalletModalSelectorsIDs as IDs } from '../testIds';
import { openBackup } from './openBackup';
import { selectIsBackupAlertDue } from './selectIsBackupAlertDue';

/**
 * Reminds the user to back up once the wallet holds money. After it is closed, it stays hidden until the next login.
 */
export function BackupAlert() {
  const navigation = useNavigation<NavigationReference>();
  const { trackEvent, createEventBuilder } = useAnalytics();
  const [isPutOff, setIsPutOff] = useState(false);
  const isVisible = useSelector(selectIsBackupAlertDue) && !isPutOff;

  useEffect(() => {
    if (!isVisible) return;
    const event = createEventBuilder(KestlyticsEvents.WALLET_SECURITY_PROTECT_VIEWED);
    trackEvent(event.addProperties({ wallet_protection_required: false, source: 'Backup Alert' }).build());
  }, [isVisible, trackEvent, createEventBuilder]);

  if (!isVisible) return null;
  return (
    <BannerAlert
      severity={BannerAlertSeverity.Warning}
      title={strings('protect_your_wallet.title')}
      description={strings('protect_your_wallet.description')}
      actionButtonLabel={strings('protect_your_wallet.back_up')}
      actionButtonOnPress={() => openBackup(navigation)}
      onClose={() => setIsPutOff(true)}
      testID={IDs.COLLAPSED_WALLET_MODAL}
    />
  );
}
