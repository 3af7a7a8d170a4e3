/*
 * Creates a wallet through a provider's login page that opens as a second page, first cancelled
 * and then completed. The cancelled try must leave the landing screen usable, because the second
 * starts from it.
 */
import { expect, it } from 'vitest';
import { OnboardingSheetSelectorIDs as Sheet } from '~/screens/Onboarding/testIds';
import { choosePasswordScreen } from '../drivers/choosePassword';
import { inviterScreen } from '../drivers/inviter';
import { landingScreen } from '../drivers/landing';
import { setStage } from '../support/openApp';
import { arriveHome } from '../support/setUpWallet';

const PASSWORD = 'otter plinth marzipan';

it("makes a wallet with a login on the provider's own page, which a cancelled one does not", async () => {
  const { openPhone, world } = await setStage();
  // The first request to a stand-in loads it, which can take longer than the wallet waits for a node.
  await fetch(`${world.url}/key-network/nodes/1/key`);
  const page = await openPhone();
  const answerProvider = async (button: string) => {
    // Starts listening before the click, since a page that opens at once would otherwise be
    // missed. The same goes for the close event below.
    const opened = page.context().waitForEvent('page');
    await landingScreen(page).create(Sheet.GOOGLE_LOGIN_BUTTON);
    const provider = await opened;
    const closed = provider.waitForEvent('close');
    await provider.getByRole('button', { name: button }).click();
    await closed;
  };
  await answerProvider('Cancel');
  await page.getByText("You haven't logged in").waitFor();
  await page.getByRole('button', { name: 'OK' }).click();

  await answerProvider('Continue');
  await choosePasswordScreen(page).fill(PASSWORD);
  await choosePasswordScreen(page).submit();
  await inviterScreen(page).skip();
  await arriveHome(page);
  // Count does not wait, so this comes after the home screen has been reached.
  expect(await page.getByTestId('backup-alert').count()).toBe(0);
});
