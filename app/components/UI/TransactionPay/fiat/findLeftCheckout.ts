import { isYoungerThan } from '@nembra/controller-host';
import { isSameAddress } from '@nembra/primitives';
import { isTerminalOrderStatus } from '@nembra/ramps-controller';
import type { TransactionPayLeftCheckout } from '@nembra/transaction-pay-controller';
import { isPaidOrder, readCheckoutOrder } from '~/components/UI/Ramp';
import { DAY } from '~/constants/time';
import { Engine } from '~/core/Engine';

export type LeftCheckout = { checkout: TransactionPayLeftCheckout; isPaid: boolean };

/**
 * Finds a provider's page on which the account may have paid without a transaction that uses the money. The transaction
 * for which the page was opened may be gone. Pages on which nothing can be under way any more are forgotten.
 */
export async function findLeftCheckout({
  transactionId,
  walletAddress,
}: {
  transactionId: string;
  walletAddress: string;
}): Promise<LeftCheckout | undefined> {
  const { TransactionController, TransactionPayController } = Engine.context;
  const own = TransactionPayController.state.leftCheckouts.filter((one) =>
    isSameAddress(one.walletAddress, walletAddress),
  );
  const read = await Promise.all(own.map(async (checkout) => ({ checkout, order: await readCheckoutOrder(checkout) })));
  const usedIds = TransactionController.state.transactions.map(({ nembraPay }) => nembraPay?.fiat?.orderId);
  const isOpen = ({ checkout, order }: (typeof read)[number]) => {
    if (usedIds.some((id) => id && (id === checkout.orderId || id === order?.providerOrderId))) return false;
    if (!order) return isYoungerThan(DAY, checkout.openedAt);
    // An ended purchase has arrived in the wallet. A user who has just changed the payment still has to know of it.
    return !isTerminalOrderStatus(order.status) || (isPaidOrder(order) && checkout.transactionId === transactionId);
  };
  const over = read.filter((one) => !isOpen(one)).map(({ checkout }) => checkout.openedAt);
  TransactionPayController.updateLeftCheckouts((all) => all.filter(({ openedAt }) => !over.includes(openedAt)));
  const left = read
    .filter(isOpen)
    .map(({ checkout, order }) => ({ checkout, isPaid: order !== undefined && isPaidOrder(order) }))
    .filter(({ checkout, isPaid }) => isPaid || !checkout.isUnpaid);
  return left.findLast(({ isPaid }) => isPaid) ?? left.at(-1);
}
