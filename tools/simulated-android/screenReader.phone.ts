import { expect, inject, it } from 'vitest';
import { MIN_LOCK_TIMEOUT_IN_FRONT } from '~/constants/lockTimes';
import { AccountsMenuSelectorsIDs } from '~/screens/Menu/testIds';
import { readAndroidBundle } from './AndroidBundle';
import { START_POINTS } from './startPoints';

const bundle = readAndroidBundle(inject('androidFolder'));

it('a wallet whose buttons are pressed by a screen reader stays open, and locks when nobody uses it', async () => {
  const phone = await START_POINTS.home(bundle);
  const { EngineHolder } = phone.load<typeof import('~/core/Engine/holder')>('app/core/Engine/holder.ts');
  const nearlyTooLongMs = MIN_LOCK_TIMEOUT_IN_FRONT - 10_000;

  await phone.pass(nearlyTooLongMs);
  phone.views.press(AccountsMenuSelectorsIDs.OPEN_BUTTON);
  await phone.pass(nearlyTooLongMs);
  expect(EngineHolder.isUnlocked).toBe(true);

  await phone.pass(20_000);
  expect(EngineHolder.isUnlocked).toBe(false);
});

it('a question that opens above the screen is said aloud', async () => {
  const phone = await START_POINTS.home(bundle);
  const { showAlert } = phone.load<typeof import('~/util/alert')>('app/util/alert/index.ts');
  showAlert({ title: 'Remove this account?' });
  await phone.pass(1000);
  expect(phone.said).toContain('Remove this account?');
});
