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
  /** The user has just read how it works. */
  skipEducationCheck?: boolean;
};

const loader = ConfirmationLoader.CustomAmount;

/** Leads to the amount of a conversion to kUSD, and before the first one to an explanation. */
export async function initiateCustomConversion({
  preferredPaymentToken: payToken,
  skipEducationCheck = false,
}: ConversionStart): Promise<void> {
  const state = ReduxService.store.getState();
  const { navigation } = NavigationHolder;
  if (!skipEducationCheck && !selectKusdConversionEducationSeen(state)) {
    const params = { preferredPaymentToken: payToken };
    if (navigation) openInMain(navigation, { screen: RouteNames.EARN.KUSD_CONVERSION_EDUCATION, params });
    return;
  }
  const from = getAccount();
  const existing = findExistingPendingKusdConversion({
    pendingTransactionMetas: selectTransactions(state).filter(isWaiting),
    selectedAddress: from,
    preferredPaymentTokenChainId: payToken.chainId,
    preferredPaymentTokenAddress: payToken.address,
  });
  if (existing) navigation?.navigate(RouteNames.FULL_SCREEN_CONFIRMATIONS.REDESIGNED_CONFIRMATIONS, { loader });
  else await requestConfirmation(() => addConversion({ from, payToken }), { loader });
}

/** Asks at once to turn all of a token into kUSD. */
export async function initiateMaxConversion(payToken: PaymentToken & { balanceUsd?: number }): Promise<void> {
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
