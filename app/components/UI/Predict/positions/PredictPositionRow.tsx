/*
 * Shows one position as a row with two lines of text on the left, and its value and change on the
 * right. The value is settled first, and the profit is then computed from that same value, so the
 * two figures agree. The row is memoized, and the caller decides whether it carries the picture
 * and title or the result.
 */
import {
  FontWeight,
  SensitiveText,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useIsTextEnlarged,
  useTailwind,
} from '@nembra/design-system';
import {
  formatCurrencyValue,
  formatPercentage,
  formatPrice,
  type PredictPositionRecord,
} from '@nembra/predict-controller';
import { memo } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { getCashoutInfoText } from '~/util/predict';
import { formatFunds, roundFunds } from '../parts/formatFunds';
import { PredictPicture } from '../parts/PredictPicture';
import { getPositionsPnl } from '../portfolio/getPositionsPnl';
import { isOpenPosition } from '../portfolio/usePredictPositions';
import { PREDICT_PICK_ITEM_TEST_IDS } from '../testIds';
import { getClaimPendingPositionTitle } from './history';

type Props = {
  /**
   * Compared by identity. A position without a live price keeps its object in usePredictPositions,
   * so its row can skip the render.
   */
  position: PredictPositionRecord;
  /** False on the market's own screen, which already shows the title. */
  hasTitle?: boolean;
  /** The outcome that was bet on, if the market has several. */
  question?: string;
  /**
   * Without a handler the row is disabled. A new function on every render would defeat the memo.
   */
  onPress?: () => void;
};

/** A position with its cost, its possible payout or its result, and its current value. */
export const PredictPositionRow = memo(function PredictPositionRow({
  position,
  hasTitle = true,
  question,
  onPress,
}: Props) {
  const tw = useTailwind();
  const isHidden = useSelector(selectPrivacyMode);
  const isEnlarged = useIsTextEnlarged();
  const { id, title, icon, outcome, initialValue, avgPrice, size, status } = position;
  // Every status other than open is treated as decided, both for the rounding and for the result
  // text.
  const isOpen = isOpenPosition(position);
  // A decided position shows the amount that its claim pays.
  const currentValue = isOpen ? position.currentValue : roundFunds(position.currentValue);
  // The value from above replaces the position's own. For 71.428571 shares won at a cost of 20,
  // the profit is thus 51.42 and matches the 71.42 shown, not 51.43.
  const { amount, percent } = getPositionsPnl([{ ...position, currentValue }]);
  // The percentage is undefined for a position that cost nothing; the false left in its place is
  // filtered out before joining. A cost of 20 and a value of 25 give 25 percent, with a plus sign
  // added here.
  const change = [
    formatCurrencyValue(amount, { showSign: true }),
    percent !== undefined && `(${percent > 0 ? '+' : ''}${formatPercentage(percent)})`,
  ];
  const cost = getCashoutInfoText({ initialValue, avgPrice, outcomeSideText: outcome, outcomeGroupTitle: question });
  // The number of shares is also the payout in dollars, since a winning share pays one dollar:
  // 71.428571 shares show as $71.42.
  const result = isOpen
    ? strings('predict.positions.pays', { amount: formatFunds(size) })
    : getClaimPendingPositionTitle(status);
  // With a title, the result is not shown. The first line is then the title, which stays readable
  // in privacy mode; without a title it is the cost, which has to be masked.
  const lines = hasTitle ? [title, cost] : [cost, result];
  // Enlarged text stacks the two columns and lifts the line limits, so that nothing is cut off. In
  // privacy mode the change is left out instead of masked, because its colour alone would tell a
  // gain from a loss.
  return (
    <Touchable
      isDisabled={!onPress}
      onPress={onPress}
      style={tw('min-h-18 flex-row items-center gap-4 py-2')}
      pressedStyle={{ opacity: 0.7 }}
      testID={`predict-position-${id}`}
    >
      {hasTitle ? <PredictPicture image={icon} /> : null}
      <View style={tw('flex-1', !isEnlarged && 'flex-row items-center gap-4')}>
        <View style={tw(!isEnlarged && 'flex-1')}>
          <SensitiveText
            isHidden={isHidden && !hasTitle}
            variant={TextVariant.BodyMd}
            fontWeight={FontWeight.Medium}
            // On a small phone, the date at the end of a question needs the third line.
            numberOfLines={isEnlarged ? undefined : 3}
          >
            {lines[0]}
          </SensitiveText>
          <SensitiveText
            isHidden={isHidden}
            variant={TextVariant.BodySm}
            color={TextColor.TextAlternative}
            numberOfLines={isEnlarged ? undefined : 2}
          >
            {lines[1]}
          </SensitiveText>
        </View>
        <View style={tw(isEnlarged ? 'flex-row flex-wrap items-baseline gap-x-2' : 'items-end')}>
          <SensitiveText isHidden={isHidden} variant={TextVariant.BodyMd} fontWeight={FontWeight.Medium}>
            {formatPrice(currentValue, { minimumDecimals: 2 })}
          </SensitiveText>
          {isHidden ? null : (
            <Text
              variant={TextVariant.BodySm}
              color={amount >= 0 ? TextColor.SuccessDefault : TextColor.ErrorDefault}
              testID={PREDICT_PICK_ITEM_TEST_IDS.PREDICT_PICKS_PNL}
            >
              {change.filter(Boolean).join(' ')}
            </Text>
          )}
        </View>
      </View>
    </Touchable>
  );
});
