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
  /** The programme's stake, in dollars. */
  amountUsd: number;
  market: Pick<PredictMarketRecord, 'id'>;
  outcome: Pick<PredictOutcome, 'id'>;
  outcomeToken: Pick<PredictOutcomeToken, 'id' | 'title'>;
};

/**
 * One visit to the offer, with all its attempts. A stake from an earlier visit may already be spent, and the order
 * would then use the member's own money.
 */
export type FirstPredictionVisit = {
  attemptId: string;
  /** The account's balance before the programme was first asked to pay. */
  before?: { owner: string; balanceUsd: number };
};

/** Lets the programme pay the stake, and places a prediction that costs no more than that. */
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
    // The order may still be filled, and the stake does not pay for another one.
    dispatch(markFirstPredictionOnUsOrderFailed(choice));
    throw new Error(result.status === 'error' ? result.error : result.status);
  }
  dispatch(markFirstPredictionOnUsOrderExecuted({ ...choice, predictAccountAddress, transactionHash }));
}

/** No order is sent before this resolves, so a failure can be retried. */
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
  // The venue's fees are paid out of the stake too, so that none of the member's own money is used.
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

/** The programme only claims to have paid. If the stake had not arrived, the order would use the member's own money. */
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
