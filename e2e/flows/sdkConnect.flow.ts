import { createConnectLink, DappClient, testWallets } from 'local-world';
import { playedChannels } from 'local-world/dapps';
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { SDKConnectV2OtpModalSelectors as OtpIDs } from '~/components/UI/SDK/testIds';
import { ConnectAccountBottomSheetSelectorsIDs as ConnectIDs } from '~/screens/Permissions/testIds';
import { confirmScreen } from '../drivers/confirm';
import { homeScreen } from '../drivers/home';
import { linkSheet } from '../drivers/links';
import { loginScreen } from '../drivers/login';
import { scannerScreen } from '../drivers/scanner';
import { type Stage, setStage } from '../support/openApp';
import { openLink } from '../support/phone';

const wallet = testWallets.funded;

it('logs the command line in by a code and the dashboard', async () => {
  const { world, openPhone } = await setStage();
  const page = await openPhone({ wallet });
  const cli = await DappClient.create({ relayUrl: relayOf(world), mode: 'untrusted' });
  const token = new Promise<unknown>((resolve) => cli.onMessage(resolve));
  const dapp = { name: 'Command line', url: '' };
  await follow(page, createConnectLink(cli.request, { dapp, connectionType: { name: 'agentic-cli' } }));
  const code = await page.getByTestId(OtpIDs.OTP_CODE).innerText();
  expect(await cli.accept(code.replace(/\D/g, ''))).toBe(true);
  const approve = page.frameLocator('iframe').getByRole('button', { name: 'Log in' });
  await approve.waitFor();
  await approve.click();
  expect(await token).toMatchObject({ type: 'auth-token', token: expect.stringMatching(/^eyJ/) });
  await cli.ended;
  await approve.waitFor({ state: 'detached' });
});

it.each(['connect', 'sdk'])(
  'connects an app over "%s" by its pasted link, and shows after a restart what it has asked meanwhile',
  async (channel) => {
    const { world, openPhone } = await setStage();
    const page = await openPhone({ wallet });
    const play = await playedChannels[channel]?.();
    const dapp = await play?.({ worldUrl: world.url });
    if (!dapp) throw new Error('There is no such channel');
    await homeScreen(page).openScanner();
    await scannerScreen(page).paste(dapp.link);
    await linkSheet(page).follow();
    await page.getByTestId(ConnectIDs.CONNECT_BUTTON).click();
    const { accounts, request } = await dapp.connected;
    const url = page.url();
    await page.goto('about:blank');
    const signature = request({ method: 'personal_sign', params: ['0x41686f79', accounts[0]] });
    await page.goto(url);
    await loginScreen(page).unlock(wallet.password);
    const confirm = confirmScreen(page);
    await confirm.waitFor();
    await confirm.confirm();
    expect(await signature).toMatch(/^0x/);
    await dapp.stop();
  },
);

const relayOf = (world: Stage['world']) => `${world.url.replace('http', 'ws')}/connect-relay/connection/websocket`;

async function follow(page: Page, link: string): Promise<void> {
  await openLink(page, link);
  await linkSheet(page).follow();
}
