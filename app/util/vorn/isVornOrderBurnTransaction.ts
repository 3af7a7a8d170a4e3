import { isSameHex, ORIGIN_NEMBRA } from '@nembra/primitives';
import { type TransactionMeta, TransactionType } from '@nembra/transaction-controller';

const ORDER_PAYMENT =
  /^vorn-return-to-source:order-payment:[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/i;
const CHAIN_ID = '0xa';
/** The token that is burned to pay some orders. */
const BURNED_TOKEN = '0xa48a1412298d50f1050e2d7796542be7765d0de9';
/** A transfer of any amount to the burn address. */
const TRANSFER_TO_BURN_ADDRESS = /^0xa9059cbb0{24}0{36}dead(?!0{64}$)[0-9a-f]{64}$/;

/** Whether the transaction pays a VORN order by burning tokens, and does nothing else. */
export function isVornOrderBurnTransaction(transaction: TransactionMeta | undefined): boolean {
  if (!transaction) return false;
  const { origin, actionId = '', type, chainId, nestedTransactions = [], txParams } = transaction;
  return (
    origin === ORIGIN_NEMBRA &&
    ORDER_PAYMENT.test(actionId) &&
    type === TransactionType.tokenMethodTransfer &&
    isSameHex(chainId, CHAIN_ID) &&
    nestedTransactions.length === 0 &&
    isSameHex(txParams.to, BURNED_TOKEN) &&
    (txParams.chainId === undefined || txParams.chainId === CHAIN_ID) &&
    /^0x0+$/.test(txParams.value ?? '0x0') &&
    TRANSFER_TO_BURN_ADDRESS.test(txParams.data?.toLowerCase() ?? '')
  );
}
