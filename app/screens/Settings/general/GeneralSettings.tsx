/*
 * Collects the display settings on one page. The controls written out here read their value from
 * the store with a selector and dispatch an action on change, so the page keeps no state of its
 * own. Settings with longer option lists or their own layout, such as currency, language and
 * avatar style, are separate components that take no props and connect to their data themselves.
 */
import { AppThemeKey, SegmentedControl } from '@nembra/design-system';
import { useDispatch, useSelector } from 'react-redux';
import { setHapticsEnabled, setHideZeroBalanceTokens, setPrimaryCurrency } from '~/actions/settings';
import { setAppTheme } from '~/actions/user';
import { PrimaryCurrency } from '~/constants/primaryCurrency';
import { strings } from '~/locales/i18n';
import { useTexts } from '~/locales/useTexts';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { selectHapticsEnabled, selectHideZeroBalanceTokens, selectIsNativeFirst } from '~/selectors/settings';
import { selectAppTheme } from '~/selectors/user';
import { SecurityOptionToggle, Setting } from '../controls/Setting';
import { SettingsPage } from '../controls/SettingsPage';
import { GeneralSettingsSelectorsIDs as ids } from '../testIds';
import { AvatarStyleSetting } from './AvatarStyleSetting';
import { CurrencySetting } from './CurrencySetting';
import { LanguageSetting } from './LanguageSetting';
import { SearchEngineSetting } from './SearchEngineSetting';

/** Display settings, such as currency, language and theme. */
export function GeneralSettings() {
  const dispatch = useDispatch();
  useTexts();
  // The selector calls inside the JSX are hooks, so none of them may move into a condition. The
  // primary currency is read as a flag and mapped back to an option: true selects Native, false
  // selects Fiat. The Fiat label is the code of the current currency, so 'usd' shows as USD and
  // follows a change in CurrencySetting. The theme options are the values of AppThemeKey, which is
  // why the cast holds; a new key appears by itself and needs a text under app_settings.themes.
  return (
    <SettingsPage
      title={strings('app_settings.general_title')}
      testID={ids.CONTAINER}
      backButtonTestID={ids.BACK_BUTTON}
    >
      <CurrencySetting />
      <Setting
        title={strings('app_settings.primary_currency_title')}
        description={strings('app_settings.primary_currency_desc')}
      >
        <SegmentedControl
          accessibilityLabel={strings('app_settings.primary_currency_title')}
          options={[
            { value: PrimaryCurrency.Fiat, label: useSelector(selectCurrentCurrency).toUpperCase() },
            { value: PrimaryCurrency.Native, label: strings('app_settings.primary_currency_native') },
          ]}
          value={useSelector(selectIsNativeFirst) ? PrimaryCurrency.Native : PrimaryCurrency.Fiat}
          onChange={(value) => dispatch(setPrimaryCurrency(value))}
        />
      </Setting>
      <LanguageSetting />
      <SearchEngineSetting />
      <Setting title={strings('app_settings.theme_title')}>
        <SegmentedControl
          accessibilityLabel={strings('app_settings.theme_title')}
          options={Object.values(AppThemeKey).map((value) => ({
            value,
            label: strings(`app_settings.themes.${value}`),
          }))}
          value={useSelector(selectAppTheme)}
          onChange={(theme) => dispatch(setAppTheme(theme as AppThemeKey))}
        />
      </Setting>
      <AvatarStyleSetting />
      <SecurityOptionToggle
        title={strings('app_settings.hide_zero_balance_tokens_title')}
        description={strings('app_settings.hide_zero_balance_tokens_desc')}
        value={useSelector(selectHideZeroBalanceTokens)}
        onOptionUpdated={(isOn) => dispatch(setHideZeroBalanceTokens(isOn))}
      />
      <SecurityOptionToggle
        title={strings('app_settings.haptics_title')}
        description={strings('app_settings.haptics_desc')}
        value={useSelector(selectHapticsEnabled)}
        onOptionUpdated={(isOn) => dispatch(setHapticsEnabled(isOn))}
      />
    </SettingsPage>
  );
}
