import { toast } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { useSelector } from 'react-redux';
import { enablePushNotifications } from '~/actions/notificationServices';
import { chooseLocale, locale, strings } from '~/locales/i18n';
import { LANGUAGE_CODES, type LanguageCode, toLanguageCode } from '~/locales/languages';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { resetToWalletHome } from '~/screens/Accounts';
import { selectIsNembraPushNotificationsEnabled } from '~/selectors/notificationServices';
import { AppLogger } from '~/util/logger';
import { ChoiceSetting } from '../controls/ChoiceSetting';
import { GeneralSettingsSelectorsIDs as ids } from '../testIds';

/** Each name is in its own language, so that its speakers find it whatever the app's language is. */
const LANGUAGE_NAMES: Record<LanguageCode, string> = {
  en: 'English',
  de: 'Deutsch',
  el: 'Ελληνικά',
  es: 'Español',
  fr: 'Français',
  hi: 'हिन्दी',
  id: 'Bahasa Indonesia',
  ja: '日本語',
  ko: '한국어',
  pt: 'Português',
  ru: 'Русский',
  tl: 'Tagalog',
  tr: 'Türkçe',
  vi: 'Tiếng Việt',
  zh: '中文',
};

const HOME_DELAY_MS = 100;

export function LanguageSetting() {
  const navigation = useNavigation<NavigationReference & { isFocused(): boolean }>();
  const isPushEnabled = useSelector(selectIsNembraPushNotificationsEnabled);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);

  // Open screens keep their old texts, so the home screen is rebuilt. Not if the app has been locked meanwhile.
  const goHome = () => navigation.isFocused() && resetToWalletHome(navigation);

  async function selectLanguage(language: string): Promise<void> {
    try {
      await chooseLocale(language);
      // Register push notifications again, so that the back end sends them in the new language.
      if (isPushEnabled)
        enablePushNotifications().catch((error) => AppLogger.log('Push was not registered anew', error));
      clearTimeout(timer.current);
      timer.current = setTimeout(goHome, HOME_DELAY_MS);
    } catch (error) {
      AppLogger.error(error, 'The language could not be changed');
      toast({ title: strings('app_settings.change_failed'), severity: 'danger' });
    }
  }

  return (
    <ChoiceSetting
      testID={ids.LANGUAGE}
      title={strings('app_settings.language_title')}
      options={LANGUAGE_CODES.map((value) => ({ value, label: LANGUAGE_NAMES[value] }))}
      value={toLanguageCode(locale) ?? 'en'}
      onChange={selectLanguage}
    />
  );
}
