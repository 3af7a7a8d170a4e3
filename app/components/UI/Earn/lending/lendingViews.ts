import { isSameHex } from '@nembra/primitives';
import { type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import { strings } from '~/locales/i18n';
import { CallInfo, type ConfirmationView } from '~/screens/Confirmations';
import { CHAIN_ID_TO_AAVE_V3_POOL_CONTRACT_ADDRESS } from '../withdrawalRisk/readPool';

/** The confirmation of a lending deposit or withdrawal. Its title is used only for calls to the pool itself. */
export const lendingView: ConfirmationView = { Info: CallInfo, getTitle };

function getTitle({ chainId, txParams, type }: TransactionMeta) {
  if (!isSameHex(txParams.to, CHAIN_ID_TO_AAVE_V3_POOL_CONTRACT_ADDRESS[chainId])) return undefined;
  return { title: strings(type === TransactionType.lendingDeposit ? 'earn_amount.lend' : 'earn_amount.withdraw') };
}
