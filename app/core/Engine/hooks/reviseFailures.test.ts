import type { KeyringControllerEvents } from '@nembra/keyring-controller';
import { TestRootMessenger } from '@nembra/test-kit';
import { afterEach, expect, it, vi } from 'vitest';
import { simulatedPhone } from '~/platform/simulated-phone';
import type { Engine } from '../Engine';
import { reviseFailures } from './reviseFailures';

afterEach(() => simulatedPhone.restoreDefaults());

it('looks again at failed payments and bridges when the wallet is unlocked, and when the app comes to the front', () => {
  const root = new TestRootMessenger<never, KeyringControllerEvents>();
  const clients = [{ reviseFailures: vi.fn() }, { reviseFailures: vi.fn() }] as const;
  let isUnlocked = false;
  reviseFailures({
    context: {
      BridgeStatusController: clients[0],
      KeyringController: { isUnlocked: () => isUnlocked },
      TransactionPayController: clients[1],
    },
    controllerMessenger: root,
    onDestroy: () => {},
  } as unknown as Engine);
  const expectLooks = (count: number) => {
    for (const client of clients) expect(client.reviseFailures).toHaveBeenCalledTimes(count);
  };
  simulatedPhone.set({ appPhase: 'background' });
  simulatedPhone.set({ appPhase: 'active' });
  expectLooks(0);
  isUnlocked = true;
  root.publishAs('KeyringController:unlock');
  expectLooks(1);
  simulatedPhone.set({ appPhase: 'inactive' });
  simulatedPhone.set({ appPhase: 'active' });
  expectLooks(1);
  simulatedPhone.set({ appPhase: 'background' });
  simulatedPhone.set({ appPhase: 'active' });
  expectLooks(2);
});
