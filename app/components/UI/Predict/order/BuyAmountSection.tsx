import {
  FontWeight,
  SensitiveText,
  Skeleton,
  Text,
  TextColor,
  TextVariant,
  useIsTextEnlarged,
  useTailwind,
  useThemeColors,
} from '@nembra/design-system';
import type { PredictOutcome, PredictOutcomeToken } from '@nembra/predict-controller';
import { useMemo } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { ChoiceRuler } from '../parts/ChoiceRuler';
import { formatFunds } from '../parts/formatFunds';
import { BetAmountDisplay } from './BetAmount';
import { getOppositeAnswer } from './getOppositeAnswer';
import { inDollars } from './inDollars';
import { PredictBuyPreviewSelectorsIDs as ids } from './testIds';
import type { BuyFigures } from './useBuyFigures';

type Props = {
  outcome: PredictOutcome;
  outcomeToken: PredictOutcomeToken;
  text: string;
  isActive: boolean;
  figures: BuyFigures;
  /** Includes the costs of a payment with another token. */
  totalUsd: number | undefined;
  onAmountPress: () => void;
};

/** The stake, the available balance, and the possible loss and gain. */
export function BuyAmountSection({ outcome, outcomeToken, text, isActive, figures, totalUsd, onAmountPress }: Props) {
  const tw = useTailwind();
  const isHidden = useSelector(selectPrivacyMode);
  const { obstacle, isMostKnown, maxBetAmount } = figures;
  return (
    <View style={tw('gap-4')}>
      <View>
        <BetAmountDisplay
          amount={text}
          isActive={isActive}
          hasError={obstacle === 'too_little' || obstacle === 'too_much'}
          onPress={onAmountPress}
        />
        {isMostKnown ? (
          <Text color={TextColor.TextAlternative} testID={ids.AVAILABLE}>
            {`${strings('predict.order.available')}: `}
            <SensitiveText isHidden={isHidden} color={TextColor.TextAlternative}>
              {inDollars(maxBetAmount)}
            </SensitiveText>
          </Text>
        ) : (
          <View style={tw('h-6 justify-center')}>
            {obstacle === 'closed' ? null : <Skeleton width={120} height={20} />}
          </View>
        )}
      </View>
      <Stakes outcome={outcome} outcomeToken={outcomeToken} figures={figures} totalUsd={totalUsd} />
    </View>
  );
}

/** The possible loss and gain, shown with equal weight. */
function Stakes({ outcome, outcomeToken, figures, totalUsd }: Omit<Props, 'text' | 'isActive' | 'onAmountPress'>) {
  const tw = useTailwind();
  const { 'icon-alternative': lostColor = '', 'success-default': wonColor = '' } = useThemeColors();
  const isEnlarged = useIsTextEnlarged();
  const textAlign = tw(!isEnlarged && 'text-right');
  const { toWin = 0, isCalculating } = figures;
  const cost = totalUsd ?? figures.total ?? 0;
  const gain = Math.max(0, toWin - cost);
  const isKnown = toWin > 0;
  const other = getOppositeAnswer(outcome, outcomeToken);
  const choices = useMemo(
    () =>
      isKnown
        ? [
            { chance: Math.min(1, cost / toWin), color: lostColor },
            { chance: gain / toWin, color: wonColor },
          ]
        : [],
    [isKnown, cost, gain, toWin, lostColor, wonColor],
  );
  return (
    <View style={tw('gap-2')}>
      {/* Side by side, enlarged words would break between their letters. */}
      <View style={tw(isEnlarged ? 'gap-2' : 'flex-row justify-between gap-4')}>
        <View style={tw('shrink')}>
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {other ? strings('predict.order.if', { outcome: other }) : strings('predict.order.otherwise')}
          </Text>
          {isCalculating ? (
            <Skeleton width={110} height={24} twClassName="rounded-md" />
          ) : (
            <Text fontWeight={FontWeight.Medium} testID={ids.TO_LOSE}>
              {strings('predict.order.you_lose', { amount: inDollars(cost) })}
            </Text>
          )}
        </View>
        <View style={tw('shrink', !isEnlarged && 'items-end')}>
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} style={textAlign}>
            {strings('predict.order.if_gain', { outcome: outcomeToken.title, amount: formatFunds(gain) })}
          </Text>
          <View style={tw('flex-row items-center gap-1')}>
            <Text color={TextColor.SuccessDefault} fontWeight={FontWeight.Medium} style={textAlign} testID={ids.TO_WIN}>
              {isCalculating
                ? strings('predict.order.to_win')
                : `${strings('predict.order.to_win')} ${formatFunds(toWin)}`}
            </Text>
            {isCalculating ? <Skeleton width={80} height={24} twClassName="rounded-md" /> : null}
          </View>
        </View>
      </View>
      <ChoiceRuler choices={choices} />
    </View>
  );
}
