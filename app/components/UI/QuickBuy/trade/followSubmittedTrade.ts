import type { SubmittedTrade } from '@nembra/bridge-status-controller';
import { isUserRejection } from '@nembra/primitives';
import { toastRef } from '~/component-library/components/Toast';
import { AppLogger } from '~/util/logger';
import { submitTradeOnce } from '~/util/swaps';
import { resolveQuickBuyTerminalToast, showQuickBuyFailure } from './resolveQuickBuyTerminalToast';
import {
  beginQuickBuySubmission,
  endQuickBuySubmission,
  type QuickBuyTradeRecord,
  trackQuickBuyTrade,
} from './tradeRegistry';

/**
 * Submits a trade, unless another is under way, and has its end told by one toast in the place of the ordinary notices.
 * Gives nothing when it was not its turn.
 */
export async function followSubmittedTrade(
  trade: QuickBuyTradeRecord,
  submit: () => Promise<SubmittedTrade>,
  /** Whether the sheet is still there to tell that nothing has left. Else a toast does. */
  isWatched: () => boolean,
): Promise<SubmittedTrade | undefined> {
  beginQuickBuySubmission();
  try {
    const submitted = await submitTradeOnce(submit);
    if (!submitted) return undefined;
    trackQuickBuyTrade(submitted.id, { ...trade, hash: submitted.hash });
    // It may have ended before anybody followed it.
    if (toastRef.current) resolveQuickBuyTerminalToast(submitted.id, toastRef.current);
    return submitted;
  } catch (error) {
    // Who refuses on the device that signs knows it.
    if (isUserRejection(error)) throw error;
    AppLogger.error(error, 'A trade was not submitted');
    if (!isWatched() && toastRef.current) showQuickBuyFailure(trade, toastRef.current, { error });
    throw error;
  } finally {
    endQuickBuySubmission();
  }
}
