import { brandColor, ListItem, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { Image, View } from 'react-native';
import { HelpLinks } from '~/constants/urls';
import launcherMark from '~/images/branding/launcher-mark.png';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { appInfo } from '~/platform/app-info';
import { appUpdates } from '~/platform/app-updates';
import { openHelpLink } from '~/util/openHelpLink';
import { SettingsPage } from '../controls/SettingsPage';
import { AboutNembraSelectorsIDs as ids } from '../testIds';
import { UpdateSection } from './UpdateSection';

/** The app's name and version, with links for rating it and for its terms. */
export function AboutNembra() {
  const tw = useTailwind();
  const { navigate } = useNavigation<NavigationReference>();
  return (
    <SettingsPage title={strings('about.title')} testID={ids.CONTAINER} backButtonTestID={ids.BACK_BUTTON}>
      <View style={tw('items-center gap-1')}>
        <Image
          source={launcherMark}
          style={{ width: 100, height: 100, borderRadius: 24, marginBottom: 12, backgroundColor: brandColor.ink }}
        />
        <Text variant={TextVariant.HeadingMd}>{strings('about.app_name')}</Text>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} testID={ids.VERSION}>
          {strings('about.version', { version: appInfo.version, build: appInfo.buildNumber })}
        </Text>
      </View>
      {appUpdates.isAvailable && <UpdateSection />}
      <View>
        <ListItem
          variant="one-line"
          title={strings('about.rate')}
          onPress={() => navigate('ReviewModal')}
          testID={ids.RATE}
        />
        <ListItem
          variant="one-line"
          title={strings('about.terms')}
          onPress={() => openHelpLink(HelpLinks.TERMS_OF_USE)}
          testID={ids.TERMS}
        />
      </View>
    </SettingsPage>
  );
}
