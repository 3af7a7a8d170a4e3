/*
 * Reads the active buy order from the store, derives from its state whether it is busy, and adds
 * two controller calls that clear parts of it.
 */
import { ActiveOrderState } from '@nembra/predict-controller';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { selectPredictActiveBuyOrder } from '~/selectors/predictController';

/**
 * Built once outside the hook, so the functions keep their identity between renders, while the
 * controller is looked up at each call.
 */
const CHANGES = {
  clearOrderError: () => EngineHolder.context.PredictController.clearOrderError(),
  clearActiveOrderTransactionId: () => EngineHolder.context.PredictController.clearActiveOrderTransactionId(),
};

/** The order that the selected account is preparing or placing. */
export function usePredictActiveOrder() {
  const activeOrder = useSelector(selectPredictActiveBuyOrder);
  const isDepositing = activeOrder?.state === ActiveOrderState.DEPOSITING;
  return {
    activeOrder,
    isDepositing,
    isPlacingOrder: isDepositing || activeOrder?.state === ActiveOrderState.PLACING_ORDER,
    ...CHANGES,
  };
}
