import { expect, it, vi } from 'vitest';
import type { AppStore } from '~/store/types';
import { runHook } from '~/test/runHook';
import { useClearPaidOut } from './useClearPaidOut';
import type { VornWorkflowsInUse } from './useVornWorkflows';

it('clears a paid-out redemption only while the user sees its screen', async () => {
  const store = { getState: () => ({}), subscribe: () => () => {} } as unknown as AppStore;
  const redemption = { id: 'r', status: 'U_CONFIRMED', payoutTxHash: `0x${'1'.repeat(64)}`, netUsdt: '5' };
  const open = (isFocused: boolean) => {
    const clearSettlement = vi.fn(async () => true);
    const onCleared = vi.fn();
    const workflows = { redemption, workflowContextKey: 'w', clearSettlement } as unknown as VornWorkflowsInUse;
    const props = { workflows, isEnabled: true, text: '', onCleared };
    return { clearSettlement, onCleared, page: runHook(() => useClearPaidOut(props), store, { isFocused }) };
  };
  const [behind, inFront] = [open(false), open(true)];
  await vi.waitFor(() => expect(inFront.onCleared).toHaveBeenCalledWith('5'));
  expect(behind.clearSettlement).not.toHaveBeenCalled();
  for (const { page } of [behind, inFront]) page.stop();
});
