import {
  type Address,
  encodeFunctionData,
  erc20Abi,
  erc721Abi,
  erc1155Abi,
  getContractAddress,
  type Hex,
  hashMessage,
  parseAbi,
  toFunctionSelector,
} from 'viem';
import { mnemonicToAccount } from 'viem/accounts';
import { afterAll, beforeAll, expect, it, onTestFinished } from 'vitest';
import {
  compileContract,
  connectToChain,
  type LocalWorld,
  readContract,
  stablecoins,
  startLocalWorld,
  testWallets,
  tokens,
} from '..';
import { readChainIndex } from './ChainIndex';
import { FreshChain } from './FreshChain';
import { localAddress } from './keys';
import { chainSetups } from './setups';
import { startingBalances } from './startingBalances';
import { beginsBlank, startingTokens } from './startingState';
import { BATCH_EXECUTOR } from './tokens';

const [alice, bob] = testWallets.manyAccounts.addresses;

let world: LocalWorld;
let chain: ReturnType<typeof connectToChain>;
beforeAll(async () => {
  world = await startLocalWorld({ blocks: 'instant' });
  chain = connectToChain({ worldUrl: world.url, chainId: 1 });
});
afterAll(() => world.stop());

it('has its tokens at their listed addresses, readable with one multicall', async () => {
  const [owner] = testWallets.funded.addresses;
  const facts = await chain.multicall({
    allowFailure: false,
    contracts: Object.values(tokens).flatMap(({ address }) => [
      { address, abi: erc20Abi, functionName: 'symbol' } as const,
      { address, abi: erc20Abi, functionName: 'decimals' } as const,
      { address, abi: erc20Abi, functionName: 'balanceOf', args: [owner] } as const,
    ]),
  });
  expect(facts).toEqual(
    Object.values(tokens).flatMap(({ symbol, decimals }) => [symbol, decimals, 2500n * 10n ** BigInt(decimals)]),
  );
});

const chainIds = [...new Set([777, ...chainSetups.flatMap(({ chainIds }) => (chainIds === 'all' ? [] : chainIds))])];

it.each(chainIds)('chain %i starts with the state that the stand-ins reported before', async (chainId) => {
  const started = connectToChain({ worldUrl: world.url, chainId });
  for (const { address, symbol, decimals } of startingTokens(chainId)) {
    const read = (functionName: 'symbol' | 'decimals') =>
      started.readContract({ address, abi: erc20Abi, functionName });
    expect([await read('symbol'), await read('decimals')]).toEqual([symbol, decimals]);
  }

  const index = await readChainIndex({ worldUrl: world.url, hasChainStarted: () => true }, { chainId });
  expect(index.tokens.map(({ symbol }) => symbol)).toEqual(startingTokens(chainId).map(({ symbol }) => symbol));
  const history = JSON.stringify(index.transactions);
  const accounts = Object.values(testWallets).flatMap(({ addresses }) =>
    addresses.map((address) => address.toLowerCase() as Address),
  );
  for (const address of accounts.filter((account) => beginsBlank(chainId, account))) {
    expect(history).not.toContain(address);
    expect(await started.getBalance({ address })).toBe(startingBalances.get(address) ?? 0n);
  }
});

it('has a USDT whose approve returns nothing, and changes an allowance only from or to zero', async () => {
  const approval = (amount: bigint) => ({
    account: alice,
    to: stablecoins.usdt.address,
    data: encodeFunctionData({ abi: erc20Abi, functionName: 'approve', args: [bob, amount] }),
  });
  expect(await chain.call(approval(5n))).toEqual({ data: undefined });
  await chain.sendTransactionSync(approval(5n));
  await expect(chain.call(approval(6n))).rejects.toThrow('reverted');
  await chain.sendTransactionSync(approval(0n));
  await chain.sendTransactionSync(approval(6n));
  const allowance = { abi: erc20Abi, functionName: 'allowance', args: [alice, bob] } as const;
  expect(await chain.readContract({ ...allowance, address: stablecoins.usdt.address })).toBe(6n);
});

it("deploys a test's own contract, and reports compiler errors", async () => {
  const boaster = await compileContract(`
    import "Token.sol";
    contract Boaster is Token("Boaster", "BOAST", 0) {
      function balanceOf(address) public pure override returns (uint256) { return 7; }
    }`);
  const address = await chain.deploy(boaster);
  expect(await chain.readContract({ address, abi: erc20Abi, functionName: 'balanceOf', args: [bob] })).toBe(7n);
  await expect(compileContract('contract Broken { uint x = y; }')).rejects.toThrow('Undeclared identifier');
});

it('places a contract at a fixed address, with its constructor run', async () => {
  const contract = await compileContract(`
    contract Child {}
    contract Till {
      address public immutable self = address(this);
      address public child = address(new Child());
      uint256 public price;
      constructor(uint256 price_) { price = price_; }
    }`);
  const address = localAddress('till');
  await new FreshChain(1, `${world.url}/chains/1`).place({ contract, address, args: [12n] });
  const read = (functionName: string) => chain.readContract({ address, abi: contract.abi, functionName });
  const child = getContractAddress({ from: address, nonce: 1n });
  expect(await Promise.all(['self', 'child', 'price'].map(read))).toEqual([address, child, 12n]);
});

it('moves tokens only as far as the owner allows', async () => {
  const token = await chain.deploy('Token', ['Shell', 'SHELL', 2]);
  const shared = { address: token, abi: erc20Abi } as const;
  await chain.mint({ token, to: alice, amount: 100n });
  // Wait for the receipt: even a chain that mines at once returns the hash before the block.
  await chain.writeContractSync({ ...shared, account: alice, functionName: 'transfer', args: [bob, 30n] });
  await chain.writeContractSync({ ...shared, account: alice, functionName: 'approve', args: [bob, 50n] });
  await chain.writeContractSync({ ...shared, account: bob, functionName: 'transferFrom', args: [alice, bob, 50n] });
  const tooMuch = { ...shared, account: bob, functionName: 'transferFrom', args: [alice, bob, 1n] } as const;
  await expect(chain.simulateContract(tooMuch)).rejects.toThrow('allowance too small');
  expect(await chain.readContract({ ...shared, functionName: 'balanceOf', args: [bob] })).toBe(80n);
});

it('transfers ERC-721 and ERC-1155 tokens', async () => {
  const pieces = await chain.deploy('Collectible', ['Birds', 'BIRD']);
  const editions = await chain.deploy('Edition', ['Stamps']);
  const mintPiece = { address: pieces, functionName: 'mint', args: [alice, 7n, 'data:,bird'] };
  const mintEdition = { address: editions, functionName: 'mint', args: [alice, 3n, 10n, 'data:,stamp'] };
  await chain.writeContractSync({ account: alice, ...mintPiece, abi: (await readContract('Collectible')).abi });
  await chain.writeContractSync({ account: alice, ...mintEdition, abi: (await readContract('Edition')).abi });

  const piece = { address: pieces, abi: erc721Abi } as const;
  const theft = { ...piece, account: bob, functionName: 'transferFrom', args: [alice, bob, 7n] } as const;
  await expect(chain.simulateContract(theft)).rejects.toThrow('not allowed');
  await chain.writeContractSync({ ...piece, account: alice, functionName: 'safeTransferFrom', args: [alice, bob, 7n] });
  expect(await chain.readContract({ ...piece, functionName: 'ownerOf', args: [7n] })).toBe(bob);

  const edition = { address: editions, abi: erc1155Abi } as const;
  const gift = { functionName: 'safeTransferFrom', args: [alice, bob, 3n, 4n, '0x'] } as const;
  await chain.writeContractSync({ ...edition, account: alice, ...gift });
  const owners = {
    functionName: 'balanceOfBatch',
    args: [
      [alice, bob],
      [3n, 3n],
    ],
  } as const;
  expect(await chain.readContract({ ...edition, ...owners })).toEqual([6n, 4n]);
});

it("confirms what an upgraded account's own key has signed, as contracts ask every account with code", async () => {
  const signer = mnemonicToAccount(testWallets.manyAccounts.recoveryPhrase);
  await chain.setCode({ address: alice, bytecode: `0xef0100${BATCH_EXECUTOR.slice(2)}` });
  onTestFinished(() => chain.setCode({ address: alice, bytecode: '0x' }));
  const [hash, other] = [hashMessage('yes'), hashMessage('no')];
  const abi = parseAbi(['function isValidSignature(bytes32, bytes) view returns (bytes4)']);
  const ask = (signature: Hex) =>
    chain.readContract({ address: alice, abi, functionName: 'isValidSignature', args: [hash, signature] });
  expect(await ask(await signer.sign({ hash }))).toBe(toFunctionSelector(abi[0]));
  expect(await ask(await signer.sign({ hash: other }))).toBe('0xffffffff');
});
