import { Text, TextColor, TextVariant } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { openHelpLink } from '~/util/openHelpLink';
import { REWARDS_ONBOARD_OPTIN_LEGAL_LEARN_MORE_URL, REWARDS_ONBOARD_TERMS_URL } from './constants';

/** The terms that a user accepts by joining. */
export function RewardsLegalDisclaimer() {
  return (
    <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="w-full">
      {strings('rewards.onboarding.legal_disclaimer_1')}{' '}
      <DisclaimerLink url={REWARDS_ONBOARD_TERMS_URL}>
        {strings('rewards.onboarding.legal_disclaimer_2')}
      </DisclaimerLink>
      {strings('rewards.onboarding.legal_disclaimer_3')}{' '}
      <DisclaimerLink url={REWARDS_ONBOARD_OPTIN_LEGAL_LEARN_MORE_URL}>
        {strings('rewards.onboarding.legal_disclaimer_4')}
      </DisclaimerLink>
    </Text>
  );
}

function DisclaimerLink({ url, children }: { url: string; children: string }) {
  return (
    <Text
      variant={TextVariant.BodySm}
      color={TextColor.PrimaryDefault}
      accessibilityRole="link"
      onPress={() => openHelpLink(url)}
    >
      {children}
    </Text>
  );
}
