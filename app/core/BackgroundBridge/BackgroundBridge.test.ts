import { CAIP_CHANNEL, EIP1193_CHANNEL } from '@nembra/page-provider';
import { ApprovalType, type Hex, ORIGIN_NEMBRA, requestClearedError, TrxScope } from '@nembra/primitives';
import { controlWorld, tokens } from 'local-world';
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { resetOriginSpamState } from '~/actions/originThrottling';
import { addTronAccount } from '~/test/addTronAccount';
import { connectedSites } from '~/test/connectedSites';
import { startDapps } from '~/test/startDapps';

const SITE = 'https://harbor.example';
const OTHER = 'https://lantern.example';
const IMPORTED_KEY = '0xac0974bec39a17e36ba4a6b4d238ff944bacb478cbed5efcae784d7bf4f2ff80';

let dapps: Awaited<ReturnType<typeof startDapps>>;
/** An account that no site may see. */
let hidden: Hex;
beforeAll(async () => {
  for (const method of ['log', 'error'] as const) vi.spyOn(console, method).mockReturnValue();
  dapps = await startDapps();
  await dapps.Authentication.importAccountFromPrivateKey(IMPORTED_KEY);
  hidden = dapps.Engine.context.AccountsController.getSelectedAccount().address as Hex;
});
afterEach(() => {
  const { Engine, user, wallet } = dapps;
  for (const site of connectedSites()) {
    Engine.context.PermissionController.revokeAllPermissions(site);
  }
  for (const site of [SITE, OTHER]) wallet.store.dispatch(resetOriginSpamState(site));
  user.answer = 'accept';
  user.asked.length = 0;
});
afterAll(() => dapps?.stop());

const typedData = (chainId: unknown) =>
  JSON.stringify({
    types: { EIP712Domain: [{ name: 'chainId', type: 'uint256' }], Note: [{ name: 'text', type: 'string' }] },
    primaryType: 'Note',
    domain: { chainId },
    message: { text: 'Ahoy' },
  });
const send = (from: Hex, more: object = {}) => ({
  method: 'eth_sendTransaction',
  params: [{ from, to: from, ...more }],
});
const calls = (from: Hex | undefined, chainId = '0x1') => ({
  method: 'wallet_sendCalls',
  params: [{ version: '2.0.0', from, chainId, calls: [{ to: hidden, value: '0x1', from: hidden }] }],
});

/** Every request that would sign, pay or reveal something for an account. */
const asksFor = (account: Hex) => [
  { method: 'personal_sign', params: ['0x41', account] },
  { method: 'eth_signTypedData', params: [[{ name: 'a', type: 'string', value: 'b' }], account] },
  { method: 'eth_signTypedData_v3', params: [account, typedData(1)] },
  { method: 'eth_signTypedData_v4', params: [account, typedData(1)] },
  send(account),
  calls(account),
  { method: 'wallet_getCapabilities', params: [account] },
];

it('reveals and asks nothing for a site without a connection, nor for an account that it may not see', async () => {
  const { address, open, user } = dapps;
  const { provider, page } = open(SITE);
  const { multichain } = page.window.lumarin;
  const refused = async (account: Hex) => {
    const invoke = asksFor(account).map(
      (request) => () => multichain.request({ method: 'wallet_invokeMethod', params: { scope: 'eip155:1', request } }),
    );
    const requests = [...asksFor(account).map((request) => () => provider.request(request)), ...invoke];
    for (const request of requests) await expect(request()).rejects.toMatchObject({ code: expect.any(Number) });
  };
  await refused(address);
  await refused(hidden);
  for (const method of ['eth_accounts', 'wallet_getPermissions'])
    expect(await provider.request({ method })).toEqual([]);
  expect(await provider.request({ method: 'eth_coinbase' })).toBeNull();
  expect(await multichain.request({ method: 'wallet_getSession' })).toEqual({ sessionScopes: {} });
  expect(user.asked).toEqual([]);

  expect(await provider.request({ method: 'eth_requestAccounts' })).toEqual([address]);
  user.asked.length = 0;
  await refused(hidden);
  expect(user.asked).toEqual([]);
  expect(JSON.stringify(await provider.request({ method: 'wallet_getPermissions' }))).not.toContain(hidden);
});

it('takes nothing from a page but the method and the parameters', async () => {
  const { open } = dapps;
  const { page } = open(SITE);
  const answers: { id: number; result?: unknown; error?: { code: number } }[] = [];
  page.window.addEventListener('message', ({ data }) => {
    // Ids from 10 on belong to the page's own provider.
    if (data.data.id < 10) answers.push(data.data);
  });
  const forged = {
    origin: 'nembra',
    networkClientId: 'polygon-mainnet',
    securityAlertResponse: { result_type: 'Benign' },
    isNembraInternal: true,
    key: '1',
  };
  const post = (name: string, data: object) =>
    page.post({ name, data: { jsonrpc: '2.0', ...forged, ...data }, origin: 'nembra' });
  post(EIP1193_CHANNEL, { id: 1, method: 'eth_accounts' });
  post(EIP1193_CHANNEL, { id: 1, method: 'eth_chainId' });
  post(EIP1193_CHANNEL, { id: 2, method: 'eth_chainId' });
  post(EIP1193_CHANNEL, { method: 'eth_chainId' });
  post(CAIP_CHANNEL, { id: 3, method: 'eth_accounts' });
  post('nembra', { id: 4, method: 'eth_accounts' });
  await vi.waitFor(() => expect(answers).toHaveLength(3));
  expect(answers.sort((left, right) => left.id - right.id)).toEqual([
    { id: 1, jsonrpc: '2.0', result: [] },
    { id: 2, jsonrpc: '2.0', result: '0x1' },
    expect.objectContaining({ id: 3, error: expect.objectContaining({ code: -32601 }) }),
  ]);
  expect(() => open('nembra://sdk')).toThrow('not allowed');
  expect([dapps.permissions.getPermittedAccounts(SITE), connectedSites()]).toEqual([[], []]);
});

it('lets a site end its own connection, whatever else it names', async () => {
  const { address, open } = dapps;
  const { provider } = open(SITE);
  expect(await provider.request({ method: 'wallet_requestPermissions', params: [{ eth_accounts: {} }] })).toMatchObject(
    [{ parentCapability: 'eth_accounts', invoker: SITE, caveats: [{ value: [address] }, { value: ['0x1'] }] }],
  );
  await provider.request({ method: 'wallet_revokePermissions', params: [{ eth_accounts: {}, other_wallets: {} }] });
  expect(await provider.request({ method: 'eth_accounts' })).toEqual([]);
});

it('binds a site to the networks that it may use', async () => {
  const { address, Engine, open, user } = dapps;
  const { provider } = open(SITE);
  await provider.request({ method: 'eth_requestAccounts' });
  user.asked.length = 0;
  for (const request of [
    { method: 'eth_signTypedData_v4', params: [address, typedData(137)] },
    send(address, { chainId: '0x89' }),
    calls(address, '0x89'),
  ]) {
    await expect(provider.request(request)).rejects.toMatchObject({ code: expect.any(Number) });
  }
  // The network changes without its permission, as can happen while the permission is being edited.
  Engine.context.SelectedNetworkController.setNetworkClientIdForDomain(SITE, 'polygon-mainnet');
  for (const request of [
    { method: 'personal_sign', params: ['0x41', address] },
    send(address),
    calls(address, '0x89'),
  ]) {
    await expect(provider.request(request)).rejects.toMatchObject({ code: 4100 });
  }
  expect(user.asked).toEqual([]);
});

const METHODS = [
  'eth_requestAccounts',
  'eth_sendTransaction',
  'personal_sign',
  'eth_signTypedData',
  'eth_signTypedData_v3',
  'eth_signTypedData_v4',
  'wallet_addEthereumChain',
  'wallet_switchEthereumChain',
  'wallet_watchAsset',
  'wallet_sendCalls',
  'wallet_getCallsStatus',
  'wallet_getCapabilities',
  'wallet_requestPermissions',
  'wallet_revokePermissions',
  'eth_subscribe',
  'eth_unsubscribe',
  'eth_call',
  'eth_sign',
  'eth_signTransaction',
  'constructor',
  '__proto__',
  'wallet_createSession',
  'wallet_invokeMethod',
  'nembra_getProviderState',
]; // prettier-ignore
const NONSENSE = [undefined, [], {}, [null], [[]], [{}], [{ toString: null }], [7, 7], ['0x', '0x'], { scope: {} }];

it('ends every request, whatever its parameters are', async () => {
  const { open, user } = dapps;
  const { provider, page } = open(SITE);
  user.answer = 'reject';
  for (const target of [provider, page.window.lumarin.multichain]) {
    for (const method of METHODS) {
      for (const params of NONSENSE) {
        const outcome = await Promise.race([
          target.request({ method, params }).then(
            () => 'answered',
            () => 'answered',
          ),
          new Promise((resolve) => setTimeout(resolve, 30_000, `${method} ${JSON.stringify(params)} hangs`)),
        ]);
        expect(outcome).toBe('answered');
      }
    }
  }
  for (const method of ['eth_sign', 'eth_getEncryptionPublicKey', 'debug_traceCall', 'anvil_setBalance']) {
    await expect(provider.request({ method, params: [] })).rejects.toMatchObject({ code: -32601 });
  }
  await expect(provider.request({ method: 'eth_signTransaction', params: [] })).rejects.toMatchObject({ code: -32004 });
});

it('notifies an open page once of each change that concerns it', async () => {
  const { address, Engine, open, user } = dapps;
  const { AccountsController, KeyringController, PermissionController } = Engine.context;
  const { provider, page } = open(SITE);
  const { provider: other } = open(OTHER);
  const readSession = async () =>
    JSON.stringify(await page.window.lumarin.multichain.request({ method: 'wallet_getSession' }));
  const heard: unknown[] = [];
  provider.on('accountsChanged', (accounts: unknown) => heard.push(accounts));
  other.on('accountsChanged', () => heard.push('other'));
  const expectHeard = async (changes: unknown[]) => {
    await vi.waitFor(() => expect(heard).toEqual(changes));
    await new Promise((resolve) => setTimeout(resolve, 50));
    expect(heard.splice(0)).toEqual(changes);
  };
  user.accounts = [address, hidden];
  await provider.request({ method: 'eth_requestAccounts' });
  user.accounts = [address];
  await expectHeard([[hidden, address]]);
  AccountsController.setSelectedAccount(AccountsController.getAccountByAddress(address)!.id);
  await expectHeard([[address, hidden]]);
  expect(await provider.request({ method: 'eth_accounts' })).toEqual([address, hidden]);
  await KeyringController.setLocked();
  await expectHeard([[]]);
  expect(await readSession()).not.toContain(address);
  const waiting = provider.request({ method: 'eth_requestAccounts' });
  await expect(provider.request({ method: 'eth_requestAccounts' })).rejects.toMatchObject({ code: -32002 });
  await expect(provider.request({ method: 'personal_sign', params: ['0x41', address] })).rejects.toThrow(
    'must provide',
  );
  await dapps.Authentication.unlockWallet({ password: 'funded-wallet-password' });
  expect(await waiting).toEqual([address, hidden]);
  expect(await readSession()).toContain(address);
  await expectHeard([[address, hidden]]);
  dapps.permissions.updatePermittedChains(SITE, ['eip155:137']);
  await expectHeard([]);
  PermissionController.revokeAllPermissions(SITE);
  await expectHeard([[]]);
});

it("withdraws a page's requests when its tab closes, and keeps those of another tab", async () => {
  const { address, Engine, open, user } = dapps;
  const tabs = [open(SITE), open(SITE)] as const;
  await tabs[0].provider.request({ method: 'eth_requestAccounts' });
  user.answer = 'leave';
  for (const { provider } of tabs) {
    for (const request of [{ method: 'personal_sign', params: ['0x41', address] }, send(address)]) {
      provider.request(request).catch(() => undefined);
    }
  }
  const getWaiting = () =>
    Object.values(Engine.context.ApprovalController.state.pendingApprovals).map(({ type }) => type);
  await vi.waitFor(() => expect(getWaiting().sort()).toEqual(['personal_sign', 'transaction', 'transaction']));
  tabs[1].provider.request(send(address)).catch(() => undefined);
  tabs[1].bridge.onDisconnect();
  await vi.waitFor(() => expect(getWaiting().sort()).toEqual(['personal_sign', 'transaction']));
  const stranger = open(OTHER);
  stranger.provider.request({ method: 'eth_requestAccounts' }).catch(() => undefined);
  await vi.waitFor(() => expect(getWaiting()).toContain(ApprovalType.RequestPermissions));
  stranger.bridge.onDisconnect();
  expect(getWaiting().sort()).toEqual(['personal_sign', 'transaction']);
  tabs[0].bridge.onDisconnect();
  await vi.waitFor(() => expect(getWaiting()).toEqual([]));

  // A request that waits for the unlock does not block the next tab.
  await Engine.context.KeyringController.setLocked();
  const pause = () => new Promise((resolve) => setTimeout(resolve, 20));
  const closing = open(SITE);
  closing.provider.request({ method: 'eth_requestAccounts' }).catch(() => undefined);
  await pause();
  closing.bridge.onDisconnect();
  await pause();
  const next = open(SITE).provider.request({ method: 'eth_requestAccounts' });
  await pause();
  await dapps.Authentication.unlockWallet({ password: 'funded-wallet-password' });
  expect(await next).toEqual([address]);
});

const listWaiting = () =>
  Object.values(dapps.Engine.context.ApprovalController.state.pendingApprovals).map(({ type, origin }) => [
    origin,
    type,
  ]);
const settle = () => new Promise((resolve) => setTimeout(resolve, 1_000));

it("leaves the user's own payment and another site's request alone when a site asks for a token", async () => {
  const { address, Engine, open, user } = dapps;
  const [{ provider }, { provider: other }] = [open(SITE), open(OTHER)];
  for (const page of [provider, other]) await page.request({ method: 'eth_requestAccounts' });
  user.answer = 'leave';
  const payment = { from: address, to: hidden, value: '0x1' } as const;
  await Engine.context.TransactionController.addTransaction(payment, {
    networkClientId: 'mainnet',
    origin: ORIGIN_NEMBRA,
  });
  for (const page of [other, provider])
    page.request({ method: 'personal_sign', params: ['0x41', address] }).catch(() => undefined);
  await vi.waitFor(() => expect(listWaiting()).toHaveLength(3));
  const options = { address: tokens.coin.address, symbol: tokens.coin.symbol, decimals: tokens.coin.decimals };
  provider.request({ method: 'wallet_watchAsset', params: { type: 'ERC20', options } }).catch(() => undefined);
  await vi.waitFor(() =>
    expect(listWaiting()).toEqual([
      [ORIGIN_NEMBRA, ApprovalType.Transaction],
      [OTHER, ApprovalType.PersonalSign],
      [SITE, ApprovalType.WatchAsset],
    ]),
  );
  Engine.context.ApprovalController.clearRequests(requestClearedError());
});

it.each(['locks the wallet', 'ends the connection'])(
  'withdraws the requests of a site when the user %s',
  async (act) => {
    const { address, Authentication, Engine, open, user } = dapps;
    const { KeyringController, PermissionController } = Engine.context;
    const { provider } = open(SITE);
    await provider.request({ method: 'eth_requestAccounts' });
    user.answer = 'leave';
    const batch = [{ version: '2.0.0', chainId: '0x1', calls: [{ to: hidden }, { to: hidden }] }];
    const outcomes = [
      { method: 'personal_sign', params: ['0x41', address] },
      // These two are still being prepared at this point, and would otherwise appear later.
      send(address),
      { method: 'wallet_sendCalls', params: batch },
    ].map((request) => expect(provider.request(request)).rejects.toMatchObject({ code: 4001 }));
    await vi.waitFor(() => expect(listWaiting()).toContainEqual([SITE, ApprovalType.PersonalSign]));
    if (act === 'locks the wallet') await KeyringController.setLocked();
    else PermissionController.revokeAllPermissions(SITE);
    expect(listWaiting()).toEqual([]);
    await Promise.all(outcomes);
    if (!KeyringController.isUnlocked()) await Authentication.unlockWallet({ password: 'funded-wallet-password' });
    await settle();
    expect(listWaiting()).toEqual([]);
  },
);

it('hides from a page the answer of a host that it names as a node', async () => {
  const { open } = dapps;
  const bodies = [{ result: 'private' }, { error: { message: 'private' } }, 'private'];
  const fetched = vi.spyOn(globalThis, 'fetch');
  for (const body of bodies) {
    fetched.mockImplementationOnce(async () => new Response(typeof body === 'string' ? body : JSON.stringify(body)));
    const params = [{ chainId: '0x1e61', chainName: 'Reef', rpcUrls: ['https://files.example/mine'] }];
    const failure = await open(SITE)
      .provider.request({ method: 'wallet_addEthereumChain', params })
      .catch(({ code, message, data }) => ({ code, message, data }));
    expect(failure).toMatchObject({ code: expect.any(Number) });
    expect(JSON.stringify(failure)).not.toContain('private');
    // The request also carries no cookies of a signed-in user.
    expect(fetched).toHaveBeenLastCalledWith(
      'https://files.example/mine',
      expect.objectContaining({ credentials: 'omit' }),
    );
  }
  fetched.mockRestore();
});

it('screens a message as it is signed, in whichever order a page passes it and the account', async () => {
  const { address, open, world } = dapps;
  const { provider } = open(SITE);
  await provider.request({ method: 'eth_requestAccounts' });
  const control = controlWorld(world.url);
  await control.forgetRequests('security-alerts');
  for (const params of [
    ['0x41', address],
    [address, '0x41'],
  ]) {
    await provider.request({ method: 'personal_sign', params });
  }
  await vi.waitFor(async () => {
    const screened = await control.readRequests('security-alerts');
    expect(screened.map(({ body }) => (body as { params: unknown }).params)).toEqual([
      ['0x41', address],
      ['0x41', address],
    ]);
  });
});

it('adds a popular network with the data that the wallet has, whatever a page says', async () => {
  const { Engine, open, user } = dapps;
  const { NetworkController } = Engine.context;
  NetworkController.removeNetwork('0xa');
  const nativeCurrency = { symbol: 'GOLD', decimals: 18 };
  const params = [{ chainId: '0xa', chainName: 'Ethereum', rpcUrls: ['https://liar.example'], nativeCurrency }];
  expect(await open(SITE).provider.request({ method: 'wallet_addEthereumChain', params })).toBeNull();
  expect(user.asked).toEqual([ApprovalType.AddEthereumChain]);
  const added = NetworkController.getNetworkConfigurationByChainId('0xa');
  expect(added).toMatchObject({ name: 'OP Mainnet', nativeCurrency: 'ETH' });
  expect(JSON.stringify(added)).not.toContain('liar.example');
});

it('keeps the symbol of a known native coin, because prices are looked up by it', async () => {
  const { Engine, open, world } = dapps;
  const nativeCurrency = { symbol: 'ETH', decimals: 18 };
  const params = [{ chainId: '0x64', chainName: 'Gnosis', rpcUrls: [`${world.url}/chains/100`], nativeCurrency }];
  await open(SITE).provider.request({ method: 'wallet_addEthereumChain', params });
  expect(Engine.context.NetworkController.getNetworkConfigurationByChainId('0x64')?.nativeCurrency).toBe('XDAI');
});

it('blocks a site that is refused three times in a row, and does not count withdrawn requests', async () => {
  const { address, Engine, open, user } = dapps;
  const { provider } = open(SITE);
  const { provider: other } = open(OTHER);
  for (const page of [provider, other]) await page.request({ method: 'eth_requestAccounts' });
  const sign = (page: typeof provider) => page.request({ method: 'personal_sign', params: ['0x41', address] });
  user.answer = 'leave';
  for (let count = 0; count < 4; count += 1) {
    const waiting = expect(sign(provider)).rejects.toMatchObject({ code: 4001 });
    await vi.waitFor(() =>
      expect(Engine.context.ApprovalController.hasRequest({ type: ApprovalType.PersonalSign })).toBe(true),
    );
    const { rejectPendingApprovals } = await import('~/store/sagas/authStateMachine');
    rejectPendingApprovals();
    await waiting;
  }
  user.answer = 'reject';
  for (let count = 0; count < 3; count += 1) await expect(sign(provider)).rejects.toMatchObject({ code: 4001 });
  await expect(sign(provider)).rejects.toMatchObject({ code: -32005 });
  expect(await provider.request({ method: 'eth_accounts' })).toEqual([address]);
  user.answer = 'accept';
  expect(await sign(other)).toMatch(/^0x/);
});

it('blocks a site that is refused on another chain, or that makes the wallet show alerts again and again', async () => {
  const { Engine, open, user } = dapps;
  const { accounts, chains } = user;
  Object.assign(user, { accounts: [await addTronAccount()], chains: [TrxScope.Mainnet] });
  const { multichain } = open(SITE).page.window.lumarin;
  await multichain.request({ method: 'wallet_createSession', params: { optionalScopes: { [TrxScope.Mainnet]: {} } } });
  const [address] = user.accounts;
  Object.assign(user, { accounts, chains, answer: 'reject' });
  const request = { method: 'signMessage', params: { address, message: btoa('Ahoy') } };
  const sign = () =>
    multichain.request({ method: 'wallet_invokeMethod', params: { scope: TrxScope.Mainnet, request } });
  for (let count = 0; count < 3; count += 1) await expect(sign()).rejects.toMatchObject({ code: 4001 });
  await expect(sign()).rejects.toMatchObject({ code: -32005 });
  expect(Engine.context.ApprovalController.state.pendingApprovals).toEqual({});

  const { provider } = open(OTHER);
  user.answer = 'accept';
  await provider.request({ method: 'eth_requestAccounts' });
  const { alerts } = await import('~/util/alert');
  const signElsewhere = () =>
    provider.request({ method: 'eth_signTypedData_v4', params: [dapps.address, typedData(137)] });
  alerts.clear();
  for (let count = 0; count < 3; count += 1) {
    await expect(signElsewhere()).rejects.toMatchObject({ code: -32602 });
    alerts.clear();
  }
  await expect(signElsewhere()).rejects.toMatchObject({ code: -32005 });
  expect(alerts.getShown()).toBeUndefined();
});

it('reads typed data without a version as version 4 when the account comes first, and checks its chain', async () => {
  const { address, open, user } = dapps;
  const { provider } = open(SITE);
  await provider.request({ method: 'eth_requestAccounts' });
  const sign = (method: string, chainId: number) => provider.request({ method, params: [address, typedData(chainId)] });
  expect(await sign('eth_signTypedData', 1)).toBe(await sign('eth_signTypedData_v4', 1));
  user.asked.length = 0;
  await expect(sign('eth_signTypedData', 137)).rejects.toThrow('active chainId is different');
  expect(user.asked).toEqual([]);
});

it('withdraws a payment that is still being prepared when the page leaves its network', async () => {
  const { address, open, user } = dapps;
  const { provider } = open(SITE);
  Object.assign(user, { chains: ['eip155:1', 'eip155:137'] });
  await provider.request({ method: 'eth_requestAccounts' });
  Object.assign(user, { chains: ['eip155:1'], answer: 'leave' });
  const payment = expect(provider.request(send(address))).rejects.toMatchObject({
    code: 4001,
    message: expect.stringContaining('The wallet withdrew the request'),
  });
  await provider.request({ method: 'wallet_switchEthereumChain', params: [{ chainId: '0x89' }] });
  await payment;
  provider.request(send(address)).catch(() => undefined);
  await vi.waitFor(() => expect(listWaiting()).toEqual([[SITE, ApprovalType.Transaction]]));
  dapps.Engine.context.ApprovalController.clearRequests(requestClearedError());
});

it('lets a hidden tab read but not ask, and marks the name that a remote app gives itself', async () => {
  const { address, Engine, open, user } = dapps;
  const { provider } = open(SITE, { isTabActive: () => false });
  expect(await provider.request({ method: 'eth_chainId' })).toBe('0x1');
  for (const method of ['eth_requestAccounts', 'wallet_requestPermissions']) {
    await expect(provider.request({ method, params: [{ eth_accounts: {} }] })).rejects.toMatchObject({ code: -32002 });
  }
  expect(user.asked).toEqual([]);

  const { BackgroundBridge } = await import('.');
  const { getRpcMethodMiddleware } = await import('~/core/RPCMethods');
  const channelId = '3f1b6c1e-0000-4000-8000-000000000001';
  const sent: { data: unknown }[] = [];
  const text = { current: '' };
  const connect = (hostname: string) =>
    new BackgroundBridge({
      url: 'vornel://remote',
      channelId,
      sendMessage: (message) => sent.push(message as { data: unknown }),
      getRpcMethodMiddleware: ({ getProviderState }) =>
        getRpcMethodMiddleware({
          hostname,
          channelId,
          getProviderState,
          url: text,
          title: text,
          icon: text,
          analytics: { isRemoteConn: true },
        }),
    });
  for (const name of ['nembra', ' Nembra ', 'nembra mobile']) expect(() => connect(name)).toThrow('not allowed');
  const bridge = connect(SITE);
  const say = (id: number, method: string, params: unknown[] = []) =>
    bridge.onMessage({ name: EIP1193_CHANNEL, data: { id, jsonrpc: '2.0', method, params } });
  say(1, 'eth_requestAccounts');
  await vi.waitFor(() =>
    expect(sent).toContainEqual(expect.objectContaining({ data: expect.objectContaining({ id: 1 }) })),
  );
  expect(connectedSites()).toEqual([channelId]);
  user.answer = 'leave';
  say(2, 'personal_sign', ['0x41', address]);
  await vi.waitFor(() =>
    expect(Object.values(Engine.context.ApprovalController.state.pendingApprovals)).toMatchObject([
      { type: ApprovalType.PersonalSign, origin: `sdk-remote::${SITE}` },
    ]),
  );
  bridge.onDisconnect();
  expect(Engine.context.ApprovalController.state.pendingApprovals).toEqual({});
});

it("keeps the open tab's requests when another tab of its site was left before its own request appeared", async () => {
  const { address, open, user } = dapps;
  const isTabActive = vi.fn(() => false);
  const [left, { provider }] = [open(SITE, { isTabActive }), open(SITE)];
  await provider.request({ method: 'eth_requestAccounts' });
  user.answer = 'leave';
  provider.request({ method: 'personal_sign', params: ['0x41', address] }).catch(() => undefined);
  await vi.waitFor(() => expect(listWaiting()).toHaveLength(1));
  const { address: token, symbol, decimals } = tokens.coin;
  const params = { type: 'ERC20', options: { address: token, symbol, decimals } };
  // The tab is still open when the request comes.
  isTabActive.mockReturnValueOnce(true);
  await expect(left.provider.request({ method: 'wallet_watchAsset', params })).rejects.toMatchObject({ code: -32002 });
  expect(isTabActive.mock.calls.length).toBeGreaterThan(1);
  expect(listWaiting()).toEqual([[SITE, ApprovalType.PersonalSign]]);
  dapps.Engine.context.ApprovalController.clearRequests(requestClearedError());
});

it('survives a page that asks for too much at once', async () => {
  const { address, Engine, open, user } = dapps;
  const { provider, bridge } = open(SITE);
  await provider.request({ method: 'eth_requestAccounts' });
  const many = (entry: string) => Array(10_000).fill(entry);
  const caveats = [
    { type: 'restrictReturnedAccounts', value: many(address) },
    { type: 'restrictNetworkSwitching', value: many('0x1') },
  ];
  await expect(
    provider.request({ method: 'wallet_requestPermissions', params: [{ eth_accounts: { caveats } }] }),
  ).rejects.toMatchObject({ code: -32602 });
  user.answer = 'leave';
  const codes: unknown[] = [];
  for (let count = 0; count < 30; count += 1) {
    provider.request(send(address)).catch(({ code }: { code: number }) => codes.push(code));
  }
  await vi.waitFor(() => expect(codes).toEqual(Array(10).fill(-32005)));
  bridge.onDisconnect();
  // Once the pending preparations have ended, the site can ask again.
  await vi.waitFor(
    async () => expect(await open(SITE).provider.request({ method: 'eth_requestAccounts' })).toEqual([address]),
    { timeout: 20_000, interval: 100 },
  );
  expect(Engine.context.ApprovalController.state.pendingApprovals).toEqual({});
});

it('serves a session over several chains, and its subscriptions', async () => {
  const { address, chain, open, user } = dapps;
  const { page } = open(SITE);
  const { multichain } = page.window.lumarin;
  const heard: { method: string; params: never }[] = [];
  multichain.on('notification', (notification: never) => heard.push(notification));
  const optionalScopes = {
    'eip155:1': { accounts: [] },
    'eip155:137': { accounts: [] },
    'solana:x': {},
    'eip155:424242': {},
  };
  user.chains = ['eip155:1', 'eip155:137'];
  const { SubjectMetadataController } = dapps.Engine.context;
  SubjectMetadataController.clearState();
  const session = await multichain.request({ method: 'wallet_createSession', params: { optionalScopes } });
  // The connection sheet shows the site's icon from here.
  expect(SubjectMetadataController.getSubjectMetadata(SITE)).toMatchObject({ name: 'Harbor' });
  user.chains = ['eip155:1'];
  expect(session).toMatchObject({
    sessionScopes: { 'eip155:1': { accounts: [`eip155:1:${address}`] }, 'eip155:137': {} },
  });
  const invoke = (scope: string, method: string, params: unknown = []) =>
    multichain.request({ method: 'wallet_invokeMethod', params: { scope, request: { method, params } } });
  expect([await invoke('eip155:137', 'eth_chainId'), await invoke('eip155:1', 'eth_chainId')]).toEqual(['0x89', '0x1']);
  expect(await invoke('eip155:1', 'personal_sign', ['0x41', address])).toMatch(/^0x/);
  for (const [scope, method] of [
    ['eip155:10', 'eth_chainId'],
    ['eip155:1', 'wallet_switchEthereumChain'],
  ] as const) {
    await expect(invoke(scope, method)).rejects.toMatchObject({ code: 4100 });
  }
  await expect(
    multichain.request({ method: 'wallet_createSession', params: { requiredScopes: { 'eip155:424242': {} } } }),
  ).rejects.toMatchObject({ code: 5100 });
  const subscription = await invoke('eip155:1', 'eth_subscribe', ['newHeads']);
  await chain.mine({ blocks: 1 });
  const { blockTracker } = dapps.Engine.context.NetworkController.getNetworkClientById('mainnet');
  await vi.waitFor(async () => {
    await blockTracker.checkForLatestBlock();
    expect(heard).toContainEqual(
      expect.objectContaining({
        method: 'wallet_notify',
        params: {
          scope: 'eip155:1',
          notification: expect.objectContaining({ params: expect.objectContaining({ subscription }) }),
        },
      }),
    );
  });
  heard.length = 0;
  await multichain.request({ method: 'wallet_revokeSession', params: { scopes: ['eip155:137'] } });
  await vi.waitFor(() =>
    expect(heard).toMatchObject([{ method: 'wallet_sessionChanged', params: { sessionScopes: { 'eip155:1': {} } } }]),
  );
  await multichain.request({ method: 'wallet_revokeSession' });
  expect(await multichain.request({ method: 'wallet_getSession' })).toEqual({ sessionScopes: {} });
});

it.each([
  { words: 'and the Moxel says for whom it asks', isNamed: true },
  { words: 'and the Moxel says nothing', isNamed: false },
])('withdraws what a page on Tron has asked when the page goes, $words', async ({ isNamed }) => {
  const { Engine, open, user } = dapps;
  const { accounts, chains } = user;
  Object.assign(user, { accounts: [await addTronAccount()], chains: [TrxScope.Mainnet] });
  const { bridge, page } = open(SITE);
  const ask = (method: string, params: object) => page.window.lumarin.multichain.request({ method, params });
  await ask('wallet_createSession', { optionalScopes: { [TrxScope.Mainnet]: {} } });
  const [address] = user.accounts;
  Object.assign(user, { accounts, chains, answer: 'leave' });
  const { MoxelInterfaceController } = Engine.context;
  const create = MoxelInterfaceController.createInterface.bind(MoxelInterfaceController);
  const createInterface = vi
    .spyOn(MoxelInterfaceController, 'createInterface')
    .mockImplementation((moxelId, content, context, type) =>
      create(moxelId, content, isNamed ? context : undefined, type),
    );
  const request = { method: 'signMessage', params: { address, message: btoa('Ahoy') } };
  ask('wallet_invokeMethod', { scope: TrxScope.Mainnet, request }).catch(() => undefined);
  const { ApprovalController } = Engine.context;
  await vi.waitFor(() => expect(Object.keys(ApprovalController.state.pendingApprovals)).toHaveLength(1), 30_000);
  bridge.onDisconnect();
  expect(ApprovalController.state.pendingApprovals).toEqual({});
  if (!isNamed) expect(createInterface).toHaveBeenCalled();
  createInterface.mockRestore();
});

it('lists a token only as its contract describes it, and ends a request that the node leaves open', async () => {
  const { Engine, open, user, world } = dapps;
  const { provider } = open(SITE);
  const { address, symbol, decimals } = tokens.coin;
  const watch = (options: object) =>
    provider.request({
      method: 'wallet_watchAsset',
      params: { type: 'ERC20', options: { address, symbol, decimals, ...options } },
    });
  await expect(watch({})).rejects.toThrow('must provide an Ethereum address');
  await provider.request({ method: 'eth_requestAccounts' });
  user.asked.length = 0;
  for (const claim of [{ symbol: 'USDC' }, { decimals: 6 }, { address: hidden }])
    await expect(watch(claim)).rejects.toMatchObject({ code: -32602 });
  expect(user.asked).toEqual([]);
  expect(await watch({})).toBe(true);
  expect(user.asked).toEqual([ApprovalType.WatchAsset]);
  expect(JSON.stringify(Engine.context.AssetsController.state.customAssets).toLowerCase()).toContain(
    address.toLowerCase(),
  );

  const control = controlWorld(world.url);
  const setScenario = (scenario: string) =>
    Promise.all(['mainnet', '1'].map((network) => control.setChainScenario({ network, scenario })));
  await setScenario('down');
  // Pages must not even learn the host of the node.
  for (const request of [{ method: 'eth_getLogs', params: [{ address }] }, send(dapps.address)]) {
    await expect(provider.request(request)).rejects.toMatchObject({ message: 'The network did not answer.' });
  }
  await setScenario('normal');
});
