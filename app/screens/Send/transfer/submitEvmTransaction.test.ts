import { mnemonicPhraseToBytes } from '@nembra/keyring-controller';
import { testWallets } from 'local-world';
import { BANK } from 'local-world/addresses';
import { erc721Abi, erc1155Abi, getAddress, parseAbi } from 'viem';
import { expect, it, onTestFinished, vi } from 'vitest';
import { startAppWorld } from '~/test/startAppWorld';
import type { SendAsset } from '../types';

const MINT_ABI = parseAbi([
  'function mint(address to, uint256 id, string uri)',
  'function mint(address to, uint256 id, uint256 value, string uri)',
]);
// An id beyond the range of JavaScript numbers.
const ID = 2n ** 200n + 10n;

it('transfers a unique token and part of an edition on chain', async () => {
  const {
    world,
    chains: [chain],
  } = await startAppWorld(1);
  onTestFinished(() => world.stop());
  const { EngineService } = await import('~/core/EngineService');
  const { Engine } = await import('~/core/Engine');
  const { ReduxService } = await import('~/core/redux/ReduxService');
  const { createStore } = await import('~/store/createStore');
  const { submitEvmTransaction } = await import('./submitEvmTransaction');
  for (const method of ['log', 'error'] as const) vi.spyOn(console, method).mockReturnValue();

  const { recoveryPhrase, password, addresses } = testWallets.funded;
  const [from, to] = [addresses[0], getAddress(`0x${'77'.repeat(20)}`)];
  const [art, edition] = [await chain.deploy('Collectible', ['Art', 'ART']), await chain.deploy('Edition', ['Prints'])];
  const mint = { account: BANK, abi: MINT_ABI, functionName: 'mint' } as const;
  await chain.writeContractSync({ ...mint, address: art, args: [from, ID, ''] });
  await chain.writeContractSync({ ...mint, address: edition, args: [from, ID, 30n, ''] });

  ReduxService.store = createStore();
  await EngineService.start();
  onTestFinished(() => Engine.destroyEngine());
  const { KeyringController, TransactionController } = Engine.context;
  await KeyringController.createNewVaultAndRestore(password, mnemonicPhraseToBytes(recoveryPhrase));

  async function send(token: SendAsset, value?: string) {
    await submitEvmTransaction({ asset: { ...token, tokenId: String(ID) }, chainId: '0x1', from, to, value });
    const find = (id?: string) =>
      TransactionController.state.transactions.find((one) => (id ? one.id === id : one.status === 'unapproved'))!;
    const { id, type } = find();
    await Engine.acceptPendingApproval(id, undefined, { waitForResult: true, handleErrors: false });
    await vi.waitFor(() => expect(find(id).hash).toBeDefined(), 30_000);
    await chain.waitForTransactionReceipt({ hash: find(id).hash! });
    return type;
  }

  expect(await send({ address: art, standard: 'ERC721' })).toBe('tokenMethodTransferFrom');
  expect(await chain.readContract({ address: art, abi: erc721Abi, functionName: 'ownerOf', args: [ID] })).toBe(to);
  expect(await send({ address: edition, standard: 'ERC1155' }, '12')).toBe('tokenMethodSafeTransferFrom');
  const args = [to, ID] as const;
  expect(await chain.readContract({ address: edition, abi: erc1155Abi, functionName: 'balanceOf', args })).toBe(12n);
});
