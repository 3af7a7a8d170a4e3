import type { Address, Hex } from 'viem';
import { encodeDeployData, encodeFunctionData, parseUnits, toHex } from 'viem/utils';
import { type Contract, readContract } from './contracts';
import { rpc } from './rpc';
import { BANK, type LocalToken } from './tokens';

/** A contract's name in the contracts folder, or a compiled contract. */
type ContractSource = string | Pick<Contract, 'abi' | 'bytecode'>;

/** A fixed gas limit: an estimate is too low if a second passes before the block and interest accrues. */
const ENOUGH_GAS = toHex(16_000_000);

/**
 * A chain during its setup, before the wallet can reach it. The bank sends all transactions, and each method waits
 * until its transaction is mined.
 */
export class FreshChain {
  constructor(
    readonly chainId: number,
    /** The node's own address, for a viem client: the provider's endpoint isn't open during the setup. */
    readonly url: string,
  ) {}

  /**
   * Creates a contract at a fixed address: its address on the real chain, or a `localAddress`. The constructor runs
   * there as a call.
   */
  async place({
    contract,
    address,
    args = [],
  }: {
    contract: ContractSource;
    address: Address;
    args?: unknown[];
  }): Promise<void> {
    const { abi, bytecode } = await resolve(contract);
    await Promise.all([
      this.rpc('anvil_setCode', [address, encodeDeployData({ abi, bytecode, args })]),
      // A contract creates its first child contract with nonce 1.
      this.rpc('anvil_setNonce', [address, '0x1']),
    ]);
    const code = await this.rpc('eth_call', [{ from: BANK, to: address }, 'latest']);
    await this.#send(address, '0x');
    await this.rpc('anvil_setCode', [address, code]);
  }

  async write({ contract, address, functionName, args = [], value = 0n }: Write): Promise<void> {
    const { abi } = await resolve(contract);
    await this.#send(address, encodeFunctionData({ abi, functionName, args }), value);
  }

  /** `amount` is in whole tokens. */
  mint({ token, to, amount }: { token: LocalToken; to: Address; amount: string }): Promise<void> {
    const args = [to, parseUnits(amount, token.decimals)];
    return this.write({ contract: 'Token', address: token.address, functionName: 'mint', args });
  }

  rpc(method: string, params: unknown[] = []): Promise<unknown> {
    return rpc(this.url, method, params);
  }

  async #send(to: Address, data: Hex, value = 0n): Promise<void> {
    // Wait for the block: the node answers before it, and the setup would end too early.
    const transaction = { from: BANK, to, data, value: toHex(value), gas: ENOUGH_GAS };
    const { status } = (await this.rpc('eth_sendTransactionSync', [transaction])) as { status: Hex };
    if (status !== '0x1') throw new Error(`${data.slice(0, 10)} to ${to} was undone on chain ${this.chainId}`);
  }
}

type Write = { contract: ContractSource; address: Address; functionName: string; args?: unknown[]; value?: bigint };

async function resolve(contract: ContractSource) {
  return typeof contract === 'string' ? await readContract(contract) : contract;
}
