import { Text, TextColor, TextVariant } from '@nembra/design-system';
import { setHasAgreedTransakNativePolicy } from '~/actions/fiatOrders';
import { trackEvent } from '~/core/Ramps';
import { useThunkDispatch } from '~/hooks/useThunkDispatch';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { buildSettings } from '~/platform/build-settings';
import { useParams } from '~/util/navigation/navUtils';
import { openHelpLink } from '~/util/openHelpLink';
import { extractHostname } from '~/util/ramps';
import { useRampsUserRegion } from '../hooks/useRampsUserRegion';
import { StepScreen } from './StepScreen';
import { VerifyIdentitySelectorsIDs as ids } from './testIds';
import type { NativePurchase } from './types';
import { useHeadlessRampProps } from './useHeadlessRampProps';
import { useNativeStep } from './useNativeStep';

const TRANSAK_URL = buildSettings.transakSiteUrl;
const TRANSAK_TERMS_URL_US = `${TRANSAK_URL}/terms-of-service-us`;
const TRANSAK_TERMS_URL_WORLD = `${TRANSAK_URL}/terms-of-service`;
const TORVANE_PRIVACY_POLICY_URL = `${buildSettings.supportUrl}/privacy-policy`;

/** Explains which data the provider will ask for, before the first question. */
export function VerifyIdentity() {
  const dispatch = useThunkDispatch();
  const purchase = useParams<NativePurchase>();
  const { navigation } = useNativeStep(purchase.headlessSessionId);
  const { headlessRampProps } = useHeadlessRampProps(purchase.headlessSessionId);
  const isAmerican = useRampsUserRegion().userRegion?.country.isoCode === 'US';

  const drawLink = (text: string, description: string, url: string, testID?: string) => (
    <Text
      accessibilityRole="link"
      testID={testID}
      color={TextColor.PrimaryDefault}
      onPress={() => {
        trackEvent('RAMPS_EXTERNAL_LINK_CLICKED', {
          location: 'Verify Identity',
          external_link_description: description,
          url_domain: extractHostname(url) ?? url,
          ...headlessRampProps,
        });
        openHelpLink(url);
      }}
    >
      {text}
    </Text>
  );

  return (
    <StepScreen
      onBack={navigation.goBack}
      title={strings('deposit.verify_identity.title')}
      description={strings('deposit.verify_identity.description')}
      action={{
        label: strings('deposit.verify_identity.continue'),
        testID: ids.CONTINUE_BUTTON,
        onPress: () => {
          dispatch(setHasAgreedTransakNativePolicy(true));
          navigation.replace(RouteNames.RAMP.ENTER_EMAIL, purchase);
        },
      }}
    >
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
        {strings('deposit.verify_identity.agreement')}{' '}
        {drawLink(
          strings('deposit.verify_identity.terms'),
          'Transak Terms',
          isAmerican ? TRANSAK_TERMS_URL_US : TRANSAK_TERMS_URL_WORLD,
          ids.PRIVACY_POLICY_LINK_1,
        )}
        {' · '}
        {drawLink(
          strings('deposit.verify_identity.privacy_policy'),
          'Privacy Policy',
          TORVANE_PRIVACY_POLICY_URL,
          ids.PRIVACY_POLICY_LINK_2,
        )}
        {' · '}
        {drawLink(strings('deposit.verify_identity.provider'), 'Transak', TRANSAK_URL)}
      </Text>
    </StepScreen>
  );
}
