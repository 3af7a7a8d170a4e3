/*
 * Tells the user how a setup or backup ended and lets them go on to the wallet. OnboardingSuccess
 * reads the flow from the route and decides where to go afterwards; OnboardingSuccessComponent
 * draws the screen and gets both from its caller. The flow picks the words and whether the default
 * settings are offered. Pressing the done button first starts the completion work and then leaves.
 */
import { AvatarIcon, AvatarIconSeverity, Box, ButtonVariant, Screen, TextButton } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useSelector, useStore } from 'react-redux';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { NoticeAction } from '~/components/UI/NoticeScreen';
import { ReferralSummary, useStoredVornProfile } from '~/components/UI/VornRegistration';
import { ONBOARDING_SUCCESS_FLOW as FLOW, type OnboardingSuccessFlow } from '~/constants/onboarding';
import { HelpLinks } from '~/constants/urls';
import { strings, type TextKey } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectSelectedInternalAccountAddress } from '~/selectors/accountsController';
import { selectMultichainWallets } from '~/selectors/accountTreeController';
import { selectChainId } from '~/selectors/networkController';
import type { AppStore } from '~/store/types';
import { useParams } from '~/util/navigation/navUtils';
import { openHelpLink } from '~/util/openHelpLink';
import { OnboardingSuccessSelectorIDs as IDs } from '../testIds';
import { finalizeOnboardingCompletion } from './finalizeOnboardingCompletion';

/**
 * The Record type demands an entry for each flow, so a new flow does not compile until it has a
 * title. A flow without a second key, such as SEEDLESS_ONBOARDING, shows no description.
 */
const WORDS: Record<OnboardingSuccessFlow, [title: TextKey, description?: TextKey]> = {
  [FLOW.BACKED_UP_SRP]: ['onboarding_success.ready_title', 'onboarding_success.backed_up_description'],
  [FLOW.NO_BACKED_UP_SRP]: ['onboarding_success.ready_title', 'onboarding_success.not_backed_up_description'],
  [FLOW.IMPORT_FROM_SEED_PHRASE]: ['onboarding_success.imported_title', 'onboarding_success.imported_description'],
  [FLOW.SEEDLESS_ONBOARDING]: ['onboarding_success.ready_title'],
  [FLOW.REMINDER_BACKUP]: ['onboarding_success.backed_up_title', 'onboarding_success.backed_up_description'],
  [FLOW.SETTINGS_BACKUP]: ['onboarding_success.backed_up_title', 'onboarding_success.backed_up_description'],
};

/** The last screen of every setup and every later backup. */
export function OnboardingSuccess() {
  const navigation = useNavigation<NavigationReference>();
  // Without the parameter the screen speaks of a backed up phrase and finishes as a setup.
  const { successFlow = FLOW.BACKED_UP_SRP } = useParams<{ successFlow?: OnboardingSuccessFlow }>();
  // Replaces the whole history, so the back gesture cannot return from the wallet to the setup
  // screens.
  const leave = () => navigation.reset({ routes: [{ name: RouteNames.ONBOARDING.HOME_NAV }] });
  return <OnboardingSuccessComponent successFlow={successFlow} onDone={leave} />;
}

/**
 * Knows nothing of where onDone leads, so another caller can show the same screen with a different
 * way out.
 */
export function OnboardingSuccessComponent({
  successFlow,
  onDone,
}: {
  successFlow: OnboardingSuccessFlow;
  onDone: () => void;
}) {
  const { navigate } = useNavigation<NavigationReference>();
  const store = useStore() as AppStore;
  const address = useSelector(selectSelectedInternalAccountAddress);
  // Number turns a hex text such as '0x1' into 1, and a text that is not a number into NaN, which
  // the next line rejects.
  const chainId = Number(useSelector(selectChainId));
  const isEvm = Number.isSafeInteger(chainId);
  // The hook must be called on each render, so for a chain without such a number it gets undefined
  // twice instead of being skipped.
  const { profile } = useStoredVornProfile(isEvm ? address : undefined, isEvm ? chainId : undefined);
  // For BACKED_UP_SRP this gives the ready title and the backed up text. The selector in the
  // condition below stands before the &&, so its hook runs whichever text was chosen.
  const [title, text] = WORDS[successFlow];
  // A backup shows the words of the first wallet only.
  const isOneOfSeveral =
    useSelector(selectMultichainWallets).length > 1 && text === 'onboarding_success.backed_up_description';
  // With two wallets and a backup flow, the text that speaks of one phrase gives way to
  // 'recovery_phrase.several'. With one wallet, or in the import flow, the text from the table
  // stays.
  const description = isOneOfSeveral ? 'recovery_phrase.several' : text;

  function finish(): void {
    finalizeOnboardingCompletion({ successFlow, store });
    // Leaving waits until the current call has finished, so the synchronous part of the
    // completion, including its dispatch, comes before the navigation. Work that it started in the
    // background may still be running.
    queueMicrotask(onDone);
  }

  return (
    <Screen
      testID={IDs.CONTAINER_ID}
      footer={
        <>
          <NoticeAction label={strings('onboarding_success.done')} onPress={finish} testID={IDs.DONE_BUTTON} />
          {successFlow === FLOW.SETTINGS_BACKUP ? null : (
            <NoticeAction
              label={strings('onboarding_success.manage_default_settings')}
              variant={ButtonVariant.Tertiary}
              onPress={() => navigate(RouteNames.ONBOARDING.DEFAULT_SETTINGS)}
              testID={IDs.MANAGE_DEFAULT_SETTINGS_BUTTON}
            />
          )}
        </>
      }
    >
      <Box twClassName="mb-6 items-start">
        <AvatarIcon size="xl" iconName="Check" severity={AvatarIconSeverity.Success} />
      </Box>
      <PageTitle title={strings(title)} description={description && strings(description)} />
      <TextButton
        twClassName="-mt-5 mb-8 self-start"
        onPress={() => openHelpLink(HelpLinks.RECOVERY_PHRASE)}
        testID={IDs.LEARN_MORE_LINK_ID}
      >
        {strings('onboarding_success.learn_more')}
      </TextButton>
      {profile ? <ReferralSummary profile={profile} testID={IDs.VORN_REFERRAL_SUMMARY} /> : null}
    </Screen>
  );
}
