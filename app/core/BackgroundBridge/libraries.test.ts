import { InpageBridgeWeb3 } from '@nembra/page-provider';
import { BrowserProvider, Contract, ContractFactory, parseEther as parse, verifyMessage as verify } from 'ethers';
import { readContract, tokens } from 'local-world';
import { createStore as createProviderStore } from 'mipd';
import {
  createPublicClient,
  createWalletClient,
  custom,
  defineChain,
  encodeFunctionData,
  erc20Abi,
  parseEther,
  UserRejectedRequestError,
  verifyMessage,
  verifyTypedData,
} from 'viem';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { resetOriginSpamState } from '~/actions/originThrottling';
import { startDapps } from '~/test/startDapps';

let dapps: Awaited<ReturnType<typeof startDapps>>;
beforeAll(async () => {
  for (const method of ['log', 'error'] as const) vi.spyOn(console, method).mockReturnValue();
  dapps = await startDapps();
});
afterAll(() => dapps?.stop());

const SHOP = `0x${'77'.repeat(20)}` as const;

it('is found, connects, signs and pays with viem', async () => {
  const { address, chain, open } = dapps;
  const { page } = open('https://harbor.example');
  // A web view does this once the page has loaded.
  page.run(InpageBridgeWeb3);
  vi.stubGlobal('window', page.window);
  const [found, ...others] = createProviderStore().getProviders();
  expect(others).toEqual([]);
  vi.unstubAllGlobals();
  expect(found?.info).toMatchObject({ name: 'Lumarin', rdns: expect.any(String) });
  const client = createWalletClient({
    transport: custom(found!.provider as never),
    chain: defineChain({ ...chain.chain }),
  });
  expect(await client.getAddresses()).toEqual([]);
  expect(await client.requestAddresses()).toEqual([address]);
  const signature = await client.signMessage({ account: address, message: 'Ahoy' });
  expect(await verifyMessage({ address, message: 'Ahoy', signature })).toBe(true);
  const note = {
    domain: { name: 'Harbor', chainId: 1 },
    types: { Note: [{ name: 'text', type: 'string' }] },
    primaryType: 'Note',
    message: { text: 'Ahoy' },
  } as const;
  const typed = await client.signTypedData({ account: address, ...note });
  expect(await verifyTypedData({ address, signature: typed, ...note })).toBe(true);
  const hash = await client.sendTransaction({ account: address, to: SHOP, value: parseEther('1.5') });
  const reader = createPublicClient({
    transport: custom(found!.provider as never),
    chain: client.chain,
    pollingInterval: 50,
  });
  expect(await reader.waitForTransactionReceipt({ hash })).toMatchObject({ status: 'success' });
  expect(await chain.getBalance({ address: SHOP })).toBe(parseEther('1.5'));
});

it('connects, signs, deploys, calls and hears events with ethers', async () => {
  const { address, chain, open } = dapps;
  const { provider } = open('https://lantern.example');
  const browser = new BrowserProvider(provider as never);
  const signer = await browser.getSigner();
  expect(signer.address).toBe(address);
  expect(verify('Ahoy', await signer.signMessage('Ahoy'))).toBe(address);
  const { abi, bytecode } = await readContract('Token');
  const factory = new ContractFactory(abi as never, bytecode, signer);
  const deployed = await factory.deploy('Shell', 'SHL', 18);
  await deployed.waitForDeployment();
  const token = new Contract(await deployed.getAddress(), abi as never, signer);
  const sent = await token.getFunction('mint')(SHOP, parse('2'));
  const receipt = await sent.wait();
  expect(receipt.status).toBe(1);
  expect(await token.getFunction('balanceOf')(SHOP)).toBe(parse('2'));
  // The page sees what others did once it has received their block.
  await chain.mint({ token: tokens.coin.address, to: SHOP, amount: 5n });
  // The library may answer `getBlockNumber` from its cache, so the page asks the node itself.
  await browser.send('eth_blockNumber', []);
  const coin = new Contract(tokens.coin.address, abi as never, browser);
  expect(await coin.getFunction('balanceOf')(SHOP)).toBe(5n);
  const [event] = await token.queryFilter('Transfer', receipt.blockNumber);
  expect(event).toMatchObject({ transactionHash: sent.hash });
});

it("adds a network and switches to it, and reports a refusal as the library's own error", async () => {
  const { address, chain, open, user, world } = dapps;
  const { provider } = open('https://harbor.example');
  const { provider: neighbour } = open('https://neighbour.example');
  const client = createWalletClient({ transport: custom(provider as never), chain: chain.chain });
  const reef = defineChain({
    id: 7777,
    name: 'Reef',
    nativeCurrency: { name: 'Reef', symbol: 'REEF', decimals: 18 },
    rpcUrls: { default: { http: [`${world.url}/chains/7777`] } },
  });
  const changes: string[] = [];
  provider.on('chainChanged', (chainId: string) => changes.push(chainId));
  neighbour.on('chainChanged', (chainId: string) => changes.push(`neighbour ${chainId}`));
  await expect(client.switchChain(reef)).rejects.toMatchObject({ code: 4902 });
  user.answer = 'reject';
  await expect(client.addChain({ chain: reef })).rejects.toThrow(UserRejectedRequestError);
  await expect(client.signMessage({ account: address, message: 'No' })).rejects.toThrow(UserRejectedRequestError);
  const browser = new BrowserProvider(provider as never);
  await expect((await browser.getSigner()).signMessage('No')).rejects.toMatchObject({ code: 'ACTION_REJECTED' });
  user.answer = 'accept';
  dapps.wallet.store.dispatch(resetOriginSpamState('https://harbor.example'));
  const { NetworkEnablementController } = dapps.Engine.context;
  const shown = NetworkEnablementController.listPopularEvmNetworks().filter((id) =>
    NetworkEnablementController.isNetworkEnabled(id),
  );
  await client.addChain({ chain: reef });
  expect([await client.getChainId(), await neighbour.request({ method: 'eth_chainId' })]).toEqual([7777, '0x1']);
  await client.switchChain({ id: 1 });
  await client.switchChain({ id: 7777 });
  await vi.waitFor(() => expect(changes).toEqual(['0x1e61', '0x1', '0x1e61']));
  expect(dapps.Engine.context.NetworkController.state.selectedNetworkClientId).toBe('mainnet');
  expect(shown.length).toBeGreaterThan(0);
  expect(shown.every((id) => NetworkEnablementController.isNetworkEnabled(id))).toBe(true);
  await client.switchChain({ id: 1 });
});

it('sends calls that are all executed or none', async () => {
  const { address, chain, open } = dapps;
  const { provider } = open('https://harbor.example');
  const client = createWalletClient({ transport: custom(provider as never), chain: chain.chain, pollingInterval: 50 });
  const capabilities = await client.getCapabilities({ account: address, chainId: 1 });
  expect(capabilities).toMatchObject({ atomic: { status: 'ready' } });
  const token = tokens.dollar.address;
  const call = (functionName: 'approve' | 'transfer', amount: bigint) => ({
    to: token,
    data: encodeFunctionData({ abi: erc20Abi, functionName, args: [SHOP, amount] }),
  });
  const read = (functionName: 'allowance' | 'balanceOf') =>
    chain.readContract({
      address: token,
      abi: erc20Abi,
      functionName,
      args: functionName === 'allowance' ? [address, SHOP] : [SHOP],
    } as never);
  const { id } = await client.sendCalls({ account: address, calls: [call('approve', 5n), call('transfer', 7n)] });
  expect(await client.waitForCallsStatus({ id })).toMatchObject({ status: 'success', atomic: true, receipts: [{}] });
  expect([await read('allowance'), await read('balanceOf')]).toEqual([5n, 7n]);

  const failing = await client.sendCalls({
    account: address,
    forceAtomic: true,
    calls: [call('approve', 9n), call('transfer', 2n ** 200n)],
  });
  expect(await client.waitForCallsStatus({ id: failing.id })).toMatchObject({ status: 'failure', statusCode: 500 });
  expect([await read('allowance'), await read('balanceOf')]).toEqual([5n, 7n]);
});
