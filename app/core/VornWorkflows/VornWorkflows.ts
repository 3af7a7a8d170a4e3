import { cancelOrder, clearOrder, payOrder, quoteOrder, resumeOrder } from './orders';
import { confirmClaim, quoteClaim, releasePosition } from './payouts';
import { clearRedemption, type ExpectedDelivery, payRedemption, quoteRedemption } from './redemptions';
import { WorkflowLoader } from './WorkflowLoader';

/**
 * The orders, releases, claims and redemptions of one wallet. Amounts are texts as the user typed them, with a decimal
 * point. Failures are stored in the state; only `clearSettlement` also throws.
 */
export class VornWorkflows extends WorkflowLoader {
  /** `amountText` is the value of the order in USDT. */
  quoteOrder = (amountText: string, paymentMode?: string) => quoteOrder(this, amountText, paymentMode);
  payOrder = () => payOrder(this);
  resumeOrder = (orderId: string) => resumeOrder(this, orderId);
  cancelOrder = () => cancelOrder(this);
  releasePosition = (positionId: string, amountText: string) => releasePosition(this, positionId, amountText);
  quoteClaim = (pointsText: string) => quoteClaim(this, pointsText);
  confirmClaim = () => confirmClaim(this);
  quoteRedemption = (amountText: string) => quoteRedemption(this, amountText);
  /**
   * `leastUsdtRaw` is the amount that the user was shown. If the new quote is lower, it is shown before anything is
   * signed.
   */
  payRedemption = (amountText?: string, leastUsdtRaw?: bigint) => payRedemption(this, amountText, leastUsdtRaw);

  /**
   * Clears the redemption, or sets the order aside if `kind` is undefined. Resolves with true if a redemption was
   * cleared.
   */
  clearSettlement = async (kind?: 'redemption', expected?: ExpectedDelivery): Promise<boolean> => {
    if (kind) return clearRedemption(this, expected);
    await clearOrder(this);
    return false;
  };
}
