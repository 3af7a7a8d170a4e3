import { BannerAlert, BannerAlertSeverity } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { VornRegistrationSelectorsIDs } from './testIds';
import { useVornWalletRegistrationContext } from './VornWalletRegistrationProvider';

/** Offers the registration to a wallet that has none. Closed, it stays away until the next login. */
export function VornRegistrationNotice() {
  const { navigate } = useNavigation<NavigationReference>();
  const { status } = useVornWalletRegistrationContext();
  const [isClosed, setIsClosed] = useState(false);
  if (status !== 'unregistered' || isClosed) return null;
  return (
    <BannerAlert
      severity={BannerAlertSeverity.Neutral}
      iconProps={{ name: 'UserPlus' }}
      description={strings('vorn_registration.notice')}
      actionButtonLabel={strings('vorn_registration.register')}
      actionButtonOnPress={() => navigate(RouteNames.VORN_WALLET_REGISTRATION)}
      onClose={() => setIsClosed(true)}
      testID={VornRegistrationSelectorsIDs.NOTICE}
    />
  );
}
