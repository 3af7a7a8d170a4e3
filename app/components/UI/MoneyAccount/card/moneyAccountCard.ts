import { type CardFundingToken, FundingStatus } from '@nembra/card-controller';
import { BigNumber } from 'bignumber.js';
import { KUSD_DECIMALS } from '~/constants/kusd';
import { MONEY_ACCOUNT_DELEGATION_NETWORK } from '~/constants/money';
import { finishSpendingDelegation, submitSpendingDelegation } from '~/core/Card';
import { EngineHolder } from '~/core/Engine/holder';
import { EngineService } from '~/core/EngineService';
import { ensureNetworkExists } from '~/core/Networks';
import { ReduxService } from '~/core/redux/ReduxService';
import { selectCardFundingTokens } from '~/selectors/cardController';
import { AppLogger } from '~/util/logger';

/** What the card can be allowed to take of the money account. Nothing where its issuer takes none of it. */
const findMoneyAccountCardToken = (): CardFundingToken | undefined =>
  selectCardFundingTokens(ReduxService.store.getState()).find(({ isMoneyAccountEntry }) => isMoneyAccountEntry);

/**
 * Lets the card spend up to a limit in kUSD from the money account. When the app was closed after the approval, the same
 * approval is reported, and no second one asked for unless that one was for more.
 */
export async function linkMoneyAccountCard({ limit }: { limit: string }): Promise<void> {
  const token = await readToken();
  // A share is never worth less than one kUSD, so no approval for this limit has more of them.
  const isWithinLimit = new BigNumber(token.spendingCap).lte(limit);
  if (token.fundingStatus !== FundingStatus.NotEnabled && isWithinLimit) return;
  const { rate } = await EngineHolder.context.MoneyAccountBalanceService.getExchangeRate({ staleTime: 0 });
  // The card takes shares, which are worth more: rounded down, so that it never may take more than was said. A node that calls
  // them worthless must not make that many of them.
  const worth = BigNumber.max(new BigNumber(rate).shiftedBy(-KUSD_DECIMALS), 1);
  const shares = new BigNumber(limit).div(worth);
  await approve(token, shares.decimalPlaces(KUSD_DECIMALS, BigNumber.ROUND_DOWN).toFixed());
  await readToken();
}

/**
 * Takes the allowance back, and tells the issuer. The chain says whether it is gone: an issuer may be wrong, or not answer, and
 * then hears of it later.
 */
export async function unlinkMoneyAccountCard(): Promise<void> {
  const token = await readToken({ mustReport: false });
  if (token.fundingStatus === FundingStatus.NotEnabled && (await readAllowance(token)) === 0n) return;
  await approve(token, '0').catch(async (error) => {
    if (!EngineHolder.context.CardController.pendingFunding || (await readAllowance(token)) > 0n) throw error;
    AppLogger.log('The card has not heard yet that it may take nothing', error);
  });
  await refreshCard();
}

async function readAllowance({ address, caipChainId, delegationContract, ...token }: CardFundingToken) {
  if (!delegationContract) return 0n;
  const networkClientId = await ensureNetworkExists(caipChainId);
  return EngineHolder.context.AssetsContractController.getERC20Allowance(
    token.stagingTokenAddress || address,
    token.walletAddress,
    delegationContract,
    networkClientId,
  );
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
  // What is being read may be from before the approval.
  CardController.invalidateFetch();
  await CardController.fetchCardHomeData({ force: true });
  EngineService.flushState();
}
