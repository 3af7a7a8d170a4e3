/*
 * Checks the template lookup without a screen: which types it knows, which returned keys it lets
 * through, and what the status template hands to its view. `request` builds a minimal approval
 * that each test varies.
 */
import { type ApprovalRequest, ApprovalType } from '@nembra/primitives';
import { expect, it } from 'vitest';
import { getTemplateValues, TEMPLATED_CONFIRMATION_APPROVAL_TYPES, type Template } from './templates';

const request = (type: string, more: Partial<ApprovalRequest> = {}): ApprovalRequest => ({
  id: '1',
  origin: 'nembra',
  type,
  requestData: null,
  ...more,
});
const actions = { onConfirm: () => undefined };

it('knows the three types in their order, and refuses every other', () => {
  expect(TEMPLATED_CONFIRMATION_APPROVAL_TYPES).toEqual(['result_success', 'result_error', 'smart_transaction_status']);
  // `constructor` is a name that every object inherits, so a plain property lookup would find
  // something for it.
  for (const type of ['eth_decrypt', 'constructor']) {
    const message = `APPROVAL_TYPE: '${type}' is not specified in approval templates`;
    expect(() => getTemplateValues(request(type), undefined, actions)).toThrow(message);
  }
});

it('passes on allowed values, and names the ones that are not allowed', () => {
  // The cast lets a template return keys that its type forbids. The table is passed as the fifth
  // argument, in place of the built-in one.
  const withValues = (values: object) => ({ own: { getValues: () => values } as Template });
  const allowed = { content: [], hideSubmitButton: true };
  expect(getTemplateValues(request('own'), undefined, actions, undefined, withValues(allowed))).toEqual(allowed);
  // An array inside a template string is joined with commas, hence `colour,size` without a space.
  expect(() =>
    getTemplateValues(request('own'), undefined, actions, undefined, withValues({ ...allowed, colour: 1, size: 2 })),
  ).toThrow(/not passed to the confirmation page: colour,size$/);
});

it('gives the status view all that it needs to close itself', () => {
  const status = request(ApprovalType.SmartTransactionStatus, { requestState: { isDapp: true } });
  const { content, hideCancelButton, hideSubmitButton } = getTemplateValues(status, undefined, actions);
  // With both buttons hidden, the `onConfirm` in the props below is the view's way to accept the
  // request.
  expect([hideCancelButton, hideSubmitButton]).toEqual([true, true]);
  expect(content).toEqual([
    {
      key: 'smart-transaction-status',
      element: 'SmartTransactionStatus',
      props: { requestState: { isDapp: true }, origin: 'nembra', onConfirm: actions.onConfirm },
    },
  ]);
});
