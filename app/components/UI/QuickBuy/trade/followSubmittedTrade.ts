import type { SubmittedTrade } from '@nembra/bridge-status-controller';
import { isUserRejection } from '@nembra/primitives';
import { toastRef } from '~/component-library/components/Toast';
import { AppLogger } from '~/util/logger';
import { submitTradeOnce } from '~/util/swaps';
import { untilUnlocked } from '~/util/untilUnlocked';
import { resolveQuickBuyTerminalToast, showQuickBuyFailure } from './resolveQuickBuyTerminalToast';
import {
  beginQuickBuySubmission,
  endQuickBuySubmission,
  type QuickBuyTradeRecord,
  trackQuickBuyTrade,
} from './tradeRegistry';

/**
 * Submits a trade and reports its result in a single toast, in place of the usual notifications. Resolves to undefined
 * if another trade is being submitted.
 */
export async function followSubmittedTrade(
  trade: QuickBuyTradeRecord,
  submit: () => Promise<SubmittedTrade>,
  /** Whether the sheet is still open and can show that nothing was sent. Otherwise a toast does. */
  isWatched: () => boolean,
): Promise<SubmittedTrade | undefined> {
  beginQuickBuySubmission();
  try {
    const submitted = await submitTradeOnce(submit);
    if (!submitted) return undefined;
    trackQuickBuyTrade(submitted.id, { ...trade, hash: submitted.hash });
    // The trade may have ended before it was tracked.
    if (toastRef.current) resolveQuickBuyTerminalToast(submitted.id, toastRef.current);
    return submitted;
  } catch (error) {
    // The user knows of a rejection on the hardware wallet.
    if (isUserRejection(error)) throw error;
    AppLogger.error(error, 'A trade was not submitted');
    if (!isWatched()) {
      void untilUnlocked().then(() => toastRef.current && showQuickBuyFailure(trade, toastRef.current, { error }));
    }
    throw error;
  } finally {
    endQuickBuySubmission();
  }
}
