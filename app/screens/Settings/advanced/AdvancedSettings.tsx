import { useEffect, useRef } from 'react';
import type { ScrollView } from 'react-native';
import { useDispatch, useSelector } from 'react-redux';
import { setShowFiatOnTestnets, setShowHexData } from '~/actions/settings';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { selectPreferences } from '~/selectors/preferencesController';
import { selectShowFiatInTestnets, selectShowHexData } from '~/selectors/settings';
import { selectSmartTransactionsOptInStatus } from '~/selectors/smartTransactionsController';
import { useParams } from '~/util/navigation/navUtils';
import { SecurityOptionToggle } from '../controls/Setting';
import { SettingsPage, useShowOverlay } from '../controls/SettingsPage';
import { AdvancedViewSelectorsIDs as ids } from '../testIds';
import { FiatOnTestnetsSheet } from './FiatOnTestnetsSheet';
import { ResetAccountSetting } from './ResetAccountSetting';

/** The technical settings. Token detection must stay last, because the token search scrolls to the end of the page. */
export function AdvancedSettings() {
  const { scrollToBottom } = useParams<{ scrollToBottom?: boolean }>();
  const dispatch = useDispatch();
  const scroll = useRef<ScrollView>(null);
  useEffect(() => {
    if (!scrollToBottom) return;
    // The page's height is only known after its layout.
    const frame = requestAnimationFrame(() => scroll.current?.scrollToEnd());
    return () => cancelAnimationFrame(frame);
  }, [scrollToBottom]);

  return (
    <SettingsPage
      title={strings('app_settings.advanced_title')}
      scrollRef={scroll}
      scrollTestID={ids.ADVANCED_SETTINGS_SCROLLVIEW}
      testID={ids.CONTAINER}
      backButtonTestID={ids.BACK_BUTTON}
    >
      <ResetAccountSetting />
      <SecurityOptionToggle
        switchTestID={ids.SHOW_HEX_DATA}
        title={strings('app_settings.show_hex_data')}
        description={strings('app_settings.show_hex_data_desc')}
        value={useSelector(selectShowHexData)}
        onOptionUpdated={(isOn) => dispatch(setShowHexData(isOn))}
      />
      <FiatOnTestnetsSetting />
      <SecurityOptionToggle
        switchTestID={ids.SMART_TRANSACTIONS_TOGGLE}
        title={strings('app_settings.smart_transactions_title')}
        description={strings('app_settings.smart_transactions_description')}
        value={useSelector(selectSmartTransactionsOptInStatus)}
        onOptionUpdated={(isOn) => EngineHolder.context.PreferencesController.setSmartTransactionsOptInStatus(isOn)}
      />
      <SecurityOptionToggle
        switchTestID={ids.DISMISS_SMART_ACCOUNT_UPDATE}
        title={strings('app_settings.dismiss_smart_account_title')}
        description={strings('app_settings.dismiss_smart_account_desc')}
        value={useSelector(selectPreferences).dismissSmartAccountSuggestionEnabled}
        onOptionUpdated={(isOn) =>
          EngineHolder.context.PreferencesController.setDismissSmartAccountSuggestionEnabled(isOn)
        }
      />
      <SecurityOptionToggle
        switchTestID={ids.TOKEN_DETECTION_TOGGLE}
        title={strings('app_settings.token_detection_title')}
        description={strings('app_settings.token_detection_description')}
        value={useSelector(selectPreferences).useTokenDetection}
        onOptionUpdated={(isOn) => EngineHolder.context.PreferencesController.setUseTokenDetection(isOn)}
      />
    </SettingsPage>
  );
}

function FiatOnTestnetsSetting() {
  const dispatch = useDispatch();
  const show = useShowOverlay();
  return (
    <SecurityOptionToggle
      switchTestID={ids.SHOW_FIAT_ON_TESTNETS}
      title={strings('app_settings.show_fiat_on_testnets')}
      description={strings('app_settings.show_fiat_on_testnets_desc')}
      value={Boolean(useSelector(selectShowFiatInTestnets))}
      onOptionUpdated={(isOn) =>
        isOn ? show((close) => <FiatOnTestnetsSheet onClose={close} />) : dispatch(setShowFiatOnTestnets(false))
      }
    />
  );
}
