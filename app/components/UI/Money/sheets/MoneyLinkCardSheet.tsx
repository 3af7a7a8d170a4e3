import { type BottomSheetRef, Button, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { KestlyticsEvents } from '~/core/Analytics';
import { strings } from '~/locales/i18n';
import { selectCardActiveProviderId, selectCardHomeData } from '~/selectors/cardController';
import { useAnalytics } from '~/util/analytics';
import { CardActions, CardEntryPoint, CardScreens, withCardProvider } from '~/util/card';
import { AppLogger } from '~/util/logger';
import { useParams } from '~/util/navigation/navUtils';
import { useReduceMotionState } from '../onboarding/useReduceMotion';
import { MoneyLinkCardSheetTestIds as ids } from '../testIds';
import { MoneySheetEntranceStep, resolveMoneySheetEntrancePhase } from './entrance';
import { MoneyCardFlipAnimation } from './MoneyCardFlipAnimation';
import { MoneySheetEntrance } from './MoneySheetEntrance';

/** Asks for the user's word before the card may take money of the account, and names how much. */
export function MoneyLinkCardSheet() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const sheet = useRef<BottomSheetRef>(null);
  const { entrypoint } = useParams<{ entrypoint?: CardEntryPoint }>();
  const { trackEvent, createEventBuilder } = useAnalytics();
  const providerId = useSelector(selectCardActiveProviderId);
  const cardType = useSelector(selectCardHomeData)?.card?.type;
  const { completeMoneyCardLink, limitText } = useMoneyAccountCardLinkFlow();
  const reduceMotionState = useReduceMotionState() ?? null;
  const phase = resolveMoneySheetEntrancePhase({ reduceMotionState, isActive: true });

  const report = (action: string) => {
    const properties = withCardProvider(providerId, {
      screen: CardScreens.MONEY_LINK_CARD_SHEET,
      entrypoint: CardEntryPoint.MONEY_LINK_CARD_SHEET,
      origin_entrypoint: entrypoint,
      action,
      card_type: cardType,
    });
    trackEvent(createEventBuilder(KestlyticsEvents.CARD_BUTTON_CLICKED).addProperties(properties).build());
  };
  return null;
}
