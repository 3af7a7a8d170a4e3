import { cancelOrder, clearOrder, payOrder, quoteOrder, resumeOrder } from './orders';
import { confirmClaim, quoteClaim, releasePosition } from './payouts';
import { clearRedemption, type ExpectedDelivery, payRedemption, quoteRedemption } from './redemptions';
import { WorkflowLoader } from './WorkflowLoader';

/**
 * Orders, releases, claims and redemptions of one wallet. Amounts are texts as the user has typed them, with a point.
 * What goes wrong is in the state; only `clearSettlement` also fails.
 */
export class VornWorkflows extends WorkflowLoader {
  /** `amountText` is what the order is to be worth in USDT. */
  quoteOrder = (amountText: string, paymentMode?: string) => quoteOrder(this, amountText, paymentMode);
  payOrder = () => payOrder(this);
  resumeOrder = (orderId: string) => resumeOrder(this, orderId);
  cancelOrder = () => cancelOrder(this);
  releasePosition = (positionId: string, amountText: string) => releasePosition(this, positionId, amountText);
  quoteClaim = (pointsText: string) => quoteClaim(this, pointsText);
  confirmClaim = () => confirmClaim(this);
  quoteRedemption = (amountText: string) => quoteRedemption(this, amountText);
  /** `leastUsdtRaw` is what the user was shown for the amount: a quote below it is shown before anything is signed. */
  payRedemption = (amountText?: string, leastUsdtRaw?: bigint) => payRedemption(this, amountText, leastUsdtRaw);

  /** Without a kind it sets the order aside. True when a redemption was cleared. */
  clearSettlement = async (kind?: 'redemption', expected?: ExpectedDelivery): Promise<boolean> => {
    if (kind) return clearRedemption(this, expected);
    await clearOrder(this);
    return false;
  };
}
