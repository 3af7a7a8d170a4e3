import { Button, ButtonSize, ButtonVariant } from '@nembra/design-system';
import { PredictEventValues, type PredictMarketRecord, type PredictPositionRecord } from '@nembra/predict-controller';
import { useNavigation } from '@react-navigation/native';
import { useContext } from 'react';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { ORDER_SCREENS } from '../entry/orderScreens';
import { PreviewSheetContext, usePredictPreviewSheet } from '../entry/previewSheet';
import { takesBets } from '../entry/useBuyPress';
import { usePredictActionGuard } from '../entry/usePredictActionGuard';
import { isOpenPosition } from '../portfolio/usePredictPositions';
import { usePredictAddress } from '../queries/selectedAccount';
import { PREDICT_PICK_ITEM_TEST_IDS } from '../testIds';

const { ATTEMPTED_ACTION, ENTRY_POINT } = PredictEventValues;

/** Sells a position. Hidden when the market takes no orders, or there is no sheet to sell in. */
export function CashOutButton({ market, position }: { market: PredictMarketRecord; position: PredictPositionRecord }) {
  const { executeGuardedAction } = usePredictActionGuard({ navigation: useNavigation<NavigationReference>() });
  const isHosted = useContext(PreviewSheetContext) !== undefined;
  const { openSellSheet } = usePredictPreviewSheet();
  // Read when the button is rendered: if the account changes just before the press, the other one may hold the same
  // shares.
  const owner = usePredictAddress();
  const canSell = isHosted || RouteNames.PREDICT.MODALS.SELL_PREVIEW in ORDER_SCREENS;
  const outcome = market.outcomes.find(({ id }) => id === position.outcomeId);
  // A position may be marked as won before the market is marked as closed.
  if (!canSell || !outcome || !takesBets(outcome) || !isOpenPosition(position) || position.optimistic) return null;
  return (
    <Button
      variant={ButtonVariant.Secondary}
      size={ButtonSize.Md}
      isFullWidth
      onPress={() =>
        executeGuardedAction(
          () => openSellSheet({ market, position, owner, outcome, entryPoint: ENTRY_POINT.PREDICT_MARKET_DETAILS }),
          { attemptedAction: ATTEMPTED_ACTION.PREDICT, takesMoneyOut: true },
        )
      }
      testID={PREDICT_PICK_ITEM_TEST_IDS.PREDICT_PICKS_CASH_OUT_BUTTON}
    >
      {strings('predict.positions.cash_out')}
    </Button>
  );
}
