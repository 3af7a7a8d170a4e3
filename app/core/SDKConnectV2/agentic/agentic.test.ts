/*
 * Plays the login of a command line from its link to its token, with a DappClient as the other
 * device and one wallet shared by all tests. A test calls `start`, reads the code from the
 * recorded screen, lets the client accept it, and then answers for the dashboard's page through
 * `resolve`. The recorded screens, the alerts and the navigation are renewed before each test, so
 * their order matters only within a test.
 */
import { controlWorld, createConnectLink, DappClient, testWallets } from 'local-world';
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { startDapps } from '~/test/startDapps';
import { alerts } from '~/util/alert';

/**
 * Recursive, because a navigation to a nested screen wraps the target once for each navigator.
 */
type Target = { screen?: string; params?: Target };

const dapp = { name: 'Command line', url: 'https://cli.example' };

let wallet: Awaited<ReturnType<typeof startDapps>>;
let sdk: typeof import('../index');
let relayUrl: string;
/** The screens that were opened, with their parameters. */
let opened: { name: string; params: Record<string, string> }[];

beforeAll(async () => {
  wallet = await startDapps();
  // Imported only once `startDapps` has resolved; the declaration of `sdk` above uses the module
  // just as a type and doesn't load it.
  sdk = await import('../index');
  relayUrl = `${wallet.world.url.replace('http', 'ws')}/connect-relay/connection/websocket`;
});
// `wallet` is still undefined here if `startDapps` has failed.
afterAll(() => wallet?.stop());
beforeEach(() => {
  opened = [];
  alerts.clear();
  NavigationHolder.navigation = {
    navigate(name: string, params: Target = {}) {
      let target = { name, params };
      // Unwraps down to the innermost screen: `navigate('A', { screen: 'B', params: { x: '1' } })`
      // is recorded as `B` with `{ x: '1' }`.
      while (target.params.screen) target = { name: target.params.screen, params: target.params.params ?? {} };
      opened.push(target as (typeof opened)[number]);
    },
    getCurrentRoute: () => undefined,
    getRootState: () => undefined,
  } as never;
});

/**
 * `expect.fail` throws, which makes `waitFor` try again until the screen is there. The first match
 * wins, so a second run within one test must empty `opened` beforehand.
 */
const screen = (name: string) => vi.waitFor(() => opened.find((route) => route.name === name) ?? expect.fail(name));

async function start({
  connectionType = {},
  mode = 'untrusted',
}: {
  connectionType?: object;
  mode?: 'trusted' | 'untrusted';
} = {}) {
  const client = await DappClient.create({ relayUrl, mode });
  const heard: unknown[] = [];
  client.onMessage((message) => heard.push(message));
  const link = createConnectLink(client.request, { dapp, connectionType: { name: 'agentic-cli', ...connectionType } });
  // `done` is handed back without being awaited, because the handler can't finish before the test
  // has entered the code and answered the page.
  return { client, heard, done: sdk.getSdkConnectV2Registry().handleMwpDeeplink(link) };
}

it('gives the command line its token after the code and the approval, and stores no token', async () => {
  const { watchForSecrets } = await import('~/test/watchForSecrets');
  const leaks = watchForSecrets();
  const { client, heard, done } = await start();
  const { otp = '' } = (await screen('SheetSdkConnectV2Otp')).params;
  // Nothing may reach the client before the code is accepted, nor, further down, before the user
  // has agreed on the dashboard.
  expect(heard).toEqual([]);
  expect(await client.accept(otp)).toBe(true);
  const { dashboardUrl = '', requestId = '', dashboardToken = '' } = (await screen('AgenticCliDashboard')).params;
  expect(new URL(dashboardUrl).pathname).toBe('/agentic/login');
  // The route contains only the key with which the screen fetches the token.
  expect(dashboardToken).toMatch(/^[0-9a-f-]{36}$/);
  expect(heard).toEqual([]);
  sdk.AgenticCliDashboardWebviewService.resolve(requestId, 'the-token-of-the-command-line');
  await done;
  // The answer travels over the relay, so it may arrive a little after the handler has finished.
  await vi.waitFor(() => expect(heard).toEqual([{ type: 'auth-token', token: 'the-token-of-the-command-line' }]));
  await client.ended;
  expect(await leaks.find({ token: 'the-token-of-the-command-line' })).toEqual([]);
  vi.restoreAllMocks();
});

it('continues after the unlock when the wallet has locked while the user typed the code', async () => {
  const { KeyringController } = wallet.Engine.context;
  const { client, done } = await start();
  const { otp = '' } = (await screen('SheetSdkConnectV2Otp')).params;
  await KeyringController.setLocked();
  // The stub below reads this variable at each call, so a later assignment changes which route
  // seems open.
  let routes = [{ name: 'OnboardingLogin' }];
  Object.assign(NavigationHolder.navigation!, { getRootState: () => ({ routes }) });
  expect(await client.accept(otp)).toBe(true);
  // Gives the handler time for several of its polls, which are 100 ms apart, to show that it waits
  // silently instead of failing.
  await new Promise((resolve) => setTimeout(resolve, 500));
  expect(alerts.getShown()).toBeUndefined();
  await KeyringController.submitPassword(testWallets.funded.password);
  await new Promise((resolve) => setTimeout(resolve, 500));
  // The unlock alone isn't enough: `whenLoginClosed` still holds the handler back while the login
  // route is reported as open.
  expect(opened.map(({ name }) => name)).not.toContain('AgenticCliDashboard');
  routes = [{ name: 'OnboardingHomeNav' }];
  const { requestId = '' } = (await screen('AgenticCliDashboard')).params;
  sdk.AgenticCliDashboardWebviewService.resolve(requestId, undefined);
  await done;
});

it('returns nothing after a wrong code or a refusal', async () => {
  const wrong = await start();
  const { otp = '' } = (await screen('SheetSdkConnectV2Otp')).params;
  // The guess has to differ from the real code, so `000001` is used if that happens to be
  // `000000`. Three wrong tries end the attempt.
  for (let tries = 0; tries < 3; tries++) await wrong.client.accept(otp === '000000' ? '000001' : '000000');
  await wrong.done;
  expect(alerts.getShown()?.message).toContain('Another code');
  // Otherwise `screen` would find the sheet of the first run and return its old code.
  opened = [];
  const refused = await start();
  await refused.client.accept((await screen('SheetSdkConnectV2Otp')).params.otp);
  const { requestId = '' } = (await screen('AgenticCliDashboard')).params;
  // Without a token the handler returns before sending anything, and its `finally` block
  // disconnects, which ends the client's session.
  sdk.AgenticCliDashboardWebviewService.resolve(requestId, undefined);
  await refused.client.ended;
  expect([...wrong.heard, ...refused.heard]).toEqual([]);
});

it('reports that the login service does not answer, after the user has typed the code', async () => {
  const control = controlWorld(wallet.world.url);
  await control.setScenario('authentication', 'down');
  const { client, done } = await start();
  await client.accept((await screen('SheetSdkConnectV2Otp')).params.otp);
  // The handler asks for the dashboard token three times before it gives up, and it does so only
  // after the code was accepted.
  await done;
  expect(alerts.getShown()?.message).toContain("login service isn't answering");
  // The world is shared, so the tests that follow need the service back.
  await control.setScenario('authentication', 'normal');
});

it.each([
  { connectionType: { dashboardUrl: 'https://evil.example/agentic/login' } },
  { connectionType: { dashboardAuthUrl: 'https://evil.example/api/v2/qx-qr-login/token' } },
  // Without a code, the sender of the link would get the token.
  { mode: 'trusted' as const },
])('answers no link with %o', async (options) => {
  const { client, done } = await start(options);
  await done;
  expect(alerts.getShown()?.message).toContain("can't be used");
  // The checks come before a connection is created, so not even the sheet with the code appears.
  expect(opened).toEqual([]);
  // No session was established that the wallet could end, so the test closes the client itself.
  await client.close();
});

it('loads only the dashboard, and hides every secret in a logged address', () => {
  const { AgenticCliDashboardWebviewService: service, redactUrlToken } = sdk;
  expect(() => service.buildWebViewUrl('https://evil.example/agentic/login', 'secret')).toThrow();
  // The message lacks the `source` that the dashboard's messages carry, so it is ignored despite
  // its valid type and token.
  expect(service.parseEvent(JSON.stringify({ type: 'approved', cliToken: 'x' }))).toBeUndefined();
  const url = 'https://d.example/a?auth_token=one&view=all&signature=two#token=three&auth_token=four';
  expect(redactUrlToken(url)).toBe(
    'https://d.example/a?auth_token=[REDACTED]&view=all&signature=[REDACTED]#token=[REDACTED]&auth_token=[REDACTED]',
  );
});
