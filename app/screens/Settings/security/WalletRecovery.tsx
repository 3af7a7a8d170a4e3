/*
 * Shows how the wallet can be recovered: a card for the social login above the list of recovery
 * phrases. A linked login gets SocialLinked, which checks on mounting whether that login still
 * works and offers to log in again if it has ended. Without a linked login, SocialNotLinked
 * appears, but only in builds with seedless onboarding; other builds show the phrases alone.
 */
import {
  Button,
  FontWeight,
  HelpText,
  Icon,
  IconColor,
  IconSize,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import { isLoginEndedError } from '@nembra/seedless-onboarding-controller';
import { useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { SelectSRP } from '~/components/UI/SRPList';
import { Authentication } from '~/core/Authentication';
import { AuthConnection } from '~/core/OAuthService';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { SEEDLESS_ONBOARDING_ENABLED } from '~/platform/build-settings';
import { usePromptSeedlessRelogin } from '~/screens/Login';
import { PROVIDERS, ProviderMark } from '~/screens/Onboarding';
import {
  selectSeedlessOnboardingAuthConnection,
  selectSeedlessOnboardingLoginFlow,
  selectSeedlessOnboardingUserEmail,
} from '~/selectors/seedlessOnboardingController';
import { navigateToSuccessErrorSheet } from '~/util/navigation/successErrorSheet';
import { Setting } from '../controls/Setting';

/** The ways to restore the wallet after losing the phone: a social login, and the recovery phrases. */
export function WalletRecovery() {
  // Is tested before the build setting, so a wallet that is already linked shows its login in
  // either kind of build.
  const isLinked = useSelector(selectSeedlessOnboardingLoginFlow);
  return (
    <Setting
      title={strings('protect_your_wallet.recovery_title')}
      description={strings('protect_your_wallet.recovery_description')}
    >
      <View style={{ gap: 12 }}>
        {isLinked ? <SocialLinked /> : SEEDLESS_ONBOARDING_ENABLED ? <SocialNotLinked /> : null}
        <SelectSRP />
      </View>
    </Setting>
  );
}

function SocialLinked() {
  const tw = useTailwind();
  const provider = useSelector(selectSeedlessOnboardingAuthConnection) ?? '';
  // Turns the stored text into a known connection. For an unknown provider this is undefined: the
  // card then has no mark and shows the stored text in place of a name.
  const connection = Object.values(AuthConnection).find((known) => known === provider);
  const account = useSelector(selectSeedlessOnboardingUserEmail) ?? '';
  // Starts as false, so the card looks normal until the check reports a failure.
  const [isLoginEnded, setIsLoginEnded] = useState(false);
  // The callback takes the notice and its button away again.
  const { isLoggingIn, logInAgain } = usePromptSeedlessRelogin(() => setIsLoginEnded(false));

  // The empty dependency list means one check per mounting, not one per render.
  useEffect(() => {
    // Failures of another kind, for which isLoginEndedError is false, leave the card without a
    // notice.
    const onFailure = (error: unknown) => setIsLoginEnded(isLoginEndedError(error));
    // Skips the cache, since an earlier answer could hide that the login has ended in the
    // meantime. The result is ignored here: the call serves to provoke the failure that onFailure
    // receives.
    void Authentication.checkIsSeedlessPasswordOutdated({ skipCache: true, onFailure });
  }, []);

  return (
    <View style={tw('gap-1 rounded-lg bg-muted p-4')}>
      <View style={tw('flex-row items-center gap-2')}>
        {connection ? <ProviderMark connection={connection} /> : null}
        <Text fontWeight={FontWeight.Medium}>{strings('protect_your_wallet.login_with_social')}</Text>
      </View>
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
        {strings('protect_your_wallet.linked_as', {
          provider: connection ? PROVIDERS[connection].name : provider,
          account,
        })}
      </Text>
      {isLoginEnded ? (
        <>
          <HelpText severity="danger">{strings('protect_your_wallet.login_ended')}</HelpText>
          <Button isFullWidth isLoading={isLoggingIn} onPress={logInAgain} twClassName="mt-2">
            {strings('login.log_in_again')}
          </Button>
        </>
      ) : null}
    </View>
  );
}

/** A social login cannot be added to an existing wallet; a press explains why. */
function SocialNotLinked() {
  const tw = useTailwind();
  const navigation = useNavigation<NavigationReference>();
  // Opens a sheet with an explanation and changes nothing in the wallet. Its type is 'error', but
  // the icon and its colour are set to neutral ones, because nothing has failed.
  const explain = () =>
    navigateToSuccessErrorSheet(navigation, {
      type: 'error',
      icon: 'Info',
      iconColor: IconColor.IconAlternative,
      title: strings('protect_your_wallet.social_explanation_title'),
      description: strings('protect_your_wallet.social_explanation'),
      primaryButtonLabel: strings('protect_your_wallet.social_explanation_confirm'),
    });
  // The whole card is one button, so the setup text and the arrow have no press handlers of their
  // own.
  return (
    <Touchable
      accessibilityRole="button"
      onPress={explain}
      style={tw('flex-row items-center justify-between rounded-lg bg-muted p-4')}
    >
      <Text fontWeight={FontWeight.Medium}>{strings('protect_your_wallet.login_with_social')}</Text>
      <View style={tw('flex-row items-center gap-1')}>
        <Text fontWeight={FontWeight.Medium} color={TextColor.ErrorDefault}>
          {strings('protect_your_wallet.setup')}
        </Text>
        <Icon name="ArrowRight" size={IconSize.Lg} color={IconColor.IconAlternative} />
      </View>
    </Touchable>
  );
}
