/*
 * Turns a payment method's pair of delays into one line of text, or undefined when the method or
 * either bound is missing.
 */
import type { RampsPaymentMethod } from '@nembra/ramps-controller';
import { renderDelayToken, timeToDescription } from '~/util/ramps';

export function describeDelay(method: Pick<RampsPaymentMethod, 'delay'> | undefined): string | undefined {
  const [fastest, slowest] = method?.delay ?? [];
  if (fastest === undefined || slowest === undefined) return undefined;
  return timeToDescription([fastest, slowest]).map(renderDelayToken).join(' ');
}
