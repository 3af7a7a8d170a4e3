/*
 * Offers buttons that clear the browser's history and, where the platform can do it, its cookies.
 * Each button opens a confirmation dialog in the overlay, and nothing is cleared until the danger
 * button in that dialog is pressed. The chosen kind travels from the button through the dialog to
 * the clearing step, where it selects both the action and the texts. A toast then reports the
 * outcome.
 */
import { Button, Dialog, toast, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { useDispatch, useSelector } from 'react-redux';
import { clearHistory } from '~/actions/browser';
import { strings } from '~/locales/i18n';
import { webViews } from '~/platform/web-view';
import type { RootState } from '~/store/types';
import { useAnalytics } from '~/util/analytics';
import { Setting } from '../controls/Setting';
import { useShowOverlay } from '../controls/SettingsPage';

/**
 * Each value is also part of translation keys: 'history' leads to clear_history,
 * clear_history_desc and clear_history_done, so a new kind needs these three texts as well.
 */
type Kind = 'history' | 'cookies';

export function BrowsingDataSetting() {
  const tw = useTailwind();
  const dispatch = useDispatch();
  const analytics = useAnalytics();
  const show = useShowOverlay();
  const isMarketingEnabled = useSelector((state: RootState) => Boolean(state.security.dataCollectionForMarketing));
  const { clearCookies } = webViews;

  async function clear(kind: Kind): Promise<void> {
    try {
      // Clearing cookies is awaited so that a rejection reaches the catch below and gives the
      // failure toast instead of the success one.
      if (kind === 'cookies') await clearCookies?.();
      else dispatch(clearHistory(analytics.isEnabled(), isMarketingEnabled));
      toast({ title: strings(`app_settings.clear_${kind}_done`), severity: 'success' });
    } catch {
      toast({ title: strings('app_settings.change_failed'), severity: 'danger' });
    }
  }

  const ask = (kind: Kind) =>
    show((close) => (
      <Dialog
        title={strings(`app_settings.clear_${kind}`)}
        description={strings(`app_settings.clear_${kind}_desc`)}
        onDismiss={close}
      >
        <View style={tw('gap-3')}>
          <Button
            isFullWidth
            isDanger
            onPress={() => {
              // The dialog closes without waiting for the result. clear turns its errors into a
              // toast, so its promise can be dropped here.
              close();
              void clear(kind);
            }}
          >
            {strings('app_settings.clear')}
          </Button>
          <Button isFullWidth variant="secondary" onPress={close}>
            {strings('controls.cancel')}
          </Button>
        </View>
      </Dialog>
    ));

  return (
    <Setting title={strings('browser.title')} description={strings('app_settings.browsing_data_desc')}>
      <View style={tw('gap-3')}>
        <Button isFullWidth variant="secondary" size="md" onPress={() => ask('history')}>
          {strings('app_settings.clear_history')}
        </Button>
        {clearCookies ? (
          <Button isFullWidth variant="secondary" size="md" onPress={() => ask('cookies')}>
            {strings('app_settings.clear_cookies')}
          </Button>
        ) : null}
      </View>
    </Setting>
  );
}
