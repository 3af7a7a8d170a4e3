import { ConnectionStatus } from '@nembra/hardware-wallet-sdk';
import { KeyringTypes } from '@nembra/keyring-controller';
import { isUserRejection } from '@nembra/primitives';
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { EngineHolder } from '~/core/Engine/holder';
import type { RunningEngine } from '~/core/Engine/types';
import { hardwareWalletSession as session } from './session';
import { signWithDevice } from './signWithDevice';

const ADDRESS = '0xf39Fd6e51aad88F6F4ce6aB8827279cffFb92266';

// This kind of keyring has no adapter, so the device is ready at once.
const keyring = { type: KeyringTypes.trezor, getAccounts: async () => [ADDRESS] };
const KeyringController = {
  state: { keyrings: [{ type: keyring.type, accounts: [ADDRESS], metadata: { id: '1', name: '' } }] },
  getKeyringForAccount: async () => keyring,
};

beforeEach(() => {
  EngineHolder.hold({ context: { KeyringController } } as unknown as RunningEngine);
  const unsubscribe = session.subscribe(() => {});
  onTestFinished(() => {
    session.end();
    unsubscribe();
    EngineHolder.hold(undefined);
  });
});

/** Requests a signature from a device that answers when the test says so. */
function ask() {
  const device = { answer: (_signature: string) => {}, refuse: (_error: Error) => {} };
  const sign = vi.fn(
    () =>
      new Promise<string>((resolve, reject) => {
        Object.assign(device, { answer: resolve, refuse: reject });
      }),
  );
  const interrupt = vi.fn();
  const request = { address: ADDRESS, keyringType: keyring.type, kind: 'transaction', interrupt } as const;
  const signature = signWithDevice(request, sign);
  signature.catch(() => undefined);
  return { signature, sign, interrupt, device };
}

const see = (status: ConnectionStatus) =>
  vi.waitFor(() => expect(session.getState().connectionState.status).toBe(status));
const rejection = (signature: Promise<unknown>) => signature.then(() => false, isUserRejection);

it('returns what the device signs, one request after the other', async () => {
  const [first, second] = [ask(), ask()];
  await see(ConnectionStatus.AwaitingConfirmation);
  expect(second.sign).not.toHaveBeenCalled();
  first.device.answer('one');
  expect(await first.signature).toBe('one');
  await vi.waitFor(() => expect(second.sign).toHaveBeenCalled());
  await see(ConnectionStatus.AwaitingConfirmation);
  second.device.answer('two');
  expect(await second.signature).toBe('two');
  await see(ConnectionStatus.Disconnected);
});

it('drops a signature that comes after the cancel, and the next request works', async () => {
  const { signature, device, interrupt } = ask();
  await see(ConnectionStatus.AwaitingConfirmation);
  session.cancel();
  device.answer('too late');
  expect(await rejection(signature)).toBe(true);
  expect(interrupt).toHaveBeenCalledOnce();
  expect(session.getState().connectionState.status).toBe(ConnectionStatus.Disconnected);

  const next = ask();
  await see(ConnectionStatus.AwaitingConfirmation);
  next.device.answer('next');
  expect(await next.signature).toBe('next');
});

it('ends the current request and all queued ones when the wallet locks', async () => {
  const [first, second] = [ask(), ask()];
  await see(ConnectionStatus.AwaitingConfirmation);
  session.end();
  expect(await Promise.all([first, second].map(({ signature }) => rejection(signature)))).toEqual([true, true]);
  expect(second.sign).not.toHaveBeenCalled();
});

it('reports why the device did not sign', async () => {
  const { signature, device } = ask();
  await see(ConnectionStatus.AwaitingConfirmation);
  device.refuse(Object.assign(new Error('Gone'), { name: 'DisconnectedDevice' }));
  expect(await rejection(signature)).toBe(true);
  await see(ConnectionStatus.ErrorState);
});
