import { type LapseReason, NoLongerDueError } from '@nembra/transaction-controller';
import { expect, it } from 'vitest';
import { wasPaidElsewhere } from './getPayFailure';

it('blames another device only for a payment that it has made or may have made', () => {
  const reasons: LapseReason[] = ['paid', 'doubtful', 'ended', 'changed', 'would_fail'];
  expect(reasons.filter((reason) => wasPaidElsewhere(new NoLongerDueError(reason)))).toEqual(['paid', 'doubtful']);
});
