import { BrowserProvider, Contract, ContractFactory, parseEther as parse, verifyMessage as verify } from 'ethers';
import { readContract } from 'local-world';
import { createStore as createProviderStore } from 'mipd';
import { createPublicClient, createWalletClient, custom, defineChain, parseEther, verifyMessage } from 'viem';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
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
  vi.stubGlobal('window', page.window);
  const [found] = createProviderStore().getProviders();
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
  const { address, open } = dapps;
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
  const [event] = await token.queryFilter('Transfer', receipt.blockNumber);
  expect(event).toMatchObject({ transactionHash: sent.hash });
});
