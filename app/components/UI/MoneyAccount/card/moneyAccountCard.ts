import { type CardFundingToken, FundingStatus } from '@nembra/card-controller';
import { BigNumber } from 'bignumber.js';
import { MONEY_ACCOUNT_DELEGATION_NETWORK } from '~/constants/money';
import {
  type ApprovalSteps,
  finishSpendingDelegation,
  readAllowance,
  spendFirst,
  submitSpendingDelegation,
  toMoneyAccountShares,
} from '~/core/Card';
import { EngineHolder } from '~/core/Engine/holder';
import { EngineService } from '~/core/EngineService';
import { ReduxService } from '~/core/redux/ReduxService';
import { selectCardFundingTokens } from '~/selectors/cardController';
import { AppLogger } from '~/util/logger';

/** The card's entry for the money account's token. Undefined when the issuer does not support it. */
const findMoneyAccountCardToken = (): CardFundingToken | undefined =>
  selectCardFundingTokens(ReduxService.store.getState()).find(({ isMoneyAccountEntry }) => isMoneyAccountEntry);

/** What linking has reached: without the issuer's consent the card still pays from its other tokens first. */
export type MoneyAccountCardLink = { isFirst: boolean };

/**
 * Allows the card to spend up to `limit` kUSD from the money account, before all other tokens. If the app was closed
 * after an approval, that approval is reported to the issuer, and a new one is requested only when the old one was for
 * more.
 */
export async function linkMoneyAccountCard({
  limit,
  ...steps
}: { limit: string } & ApprovalSteps): Promise<MoneyAccountCardLink> {
  const token = await allow(limit, steps);
  return spendFirst(token).then(
    () => ({ isFirst: true }),
    (error) => {
      AppLogger.error(error, 'The card does not pay from the money account first');
      return { isFirst: false };
    },
  );
}

async function allow(limit: string, steps: ApprovalSteps): Promise<CardFundingToken> {
  const token = await readToken();
  // A share is worth at least one kUSD, so an approval for this limit never has more shares than that.
  const isWithinLimit = new BigNumber(token.spendingCap).lte(limit);
  if (token.fundingStatus !== FundingStatus.NotEnabled && isWithinLimit) return token;
  await approve(token, await toMoneyAccountShares(limit), steps);
  return readToken();
}

/**
 * Removes the card's allowance and tells the issuer. The chain decides whether it is gone: the issuer may be wrong or
 * not answer, and is then told later.
 */
export async function unlinkMoneyAccountCard(steps?: ApprovalSteps): Promise<void> {
  const token = await readToken({ mustReport: false });
  const { walletAddress: owner } = token;
  if (token.fundingStatus === FundingStatus.NotEnabled && (await readAllowance({ token, owner })) === 0n) return;
  await approve(token, '0', steps).catch(async (error) => {
    if (!EngineHolder.context.CardController.pendingFunding || (await readAllowance({ token, owner })) > 0n)
      throw error;
    AppLogger.log('The card has not heard yet that it may take nothing', error);
  });
  await refreshCard();
}

const approve = (token: CardFundingToken, amount: string, steps?: ApprovalSteps) =>
  submitSpendingDelegation(
    {
      token,
      owner: token.walletAddress,
      amount,
      currency: token.symbol,
      network: MONEY_ACCOUNT_DELEGATION_NETWORK,
    },
    steps,
  );

/** The issuer's current data, after any approval that an earlier run of the app has not reported yet. */
async function readToken({ mustReport = true } = {}): Promise<CardFundingToken> {
  const { CardController } = EngineHolder.context;
  if (CardController.pendingFunding) {
    await finishSpendingDelegation().catch((error) => {
      const waiting = CardController.pendingFunding;
      if (mustReport && waiting && !waiting.isRefused) throw error;
      AppLogger.log('An approval of the card was not done', error);
    });
  }
  await refreshCard();
  const token = findMoneyAccountCardToken();
  if (!token) throw new Error('The card cannot be paid from the money account');
  return token;
}

async function refreshCard(): Promise<void> {
  const { CardController } = EngineHolder.context;
  // A request in progress may have started before the approval.
  CardController.invalidateFetch();
  await CardController.fetchCardHomeData({ force: true });
  EngineService.flushState();
}
