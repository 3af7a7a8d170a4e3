/*
 * Binds a switch to the marketing consent in the Redux store, where a value other than true, such
 * as one not yet set, shows as off. A change goes to the store first, then to the analytics
 * profile of the user and into an event.
 */
import { useDispatch, useSelector } from 'react-redux';
import { setDataCollectionForMarketing } from '~/actions/security';
import { KestlyticsEvents } from '~/core/Analytics';
import { strings } from '~/locales/i18n';
import { selectMarketingConsent } from '~/selectors/attribution';
import { useAnalytics } from '~/util/analytics';
import { UserProfileProperty } from '~/util/metrics';
import { SecurityOptionToggle } from '../controls/Setting';
import { SecurityPrivacyViewSelectorsIDs as ids } from '../testIds';

/** The consent for which the home asks once. */
export function MarketingDataSetting() {
  const dispatch = useDispatch();
  const { identify, trackEvent, createEventBuilder } = useAnalytics();

  function allow(isAllowed: boolean): void {
    dispatch(setDataCollectionForMarketing(isAllowed));
    // One object serves both the profile and the event, so the two cannot report different
    // answers.
    const trait = { [UserProfileProperty.HAS_MARKETING_CONSENT]: isAllowed };
    identify(trait);
    // Marks the choice as one made in the settings and not during onboarding.
    const properties = { ...trait, updated_after_onboarding: true, location: 'settings' };
    trackEvent(createEventBuilder(KestlyticsEvents.ANALYTICS_PREFERENCE_SELECTED).addProperties(properties).build());
  }

  return (
    <SecurityOptionToggle
      switchTestID={ids.DATA_COLLECTION_SWITCH}
      title={strings('app_settings.marketing_data_title')}
      description={strings('app_settings.marketing_data_desc')}
      value={useSelector(selectMarketingConsent) === true}
      onOptionUpdated={allow}
    />
  );
}
