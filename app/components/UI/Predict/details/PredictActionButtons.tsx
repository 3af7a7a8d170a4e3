import { Button, Skeleton, useIsTextEnlarged, useTailwind } from '@nembra/design-system';
import { getPredictBuyPrice, PredictEventValues, type PredictMarketRecord } from '@nembra/predict-controller';
import { useNavigation } from '@react-navigation/native';
import { useMemo } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { useParams } from '~/util/navigation/navUtils';
import { MONEY_FLOWS } from '../entry/moneyFlows';
import { presentOrigin } from '../entry/previewSheet';
import { type BuyPress, takesBets } from '../entry/useBuyPress';
import { usePredictActionGuard } from '../entry/usePredictActionGuard';
import type { PredictMarketDetailsParams } from '../frame/usePredictNavigation';
import { useIsClaiming } from '../money/useIsClaiming';
import { PriceButton, type PriceButtonProps } from '../parts/PriceButton';
import { useLiveMarketPrices } from '../queries/useLiveMarketPrices';
import {
  BASE_PREDICT_ACTION_BUTTONS_TEST_IDS,
  BASE_PREDICT_BET_BUTTONS_TEST_IDS,
  PREDICT_ACTION_BUTTONS_TEST_IDS,
  PREDICT_BET_BUTTONS_TEST_IDS,
  PREDICT_CLAIM_BUTTON_TEST_IDS,
  PREDICT_DETAILS_BUTTONS_SKELETON,
  PREDICT_DETAILS_BUTTONS_SKELETON_TEST_IDS,
} from '../testIds';
import { canClaim, getBets, type MarketActions } from './getBets';

const { ATTEMPTED_ACTION, ENTRY_POINT } = PredictEventValues;
const ids = BASE_PREDICT_ACTION_BUTTONS_TEST_IDS.PREDICT_ACTION_BUTTON;
const { PREDICT_BET_BUTTON_YES, PREDICT_BET_BUTTON_DRAW, PREDICT_BET_BUTTON_NO } = PREDICT_BET_BUTTONS_TEST_IDS;

/** The buttons at the bottom of the screen: to claim winnings if there are any, otherwise to bet. */
export function PredictActionButtons({ market, positions, onBuyPress }: MarketActions) {
  if (canClaim({ positions })) {
    return (
      <View testID={ids + PREDICT_ACTION_BUTTONS_TEST_IDS.PREDICT_CLAIM_BUTTON}>
        <PredictClaimButton />
      </View>
    );
  }
  if (!onBuyPress) return null;
  return (
    <View testID={ids + PREDICT_ACTION_BUTTONS_TEST_IDS.PREDICT_BET_BUTTON}>
      <PredictBetButtons market={market} onBuyPress={onBuyPress} />
    </View>
  );
}

function PredictClaimButton() {
  const { executeGuardedAction } = usePredictActionGuard({ navigation: useNavigation<NavigationReference>() });
  const { predictScreen, predictFeedTab } = useParams<PredictMarketDetailsParams>();
  const analyticsProperties = {
    entryPoint: ENTRY_POINT.PREDICT_MARKET_DETAILS,
    ...presentOrigin({ predictScreen, predictFeedTab }),
  };
  const claim = () => MONEY_FLOWS.claim?.({ analyticsProperties });
  return (
    <Button
      isFullWidth
      isLoading={useIsClaiming()}
      onPress={() => void executeGuardedAction(claim, { attemptedAction: ATTEMPTED_ACTION.CLAIM, takesMoneyOut: true })}
      testID={PREDICT_CLAIM_BUTTON_TEST_IDS.PREDICT_CLAIM_BUTTON}
    >
      {strings('predict.portfolio.claim')}
    </Button>
  );
}

/** The draw is in the middle. */
const PLACES = {
  2: [PREDICT_BET_BUTTON_YES, PREDICT_BET_BUTTON_NO],
  3: [PREDICT_BET_BUTTON_YES, PREDICT_BET_BUTTON_DRAW, PREDICT_BET_BUTTON_NO],
} as const;

function PredictBetButtons({ market, onBuyPress }: { market: PredictMarketRecord; onBuyPress: BuyPress }) {
  const tw = useTailwind();
  const bets = useMemo(() => getBets(market), [market]);
  const { getPrice } = useLiveMarketPrices(bets.map(({ key }) => key));
  const places: readonly string[] = PLACES[bets.length === 3 ? 3 : 2];
  const isStacked = useIsTextEnlarged() && bets.length > 2;
  return (
    <View style={tw(isStacked ? 'gap-2' : 'flex-row gap-3')}>
      {bets.map(({ key, label, token, outcome, variant, teamColor }, index) => (
        <PredictBetButton
          key={key}
          isStacked={isStacked}
          label={label}
          price={takesBets(outcome) ? getPredictBuyPrice(token, getPrice(key)) : undefined}
          variant={variant}
          teamColor={teamColor}
          onPress={() => onBuyPress(outcome, token)}
          testID={BASE_PREDICT_BET_BUTTONS_TEST_IDS.PREDICT_BET_BUTTON + places[index]}
        />
      ))}
    </View>
  );
}

function PredictBetButton({ isStacked, ...props }: PriceButtonProps & { isStacked: boolean }) {
  const tw = useTailwind();
  return (
    <View style={isStacked ? undefined : tw('flex-1')}>
      <PriceButton isLarge={!isStacked} {...props} />
    </View>
  );
}

/** The placeholder of the buttons. */
export function DetailsButtonsPlaceholder({ testID = PREDICT_DETAILS_BUTTONS_SKELETON }: { testID?: string }) {
  const tw = useTailwind();
  const { BUTTON_1, BUTTON_2 } = PREDICT_DETAILS_BUTTONS_SKELETON_TEST_IDS;
  return (
    <View style={tw('flex-row gap-3')} testID={ids + PREDICT_ACTION_BUTTONS_TEST_IDS.PREDICT_SKELETON}>
      {[BUTTON_1, BUTTON_2].map((suffix) => (
        <View key={suffix} style={tw('flex-1')}>
          <Skeleton height={56} testID={testID + suffix} />
        </View>
      ))}
    </View>
  );
}
