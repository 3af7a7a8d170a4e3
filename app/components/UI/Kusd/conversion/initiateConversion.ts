/*
 * Starts a conversion to kUSD from the selected account, either with an amount the user still has
 * to enter or with the token's whole balance. The custom path first checks whether the explanation
 * is due, then looks for an unapproved conversion to reopen, and creates a new one only if there
 * is none. The maximum path skips both checks and requests a confirmation at once. Without a
 * selected address both reject before a transaction is requested.
 */
import { type TransactionMeta, TransactionStatus } from '@nembra/transaction-controller';
import { ReduxService } from '~/core/redux/ReduxService';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { ConfirmationLoader, requestConfirmation } from '~/screens/Confirmations';
import { selectSelectedEvmAddress } from '~/selectors/kusd';
import { selectTransactions } from '~/selectors/transactionController';
import { selectKusdConversionEducationSeen } from '~/selectors/user';
import { openInMain } from '~/util/navigation/openInMain';
import { addConversion, type PaymentToken } from './addConversion';
import { toKusdUnits } from './conversionAmount';
import { findExistingPendingKusdConversion } from './findExistingPendingKusdConversion';

type ConversionStart = {
  preferredPaymentToken: PaymentToken;
  /** Set when the user has just read the explanation. */
  skipEducationCheck?: boolean;
};

const loader = ConfirmationLoader.CustomAmount;

/** Opens the amount screen of a conversion to kUSD. Before the first conversion an explanation opens instead. */
export async function initiateCustomConversion({
  preferredPaymentToken: payToken,
  skipEducationCheck = false,
}: ConversionStart): Promise<void> {
  const state = ReduxService.store.getState();
  const { navigation } = NavigationHolder;
  // The token travels along as a route parameter, because this call ends here and the conversion
  // has to be started again after the explanation.
  if (!skipEducationCheck && !selectKusdConversionEducationSeen(state)) {
    const params = { preferredPaymentToken: payToken };
    if (navigation) openInMain(navigation, { screen: RouteNames.EARN.KUSD_CONVERSION_EDUCATION, params });
    return;
  }
  const from = getAccount();
  // The filter is needed because the search ignores the status: a finished conversion with the
  // same token would otherwise be reopened.
  const existing = findExistingPendingKusdConversion({
    pendingTransactionMetas: selectTransactions(state).filter(isWaiting),
    selectedAddress: from,
    preferredPaymentTokenChainId: payToken.chainId,
    preferredPaymentTokenAddress: payToken.address,
  });
  if (existing) navigation?.navigate(RouteNames.FULL_SCREEN_CONFIRMATIONS.REDESIGNED_CONFIRMATIONS, { loader });
  else await requestConfirmation(() => addConversion({ from, payToken }), { loader });
}

/** Creates a conversion of a token's whole balance to kUSD. */
export async function initiateMaxConversion(payToken: PaymentToken & { balanceUsd?: number }): Promise<void> {
  // The dollar balance becomes whole kUSD units, rounded down so that the amount never exceeds the
  // balance given.
  const conversion = { from: getAccount(), payToken, amount: toKusdUnits(payToken.balanceUsd ?? 0), isMaxAmount: true };
  await requestConfirmation(() => addConversion(conversion), { forceBottomSheet: true });
}

export { initiateCustomConversion as startKusdConversion };

const isWaiting = ({ status }: TransactionMeta) => status === TransactionStatus.unapproved;

function getAccount(): string {
  const address = selectSelectedEvmAddress(ReduxService.store.getState());
  if (!address) throw new Error('The selected account has no address that could hold kUSD');
  return address;
}
