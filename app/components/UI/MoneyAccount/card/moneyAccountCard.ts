import { type CardFundingToken, FundingStatus } from '@nembra/card-controller';
import { BigNumber } from 'bignumber.js';
import { KUSD_DECIMALS } from '~/constants/kusd';
import { MONEY_ACCOUNT_DELEGATION_NETWORK } from '~/constants/money';
import { finishSpendingDelegation, submitSpendingDelegation } from '~/core/Card';
import { EngineHolder } from '~/core/Engine/holder';
import { EngineService } from '~/core/EngineService';
import { ReduxService } from '~/core/redux/ReduxService';
import { selectCardFundingTokens } from '~/selectors/cardController';
import { AppLogger } from '~/util/logger';

/** What the card can be allowed to take of the money account. Nothing where its issuer takes none of it. */
const findMoneyAccountCardToken = (): CardFundingToken | undefined =>
  selectCardFundingTokens(ReduxService.store.getState()).find(({ isMoneyAccountEntry }) => isMoneyAccountEntry);

/**
 * Lets the card spend up to a limit in kUSD from the money account. When the app was closed after the approval, the same
 * approval is reported, and no second one asked for.
 */
export async function linkMoneyAccountCard({ limit }: { limit: string }): Promise<void> {
  const token = await readToken();
  if (token.fundingStatus !== FundingStatus.NotEnabled) return;
  const { rate } = await EngineHolder.context.MoneyAccountBalanceService.getExchangeRate({ staleTime: 0 });
  // The card takes shares, which are worth more: rounded down, so that it never may take more than was said.
  const shares = new BigNumber(limit).shiftedBy(KUSD_DECIMALS).div(rate);
  await approve(token, shares.decimalPlaces(KUSD_DECIMALS, BigNumber.ROUND_DOWN).toFixed());
  await readToken();
}

/** Takes the allowance back, and tells the issuer. */
export async function unlinkMoneyAccountCard(): Promise<void> {
  const token = await readToken();
  if (token.fundingStatus === FundingStatus.NotEnabled) return;
  await approve(token, '0');
  await readToken();
}

const approve = (token: CardFundingToken, amount: string) =>
  submitSpendingDelegation({
    token,
    owner: token.walletAddress,
    amount,
    currency: token.symbol,
    network: MONEY_ACCOUNT_DELEGATION_NETWORK,
  });

/** As the issuer has it, once it has heard of an approval that an earlier run of the app has left. */
async function readToken(): Promise<CardFundingToken> {
  const { CardController } = EngineHolder.context;
  if (CardController.pendingFunding) {
    await finishSpendingDelegation().catch((error) => {
      if (CardController.pendingFunding) throw error;
      AppLogger.log('An approval of the card was not done', error);
    });
  }
  await CardController.fetchCardHomeData({ force: true });
  EngineService.flushState();
  const token = findMoneyAccountCardToken();
  if (!token) throw new Error('The card cannot be paid from the money account');
  return token;
}
