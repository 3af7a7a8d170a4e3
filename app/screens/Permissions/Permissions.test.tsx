import {
  EMPTY_AUTHORIZATION,
  getCaip25PermissionFromLegacyPermissions,
  KnownSessionProperties,
  type LegacyPermissionsRequest,
  toCaip25Permission,
} from '@nembra/caip25';
import { ApprovalType, type Hex, providerErrors, renderShortAddress, SolScope } from '@nembra/primitives';
import type { ReactElement } from 'react';
import { expect, it, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { onRPCRequestRejectedByUser } from '~/actions/originThrottling';
import {
  ConnectedAccountsSelectorsIDs as Connected,
  PermissionSummaryBottomSheetSelectorsIDs,
} from '~/components/UI/PermissionsSummary/testIds';
import { Engine } from '~/core/Engine';
import { getCaip25Value, getPermittedAccounts, getPermittedCaipChainIds } from '~/core/Permissions';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectIsOriginBlockedForRPCRequests } from '~/selectors/originThrottling';
import { addMoxelAccount } from '~/test/addMoxelAccount';
import { expectRoute } from '~/test/currentRoute';
import { openPayingWallet } from '~/test/openPayingWallet';
import { ConnectApproval, createAccountPermissionsNavDetails, PermissionApproval } from '.';
import { ConnectedSites } from './ConnectedSites';
import { PERMISSION_SHEETS } from './routes';
import {
  AccountApprovalSelectorsIDs as CodeIDs,
  ConnectAccountBottomSheetSelectorsIDs as IDs,
  NetworkConnectMultiSelectorSelectorsIDs as NetworkIDs,
  NetworkNonPemittedBottomSheetSelectorsIDs as NotPermittedIDs,
  ConnectedSitesSelectorsIDs as SitesIDs,
  AccountConnectMaliciousWarningSelectorsIDs as WarningIDs,
} from './testIds';

const SITE = 'https://app.harbor.example';
const byId = (testId: string) => page.getByTestId(testId);
const gone = (testId: string) => expect.element(byId(testId)).not.toBeInTheDocument();

const openWallet = (hosts?: ReactElement) =>
  openPayingWallet({
    hosts,
    sheets: PERMISSION_SHEETS,
    tables: {
      confirm: () => ({
        sheets: {
          [ApprovalType.RequestPermissions]: () => PermissionApproval,
          [ApprovalType.ConnectAccounts]: () => ConnectApproval,
        },
      }),
    },
  });

function ask(origin = SITE, request?: LegacyPermissionsRequest) {
  const answer = Engine.context.PermissionController.requestPermissions(
    { origin },
    getCaip25PermissionFromLegacyPermissions(request),
    { metadata: { isEip1193Request: true } },
  );
  return answer.then(
    () => 'connected',
    (error: { code: number }) => error.code,
  );
}

it('gives a site exactly the selected accounts and networks', async () => {
  const { from } = await openWallet();
  const answer = ask();
  await byId(Connected.NAVIGATE_TO_EDIT_ACCOUNTS_PERMISSIONS_BUTTON).click();
  await page.getByRole('checkbox', { name: 'Account 1', exact: true }).click();
  await page.getByRole('checkbox', { name: 'Imported account 1' }).click();
  await byId(IDs.SELECT_MULTI_BUTTON).click();
  await expect
    .element(byId(PermissionSummaryBottomSheetSelectorsIDs.ACCOUNT_PERMISSION_CONTAINER))
    .toHaveTextContent('Requesting for Imported account 1');

  await byId(Connected.NAVIGATE_TO_EDIT_NETWORKS_PERMISSIONS_BUTTON).click();
  const all = byId(Connected.SELECT_ALL_NETWORKS_BUTTON);
  await all.click();
  await all.click();
  await expect.element(byId(NetworkIDs.UPDATE_CHAIN_PERMISSIONS)).toBeDisabled();
  await page.getByRole('checkbox', { name: 'Base' }).click();
  await byId(NetworkIDs.UPDATE_CHAIN_PERMISSIONS).click();
  await byId(IDs.CONNECT_BUTTON).click();

  expect(await answer).toBe('connected');
  await gone(IDs.CONTAINER);
  expect(getPermittedAccounts(SITE)).toEqual([from]);
  expect(await getPermittedCaipChainIds(SITE)).toEqual(['eip155:8453']);

  // A further network is added to the site's present permissions, which may have grown since the request.
  const { PermissionController } = Engine.context;
  const toNetwork = (chainId: Hex) =>
    getCaip25PermissionFromLegacyPermissions({
      eth_accounts: { caveats: [{ type: 'restrictNetworkSwitching', value: [chainId] }] },
    });
  const addition = PermissionController.requestPermissionsIncremental({ origin: SITE }, toNetwork('0x1'));
  await expect
    .element(byId(PermissionSummaryBottomSheetSelectorsIDs.NETWORK_PERMISSIONS_CONTAINER))
    .toHaveTextContent('Requesting for Ethereum');
  PermissionController.grantPermissionsIncremental({
    subject: { origin: SITE },
    approvedPermissions: toNetwork('0x89'),
  });
  await byId(IDs.CONNECT_BUTTON).click();
  await addition;
  expect(await getPermittedCaipChainIds(SITE)).toEqual(['eip155:8453', 'eip155:137', 'eip155:1']);
  expect(getPermittedAccounts(SITE)).toEqual([from]);
});

it('gives a site of another chain its accounts there, and Ethereum only if it asks for that too', async () => {
  const { from } = await openWallet();
  const { account } = await addMoxelAccount();
  // This account has no address on that chain.
  Engine.setSelectedAddress(from);
  const answer = Engine.context.PermissionController.requestPermissions(
    { origin: SITE },
    toCaip25Permission({
      ...EMPTY_AUTHORIZATION,
      optionalScopes: { [SolScope.Mainnet]: { accounts: [] } },
      sessionProperties: { [KnownSessionProperties.SolanaAccountChangedNotifications]: true },
      isMultichainOrigin: true,
    }),
  );
  const networks = byId(PermissionSummaryBottomSheetSelectorsIDs.NETWORK_PERMISSIONS_CONTAINER);
  await expect.element(networks).toHaveTextContent('Requesting for Solana');
  const all = byId(IDs.SELECT_ALL_BUTTON);
  await byId(Connected.NAVIGATE_TO_EDIT_ACCOUNTS_PERMISSIONS_BUTTON).click();
  await all.click();
  await all.click();
  await page.getByRole('checkbox', { name: 'Imported account 1' }).click();
  await byId(IDs.SELECT_MULTI_BUTTON).click();
  await expect.element(byId(IDs.CONTAINER)).toHaveTextContent('choose an account that exists on the chosen networks');
  await expect.element(byId(IDs.CONNECT_BUTTON)).toBeDisabled();
  await byId(Connected.NAVIGATE_TO_EDIT_ACCOUNTS_PERMISSIONS_BUTTON).click();
  await all.click();
  await byId(IDs.SELECT_MULTI_BUTTON).click();
  await page.getByRole('tab', { name: 'Accounts' }).click();
  await expect.element(byId(IDs.CONTAINER)).toHaveTextContent(renderShortAddress(account.address));
  await byId(IDs.CONNECT_BUTTON).click();
  await answer;
  expect(getCaip25Value(SITE)).toMatchObject({
    optionalScopes: { [SolScope.Mainnet]: { accounts: [`${SolScope.Mainnet}:${account.address}`] } },
  });
  await gone(IDs.CONTAINER);

  // The site asks for Ethereum later, which must not remove its other permissions.
  const later = ask();
  await byId(IDs.CONNECT_BUTTON).click();
  expect(await later).toBe('connected');
  expect(getPermittedAccounts(SITE)).toHaveLength(1);
  expect(await getPermittedCaipChainIds(SITE)).toEqual(expect.arrayContaining([SolScope.Mainnet, 'eip155:1']));
  expect(getCaip25Value(SITE)).toMatchObject({
    isMultichainOrigin: true,
    sessionProperties: { [KnownSessionProperties.SolanaAccountChangedNotifications]: true },
  });
});

it('shows one site after the other, treats a closed sheet as a rejection, and closes when its connection ends', async () => {
  await openWallet();
  const answers = [ask('https://first.example'), ask('https://second.example'), ask('https://third.example')];
  await expect.element(page.getByRole('heading', { name: 'first.example' })).toBeVisible();
  await byId(IDs.CANCEL_BUTTON).click();
  await expect.element(page.getByRole('heading', { name: 'second.example' })).toBeVisible();
  const [waiting] = Object.values(Engine.context.ApprovalController.state.pendingApprovals);
  Engine.rejectPendingApproval(waiting!.id, providerErrors.disconnected());
  await expect.element(page.getByRole('heading', { name: 'third.example' })).toBeVisible();
  await userEvent.keyboard('{Escape}');
  expect(await Promise.all(answers)).toEqual([4001, 4900, 4001]);
});

it.each([
  { host: 'malicious.example', sees: 'Known scam site' },
  { host: 'login.listed.example', sees: 'Known scam site' },
  { host: 'suspicious.example', sees: 'looks suspicious' },
  { host: 'unscannable.example', sees: "couldn't be checked" },
])('warns of $host before it is connected', async ({ host, sees }) => {
  await openWallet();
  const answer = ask(`https://${host}`);
  await expect.element(byId(IDs.CONTAINER)).toHaveTextContent(sees);
  const isKnown = sees === 'Known scam site';
  await byId(isKnown ? WarningIDs.CLOSE_BUTTON : IDs.CANCEL_BUTTON).click();
  expect(await answer).toBe(4001);
  await expectRoute('WalletView');
});

it('has a site checked while the list of known scam sites does not load', async () => {
  await openWallet();
  const { PhishingController } = Engine.context;
  vi.spyOn(PhishingController, 'maybeUpdateState').mockReturnValue(new Promise(() => {}));
  const scan = vi.spyOn(PhishingController, 'scanUrl');
  const answer = ask();
  await expect.poll(() => scan.mock.calls).toEqual([[SITE]]);
  await byId(IDs.CANCEL_BUTTON).click();
  expect(await answer).toBe(4001);
});

it("reduces a connected site's permissions, moves it to another network, and ends the connection", async () => {
  const { from } = await openWallet();
  const { PermissionController, SelectedNetworkController } = Engine.context;
  PermissionController.grantPermissions({
    subject: { origin: SITE },
    approvedPermissions: getCaip25PermissionFromLegacyPermissions({
      eth_accounts: {
        caveats: [
          { type: 'restrictNetworkSwitching', value: ['0x1', '0x2105'] },
          {
            type: 'restrictReturnedAccounts',
            value: Engine.context.AccountsController.listAccounts().map(({ address }) => address),
          },
        ],
      },
    }),
  });
  const open = () =>
    NavigationHolder.navigation?.navigate(
      ...createAccountPermissionsNavDetails({ hostInfo: { metadata: { origin: SITE } } }),
    );
  open();
  await byId(Connected.NAVIGATE_TO_EDIT_ACCOUNTS_PERMISSIONS_BUTTON).click();
  await page.getByRole('checkbox', { name: 'Account 1', exact: true }).click();
  await byId(IDs.SELECT_MULTI_BUTTON).click();
  await byId(Connected.NAVIGATE_TO_EDIT_NETWORKS_PERMISSIONS_BUTTON).click();
  await page.getByRole('checkbox', { name: 'Ethereum' }).click();
  await byId(NetworkIDs.UPDATE_CHAIN_PERMISSIONS).click();
  expect(getPermittedAccounts(SITE)).toHaveLength(2);
  await byId(Connected.CONNECT_ACCOUNTS_BUTTON).click();
  await gone(Connected.CONTAINER);
  expect(getPermittedAccounts(SITE)).toEqual([from]);
  expect(await getPermittedCaipChainIds(SITE)).toEqual(['eip155:8453']);
  expect(SelectedNetworkController.getNetworkClientIdForDomain(SITE)).toBe('base-mainnet');

  open();
  await byId(Connected.NETWORK_PICKER).click();
  await page.getByText('Polygon').click();
  await byId(NotPermittedIDs.ADD_THIS_NETWORK_BUTTON).click();
  await expect
    .poll(() => SelectedNetworkController.getNetworkClientIdForDomain(SITE))
    .toBe(Engine.context.NetworkController.findNetworkClientIdByChainId('0x89'));
  expect(await getPermittedCaipChainIds(SITE)).toEqual(['eip155:8453', 'eip155:137']);

  await byId(Connected.DISCONNECT_ALL_BUTTON).click();
  await byId(Connected.DISCONNECT).click();
  await gone(Connected.CONTAINER);
  expect(PermissionController.hasPermissions(SITE)).toBe(false);
  await expectRoute('WalletView');
});

it('lists a site that may only call Moxels, and revokes one or all', async () => {
  await openWallet(<ConnectedSites />);
  const { PermissionController } = Engine.context;
  const moxelIds = { 'npm:tides': {}, 'npm:moon': {} };
  PermissionController.grantPermissions({
    subject: { origin: SITE },
    approvedPermissions: { wallet_moxel: { caveats: [{ type: 'moxelIds', value: moxelIds }] } },
  });
  await expect.element(byId(SitesIDs.SITE)).toHaveTextContent('tides, moon');
  await byId(SitesIDs.SITE).click();
  await page.getByRole('button', { name: 'Disconnect tides' }).click();
  await expect.element(byId(Connected.CONTAINER)).not.toHaveTextContent('tides');
  expect(PermissionController.getCaveat(SITE, 'wallet_moxel', 'moxelIds')?.value).toEqual({ 'npm:moon': {} });
  await byId(Connected.DISCONNECT_ALL_BUTTON).click();
  await byId(Connected.DISCONNECT).click();
  await gone(Connected.CONTAINER);
  expect(PermissionController.hasPermissions(SITE)).toBe(false);
});

it.each(['blocks', 'lets go on'])('%s a site that keeps asking, as the user decides', async (answer) => {
  const { app } = await openWallet();
  // A user who blocks the site may have taken more than a minute to decide.
  const now = Date.now() - (answer === 'blocks' ? 70_000 : 0);
  for (let count = 0; count < 3; count++) app.store.dispatch({ ...onRPCRequestRejectedByUser(SITE), now });
  const isBlocked = () => selectIsOriginBlockedForRPCRequests(app.store.getState(), SITE);
  const { MODAL } = RouteNames;
  NavigationHolder.navigation?.navigate(MODAL.ROOT_MODAL_FLOW, {
    screen: MODAL.ORIGIN_SPAM_MODAL,
    params: { origin: SITE },
  });
  if (answer === 'blocks') {
    await page.getByRole('button', { name: 'Block for a minute' }).click();
    await page.getByRole('button', { name: 'Got it' }).click();
  } else {
    await page.getByRole('button', { name: 'Let it ask' }).click();
  }
  await expectRoute('WalletView');
  expect(isBlocked()).toBe(answer === 'blocks');
});

it.each([
  { code: 417, answer: 'accepted' },
  { code: 905, answer: 4001 },
])(
  'lets an app reconnect by a scanned code only with the code that it shows: $code is $answer',
  async ({ code, answer }) => {
    const { from } = await openWallet();
    const { AccountsController, PermissionController } = Engine.context;
    const channelId = '3f1b6c1e-0000-4000-8000-000000000001';
    PermissionController.grantPermissions({
      subject: { origin: channelId },
      approvedPermissions: toCaip25Permission({
        ...EMPTY_AUTHORIZATION,
        optionalScopes: { 'eip155:1': { accounts: [`eip155:1:${from}`] } },
        isMultichainOrigin: false,
      }),
    });
    const other = AccountsController.listAccounts().find(({ address }) => address !== from);
    AccountsController.setSelectedAccount(other?.id ?? '');
    const request = Engine.context.ApprovalController.addRequest(
      {
        id: 'reconnect',
        origin: 'a1b2',
        type: ApprovalType.ConnectAccounts,
        requestData: {
          pageMeta: {
            url: 'harbor.example',
            channelId,
            origin: 'qr-code',
            reconnect: true,
            apiVersion: '1',
            otps: [417, 905, 223],
          },
        },
      },
      true,
    );
    const answered = request.then(
      () => 'accepted',
      (error: { code: number }) => error.code,
    );
    await expect.element(page.getByRole('heading', { name: 'harbor.example' })).toBeVisible();
    await expect.element(byId(CodeIDs.getOtpOption(2))).toBeVisible();
    await expect.element(page.getByText(renderShortAddress(from))).toBeVisible();
    await expect.element(byId(IDs.CONNECT_BUTTON)).toBeDisabled();
    await page.getByRole('button', { name: String(code) }).click();
    await byId(IDs.CONNECT_BUTTON).click();
    expect(await answered).toBe(answer);
  },
);
