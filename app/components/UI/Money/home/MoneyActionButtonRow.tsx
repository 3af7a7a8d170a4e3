/*
 * Renders the add, transfer and card buttons of the money home screen. Each handler is built by
 * `press`, which reports the click to analytics and then runs the button's own action. The first
 * two open a money sheet, while the card button depends on the card feature flag and on whether
 * the user is signed in to the card.
 */
import { MainActionButton, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { strings, type TextKey } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectCardFeatureFlag, selectIsCardAuthenticated } from '~/selectors/cardController';
import {
  BOTTOM_SHEET_NAMES,
  COMPONENT_NAMES,
  MONEY_BUTTON_INTENTS,
  MONEY_BUTTON_TYPES,
  SCREEN_NAMES,
  useMoneyAnalytics,
} from '../analytics';
import { useCardLink } from '../card/useCardLink';
import { openMoneySheet } from '../navigation';
import { MoneyActionButtonRowTestIds as ids } from '../testIds';

const { CARD, MONEY } = RouteNames;

/** The three main actions of the money account. */
export function MoneyActionButtonRow() {
  const tw = useTailwind();
  const { navigate } = useNavigation<NavigationReference>();
  const { trackButtonClicked } = useMoneyAnalytics({ screenName: SCREEN_NAMES.MONEY_HOME });
  // Just the presence of the flag counts: any value other than undefined shows the card button.
  const hasCards = useSelector(selectCardFeatureFlag) !== undefined;
  const isSignedIn = useSelector(selectIsCardAuthenticated);
  const linkCard = useCardLink();

  // Calling this during render only builds the handler; tracking and opening happen when the
  // button is pressed. The event carries the text key and not the translated label, so it is the
  // same in every language. `redirect_target` is merely reported and does not steer `open`, so the
  // two have to be kept in step by hand at each button.
  const press = (label_key: TextKey, button_intent: string, redirect_target: string, open: () => void) => () => {
    trackButtonClicked({
      button_type: MONEY_BUTTON_TYPES.TEXT,
      button_intent,
      component_name: COMPONENT_NAMES.MONEY_ACTION_BUTTON_ROW,
      label_key,
      redirect_target,
    });
    open();
  };
  // The same isSignedIn value picks the reported target of the card button below: CARD_HOME when
  // signed in, CARD_AUTH_SHEET otherwise. A change to either branch here needs the matching change
  // there, or analytics would name the wrong destination.
  const openCard = () => {
    if (isSignedIn) navigate(CARD.ROOT);
    else linkCard();
  };

  return (
    <View style={tw('flex-row rounded-2xl bg-section')} testID={ids.CONTAINER}>
      <MainActionButton
        iconName="Add"
        label={strings('money.actions.add')}
        onPress={press('money.actions.add', MONEY_BUTTON_INTENTS.ADD_MONEY, BOTTOM_SHEET_NAMES.ADD_MONEY_SHEET, () =>
          openMoneySheet(MONEY.MODALS.ADD_MONEY_SHEET),
        )}
        twClassName="bg-section py-4"
        testID={ids.ADD_BUTTON}
      />
      <MainActionButton
        iconName="Arrow2UpRight"
        label={strings('money.actions.transfer')}
        onPress={press(
          'money.actions.transfer',
          MONEY_BUTTON_INTENTS.TRANSFER_MONEY,
          BOTTOM_SHEET_NAMES.TRANSFER_MONEY_SHEET,
          () => openMoneySheet(MONEY.MODALS.TRANSFER_SHEET),
        )}
        twClassName="bg-section py-4"
        testID={ids.TRANSFER_BUTTON}
      />
      {hasCards ? (
        <MainActionButton
          iconName="Card"
          label={strings('money.actions.card')}
          onPress={press(
            'money.actions.card',
            MONEY_BUTTON_INTENTS.CARD_HOME,
            isSignedIn ? SCREEN_NAMES.CARD_HOME : BOTTOM_SHEET_NAMES.CARD_AUTH_SHEET,
            openCard,
          )}
          twClassName="bg-section py-4"
          testID={ids.CARD_BUTTON}
        />
      ) : null}
    </View>
  );
}
