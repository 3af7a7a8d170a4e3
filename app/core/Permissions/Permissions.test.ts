import {
  type Caip25CaveatValue,
  getCaip25PermissionFromLegacyPermissions,
  Caip25EndowmentPermissionName as NAME,
  requestPermittedChainsPermissionIncremental,
  toCaip25Permission,
} from '@nembra/caip25';
import type { PermissionsRequest } from '@nembra/permission-controller';
import type { CaipAccountId, Hex } from '@nembra/primitives';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { Authentication } from '~/core/Authentication';
import { Engine } from '~/core/Engine';
import { removeAccount } from '~/core/Wallets';
import { connectedSites } from '~/test/connectedSites';
import { type StartedWallet, startSignedInWallet, startWallet } from '~/test/startWallet';
import {
  addPermittedAccounts,
  Caip25EndowmentMissingError,
  getCaip25Value,
  getPermittedAccounts,
  getPermittedCaipChainIds,
  removePermittedAccounts,
  removePermittedChain,
  updatePermittedChains,
} from './index';

const SITE = 'https://harbor.example';
const OTHER_SITE = 'https://lantern.example';
const STRANGER = `0x${'5'.repeat(40)}`;
const IMPORTED_KEY = '0xac0974bec39a17e36ba4a6b4d238ff944bacb478cbed5efcae784d7bf4f2ff80';

let wallet: StartedWallet;
let own: Hex;
beforeEach(async () => {
  wallet = await startSignedInWallet();
  own = Engine.context.AccountsController.getSelectedAccount().address as Hex;
});
afterEach(() => wallet.stop());

const permit = (scopes: Record<string, string[]>): Caip25CaveatValue => ({
  requiredScopes: {},
  optionalScopes: Object.fromEntries(
    Object.entries(scopes).map(([scope, addresses]) => [
      scope,
      { accounts: addresses.map((address) => `${scope}:${address}` as CaipAccountId) },
    ]),
  ),
  sessionProperties: {},
  isMultichainOrigin: false,
});

const grant = (origin: string, scopes: Record<string, string[]>) =>
  Engine.context.PermissionController.grantPermissions({
    subject: { origin },
    approvedPermissions: toCaip25Permission(permit(scopes)),
  });

const getWaiting = () =>
  Object.values(Engine.context.ApprovalController.state.pendingApprovals).map(
    ({ requestData }) => requestData as unknown as PermissionsRequest,
  );

it('grants a site what the user has answered, and never what the wallet does not have', async () => {
  const { PermissionController } = Engine.context;
  const answer = PermissionController.requestPermissions({ origin: SITE }, getCaip25PermissionFromLegacyPermissions(), {
    metadata: { isEip1193Request: true },
  });
  const [request] = getWaiting();
  expect(request).toMatchObject({ metadata: { origin: SITE, isEip1193Request: true }, permissions: { [NAME]: {} } });
  const accept = (value: Caip25CaveatValue) =>
    PermissionController.acceptPermissionsRequest({
      metadata: { ...request!.metadata, origin: OTHER_SITE },
      permissions: toCaip25Permission(value),
    });
  await expect(accept(permit({ 'eip155:1': [STRANGER] }))).rejects.toThrow('Only accounts of the wallet');
  await expect(accept(permit({ 'eip155:424242': [own] }))).rejects.toThrow('no network');
  expect([getWaiting().length, connectedSites()]).toEqual([1, []]);

  await accept(permit({ 'eip155:1': [own] }));
  await answer;
  expect(connectedSites()).toEqual([SITE]);
  expect([getPermittedAccounts(SITE), getPermittedAccounts(OTHER_SITE)]).toEqual([[own], []]);
  await expect(accept(permit({ 'eip155:1': [own] }))).rejects.toThrow('not found');

  // After a restart the wallet is locked.
  await wallet.stop();
  wallet = await startWallet();
  expect([getPermittedAccounts(SITE), getPermittedAccounts(SITE, { ignoreLock: true })]).toEqual([[], [own]]);
});

it('grants nothing for an answer that bypassed the request, nor for a refusal', async () => {
  const { ApprovalController, PermissionController } = Engine.context;
  const ask = () =>
    PermissionController.requestPermissions({ origin: SITE }, getCaip25PermissionFromLegacyPermissions());
  const forced = ask();
  await ApprovalController.acceptRequest(
    getWaiting()[0]!.metadata.id,
    toCaip25Permission(permit({ 'eip155:1': [own] })),
  );
  await expect(forced).rejects.toMatchObject({ code: -32603 });
  const refused = ask();
  await PermissionController.rejectPermissionsRequest(getWaiting()[0]!.metadata.id);
  await expect(refused).rejects.toMatchObject({ code: 4001 });
  expect(connectedSites()).toEqual([]);
});

it('adds a chain with the accounts of the other chains, and keeps everything else', async () => {
  const { PermissionController } = Engine.context;
  const held = {
    ...permit({ 'wallet:eip155': [own], 'eip155:1': [own] }),
    sessionProperties: { mood: 'calm' },
    isMultichainOrigin: true,
  };
  PermissionController.grantPermissions({ subject: { origin: SITE }, approvedPermissions: toCaip25Permission(held) });
  await requestPermittedChainsPermissionIncremental({
    origin: SITE,
    chainId: '0x89',
    autoApprove: true,
    hooks: {
      grantPermissionsIncremental: (request) => PermissionController.grantPermissionsIncremental(request),
      requestPermissionsIncremental: (...args) => PermissionController.requestPermissionsIncremental(...args),
    },
  });
  expect(getCaip25Value(SITE)).toEqual({
    ...held,
    optionalScopes: permit({ 'wallet:eip155': [own], 'eip155:1': [own], 'eip155:137': [own] }).optionalScopes,
  });

  updatePermittedChains(SITE, ['eip155:137'], true);
  expect(getCaip25Value(SITE)).toEqual({
    ...held,
    optionalScopes: permit({ 'wallet:eip155': [own], 'eip155:137': [own] }).optionalScopes,
  });
  expect(await getPermittedCaipChainIds(SITE)).toEqual(['eip155:137']);
  removePermittedChain(SITE, 'eip155:1');
  removePermittedChain(SITE, 'eip155:137');
  expect(connectedSites()).toEqual([]);
  for (const edit of [
    () => updatePermittedChains(SITE, ['eip155:1']),
    () => addPermittedAccounts(SITE, [`eip155:1:${own}`]),
    () => removePermittedAccounts(SITE, [own]),
  ]) {
    expect(edit).toThrow(Caip25EndowmentMissingError);
  }
});

it("removes an account and a network that leave the wallet from every site's permission", async () => {
  const { AccountsController, NetworkController, SelectedNetworkController } = Engine.context;
  await Authentication.importAccountFromPrivateKey(IMPORTED_KEY);
  const imported = AccountsController.getSelectedAccount();
  grant(SITE, { 'eip155:1': [own, imported.address], 'eip155:137': [own, imported.address] });
  grant(OTHER_SITE, { 'eip155:137': [imported.address] });
  expect(getPermittedAccounts(SITE)).toEqual([imported.address, own]);
  const { getNetworkClientIdForDomain } = SelectedNetworkController;
  const networkOf = (site: string) => getNetworkClientIdForDomain.call(SelectedNetworkController, site);
  SelectedNetworkController.setNetworkClientIdForDomain(SITE, networkOf(OTHER_SITE));
  expect([networkOf(SITE), networkOf(OTHER_SITE)]).toEqual(['polygon-mainnet', 'polygon-mainnet']);

  // The user chooses another endpoint, for example because the first one no longer answers.
  const polygon = NetworkController.getNetworkConfigurationByChainId('0x89')!;
  const own137 = { type: 'custom', url: 'https://polygon.example', name: 'Own' } as const;
  const rpcEndpoints = [...polygon.rpcEndpoints, own137];
  await NetworkController.updateNetwork('0x89', { ...polygon, rpcEndpoints, defaultRpcEndpointIndex: 1 });
  const chosen = NetworkController.findNetworkClientIdByChainId('0x89');
  expect(chosen).not.toBe('polygon-mainnet');
  expect([networkOf(SITE), networkOf(OTHER_SITE)]).toEqual([chosen, chosen]);
  // The endpoint in use is removed, and another one of the same chain replaces it.
  await NetworkController.updateNetwork('0x89', polygon);
  expect([networkOf(SITE), networkOf(OTHER_SITE)]).toEqual(['polygon-mainnet', 'polygon-mainnet']);

  NetworkController.removeNetwork('0x89');
  expect(connectedSites()).toEqual([SITE]);
  expect([networkOf(SITE), await getPermittedCaipChainIds(SITE)]).toEqual(['mainnet', ['eip155:1']]);
  await removeAccount(imported);
  expect(getPermittedAccounts(SITE)).toEqual([own]);
  expect(() => grant(SITE, { 'eip155:1': [imported.address] })).toThrow('Only accounts of the wallet');

  await Engine.resetState();
  expect([connectedSites(), SelectedNetworkController.state.domains[SITE]]).toEqual([[], undefined]);
});
