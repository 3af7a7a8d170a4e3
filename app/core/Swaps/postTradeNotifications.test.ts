/*
 * Walks through one long trade story in a single test, because the counters and remembered ids
 * live in the module and each step builds on the state that the previous one left.
 */
import { expect, it } from 'vitest';
import {
  hidePostTradeNotificationSurface as hide,
  isPostTradeNotificationTransaction as isWithheld,
  showPostTradeNotificationSurface as show,
  withPostTradeNotificationSuppression as submitQuietly,
} from './postTradeNotifications';

const approval = { id: 'approval', origin: 'nembra', type: 'swapApproval' } as never;
const ofDapp = { id: 'dapp', origin: 'https://dapp.test', type: 'swap' } as never;
const idOf = (id: string) => ({ id }) as never;

it('withholds the notifications of a trade only while a screen shows its progress', async () => {
  await submitQuietly(async () => {
    expect(isWithheld(approval)).toBe(false);
  });
  // Two shows and one hide leave one screen visible, so notifications are still withheld.
  show();
  show();
  hide();
  await submitQuietly(async () => {
    expect([isWithheld(approval), isWithheld(ofDapp)]).toEqual([true, false]);
    return { id: 'trade' };
  });
  // A refused submission must end its suppression too, or the approval would stay withheld.
  await expect(submitQuietly(() => Promise.reject(new Error('refused')))).rejects.toThrow('refused');
  expect([isWithheld(idOf('trade')), isWithheld(approval)]).toEqual([true, false]);

  // Only the latest trades are remembered.
  for (let count = 0; count < 50; count++) await submitQuietly(async () => ({ id: `later-${count}` }));
  // 'trade' and 50 later ids make 51, one more than is kept, so the oldest is dropped.
  expect([isWithheld(idOf('trade')), isWithheld(idOf('later-0'))]).toEqual([false, true]);
  hide();
  hide();
  expect(isWithheld(idOf('later-0'))).toBe(false);
  show();
  // Hiding the screens does not forget the ids.
  expect(isWithheld(idOf('later-0'))).toBe(true);
  hide();
});
