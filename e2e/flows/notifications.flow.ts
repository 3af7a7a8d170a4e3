/*
 * Switches notifications on, waits until the push service knows the wallet, and then has a friend
 * pay it on the chain. The push that follows is pressed, which opens the details, and the way back
 * ends in the list. The payment must not be sent before the registration is seen, or no push would
 * come.
 */
import { connectToChain, controlWorld, testWallets } from 'local-world';
import { parseEther } from 'viem';
import { mnemonicToAccount } from 'viem/accounts';
import { expect, it } from 'vitest';
import {
  NotificationDetailsViewSelectorsIDs as Details,
  NotificationsViewSelectorsIDs as List,
} from '~/components/UI/Notifications/testIds';
import { menuScreen } from '../drivers/menu';
import { setStage } from '../support/openApp';

it('notifies of a payment that has arrived, and a press on the push leads to it and back', async () => {
  const { world, openPhone } = await setStage();
  const wallet = testWallets.funded;
  const page = await openPhone({ wallet });
  page.setDefaultTimeout(30_000);
  const menu = menuScreen(page);
  await menu.open();
  await menu.choose('NOTIFICATIONS_BUTTON');
  await page.getByTestId(List.ENABLE_NOTIFICATIONS_BUTTON).click();
  await page.getByTestId(List.DISABLED_NOTIFICATIONS_CONTAINER).waitFor({ state: 'detached' });

  // The phone registers a moment later, and gets no pushes for earlier payments.
  const readLinks = async () =>
    (await controlWorld(world.url).run('push', 'readRegistrations', {})).flatMap(({ addresses }) => addresses);
  // The service keeps addresses in lower case, so the wallet's own has to be lowered to be found.
  await expect.poll(readLinks).toContain(wallet.addresses[0].toLowerCase());
  // viem derives the first account of the phrase, which signs and pays without a phone of its own.
  const friend = mnemonicToAccount(testWallets.manyAccounts.recoveryPhrase);
  const chain = connectToChain({ worldUrl: world.url, chainId: 1 });
  await chain.sendTransaction({ account: friend, to: wallet.addresses[0], value: parseEther('1.5') });
  // The amount picks out the push for this payment, should others be on the screen.
  const push = page.getByTestId('phone-push').filter({ hasText: '1.5' });
  await push.waitFor();
  await push.click();
  await page.getByTestId(Details.TITLE).filter({ hasText: 'Received' }).waitFor();
  await page.getByText('+1.5').waitFor();
  // The app was entered through the push, so this also shows that the details have a list to go
  // back to.
  await page.getByTestId(Details.BACK_BUTTON).click();
  await page.getByText('Received 1.5 ETH').waitFor();
});
