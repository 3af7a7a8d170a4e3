/*
 * Tests the approval controller from both sides: a requester adds a request and holds its promise,
 * and the test answers in place of the user. The first test goes through the messenger, the others
 * call the controller directly. Each test builds its own controller, so no requests carry over.
 */
import { TestRootMessenger } from '@nembra/test-kit';
import { expect, it, vi } from 'vitest';
import {
  type AcceptResult,
  type AddResult,
  ApprovalController,
  type ApprovalControllerActions,
  type ApprovalControllerEvents,
} from './index';

const request = { id: '1', origin: 'https://dapp.test', type: 'personal_sign', requestData: { from: '0x1' } };

function setUp() {
  const root = new TestRootMessenger<ApprovalControllerActions, ApprovalControllerEvents>();
  const controller = new ApprovalController({
    messenger: root.createChild('ApprovalController'),
    typesExcludedFromRateLimiting: ['transaction'],
  });
  // Object keys that look like integers are listed in ascending order, so for ids such as '1' and
  // '3' this doesn't show the order of adding.
  return { root, controller, pending: () => Object.keys(controller.state.pendingApprovals) };
}

it('returns the user’s answer to the requester, once', async () => {
  const { root, pending } = setUp();
  const accepted = root.call('ApprovalController:addRequest', request, true);
  // The type differs because a second `personal_sign` from the same origin would be refused while
  // the first is open.
  const rejected = root.call('ApprovalController:addRequest', { ...request, id: '2', type: 'other' }, true);
  expect(pending()).toEqual(['1', '2']);
  await root.call('ApprovalController:acceptRequest', '1', 'yes');
  root.call('ApprovalController:rejectRequest', '2', new Error('no'));
  expect(await accepted).toBe('yes');
  await expect(rejected).rejects.toThrow('no');
  expect(pending()).toEqual([]);
  await expect(root.call('ApprovalController:acceptRequest', '1')).rejects.toThrow('not found');
  // `rejectRequest` throws synchronously and so needs a wrapping function, whereas `acceptRequest`
  // returns a rejected promise.
  expect(() => root.call('ApprovalController:rejectRequest', '2', new Error())).toThrow('not found');
});

it.each([
  { report: ({ success }: NonNullable<AddResult['resultCallbacks']>) => success('0xhash'), outcome: '0xhash' },
  {
    report: ({ error }: NonNullable<AddResult['resultCallbacks']>) => error(new Error('unplugged')),
    outcome: 'unplugged',
  },
])('keeps a request open until the requester reports $outcome', async ({ report, outcome }) => {
  const { controller, pending } = setUp();
  const answer = controller.add({ ...request, expectsResult: true }) as Promise<AddResult>;
  const settled = vi.fn();
  // Not awaited here: it settles only after `report` is called further down, so awaiting it now
  // would hang the test.
  const acceptance = controller
    .acceptRequest('1', 'yes', { waitForResult: true, deleteAfterResult: true })
    .then(
      ({ value }: AcceptResult) => value,
      (error: Error) => error.message,
    )
    .finally(settled);
  const { value, resultCallbacks } = await answer;
  expect(value).toBe('yes');
  expect(pending()).toEqual(['1']);
  expect(settled).not.toHaveBeenCalled();
  // The request is still in the state, but its requester was taken by the first acceptance, so it
  // can't be answered twice.
  await expect(controller.acceptRequest('1', 'yes')).rejects.toThrow('not found');
  report(resultCallbacks!);
  expect(await acceptance).toBe(outcome);
  expect(pending()).toEqual([]);
});

it('limits a page to one waiting request of a kind, unless the kind is excluded', async () => {
  const { controller, pending } = setUp();
  controller.add(request).catch(() => undefined);
  await expect(controller.add({ ...request, id: '2' })).rejects.toMatchObject({ code: -32002 });
  // The id '1' is taken, and ids must be unique even for types without a limit.
  await expect(controller.add({ ...request, type: 'transaction' })).rejects.toThrow('already exists');
  for (const id of ['3', '4']) controller.add({ ...request, id, type: 'transaction' }).catch(() => undefined);
  controller.add({ ...request, id: '5', origin: 'https://other.test' }).catch(() => undefined);
  expect(pending()).toEqual(['1', '3', '4', '5']);
});

it('rejects all open requests, and ends the flows', async () => {
  const { controller, pending } = setUp();
  // Two different types, so that the limit doesn't refuse the second request.
  const answers = ['transaction', 'personal_sign'].map((type) => controller.add({ ...request, id: type, type }));
  controller.startFlow({ loadingText: 'Nearly there' });
  controller.clearRequests(new Error('locked'));
  for (const answer of answers) await expect(answer).rejects.toThrow('locked');
  expect(pending()).toEqual([]);
  expect(controller.state.approvalFlows).toEqual([]);
});

it('shows a result instead of its flow, until the user closes it', async () => {
  const { controller } = setUp();
  const { id } = controller.startFlow({ loadingText: 'Nearly there' });
  controller.setFlowLoadingText({ id, loadingText: 'Done' });
  expect(controller.state.approvalFlows).toEqual([{ id, loadingText: 'Done' }]);
  // Not awaited, as it resolves only when the result is closed. The flow is ended and the request
  // added before the first wait, so the next lines already see both.
  const seen = controller.showSuccess({ flowToEnd: id, message: 'Sent' });
  const [shown] = Object.values(controller.state.pendingApprovals);
  expect(shown).toMatchObject({ type: 'result_success', requestData: { message: 'Sent' } });
  expect(controller.state.approvalFlows).toEqual([]);
  // A rejection counts as closing too, so `seen` resolves instead of failing.
  controller.rejectRequest(shown!.id, new Error('swiped away'));
  await seen;
});
