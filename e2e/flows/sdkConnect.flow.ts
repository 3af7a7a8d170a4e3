import { createConnectLink, DappClient, RemoteProvider, testWallets } from 'local-world';
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { SDKConnectV2OtpModalSelectors as OtpIDs } from '~/components/UI/SDK/testIds';
import { ConnectAccountBottomSheetSelectorsIDs as ConnectIDs } from '~/screens/Permissions/testIds';
import { confirmScreen } from '../drivers/confirm';
import { linkSheet } from '../drivers/links';
import { loginScreen } from '../drivers/login';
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

it('connects an app by a link, and shows after a restart what it has asked meanwhile', async () => {
  const { world, openPhone } = await setStage();
  const page = await openPhone({ wallet });
  const client = await DappClient.create({ relayUrl: relayOf(world) });
  const provider = new RemoteProvider(client);
  await follow(page, createConnectLink(client.request, { dapp: { name: 'Harbor', url: 'https://harbor.example' } }));
  await client.accept();
  const accounts = provider.request<string[]>({ method: 'eth_requestAccounts' });
  await page.getByTestId(ConnectIDs.CONNECT_BUTTON).click();
  const [from = ''] = await accounts;
  // Whoever kills the app loses nothing that it is asked.
  const url = page.url();
  await page.goto('about:blank');
  const signature = provider.request({ method: 'personal_sign', params: ['0x41686f79', from] });
  await page.goto(url);
  await loginScreen(page).unlock(wallet.password);
  const confirm = confirmScreen(page);
  await confirm.waitFor();
  await confirm.confirm();
  expect(await signature).toMatch(/^0x/);
});

const relayOf = (world: Stage['world']) => `${world.url.replace('http', 'ws')}/connect-relay/connection/websocket`;

async function follow(page: Page, link: string): Promise<void> {
  await openLink(page, link);
  await linkSheet(page).follow();
}
