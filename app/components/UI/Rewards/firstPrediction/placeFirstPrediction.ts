import { wait } from '@nembra/controller-host';
import type { PredictMarketRecord, PredictOutcome, PredictOutcomeToken } from '@nembra/predict-controller';
import type { Hex } from '@nembra/primitives';
import type { Store } from '@reduxjs/toolkit';
import { EngineHolder } from '~/core/Engine/holder';
import {
  markFirstPredictionOnUsOrderExecuted,
  markFirstPredictionOnUsOrderFailed,
  markFirstPredictionOnUsOutcomeOpened,
} from '~/reducers/rewards';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';
import { selectActiveRewardsAccount } from '~/selectors/rewards';
import type { RootState } from '~/store/types';

const MOST_LOOKS = 8;
const LOOK_PAUSE_MS = 1_000;
const SMALLEST_USD = 0.000001;

export type FirstPrediction = {
  /** What the programme pays, in dollars. */
  amountUsd: number;
  market: Pick<PredictMarketRecord, 'id'>;
  outcome: Pick<PredictOutcome, 'id'>;
  outcomeToken: Pick<PredictOutcomeToken, 'id' | 'title'>;
};

/**
 * One visit to the offer, for all its tries: a stake that was paid in an earlier visit may be spent, and the order would
 * be paid with the member's own money.
 */
export type FirstPredictionVisit = {
  attemptId: string;
  /** What lay in an account before the programme was first asked to pay. */
  before?: { owner: string; balanceUsd: number };
};

/** Has the programme pay the stake, and places a prediction that costs no more than it. */
export async function placeFirstPrediction(
  store: Pick<Store<RootState>, 'dispatch' | 'getState'>,
  visit: FirstPredictionVisit,
  order: FirstPrediction,
): Promise<void> {
  const { dispatch, getState } = store;
  const choice = { marketId: order.market.id, outcome: order.outcomeToken.title };
  const { preview, predictAccountAddress, transactionHash } = await prepare(getState, visit, order).catch((cause) => {
    const isOver = cause instanceof StakePaidBeforeError;
    dispatch(isOver ? markFirstPredictionOnUsOrderFailed(choice) : markFirstPredictionOnUsOutcomeOpened(choice));
    throw cause;
  });
  const result = await EngineHolder.context.PredictController.placeOrder({ preview });
  if (result.status !== 'success') {
    // It may still be filled, and the stake does not pay for another one.
    dispatch(markFirstPredictionOnUsOrderFailed(choice));
    throw new Error(result.status === 'error' ? result.error : result.status);
  }
  dispatch(markFirstPredictionOnUsOrderExecuted({ ...choice, predictAccountAddress, transactionHash }));
}

/** Until here no order has been sent: whatever fails can be tried again. */
async function prepare(
  getState: () => RootState,
  visit: FirstPredictionVisit,
  { amountUsd, market, outcome, outcomeToken }: FirstPrediction,
) {
  const { PredictController, RewardsController } = EngineHolder.context;
  const owner = selectSelectedAccountGroupEvmInternalAccount(getState());
  const subscriptionId = selectActiveRewardsAccount(getState())?.subscriptionId;
  if (!owner || !subscriptionId) throw new Error('The selected account takes no part in the rewards');
  const { address: predictAccountAddress } = await PredictController.getAccountState();
  const readBalance = () => PredictController.getBalance({ address: owner.address as Hex });
  if (visit.before?.owner !== owner.id) visit.before = { owner: owner.id, balanceUsd: await readBalance() };
  const { attemptId, before } = visit;
  const stake = { attemptId, owner, predictAccountAddress, subscriptionId };
  const paid = await RewardsController.payFirstPredictionStake(stake);
  if (paid.attemptId !== attemptId) throw new StakePaidBeforeError();
  await waitForMoney(readBalance, before.balanceUsd + paid.amountUsd);
  // The venue's fees come out of the stake too: none of it is the member's own money.
  const preview = await PredictController.previewMaxBuyOrder({
    marketId: market.id,
    outcomeId: outcome.id,
    outcomeTokenId: outcomeToken.id,
    availableBalance: Math.min(paid.amountUsd, amountUsd),
  });
  if (!preview) throw new Error('The stake buys nothing at this price');
  const isOwnerSelected = selectSelectedAccountGroupEvmInternalAccount(getState())?.id === owner.id;
  if (!isOwnerSelected) throw new Error('Another account has been selected');
  return { preview, predictAccountAddress, transactionHash: paid.transactionHash };
}

/** The programme only says that it has paid. Were nothing there, the order would take the member's own money. */
async function waitForMoney(readBalance: () => Promise<number>, leastUsd: number): Promise<void> {
  for (let tries = 0; tries < MOST_LOOKS; tries += 1) {
    if ((await readBalance()) >= leastUsd - SMALLEST_USD) return;
    await wait(LOOK_PAUSE_MS);
  }
  throw new Error('The stake has not arrived');
}

class StakePaidBeforeError extends Error {
  override readonly name = 'StakePaidBeforeError';

  constructor() {
    super('The stake was paid before');
  }
}
