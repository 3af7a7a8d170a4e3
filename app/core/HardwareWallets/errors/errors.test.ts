import { ErrorCode, HardwareWalletError, HardwareWalletType } from '@nembra/hardware-wallet-sdk';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { extractStatusCode, isDeviceLockedError, isTransientBleError, withLedgerTimeout } from './ledger';
import { parseErrorByType } from './parseErrorByType';

const named = (name: string, fields: object = {}) => Object.assign(new Error('It failed'), { name, ...fields });

it.each<[string, unknown, ErrorCode]>([
  ['a refusal on the device', named('TransportStatusError', { statusCode: 0x6985 }), ErrorCode.UserRejected],
  ['a locked device', named('TransportStatusError', { statusCode: 0x5515 }), ErrorCode.AuthenticationDeviceLocked],
  [
    'contract data that the app does not take',
    named('TransportStatusError', { statusCode: 0x6a80, message: 'Please enable Contract data' }),
    ErrorCode.DeviceStateBlindSignNotSupported,
  ],
  ['other odd data', named('TransportStatusError', { statusCode: 0x6a80 }), ErrorCode.DeviceInvalidRequest],
  ['a status nobody knows', named('TransportStatusError', { statusCode: 0x1234 }), ErrorCode.Unknown],
  ["a kit's error by its tag", { _tag: 'DeviceSessionNotFound' }, ErrorCode.DeviceDisconnected],
  ["a kit's failed exchange", { _tag: 'EthAppCommandError', errorCode: '6985' }, ErrorCode.UserRejected],
  ['a tagged error object', Object.assign(new Error(), { _tag: 'RefusedByUserDAError' }), ErrorCode.UserRejected],
  ['a device that left', named('DisconnectedDeviceDuringOperation'), ErrorCode.DeviceDisconnected],
  ['a known text', 'LedgerIsLocked', ErrorCode.AuthenticationDeviceLocked],
  ['an unknown text', 'boom', ErrorCode.Unknown],
  [
    'an unknown code with a telling message',
    { code: ErrorCode.Unknown, message: 'BLEerror 7' },
    ErrorCode.BluetoothConnectionFailed,
  ],
  ['an error of JSON-RPC', { code: 4001, message: 'User rejected the request' }, ErrorCode.UserRejected],
  ['nothing', undefined, ErrorCode.Unknown],
  ['a name that every object has', 'constructor', ErrorCode.Unknown],
])('explains %s', (_case, thrown, code) => {
  const error = parseErrorByType(thrown, HardwareWalletType.Ledger);
  expect(error).toBeInstanceOf(HardwareWalletError);
  expect(error.code).toBe(code);
  expect(error.userMessage).not.toMatch(/^$|\{\{/);
  expect(parseErrorByType(error)).toBe(error);
});

it('finds a status word in a text only where it has four digits', () => {
  expect(extractStatusCode(new Error('Device answered 0x6985'))).toBe(0x6985);
  expect(extractStatusCode(new Error('Device answered 0x69851'))).toBeUndefined();
});

it('recognises locked devices and temporary Bluetooth failures', () => {
  expect(isDeviceLockedError(named('TransportStatusError', { statusCode: 27404, message: 'x' }))).toBe(true);
  expect(isDeviceLockedError(new Error('locked device'))).toBe(false);
  expect(isTransientBleError({ _tag: 'ConnectionOpeningError' })).toBe(true);
  expect(isTransientBleError(new Error('GATT 133'))).toBe(true);
  expect(isTransientBleError(new Error('Refused'))).toBe(false);
});

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('gives up on a silent device, and cleans up first', async () => {
  const cleanup = vi.fn(() => Promise.reject(new Error('The close failed too')));
  const outcome = withLedgerTimeout(new Promise(() => {}), 1000, 'Too slow', cleanup).catch(
    (error: Error) => error.name,
  );
  await vi.advanceTimersByTimeAsync(1000);
  expect(await outcome).toBe('LedgerTimeoutError');
  expect(cleanup).toHaveBeenCalledOnce();
});
