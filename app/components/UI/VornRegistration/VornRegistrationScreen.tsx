/*
 * Shows the registration page inside the gate, which replaces it with the check or the form until
 * the wallet is registered. A successful registration changes the shared context, so the summary
 * then appears here without any navigation.
 */
import { Screen } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { NoticeAction } from '~/components/UI/NoticeScreen';
import { strings } from '~/locales/i18n';
import { ReferralSummary } from './ReferralSummary';
import { VornRegistrationSelectorsIDs } from './testIds';
import { VornWalletRegistrationGate } from './VornWalletRegistrationGate';
import { useVornWalletRegistrationContext } from './VornWalletRegistrationProvider';

/** Registers the selected wallet, or shows its registration. */
export function VornRegistrationScreen() {
  const { goBack } = useNavigation();
  // The gate also lets the page through when there is no wallet to register. The profile is then
  // undefined, and the title says so in place of the summary.
  const { profile } = useVornWalletRegistrationContext();
  return (
    <VornWalletRegistrationGate>
      <Screen
        onBack={goBack}
        footer={<NoticeAction label={strings('vorn_registration.done')} onPress={() => goBack()} />}
      >
        {profile ? (
          <>
            <PageTitle title={strings('vorn_registration.registered')} />
            <ReferralSummary profile={profile} testID={VornRegistrationSelectorsIDs.SUMMARY} />
          </>
        ) : (
          <PageTitle title={strings('vorn_registration.no_wallet')} />
        )}
      </Screen>
    </VornWalletRegistrationGate>
  );
}
