import { CardStatus, CardType } from '@nembra/card-controller';
import {
  Button,
  ButtonVariant,
  FontWeight,
  Screen,
  Text,
  TextColor,
  TextVariant,
  TitleStandard,
  useTailwind,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { BigNumber } from 'bignumber.js';
import { useState } from 'react';
import { ScrollView, View } from 'react-native';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectCardHomeData } from '~/selectors/cardController';
import { formatFiat } from '~/util/amounts';
import { CardImage } from '../home/CardImage';
import { ChooseYourCardSelectors as ids } from '../testIds';
import { METAL_CARD_PRICE } from './prices';

const { CARD } = RouteNames;
const KINDS = [CardType.METAL, CardType.VIRTUAL] as const;

/** Shows the kinds of card side by side. */
export function ChooseYourCard() {
  const tw = useTailwind();
  const { goBack, navigate } = useNavigation<NavigationReference>();
  const hasCard = Boolean(useSelector(selectCardHomeData)?.card);
  const [width, setWidth] = useState(0);
  const [shown, setShown] = useState(0);
  const isMetal = KINDS[shown] === CardType.METAL;
  const order = () => navigate(CARD.REVIEW_ORDER);
  const goOn = () => {
    if (isMetal) order();
    else if (hasCard) goBack();
    else navigate(CARD.SPENDING_LIMIT, { flow: 'onboarding' });
  };
  return (
    <Screen
      onBack={goBack}
      hasGutter={false}
      testID={ids.CONTAINER}
      footer={
        <>
          <Button size="lg" isFullWidth onPress={goOn} testID={ids.CONTINUE_BUTTON}>
            {strings(isMetal ? 'card.order.continue' : hasCard ? 'card.order.keep' : 'card.order.take_virtual')}
          </Button>
          {isMetal ? null : (
            <Button
              size="lg"
              isFullWidth
              variant={ButtonVariant.Secondary}
              onPress={order}
              testID={ids.UPGRADE_TO_METAL_BUTTON}
            >
              {strings('card.order.upgrade')}
            </Button>
          )}
        </>
      }
    >
      <View style={tw('px-6 pb-6')}>
        <TitleStandard title={strings('card.order.choose_title')} titleProps={{ testID: ids.TITLE }} />
      </View>
      <ScrollView
        horizontal
        pagingEnabled
        style={{ flexGrow: 0 }}
        showsHorizontalScrollIndicator={false}
        onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
        onScroll={({ nativeEvent }) => {
          if (width > 0) setShown(Math.round(nativeEvent.contentOffset.x / width));
        }}
        scrollEventThrottle={50}
        testID={ids.CARD_CAROUSEL}
      >
        {KINDS.map((type) => (
          <View key={type} style={[tw('gap-4 px-6'), { width: width || undefined }]}>
            <View style={{ aspectRatio: 851 / 540 }} testID={ids.CARD_IMAGE}>
              <CardImage type={type} status={CardStatus.ACTIVE} />
            </View>
            <View>
              <Text variant={TextVariant.HeadingMd} testID={ids.CARD_NAME}>
                {strings(type === CardType.METAL ? 'card.order.metal' : 'card.order.virtual')}
              </Text>
              <Text fontWeight={FontWeight.Medium} testID={ids.CARD_PRICE}>
                {type === CardType.METAL
                  ? strings('card.order.a_year', { price: formatFiat(new BigNumber(METAL_CARD_PRICE), 'USD') })
                  : strings('card.order.free')}
              </Text>
              <Text color={TextColor.TextAlternative} twClassName="pt-2">
                {strings(type === CardType.METAL ? 'card.order.metal_text' : 'card.order.virtual_text')}
              </Text>
            </View>
          </View>
        ))}
      </ScrollView>
      <View style={tw('flex-row justify-center gap-2 pt-6')} aria-hidden>
        {KINDS.map((type, index) => (
          <View
            key={type}
            style={tw('h-3 w-0.5 rounded-full', index === shown ? 'bg-primary-default' : 'bg-icon-muted')}
          />
        ))}
      </View>
    </Screen>
  );
}
