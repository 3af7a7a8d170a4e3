import { sampleAccount, TestRootMessenger, type TestRootMessengerOf } from '@nembra/test-kit';
import { expect, it, vi } from 'vitest';
import { type Nft, NftController, type NftControllerMessenger } from '.';

const owner = sampleAccount.address.toLowerCase();
const nft: Nft = { address: `0x${'a'.repeat(40)}`, tokenId: '1', chainId: '0x1', standard: 'ERC721' };

it.each([
  { later: 0n, isOwned: false },
  { later: undefined, isOwned: true },
])('of two checks, keeps what the later was told, unless that is $later', async ({ later, isOwned }) => {
  const root: TestRootMessengerOf<NftControllerMessenger> = new TestRootMessenger();
  const answers: ((amounts: (bigint | undefined)[]) => void)[] = [];
  root.answer({
    'NetworkController:getNetworkClientById': () =>
      ({ configuration: { chainId: '0x1' }, blockTracker: { checkForLatestBlock: async () => '0x1' } }) as never,
    'AssetsContractController:getNftHoldings': () => new Promise((resolve) => answers.push(resolve)),
  });
  const controller = new NftController({
    messenger: root.createChild('NftController', {
      actions: ['NetworkController:getNetworkClientById', 'AssetsContractController:getNftHoldings'],
      events: ['PreferencesController:stateChange', 'TransactionController:transactionConfirmed'],
    }) as NftControllerMessenger,
    state: { allNfts: { [owner]: { '0x1': [nft] } } },
    defaultIpfsGateway: '',
  });
  const check = async () => {
    const count = answers.length;
    const checking = controller.checkAndUpdateAllNftsOwnershipStatus('mainnet', { userAddress: owner });
    await vi.waitFor(() => expect(answers).toHaveLength(count + 1));
    return { checking, answer: answers[count]! };
  };
  const [first, second] = [await check(), await check()];
  second.answer([later]);
  await second.checking;
  first.answer([1n]);
  await first.checking;
  expect(controller.state.allNfts[owner]?.['0x1']?.[0]?.isCurrentlyOwned).toBe(isOwned);
});
