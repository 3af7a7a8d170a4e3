import type { CardTransaction } from '@nembra/card-controller';
import { strings } from '~/locales/i18n';

const ATTEMPT =
  /you attempted this\s{1,9}([a-z\d-]{1,40})\s{1,9}transaction with a balance of\s{1,9}[\d.,]{1,40}\s{1,9}([a-z\d]{1,40})/i;

/** The network and token that lacked the money, read from the issuer's message. */
export function parseDeclineAttempt(message: string): { network: string; symbol: string } | undefined {
  const [, network, symbol] = ATTEMPT.exec(message) ?? [];
  return network && symbol ? { network: network.toUpperCase(), symbol: symbol.toUpperCase() } : undefined;
}

/** Why a purchase was declined. Undefined if the issuer gives no reason, or only a code for its support. */
export function getCardDeclineReasonLabel({ declineReason }: CardTransaction): string | undefined {
  if (!declineReason || !('message' in declineReason) || !declineReason.message) return undefined;
  const { message } = declineReason;
  return parseDeclineAttempt(message) ? strings('card.transactions.decline_reasons.insufficient_funds') : message;
}
