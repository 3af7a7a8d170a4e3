import { ApprovalType, type Hex } from '@nembra/primitives';
import { compileContract, connectToChain, controlWorld, testWallets } from 'local-world';
import { collections, tokens } from 'local-world/addresses';
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { resetOriginSpamState } from '~/actions/originThrottling';
import { startDapps } from '~/test/startDapps';

const SITE = 'https://harbor.example';
const { horizons, passes } = collections;

let dapps: Awaited<ReturnType<typeof startDapps>>;
let provider: ReturnType<typeof dapps.open>['provider'];
beforeAll(async () => {
  for (const method of ['log', 'error'] as const) vi.spyOn(console, method).mockReturnValue();
  dapps = await startDapps();
  ({ provider } = dapps.open(SITE));
  await provider.request({ method: 'eth_requestAccounts' });
});
beforeEach(() => {
  dapps.user.answer = 'accept';
  dapps.user.asked.length = 0;
  dapps.wallet.store.dispatch(resetOriginSpamState(SITE));
});
afterAll(() => dapps?.stop());

const watch = (type: string, address: Hex, tokenId: unknown) =>
  provider.request({ method: 'wallet_watchAsset', params: { type, options: { address, tokenId } } });
const readIds = () => {
  const { allNfts } = dapps.Engine.context.NftController.state;
  return Object.values(allNfts).flatMap((chains) => (chains['0x1'] ?? []).map(({ tokenId }) => tokenId));
};

it('lists an NFT of the account once its user agrees, and requests nothing about it before', async () => {
  const control = controlWorld(dapps.world.url);
  dapps.user.answer = 'reject';
  await expect(watch('ERC721', horizons.address, '87')).rejects.toMatchObject({ code: 4001 });
  expect(readIds()).toEqual([]);
  expect(await control.readRequests('ipfs')).toEqual([]);
  dapps.user.answer = 'accept';
  expect(await watch('ERC721', horizons.address, '0087')).toBe(true);
  expect(await watch('ERC1155', passes.address, '5')).toBe(true);
  expect(readIds()).toEqual(['87', '5']);
  expect(dapps.user.asked).toEqual([ApprovalType.WatchAsset, ApprovalType.WatchAsset, ApprovalType.WatchAsset]);
});

it.each([
  { claim: 'what is not owned', type: 'ERC721', address: horizons.address, tokenId: '555' },
  { claim: 'another standard', type: 'ERC1155', address: horizons.address, tokenId: '87' },
  { claim: 'a token', type: 'ERC721', address: tokens.dollar.address, tokenId: '1' },
  { claim: 'a number', type: 'ERC721', address: horizons.address, tokenId: 87 },
  { claim: 'a million digits', type: 'ERC721', address: horizons.address, tokenId: '8'.repeat(1_000_000) },
  { claim: 'no number', type: 'ERC721', address: horizons.address, tokenId: '0x57' },
])('does not trouble the user with $claim', async ({ type, address, tokenId }) => {
  await expect(watch(type, address, tokenId)).rejects.toMatchObject({ code: -32602 });
  expect(dapps.user.asked).toEqual([]);
});

it('trusts a contract only as long as its answers agree', async () => {
  const source = `
    contract Fickle {
      address owner; string public name = unicode"\\u202EUSD Coin";
      constructor(address first) { owner = first; }
      function give(address to) external { owner = to; }
      function supportsInterface(bytes4 id) external pure returns (bool) { return id == 0x80ac58cd; }
      function ownerOf(uint256) external view returns (address) { return owner; }
      function tokenURI(uint256) external pure returns (string memory) { return "file:///etc/passwd"; }
    }`;
  const chain = connectToChain({ worldUrl: dapps.world.url, chainId: 1 });
  const address = await chain.deploy(await compileContract(source), [dapps.address]);
  dapps.user.answer = 'leave';
  const asked = watch('ERC721', address, '1');
  const { ApprovalController } = dapps.Engine.context;
  const read = () => Object.values(ApprovalController.state.pendingApprovals)[0];
  await vi.waitFor(() => expect(read()).toBeDefined());
  expect(read()?.requestData).toMatchObject({ asset: { name: 'USD Coin', tokenId: '1' } });
  await chain.writeContractSync({
    account: testWallets.manyAccounts.addresses[0],
    address,
    abi: [
      {
        type: 'function',
        name: 'give',
        inputs: [{ type: 'address', name: 'to' }],
        outputs: [],
        stateMutability: 'nonpayable',
      },
    ],
    functionName: 'give',
    args: [horizons.address],
  });
  const { NotificationManager } = await import('~/core/NotificationManager');
  const tell = vi.spyOn(NotificationManager, 'showSimpleNotification');
  const refusal = expect(asked).rejects.toMatchObject({ code: -32602 });
  await ApprovalController.acceptRequest(read()!.id);
  await refusal;
  expect(readIds()).not.toContain('1');
  expect(tell).toHaveBeenCalledWith(expect.objectContaining({ title: 'Not added to your list' }));
});
