import {
  FontWeight,
  SensitiveText,
  SensitiveTextLength,
  Skeleton,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import {
  formatCurrencyValue,
  formatPrice,
  type PredictMarketRecord,
  PredictMarketStatus,
  type PredictPositionRecord,
} from '@nembra/predict-controller';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { getCashoutInfoText } from '~/util/predict';
import { CashOutButton } from '../details/CashOutButton';
import { getWinner } from '../details/getWinner';
import { formatFunds } from '../parts/formatFunds';
import { getPositionsPnl } from '../portfolio/getPositionsPnl';

type Props = { market: PredictMarketRecord; positions: readonly PredictPositionRecord[] };

/** The user's positions in a coin's period. */
export function CryptoUpDownPositionList({ market, positions }: Props) {
  const tw = useTailwind();
  return (
    <View style={tw('gap-1')} testID="predict-up-down-positions">
      {positions.map((position) => (
        <View key={position.id}>
          <PredictCryptoUpDownPosition position={position} settledValue={getSettledValue(market, position)} />
          <CashOutButton market={market} position={position} />
        </View>
      ))}
    </View>
  );
}

/** What a position pays once its market is decided: a dollar per share, or nothing. */
export function getSettledValue(
  { status, outcomes }: PredictMarketRecord,
  { outcomeId, outcomeTokenId, size }: PredictPositionRecord,
): number | undefined {
  const outcome = outcomes.find(({ id }) => id === outcomeId);
  const winner = status === PredictMarketStatus.CLOSED && outcome ? getWinner(outcome) : undefined;
  return winner && (winner.id === outcomeTokenId ? size : 0);
}

/** A position, and whether it has won. */
export function PredictCryptoUpDownPosition({
  position,
  settledValue,
}: {
  position: PredictPositionRecord;
  settledValue: number | undefined;
}) {
  const tw = useTailwind();
  const isHidden = useSelector(selectPrivacyMode);
  const { id, outcome, initialValue, avgPrice, size } = position;
  return (
    <View style={tw('min-h-14 flex-row items-center gap-3')} testID={`predict-up-down-position-${id}`}>
      <View style={tw('flex-1')}>
        <SensitiveText
          isHidden={isHidden}
          variant={TextVariant.BodyMd}
          fontWeight={FontWeight.Medium}
          numberOfLines={2}
        >
          {getCashoutInfoText({ initialValue, avgPrice, outcomeSideText: outcome })}
        </SensitiveText>
        {settledValue === undefined ? (
          <SensitiveText isHidden={isHidden} variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {strings('predict.positions.pays', { amount: formatFunds(size) })}
          </SensitiveText>
        ) : null}
      </View>
      <PositionValue position={position} settledValue={settledValue} isHidden={isHidden} />
    </View>
  );
}

function PositionValue({
  position,
  settledValue,
  isHidden,
}: {
  position: PredictPositionRecord;
  settledValue: number | undefined;
  isHidden: boolean;
}) {
  const look = { isHidden, variant: TextVariant.BodySm, fontWeight: FontWeight.Medium } as const;
  if (position.optimistic) return <Skeleton width={70} height={18} />;
  if (settledValue !== undefined) {
    const isWon = settledValue > 0;
    const text = isWon ? strings('predict.market_details.won') : strings('predict.market_details.lost');
    return (
      <SensitiveText
        {...look}
        length={SensitiveTextLength.Medium}
        color={isWon ? TextColor.SuccessDefault : TextColor.ErrorDefault}
      >
        {`${text} ${isWon ? formatFunds(settledValue) : formatPrice(position.initialValue)}`}
      </SensitiveText>
    );
  }
  const { amount } = getPositionsPnl([position]);
  return (
    <SensitiveText
      {...look}
      length={SensitiveTextLength.Short}
      color={amount >= 0 ? TextColor.SuccessDefault : TextColor.ErrorDefault}
    >
      {formatCurrencyValue(amount, { showSign: true })}
    </SensitiveText>
  );
}
