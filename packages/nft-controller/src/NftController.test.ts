import { sampleAccount, TestRootMessenger, type TestRootMessengerOf } from '@nembra/test-kit';
import { beforeEach, expect, it, vi } from 'vitest';
import { type Nft, NftController, type NftControllerMessenger } from '.';

const owner = sampleAccount.address.toLowerCase();
const nft: Nft = { address: `0x${'a'.repeat(40)}`, tokenId: '1', chainId: '0x1', standard: 'ERC721' };

let controller: NftController;
/** Answers the pending ownership checks. */
let answers: ((amounts: (bigint | undefined)[]) => void)[];

beforeEach(() => {
  const root: TestRootMessengerOf<NftControllerMessenger> = new TestRootMessenger();
  answers = [];
  root.answer({
    'NetworkController:findNetworkClientIdByChainId': () => 'mainnet',
    'NetworkController:getNetworkClientById': () =>
      ({ configuration: { chainId: '0x1' }, blockTracker: { checkForLatestBlock: async () => '0x1' } }) as never,
    'AssetsContractController:getNftHoldings': () => new Promise((resolve) => answers.push(resolve)),
    'AssetsContractController:getTokenStandardAndDetails': async () => ({ standard: 'ERC721' }) as never,
    'AssetsContractController:getERC721TokenURI': async () => '',
    'AssetsContractController:getERC721AssetName': async () => 'Horizons',
    'AssetsContractController:getERC721AssetSymbol': async () => 'HRZ',
  });
  controller = new NftController({
    messenger: root.createChild('NftController', {
      actions: [
        'NetworkController:findNetworkClientIdByChainId',
        'NetworkController:getNetworkClientById',
        'AssetsContractController:getNftHoldings',
        'AssetsContractController:getTokenStandardAndDetails',
        'AssetsContractController:getERC721TokenURI',
        'AssetsContractController:getERC721AssetName',
        'AssetsContractController:getERC721AssetSymbol',
      ],
      events: ['PreferencesController:stateChange', 'TransactionController:transactionConfirmed'],
    }) as NftControllerMessenger,
    state: { allNfts: { [owner]: { '0x1': [nft] } } },
    defaultIpfsGateway: '',
  });
});

/** Starts the work, waits for its ownership check, and returns the function that answers it. */
async function start(work: () => Promise<void>) {
  const count = answers.length;
  const running = work();
  await vi.waitFor(() => expect(answers).toHaveLength(count + 1));
  return async (amount: bigint | undefined) => {
    answers[count]?.([amount]);
    await running;
  };
}
const check = () => controller.checkAndUpdateAllNftsOwnershipStatus('mainnet', { userAddress: owner });
const add = () => controller.addNft(nft.address, nft.tokenId, 'mainnet', { userAddress: owner });
const isOwned = () => controller.state.allNfts[owner]?.['0x1']?.[0]?.isCurrentlyOwned;

it.each([
  { later: 0n, expected: false },
  { later: undefined, expected: true },
])('of two checks, keeps the later result, unless that is $later', async ({ later, expected }) => {
  const [answerFirst, answerSecond] = [await start(check), await start(check)];
  await answerSecond(later);
  await answerFirst(1n);
  expect(isOwned()).toBe(expected);
});

it('keeps an NFT that came back and was added manually during an earlier check', async () => {
  const answerCheck = await start(check);
  const answerAdding = await start(add);
  await answerAdding(1n);
  await answerCheck(0n);
  expect(isOwned()).toBe(true);
});
