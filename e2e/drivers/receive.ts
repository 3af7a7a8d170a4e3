import type { Page } from 'playwright-core';
import { strings } from '~/locales/i18n';
import { ShareAddressQRIds } from '~/screens/Accounts/testIds';
import { ProtectWalletModalSelectorsIDs } from '~/screens/Onboarding/testIds';
import { readCode } from '../support/readCode';

export function receiveScreen(page: Page) {
  const code = page.getByRole('img', { name: /0x[\da-f]{40}/i });
  return {
    /** Goes from a code to the list of the account's addresses. */
    openNetworks: () => page.getByTestId(ShareAddressQRIds.OTHER_NETWORK_BUTTON).click(),
    /** Closes the sheet that asks for a backup first. */
    async putOffBackup(): Promise<void> {
      await page.getByTestId(ProtectWalletModalSelectorsIDs.REMIND_ME_LATER_BUTTON).click();
      await page.getByTestId(ProtectWalletModalSelectorsIDs.CONTAINER).waitFor({ state: 'detached' });
    },
    /** Goes from the list of the account's addresses to the code of one network. */
    async chooseNetwork(network: string): Promise<void> {
      const name = strings('multichain_accounts.address_list.show_qr_code', { network });
      await page.getByRole('button', { name, exact: true }).click();
      await page
        .getByText(strings('multichain_accounts.share_address.receive_on', { network }), { exact: true })
        .waitFor();
    },
    /** Reads the QR code as another phone's camera would. */
    readCode: () => readCode(page, code),
    async copy(): Promise<void> {
      await page.getByTestId(ShareAddressQRIds.SHARE_ADDRESS_QR_COPY_BUTTON).click();
      await page.getByText(strings('notifications.address_copied_to_clipboard')).waitFor();
    },
    back: () => page.getByTestId(ShareAddressQRIds.GO_BACK).click(),
  };
}
