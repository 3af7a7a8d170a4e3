import {
  Button,
  HelpText,
  HelpTextSeverity,
  Screen,
  Skeleton,
  Spinner,
  Text,
  TextColor,
  TitleStandard,
  useTailwind,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { BigNumber } from 'bignumber.js';
import { useCallback, useEffect } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { ErrorView } from '~/components/UI/Ramp';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectCardHomeData, selectCardHomeDataStatus, selectIsCardAuthenticated } from '~/selectors/cardController';
import { formatFiat } from '~/util/amounts';
import { ReviewOrderSelectors as ids } from '../testIds';
import { type OrderSummaryItem, OrderSummaryRow } from './OrderSummaryRow';
import { useMetalOrder } from './useMetalOrder';

const { MODALS } = RouteNames.CARD;

/** Shows what is ordered, the shipping address and the costs before the payment. */
export function ReviewOrder() {
  const tw = useTailwind();
  const { goBack, navigate } = useNavigation<NavigationReference>();
  const isAuthenticated = useSelector(selectIsCardAuthenticated);
  const { address, hasFailed, read } = useShippingAddress();
  const { price, pay, isBusy, isPaymentOnItsWay, isUnsigned, error } = useMetalOrder();
  const cost = formatFiat(new BigNumber(price), 'USD', 2);
  const subtitle = address === null ? 'card.review_order.no_address' : 'card.review_order.subtitle';
  const items: OrderSummaryItem[] = [
    { label: strings('card.order.metal'), value: cost },
    {
      label: strings('card.review_order.renews'),
      value: strings('card.review_order.yearly'),
      onPress: () => navigate(MODALS.ID, { screen: MODALS.RECURRING_FEE }),
    },
    { label: strings('card.review_order.fees'), value: strings('card.order.free') },
    { label: strings('card.review_order.total'), value: cost },
  ];
  return (
    <Screen
      onBack={goBack}
      testID={ids.CONTAINER}
      footer={
        isPaymentOnItsWay ? (
          <HelpText severity={HelpTextSeverity.Info} showIcon testID={ids.PAYMENT_ON_ITS_WAY}>
            {strings(isUnsigned ? 'transactions.not_sent' : 'card.review_order.on_its_way')}
          </HelpText>
        ) : (
          <>
            {error ? (
              <HelpText severity={HelpTextSeverity.Danger} showIcon testID={ids.PAYMENT_ERROR}>
                {error}
              </HelpText>
            ) : null}
            {isBusy ? (
              <View testID={ids.PAY_LOADING}>
                <Spinner />
              </View>
            ) : null}
            <Button
              size="lg"
              isFullWidth
              isDisabled={!address || isBusy}
              onPress={() => void pay()}
              testID={ids.PAY_BUTTON}
            >
              {strings('card.review_order.pay', { amount: cost })}
            </Button>
          </>
        )
      }
    >
      <TitleStandard title={strings('card.review_order.title')} titleProps={{ testID: ids.TITLE }} />
      <Text color={TextColor.TextAlternative} twClassName="pb-6 pt-2" testID={ids.SUBTITLE}>
        {strings(isAuthenticated ? subtitle : 'card.card_authentication.prompt')}
      </Text>
      {address ? (
        <View style={tw('mb-6 rounded-lg bg-section p-4')} testID={ids.SHIPPING_ADDRESS_CARD}>
          <Text testID={ids.ADDRESS_LINE_1}>{address.line1}</Text>
          {address.line2 ? <Text testID={ids.ADDRESS_LINE_2}>{address.line2}</Text> : null}
          <Text testID={ids.ADDRESS_CITY_STATE_ZIP}>
            {[address.city, address.state, address.postalCode].filter(Boolean).join(', ')}
          </Text>
        </View>
      ) : address === null ? null : hasFailed ? (
        <ErrorView
          title={strings('card.card_home.failed')}
          description={strings('card.card_home.failed_text')}
          ctaOnPress={read}
        />
      ) : (
        <View style={tw('mb-6')}>
          <Skeleton height={88} />
        </View>
      )}
      <View testID={ids.ORDER_SUMMARY}>
        {items.map((item, index) => (
          <OrderSummaryRow key={`order-item-${item.label}`} item={item} index={index} />
        ))}
      </View>
    </Screen>
  );
}

/**
 * Returns the shipping address. The phone does not store it, so after a start it is undefined until the issuer has
 * answered.
 */
function useShippingAddress() {
  const account = useSelector(selectCardHomeData)?.account;
  const hasFailed = useSelector(selectCardHomeDataStatus) === 'error';
  const address = account === null ? null : account?.shippingAddress;
  const isUnread = address === undefined;
  const read = useCallback(() => void EngineHolder.context.CardController.fetchCardHomeData({ force: true }), []);
  useEffect(() => {
    if (isUnread) read();
  }, [isUnread, read]);
  return { address, hasFailed, read };
}
