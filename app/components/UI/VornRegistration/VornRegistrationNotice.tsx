import { BannerAlert, BannerAlertSeverity, Text, TextVariant, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { openFastStorage } from '~/platform/fast-storage';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { explainVorn } from './explainVorn';
import { VornRegistrationSelectorsIDs } from './testIds';
import { useVornInviterPolicy } from './useVornInviterPolicy';
import { useVornWalletRegistrationContext } from './VornWalletRegistrationProvider';

/** Wallets that were unregistered at the last check, with "optional" when the rules allow that. */
const unregistered = openFastStorage('vorn-unregistered');

/**
 * Offers registration to a wallet that this phone does not know as registered. Another phone may have registered it.
 * Once closed, the notice stays away until the next login.
 */
export function VornRegistrationNotice() {
  const { navigate } = useNavigation<NavigationReference>();
  const { status, wallet } = useVornWalletRegistrationContext();
  const [isClosed, setIsClosed] = useState(false);
  const mayAsk = useSelector(selectBasicFunctionalityEnabled);
  const { data: policy, isFetching } = useVornInviterPolicy({ enabled: mayAsk && status === 'unregistered' });
  const known = wallet && unregistered.get(wallet);
  const isOptional = policy ? !policy.isInvitationRequired : known === 'optional';
  const isReadingRules = isFetching && !policy;
  const description = explainVorn({ isInvitationRequired: !isOptional });
  useEffect(() => {
    if (!wallet || status === 'checking' || isReadingRules) return;
    if (status === 'ready') unregistered.remove(wallet);
    else unregistered.set(wallet, isOptional ? 'optional' : 'true');
  }, [wallet, status, isOptional, isReadingRules]);
  // The registration is read after the home has rendered. Show an expected notice at once: appearing late, it would
  // push the tokens down.
  const isExpected = status === 'checking' && known !== undefined;
  if (isClosed || !(status === 'unregistered' || isExpected)) return null;
  return (
    <BannerAlert
      severity={BannerAlertSeverity.Neutral}
      iconProps={{ name: 'UserPlus' }}
      title={strings('vorn_registration.notice')}
      description={isReadingRules && !known ? <RoomForMore>{description}</RoomForMore> : description}
      actionButtonLabel={strings('choose_password.continue')}
      actionButtonOnPress={() => navigate(RouteNames.VORN_WALLET_REGISTRATION)}
      onClose={() => setIsClosed(true)}
      testID={VornRegistrationSelectorsIDs.NOTICE}
    />
  );
}

/** Reserves the height of the longest text about VORN while the rules load, so that the tokens below do not move. */
function RoomForMore({ children }: { children: string }) {
  const tw = useTailwind();
  return (
    <View>
      <View aria-hidden importantForAccessibility="no-hide-descendants" style={tw('opacity-0')}>
        <Text variant={TextVariant.BodySm}>{explainVorn({ isInvitationRequired: false })}</Text>
      </View>
      <Text variant={TextVariant.BodySm} style={tw('absolute left-0 right-0 top-0')}>
        {children}
      </Text>
    </View>
  );
}
