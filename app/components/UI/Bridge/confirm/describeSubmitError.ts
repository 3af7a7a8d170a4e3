import { QuoteMismatchError } from '@nembra/bridge-controller';
import { UncertainTradeError } from '@nembra/bridge-status-controller';
import { strings } from '~/locales/i18n';
import { describeObstacle } from '~/util/describeObstacle';

/** Explains why the trade was not sent, or says that its state is not known. */
export function describeSubmitError(error: unknown): { title: string; description: string } {
  if (error instanceof UncertainTradeError) {
    return { title: strings('send.uncertain_title'), description: strings('send.uncertain_description') };
  }
  return { title: strings('bridge.submit_failed'), description: findReason(error) };
}

function findReason(error: unknown): string {
  if (error instanceof QuoteMismatchError) return strings('bridge.submit_error.mismatch');
  const message = error instanceof Error ? error.message : '';
  if (message === 'The trade would fail') return strings('bridge.submit_error.would_fail');
  return describeObstacle(error) ?? strings('bridge.submit_error.other');
}
