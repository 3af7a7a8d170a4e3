import { Text } from '@nembra/design-system';
import { createKeyringStateError, ErrorCode, HardwareWalletType } from '@nembra/hardware-wallet-sdk';
import { expect, it, vi } from 'vitest';
import { createHardwareWalletError, useHardwareWallet } from '~/core/HardwareWallets';
import { renderScreen } from '~/test/renderScreen';
import { HardwareWalletSheetTestIds as Ids } from '../testIds';

function Owner() {
  wallet = useHardwareWallet();
  return <Text>You send</Text>;
}
let wallet: ReturnType<typeof useHardwareWallet>;

it('says what it needs from the device, and cancels the request once', async () => {
  const screen = await renderScreen(Owner);
  const onReject = vi.fn();
  void wallet.ensureDeviceReady('x', { walletType: HardwareWalletType.Trezor });
  await vi.waitFor(() => expect(wallet.readyDeviceId).toBe('x'));
  wallet.showAwaitingConfirmation('transaction', onReject);
  await expect.element(screen.getByText('Confirm on your device')).toBeVisible();
  await screen.getByTestId(Ids.CANCEL_BUTTON).click();
  await expect.element(screen.getByTestId(Ids.SHEET)).not.toBeInTheDocument();
  expect(onReject).toHaveBeenCalledOnce();
});

it('does not cancel a request that starts while the previous sheet closes', async () => {
  const screen = await renderScreen(Owner);
  void wallet.ensureDeviceReady('x', { walletType: HardwareWalletType.Trezor });
  await vi.waitFor(() => expect(wallet.readyDeviceId).toBe('x'));
  const onReject = vi.fn();
  for (let pauseMs = 0; pauseMs <= 480; pauseMs += 40) {
    wallet.showAwaitingConfirmation('transaction', onReject);
    await expect.element(screen.getByTestId(Ids.CANCEL_BUTTON)).toBeVisible();
    wallet.hideAwaitingConfirmation();
    await new Promise((resolve) => setTimeout(resolve, pauseMs));
  }
  wallet.showAwaitingConfirmation('transaction', onReject);
  await new Promise((resolve) => setTimeout(resolve, 1000));
  await expect.element(screen.getByText('Confirm on your device')).toBeVisible();
  expect(onReject).not.toHaveBeenCalled();
});

it('has a translated message and a button for every error of a keyring', async () => {
  const screen = await renderScreen(Owner);
  void wallet.ensureDeviceReady('x', { walletType: HardwareWalletType.Trezor });
  await vi.waitFor(() => expect(wallet.readyDeviceId).toBe('x'));
  for (const code of Object.values(ErrorCode)) {
    const { userMessage } = createHardwareWalletError(code, HardwareWalletType.Trezor);
    wallet.showHardwareWalletError(createKeyringStateError(code));
    await expect.element(screen.getByText(userMessage)).toBeInTheDocument();
    expect(screen.getByTestId(Ids.SHEET).getByRole('button').elements().length).toBeGreaterThan(0);
  }
});
