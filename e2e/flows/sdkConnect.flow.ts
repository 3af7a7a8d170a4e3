/*
 * Connects programs that reach the wallet by a link: a command line that logs in with a code, and
 * apps on two kinds of channel. Links are opened or pasted, agreed to on the link sheet, and then
 * handled in a frame or on the wallet's own screens. The outcome is checked on the other side, by
 * what the program, the dashboard or the app receives.
 */
import { controlWorld, testWallets } from 'local-world';
import { playCli, simulatedDapps } from 'local-world/dapps';
import { expect, it } from 'vitest';
import { SDKConnectV2OtpModalSelectors as OtpIDs } from '~/components/UI/SDK/testIds';
import { ConnectAccountBottomSheetSelectorsIDs as ConnectIDs } from '~/screens/Permissions/testIds';
import { confirmScreen } from '../drivers/confirm';
import { homeScreen } from '../drivers/home';
import { linkSheet } from '../drivers/links';
import { loginScreen } from '../drivers/login';
import { scannerScreen } from '../drivers/scanner';
import { setStage } from '../support/openApp';
import { openLink } from '../support/phone';

const wallet = testWallets.funded;

it('logs the command line in by a code, and approves on the dashboard what it wants to do', async () => {
  const { world, openPhone } = await setStage();
  const page = await openPhone({ wallet });
  page.setDefaultTimeout(60_000);
  // Keeps the digits alone, so spaces or dashes that make the code easier to read do not end up in
  // the answer.
  const readCode = async () => (await page.getByTestId(OtpIDs.OTP_CODE).innerText()).replace(/\D/g, '');
  // The function is handed over, not a code, because the code is not on the screen until the link
  // has been followed.
  const cli = await playCli({ worldUrl: world.url, ask: readCode });
  await openLink(page, cli.link);
  await linkSheet(page).follow();
  // Looks for the frame anew at each press, so one helper serves both the login and the approval.
  const press = (name: string) => page.frameLocator('iframe:visible').getByRole('button', { name }).click();
  await press('Log in');
  expect(await cli.loggedIn).toContain('Logged in');
  await cli.stop();

  // The login frame has to be gone, or the next press could look for its button in the wrong
  // frame.
  await page.locator('iframe:visible').waitFor({ state: 'detached' });
  const query = 'projectId=harbor&approvalId=a7&operationType=Deploy&rudedSignature=signed';
  await openLink(page, `vornel://agentic-cli?${query}`);
  await linkSheet(page).follow();
  await press('Approve');
  await page.locator('iframe:visible').waitFor({ state: 'detached' });
  const approvals = await controlWorld(world.url).run('dashboard', 'readApprovals', {});
  // The list must hold this one approval, so approving twice would fail as well. Id and signature
  // have to arrive as the link gave them.
  expect(approvals).toEqual([{ approvalId: 'a7', signature: 'signed' }]);
});

it.each(['connect', 'sdk'])(
  'connects an app over "%s" by its pasted link, and shows after a restart what it has asked meanwhile',
  async (channel) => {
    const { world, openPhone } = await setStage();
    const page = await openPhone({ wallet });
    const play = await simulatedDapps[channel]?.();
    const dapp = await play?.({ worldUrl: world.url });
    if (!dapp) throw new Error('There is no such channel');
    await homeScreen(page).openScanner();
    await scannerScreen(page).paste(dapp.link);
    await linkSheet(page).follow();
    await page.getByTestId(ConnectIDs.CONNECT_BUTTON).click();
    const { accounts, request } = await dapp.connected;
    // Kept so that the app can be opened again at the place where it was left.
    const url = page.url();
    // Leaving for an empty page ends the app but keeps the phone's storage, so the connection can
    // be taken up again.
    await page.goto('about:blank');
    // Sent while no app is there to receive it, and not awaited, because the answer depends on the
    // confirmation after the restart.
    const signature = request({ method: 'personal_sign', params: ['0x41686f79', accounts[0]] });
    await page.goto(url);
    await loginScreen(page).unlock(wallet.password);
    const confirm = confirmScreen(page);
    // The request has to show up by itself after the unlock; the app asks nothing of the user to
    // fetch it.
    await confirm.waitFor();
    await confirm.confirm();
    // The promise made before the restart is answered now, so the signature has found its way back
    // to the same request.
    expect(await signature).toMatch(/^0x/);
    await dapp.stop();
  },
);
