import { Button, ButtonSize, ButtonVariant, useTailwind } from '@nembra/design-system';
import { PredictEventValues, type PredictMarketRecord, type PredictPositionRecord } from '@nembra/predict-controller';
import { useNavigation } from '@react-navigation/native';
import { useContext } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { ORDER_SCREENS } from '../entry/orderScreens';
import { PreviewSheetContext, usePredictPreviewSheet } from '../entry/previewSheet';
import { takesBets } from '../entry/useBuyPress';
import { usePredictActionGuard } from '../entry/usePredictActionGuard';
import { PredictPositionRow } from '../positions/PredictPositionRow';

const { ATTEMPTED_ACTION, ENTRY_POINT } = PredictEventValues;

type Props = { market: PredictMarketRecord; positions: readonly PredictPositionRecord[] };

/** What the user has bet on this market. */
export function MarketDetailsPositions({ market, positions }: Props) {
  const tw = useTailwind();
  const { executeGuardedAction } = usePredictActionGuard({ navigation: useNavigation<NavigationReference>() });
  const isHosted = useContext(PreviewSheetContext) !== undefined;
  const { openSellSheet } = usePredictPreviewSheet();
  const canSell = isHosted || RouteNames.PREDICT.MODALS.SELL_PREVIEW in ORDER_SCREENS;
  return (
    <View style={tw('gap-2 pt-2')} testID="predict-picks">
      {positions.map((position) => {
        const outcome = market.outcomes.find(({ id }) => id === position.outcomeId);
        return (
          <View key={position.id}>
            <PredictPositionRow position={position} hasTitle={false} />
            {canSell && outcome && takesBets(outcome) && !position.optimistic ? (
              <Button
                variant={ButtonVariant.Secondary}
                size={ButtonSize.Md}
                isFullWidth
                onPress={() =>
                  executeGuardedAction(
                    () => openSellSheet({ market, position, outcome, entryPoint: ENTRY_POINT.PREDICT_MARKET_DETAILS }),
                    { attemptedAction: ATTEMPTED_ACTION.PREDICT },
                  )
                }
                testID="predict-picks-cash-out-button"
              >
                {strings('predict.positions.cash_out')}
              </Button>
            ) : null}
          </View>
        );
      })}
    </View>
  );
}
