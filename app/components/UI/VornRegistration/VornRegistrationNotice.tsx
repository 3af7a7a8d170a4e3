import { BannerAlert, BannerAlertSeverity } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { openFastStorage } from '~/platform/fast-storage';
import { VornRegistrationSelectorsIDs } from './testIds';
import { useVornWalletRegistrationContext } from './VornWalletRegistrationProvider';

/** The wallets that had no registration when they were last looked at. */
const unregistered = openFastStorage('vorn-unregistered');

/**
 * Offers the registration to a wallet that this phone knows none of; another phone may have registered it. Closed, it
 * stays away until the next login.
 */
export function VornRegistrationNotice() {
  const { navigate } = useNavigation<NavigationReference>();
  const { status, wallet } = useVornWalletRegistrationContext();
  const [isClosed, setIsClosed] = useState(false);
  useEffect(() => {
    if (!wallet || status === 'checking') return;
    if (status === 'ready') unregistered.remove(wallet);
    else unregistered.set(wallet, 'true');
  }, [wallet, status]);
  // The registration is read after the home is drawn: a notice that came then would push the tokens down.
  const isExpected = status === 'checking' && wallet !== undefined && unregistered.get(wallet) !== undefined;
  if (isClosed || !(status === 'unregistered' || isExpected)) return null;
  return (
    <BannerAlert
      severity={BannerAlertSeverity.Neutral}
      iconProps={{ name: 'UserPlus' }}
      description={strings('vorn_registration.notice')}
      actionButtonLabel={strings('choose_password.continue')}
      actionButtonOnPress={() => navigate(RouteNames.VORN_WALLET_REGISTRATION)}
      onClose={() => setIsClosed(true)}
      testID={VornRegistrationSelectorsIDs.NOTICE}
    />
  );
}
