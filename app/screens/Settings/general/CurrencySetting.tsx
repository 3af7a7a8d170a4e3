/*
 * Lets the user pick a currency and carries the choice to three places: the rate controller, the
 * persisted state and analytics. The picker's value comes from the store, while a choice goes
 * straight to the controller and not through a dispatched action.
 */
import { useSelector } from 'react-redux';
import { PRICE_API_CURRENCIES } from '~/constants/primaryCurrency';
import { KestlyticsEvents } from '~/core/Analytics';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { flushPersistence } from '~/store/persistence';
import { AnalyticsEventBuilder, analytics } from '~/util/analytics';
import { AppLogger } from '~/util/logger';
import { UserProfileProperty } from '~/util/metrics';
import { ChoiceSetting } from '../controls/ChoiceSetting';
import { GeneralSettingsSelectorsIDs as ids } from '../testIds';

export function CurrencySetting() {
  // For the value 'eur' the label starts with 'EUR · ' and goes on with the text at
  // app_settings.currencies.eur, so each listed currency needs such a text.
  return (
    <ChoiceSetting
      testID={ids.CURRENCY}
      title={strings('app_settings.currency_title')}
      options={PRICE_API_CURRENCIES.map((value) => ({
        value,
        label: `${value.toUpperCase()} · ${strings(`app_settings.currencies.${value}`)}`,
      }))}
      value={useSelector(selectCurrentCurrency)}
      onChange={selectCurrency}
    />
  );
}

/**
 * The controller must change before the flush, or the flush would store the old currency. The
 * flush is not awaited: if it rejects, that is logged, and the new currency and the analytics
 * calls stand regardless.
 */
function selectCurrency(currency: string): void {
  EngineHolder.context.CurrencyRateController.setCurrentCurrency(currency);
  // Save the asset state now: it is otherwise saved only after a pause in changes, and the new prices keep changing it.
  flushPersistence('AssetsController').catch((error) => AppLogger.error(error, 'The currency could not be stored'));
  updateUserTraitsWithCurrentCurrency(currency);
}

/**
 * The same trait goes to the user's profile and, with the location added, into the event.
 */
function updateUserTraitsWithCurrentCurrency(currency: string): void {
  const traits = { [UserProfileProperty.CURRENT_CURRENCY]: currency };
  analytics.identify(traits);
  analytics.trackEvent(
    AnalyticsEventBuilder.createEventBuilder(KestlyticsEvents.CURRENCY_CHANGED)
      .addProperties({ ...traits, location: 'app_settings' })
      .build(),
  );
}
