import { CardProviderIds, CardStatus, CardType } from '@nembra/card-controller';
import { Button, Screen, Text, TextColor, TitleStandard, useTailwind } from '@nembra/design-system';
import { StackActions, useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames, type RouteParams } from '~/navigation/routes';
import { CardActions } from '~/util/card';
import { useParams } from '~/util/navigation/navUtils';
import { CardImage } from '../home/CardImage';
import { OrderCompletedSelectors as ids } from '../testIds';
import { trackCardButton } from '../util/trackCardButton';

const { CARD } = RouteNames;

/** Shown when the order is paid and the card is on its way. */
export function OrderCompleted() {
  const tw = useTailwind();
  const { dispatch, navigate } = useNavigation<NavigationReference>();
  const { isUpgrade = false } = useParams<NonNullable<RouteParams[typeof CARD.ORDER_COMPLETED]>>();
  const setUp = () => {
    trackCardButton(CardProviderIds.Baanx, {
      action: CardActions.ORDER_COMPLETED_SET_UP_CARD,
      from_upgrade: isUpgrade,
    });
    if (isUpgrade) navigate(CARD.HOME, undefined, { pop: true });
    else dispatch(StackActions.replace(CARD.SPENDING_LIMIT, { flow: 'onboarding' }));
  };
  return (
    <Screen
      testID={ids.CONTAINER}
      footer={
        <Button size="lg" isFullWidth onPress={setUp} testID={ids.SET_UP_CARD_BUTTON}>
          {strings(isUpgrade ? 'card.order_completed.to_card' : 'card.order_completed.set_up')}
        </Button>
      }
    >
      <View style={[tw('mb-8'), { aspectRatio: 851 / 540 }]} testID={ids.CARD_IMAGE}>
        <CardImage type={CardType.METAL} status={CardStatus.ACTIVE} />
      </View>
      <TitleStandard title={strings('card.order_completed.title')} titleProps={{ testID: ids.TITLE }} />
      <Text twClassName="pt-2" testID={ids.SUBTITLE}>
        {strings('card.order_completed.subtitle')}
      </Text>
      <Text color={TextColor.TextAlternative} twClassName="pt-2" testID={ids.DESCRIPTION}>
        {strings(isUpgrade ? 'card.order_completed.upgrade_text' : 'card.order_completed.text')}
      </Text>
    </Screen>
  );
}
