/*
 * Holds two linked switches, one for collecting usage data and one for using them for marketing.
 * Turning marketing on first turns collection on if needed, and turning collection off also
 * withdraws the marketing consent. Both switches depend on basic functionality: when it is off
 * they are disabled, and collection is shown as off. Changes from either switch pass through one
 * shared guard, so they cannot overlap, and afterwards the first switch is set again from what
 * analytics reports.
 */
import { toast, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { View } from 'react-native';
import { useDispatch, useSelector } from 'react-redux';
import { storePna25Acknowledged } from '~/actions/legalNotices';
import { useAutoSignIn } from '~/components/UI/BackupAndSync';
import { KestlyticsEvents } from '~/core/Analytics';
import { refreshMarketingConsent, setMarketingConsent, withdrawMarketingConsent } from '~/core/MarketingConsent';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectMarketingConsent } from '~/selectors/attribution';
import { selectSeedlessOnboardingLoginFlow } from '~/selectors/seedlessOnboardingController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import type { RootState } from '~/store/types';
import { showAlert } from '~/util/alert';
import { useAnalytics } from '~/util/analytics';
import { AppLogger } from '~/util/logger';
import { generateDeviceAnalyticsMetaData, UserProfileProperty, UserSettingsAnalyticsMetaData } from '~/util/metrics';
import { SecurityOptionToggle } from '../controls/Setting';
import { SecurityPrivacyViewSelectorsIDs as ids } from '../testIds';

const LOCATION = 'settings';

/**
 * Gives the account type only for wallets with a social login. For others it is undefined, and the
 * events then carry no account_type.
 */
const selectSocialAccountType = (state: RootState) =>
  selectSeedlessOnboardingLoginFlow(state) ? state.onboarding.accountType : undefined;

/** Whether usage data are collected, and whether they may be used for marketing, which needs the first switch on. */
export function KestlyticsAndDataCollectionSection() {
  const tw = useTailwind();
  const dispatch = useDispatch();
  const { navigate } = useNavigation<NavigationReference>();
  const { isEnabled, enable, identify, trackEvent, createEventBuilder } = useAnalytics();
  const { autoSignIn } = useAutoSignIn();
  const isBasicFunctionalityOn = useSelector(selectBasicFunctionalityEnabled);
  const areSettingsUnread = useSelector(({ settings }: RootState) => settings.areUnread);
  const isMarketingOn = useSelector(selectMarketingConsent) === true;
  const accountType = useSelector(selectSocialAccountType);
  const isPna25Acknowledged = useSelector((state: RootState) => state.legalNotices.isPna25Acknowledged);
  // The function itself is passed, so React calls it once for the initial value. Later values must
  // be set by hand, because this state does not follow analytics by itself.
  const [analyticsEnabled, setAnalyticsEnabled] = useState(isEnabled);
  // Shared by both switches, so a change of one also blocks the other until it has finished.
  const isChanging = useRef(false);

  // Adds the same two properties to each event from this section. They come after the spread, so a
  // caller cannot override them.
  const track = (name: Parameters<typeof createEventBuilder>[0], properties: Record<string, unknown>) =>
    trackEvent(
      createEventBuilder(name)
        .addProperties({ ...properties, updated_after_onboarding: true, location: LOCATION })
        .build(),
    );

  // An effect event sees the current values without being a dependency, so a change of consent or
  // of the settings flag does not run it again.
  const show = useEffectEvent(() => {
    if (isBasicFunctionalityOn) {
      autoSignIn().catch((error) => AppLogger.error(error, 'The profile could not be opened'));
      void refreshMarketingConsent();
      // Analytics may have been changed elsewhere, so the local copy is brought up to date.
      setAnalyticsEnabled(isEnabled());
      return;
    }
    // Shown as off in both cases below, whether or not the choice is stored.
    setAnalyticsEnabled(false);
    // The stored settings could not be read, so services are off for this run only. Do not store that as the user's
    // choice.
    if (areSettingsUnread) return;
    // Basic functionality is off by the user's choice here, so collection is turned off in storage
    // too, and a marketing consent that was given is withdrawn.
    enable(false).catch((error) => AppLogger.error(error, 'The choice about usage data could not be stored'));
    if (isMarketingOn) withdrawMarketing();
  });
  useEffect(() => {
    // Read again when the outside services are turned on or off while the page is open.
    if (isBasicFunctionalityOn !== undefined) show();
  }, [isBasicFunctionalityOn]);

  /** Takes effect on this phone at once, whatever the server answers. */
  function withdrawMarketing(): void {
    withdrawMarketingConsent().catch((error) => AppLogger.error(error, 'The choice about news could not be sent'));
  }

  // Analytics must be on before identify and track are called, so enable is awaited first. If it
  // rejects, nothing is sent, and the guard around this call reports the failure.
  async function turnOn(): Promise<void> {
    const traits = { ...generateDeviceAnalyticsMetaData(), ...UserSettingsAnalyticsMetaData() };
    await enable(true);
    setAnalyticsEnabled(true);
    identify(traits);
    // Spreading undefined adds nothing: without an account type the first event gets no extra
    // property, and the second only is_metrics_opted_in.
    const account = accountType && { account_type: accountType };
    track(KestlyticsEvents.METRICS_OPT_IN, { ...account });
    track(KestlyticsEvents.ANALYTICS_PREFERENCE_SELECTED, { is_metrics_opted_in: true, ...account });
    if (!isPna25Acknowledged) dispatch(storePna25Acknowledged());
  }

  async function turnOff(): Promise<void> {
    // Tracked before analytics are turned off, because nothing may be sent afterwards.
    track(KestlyticsEvents.METRICS_OPT_OUT, { ...(accountType && { account_type: accountType }) });
    // The switch moves before the slower calls finish. If enable then rejects, the guard sets it
    // back to what analytics reports.
    setAnalyticsEnabled(false);
    withdrawMarketing();
    await enable(false);
    showAlert({
      title: strings('app_settings.kestlytics_opt_out'),
      message: strings('app_settings.kestlytics_restart_required'),
    });
  }

  // Consent to marketing needs collection, so that is turned on first; if this fails, the
  // exception ends the method and no consent is stored. Refusing opens the explanatory sheet and
  // leaves collection as it is.
  async function allowMarketing(isAllowed: boolean): Promise<void> {
    if (isAllowed && !isEnabled()) await turnOn();
    if (!isAllowed) navigate(RouteNames.MODAL.ROOT_MODAL_FLOW, { screen: RouteNames.SHEET.DATA_COLLECTION });
    // Asked again, because turnOn may have just changed it. When marketing is refused while
    // collection is off, no trait and no event are sent, but the refusal is still stored below.
    if (isEnabled()) {
      const trait = { [UserProfileProperty.HAS_MARKETING_CONSENT]: isAllowed };
      identify(trait);
      track(KestlyticsEvents.ANALYTICS_PREFERENCE_SELECTED, trait);
    }
    // Not awaited: a server that does not answer must not block the switches.
    setMarketingConsent(isAllowed, { mustReachServer: true }).catch(tellFailure);
  }

  /** A second press while the first change is running would act on an outdated state. */
  const once = (change: (isOn: boolean) => Promise<void>) => async (isOn: boolean) => {
    // A blocked press is dropped, not queued for later.
    if (isChanging.current) return;
    isChanging.current = true;
    try {
      await change(isOn);
    } catch (error) {
      tellFailure(error);
    } finally {
      isChanging.current = false;
      // Also runs after a failure, so the switch ends up showing the real state and not the
      // attempted one.
      setAnalyticsEnabled(isEnabled());
    }
  };

  return (
    <View style={tw('gap-6')}>
      <SecurityOptionToggle
        testID={ids.KEST_LYTICS_SECTION}
        switchTestID={ids.KESTLYTICS_SWITCH}
        title={strings('onboarding_success.usage_data')}
        description={strings('onboarding_success.usage_data_description')}
        value={analyticsEnabled}
        isDisabled={!isBasicFunctionalityOn}
        onOptionUpdated={once((isOn) => (isOn ? turnOn() : turnOff()))}
      />
      <SecurityOptionToggle
        testID={ids.KEST_LYTICS_DATA_MARKETING_SECTION}
        switchTestID={ids.DATA_COLLECTION_SWITCH}
        title={strings('app_settings.data_collection_title')}
        description={strings('app_settings.data_collection_description')}
        value={isMarketingOn}
        isDisabled={!isBasicFunctionalityOn}
        onOptionUpdated={once(allowMarketing)}
      />
    </View>
  );
}

/**
 * Used by the guard and by the consent call that is not awaited. The latter may fail long after
 * the guard has been released, so it needs its own handler.
 */
function tellFailure(error: unknown): void {
  AppLogger.error(error, 'A choice about data could not be kept');
  toast({ title: strings('app_settings.change_failed'), severity: 'danger' });
}
