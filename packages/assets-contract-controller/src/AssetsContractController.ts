/*
 * Encodes questions about token contracts as calls, sends them through a network client's provider
 * and decodes the raw answers. Single reads share `#read`, which throws if the decoder finds no
 * value. The batch methods send their questions together and match answers to questions by
 * position, so the order of both lists must stay in step. A reader is opened for each request and
 * no answers are kept. Methods named in `EXPOSED_METHODS` can also be called through the
 * messenger, the others only on the instance.
 */
import {
  callAll,
  createNodeReader,
  decodeDecimals,
  decodeLabel,
  decodeWholeNumber,
  type NodeReader,
  readBalances,
} from '@nembra/assets-controller';
import type { ActionsOf, Messenger } from '@nembra/controller-host';
import type { NetworkControllerActions } from '@nembra/network-controller';
import { type Hex, isHex, isRevert, resemblesAddress } from '@nembra/primitives';
import { decodeAbiParameters, type EncodeFunctionDataParameters, encodeFunctionData } from 'viem';
import { abi } from './abi';

export type TokenStandard = 'ERC20' | 'ERC721' | 'ERC1155';

/**
 * Name and symbol stay undefined if the contract's answers can't be decoded. An ERC-721 result
 * carries no balance.
 */
export type TokenStandardAndDetails = {
  standard: TokenStandard;
  name?: string;
  symbol?: string;
  /** The decimals of an ERC-20 token, if it reports them. */
  decimals?: number;
  /** The user's balance of an ERC-20 token or of the given ERC-1155 token, in smallest units. */
  balance?: bigint;
};

/**
 * This list feeds both the handlers registered in the constructor and the action types below. `as
 * const` keeps the literal names that those types need.
 */
const EXPOSED_METHODS = [
  'getBalancesInSingleCall',
  'getERC721AssetName',
  'getERC721AssetSymbol',
  'getERC721TokenURI',
  'getERC1155TokenURI',
  'getNftHoldings',
  'getTokenStandardAndDetails',
] as const;

/** An NFT whose balance is requested. `standard` is absent if unknown. */
export type NftQuestion = { address: string; tokenId: string; standard?: 'ERC721' | 'ERC1155' };

export type AssetsContractControllerActions = ActionsOf<
  'AssetsContractController',
  AssetsContractController,
  (typeof EXPOSED_METHODS)[number]
>;

export type AssetsContractControllerMessenger = Messenger<
  'AssetsContractController',
  AssetsContractControllerActions | NetworkControllerActions
>;

/**
 * The arguments are typed loosely and cast in `toCall`, so the compiler doesn't check a name or
 * its arguments against the ABI. A mismatch only shows when the call is encoded.
 */
type Question = Pick<EncodeFunctionDataParameters, 'functionName' | 'args'>;

/**
 * The order matters: `getTokenStandardAndDetails` reads the three answers by position. The last id
 * is one that ERC-165 says no contract may support, so a yes to it exposes a contract that agrees
 * to everything.
 */
const INTERFACE_IDS = { ERC721: '0x80ac58cd', ERC1155: '0xd9b67a26', none: '0xffffffff' } as const;

/**
 * Reads token contracts on the given network, or else on the selected one. Throws if a contract gives no valid
 * answer.
 */
export class AssetsContractController {
  readonly name = 'AssetsContractController';
  readonly #messenger: AssetsContractControllerMessenger;

  constructor({ messenger }: { messenger: AssetsContractControllerMessenger }) {
    this.#messenger = messenger;
    messenger.registerMethodActionHandlers(this, EXPOSED_METHODS);
  }

  getERC20BalanceOf(tokenAddress: string, userAddress: string, networkClientId?: string): Promise<bigint> {
    const question = { functionName: 'balanceOf', args: [userAddress.toLowerCase()] };
    return this.#read(tokenAddress, question, decodeWholeNumber, networkClientId);
  }

  /** The spender's present allowance, in smallest units. */
  getERC20Allowance(tokenAddress: string, owner: string, spender: string, networkClientId?: string): Promise<bigint> {
    const question = { functionName: 'allowance', args: [checkAddress(owner), checkAddress(spender)] };
    return this.#read(tokenAddress, question, decodeWholeNumber, networkClientId);
  }

  getERC20TokenDecimals(address: string, networkClientId?: string): Promise<number> {
    return this.#read(address, { functionName: 'decimals' }, decodeDecimals, networkClientId);
  }

  getERC20TokenName(address: string, networkClientId?: string): Promise<string> {
    return this.#read(address, { functionName: 'name' }, decodeLabel, networkClientId);
  }

  getERC721AssetName(address: string, networkClientId?: string): Promise<string> {
    return this.getERC20TokenName(address, networkClientId);
  }

  /** Reads a contract's symbol. Works for ERC-20 tokens too. */
  getERC721AssetSymbol(address: string, networkClientId?: string): Promise<string> {
    return this.#read(address, { functionName: 'symbol' }, decodeLabel, networkClientId);
  }

  /**
   * `async` turns the error that `BigInt` throws for a malformed token id into a rejected promise.
   */
  async getERC721TokenURI(address: string, tokenId: string, networkClientId?: string): Promise<string> {
    return this.#read(address, { functionName: 'tokenURI', args: [BigInt(tokenId)] }, decodeText, networkClientId);
  }

  /**
   * The text is returned as the contract gives it. ERC-1155 allows an "{id}" placeholder in it,
   * which the caller has to fill in.
   */
  async getERC1155TokenURI(address: string, tokenId: string, networkClientId?: string): Promise<string> {
    return this.#read(address, { functionName: 'uri', args: [BigInt(tokenId)] }, decodeText, networkClientId);
  }

  /** Reads token balances with one request. Returns only non-zero balances, by token address. */
  async getBalancesInSingleCall(
    userAddress: string,
    tokenAddresses: readonly string[],
    networkClientId?: string,
  ): Promise<Record<string, bigint>> {
    const owner = checkAddress(userAddress);
    // Also read the coin's balance: if it is missing, the node is down and the account isn't just empty.
    const questions = [{ owner }, ...tokenAddresses.map((token) => ({ owner, token: checkAddress(token) }))];
    // The coin was asked first, so after this split `amounts[i]` belongs to `tokenAddresses[i]`.
    const [coins, ...amounts] = await readBalances(this.#open(networkClientId), questions);
    if (coins === undefined) throw new Error('The node gave no balance');
    // Keys keep the caller's spelling, not the lowercase form that was sent. Zero and unread
    // balances are both left out: 5n for A and 0n for B give only A.
    return Object.fromEntries(
      tokenAddresses.flatMap((token, index) => (amounts[index] ? [[token, amounts[index]]] : [])),
    );
  }

  /**
   * Reads an account's balance of each NFT, in the order of the questions. Undefined means unknown, for example
   * because the node is down.
   */
  async getNftHoldings(
    userAddress: string,
    pieces: readonly NftQuestion[],
    networkClientId?: string,
  ): Promise<(bigint | undefined)[]> {
    const owner = checkAddress(userAddress);
    const node = this.#open(networkClientId);
    // A piece of unknown standard is asked for its owner, like an ERC-721 one.
    const calls = pieces.map(({ address, tokenId, standard }) =>
      standard === 'ERC1155'
        ? toCall(address, { functionName: 'balanceOf', args: [owner, BigInt(tokenId)] })
        : toCall(address, { functionName: 'ownerOf', args: [BigInt(tokenId)] }),
    );
    const answers = await callAll(node, calls);
    // Only an unreadable answer costs a second call, which tells a revert (0n) from a failed
    // connection (undefined).
    return Promise.all(
      answers.map(async (answer, index) => {
        const value = decodeWholeNumber(answer);
        // The contract reverts for a burned NFT, which has no owner.
        if (value === undefined) return (await isRefused(node, calls[index]!)) ? 0n : undefined;
        if (pieces[index]?.standard === 'ERC1155') return value;
        // The owner arrives as a padded 32-byte word. Comparing numbers ignores padding and letter
        // case: an address ending in 0a after zeros is 10n on both sides.
        return value === BigInt(owner) ? 1n : 0n;
      }),
    );
  }

  async getTokenStandardAndDetails(
    tokenAddress: string,
    userAddress?: string,
    tokenId?: string,
    networkClientId?: string,
  ): Promise<TokenStandardAndDetails> {
    const owner = userAddress ? checkAddress(userAddress) : undefined;
    // Answers 0 to 2 are the interfaces, 3 to 6 the labels and numbers, 7 the balance and 8 the
    // copies. Optional questions come last, and the copies are asked only together with the
    // balance, so no position shifts.
    const questions: Question[] = [
      ...Object.values(INTERFACE_IDS).map((id) => ({ functionName: 'supportsInterface', args: [id] })),
      ...['name', 'symbol', 'decimals', 'totalSupply'].map((functionName) => ({ functionName })),
      ...(owner ? [{ functionName: 'balanceOf', args: [owner] }] : []),
      ...(owner && tokenId ? [{ functionName: 'balanceOf', args: [owner, BigInt(tokenId)] }] : []),
    ];
    const answers = await callAll(
      this.#open(networkClientId),
      questions.map((question) => toCall(tokenAddress, question)),
    );
    // Anything but the number 1 counts as no, including a call that failed because the contract
    // lacks this function.
    const [is721, is1155, isAnything] = answers.slice(0, 3).map((answer) => decodeWholeNumber(answer) === 1n);
    const [name, symbol, decimals, totalSupply, balance, copies] = answers.slice(3);
    const labels = { name: decodeLabel(name), symbol: decodeLabel(symbol) };
    // Ignore a contract that claims to support every interface.
    if (is721 && !isAnything) return { standard: 'ERC721', ...labels };
    if (is1155 && !isAnything) return { standard: 'ERC1155', ...labels, balance: decodeWholeNumber(copies) };
    const details = { decimals: decodeDecimals(decimals), balance: decodeWholeNumber(balance) };
    // ERC-20 has no interface id to ask for here, so readable decimals or a readable total supply
    // must serve as evidence. A name or a balance alone isn't enough.
    if (details.decimals === undefined && decodeWholeNumber(totalSupply) === undefined) {
      throw new Error('Unable to determine contract standard');
    }
    return { standard: 'ERC20', ...labels, ...details };
  }

  async #read<Value>(
    address: string,
    question: Question,
    decode: (answer: unknown) => Value | undefined,
    networkClientId: string | undefined,
  ): Promise<Value> {
    // Only undefined is refused, so a balance or allowance of 0n is a valid answer. Errors of the
    // call itself pass through to the caller.
    const value = decode(await this.#open(networkClientId).call(toCall(address, question)));
    if (value === undefined) throw new Error(`The contract gave no usable answer to ${question.functionName}`);
    return value;
  }

  /**
   * The default is evaluated on each call, so a read without an id follows the network selected at
   * that moment.
   */
  #open(networkClientId = this.#messenger.call('NetworkController:getState').selectedNetworkClientId): NodeReader {
    return createNodeReader(this.#messenger.call('NetworkController:getNetworkClientById', networkClientId).provider);
  }
}

function toCall(address: string, question: Question): { to: Hex; data: Hex } {
  // viem picks the `balanceOf` overload by the arguments: an owner alone asks for a token balance,
  // an owner with an id for ERC-1155 copies.
  return { to: checkAddress(address), data: encodeFunctionData({ abi, ...question } as EncodeFunctionDataParameters) };
}

/** Whether the contract reverted the call. False for connection errors. */
async function isRefused(node: NodeReader, call: { to: Hex; data: Hex }): Promise<boolean> {
  try {
    // If the repeated call succeeds, the result is false too, and the holding stays unknown until
    // the next read.
    await node.call(call);
    return false;
  } catch (error) {
    return isRevert(error);
  }
}

function checkAddress(address: string): Hex {
  if (!resemblesAddress(address)) throw new Error('Not an address');
  // viem rejects a mixed-case address with a wrong checksum, so the case is dropped before
  // encoding.
  return address.toLowerCase() as Hex;
}

function decodeText(answer: unknown): string | undefined {
  // An answer that isn't hex gives undefined, for which `#read` throws. Hex that holds no ABI
  // string, such as a bare "0x", makes viem throw instead.
  return isHex(answer) ? decodeAbiParameters([{ type: 'string' }], answer)[0] : undefined;
}
