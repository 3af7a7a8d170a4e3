import { CardProviderIds } from '@nembra/card-controller';
import {
  Button,
  ButtonVariant,
  Text,
  TextColor,
  TitleStandard,
  useIsWindowShort,
  useTailwind,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectHasCardholderAccounts } from '~/selectors/cardController';
import { CardActions } from '~/util/card';
import { VirtualCardImage } from '../home/VirtualCardImage';
import { CardWelcomeSelectors as ids } from '../testIds';
import { trackCardButton } from '../util/trackCardButton';
import { useCardPostAuthRedirect } from './useCardPostAuthRedirect';
import { useOwnStatusBar } from './useOwnStatusBar';

const { CARD } = RouteNames;

/** Explains the card, and how to get one. */
export function CardWelcome() {
  const tw = useTailwind();
  const { top, bottom } = useSafeAreaInsets();
  const margin = useIsWindowShort() ? 24 : 48;
  const { navigate, goBack } = useNavigation<NavigationReference & { goBack(): void }>();
  const isCardholder = useSelector(selectHasCardholderAccounts);
  const postAuthRedirect = useCardPostAuthRedirect();
  useOwnStatusBar('light-content');

  const verifyAccount = () => {
    trackCardButton(CardProviderIds.Baanx, { action: CardActions.VERIFY_ACCOUNT_BUTTON });
    const params = postAuthRedirect && { postAuthRedirect };
    if (isCardholder) navigate(CARD.AUTHENTICATION, params);
    else navigate(CARD.ONBOARDING.ROOT, params);
  };

  return (
    <View style={tw('flex-1 bg-default')}>
      <ScrollView contentContainerStyle={{ flexGrow: 1 }}>
        <View style={[tw('px-6'), { paddingTop: top + margin, paddingBottom: margin, backgroundColor: '#070A24' }]}>
          <View style={{ aspectRatio: 851 / 540 }} testID={ids.CARD_IMAGE}>
            <VirtualCardImage />
          </View>
        </View>
        <View style={tw('gap-3 px-6 py-8')}>
          <TitleStandard
            title={strings('card.welcome.title')}
            titleProps={{ testID: ids.WELCOME_TO_CARD_TITLE_TEXT }}
          />
          <Text color={TextColor.TextAlternative} testID={ids.WELCOME_TO_CARD_DESCRIPTION_TEXT}>
            {strings('card.welcome.description')}
          </Text>
        </View>
      </ScrollView>
      <View style={[tw('gap-3 px-6 pt-4'), { paddingBottom: Math.max(bottom + 16, 32) }]}>
        <Button size="lg" isFullWidth onPress={verifyAccount} testID={ids.VERIFY_ACCOUNT_BUTTON}>
          {strings(isCardholder ? 'card.welcome.sign_in' : 'card.welcome.begin')}
        </Button>
        <Button size="lg" isFullWidth variant={ButtonVariant.Tertiary} onPress={goBack} testID={ids.NOT_NOW_BUTTON}>
          {strings('card.welcome.not_now')}
        </Button>
      </View>
    </View>
  );
}
