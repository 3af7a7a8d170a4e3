import {
  FontWeight,
  Icon,
  IconColor,
  IconSize,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { SelectSRP } from '~/components/UI/SRPList';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { SEEDLESS_ONBOARDING_ENABLED } from '~/platform/build-settings';
import {
  selectSeedlessOnboardingAuthConnection,
  selectSeedlessOnboardingLoginFlow,
  selectSeedlessOnboardingUserEmail,
} from '~/selectors/seedlessOnboardingController';
import { navigateToSuccessErrorSheet } from '~/util/navigation/successErrorSheet';
import { Setting } from '../controls/Setting';

const PROVIDER_NAMES: Record<string, string> = { google: 'Google', apple: 'Apple', telegram: 'Telegram' };

/** What brings the wallet back when the phone is lost: a social login, and its recovery phrases. */
export function WalletRecovery() {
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
  const account = useSelector(selectSeedlessOnboardingUserEmail) ?? '';
  return (
    <View style={tw('gap-1 rounded-lg bg-muted p-4')}>
      <Text fontWeight={FontWeight.Medium}>{strings('protect_your_wallet.login_with_social')}</Text>
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} numberOfLines={1}>
        {strings('protect_your_wallet.linked_as', { provider: PROVIDER_NAMES[provider] ?? provider, account })}
      </Text>
    </View>
  );
}

/** A wallet that was made without a social login cannot get one: a press says why. */
function SocialNotLinked() {
  const tw = useTailwind();
  const navigation = useNavigation<NavigationReference>();
  const explain = () =>
    navigateToSuccessErrorSheet(navigation, {
      type: 'error',
      icon: 'Info',
      title: strings('protect_your_wallet.social_explanation_title'),
      description: strings('protect_your_wallet.social_explanation'),
      primaryButtonLabel: strings('protect_your_wallet.social_explanation_confirm'),
    });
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
