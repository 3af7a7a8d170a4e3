import { address, getBase58Decoder } from '@solana/kit';
import { FailedTransactionMetadata } from 'litesvm';
import * as v from 'valibot';
import { parseUnits } from 'viem/utils';
import { foreignAssets } from '../../chain/foreignAssets';
import { RequestError } from '../../http';
import { testWallets } from '../../wallets';
import { type Answer, type Backend, command, type Surroundings } from '../backend';
import { readInput } from '../readInput';
import { createBank } from './createBank';
import { feeOf, readHolding, readMessage, readTransaction, SolanaNode, SolanaRefusal } from './SolanaNode';

/** The balance of a newly funded account. */
const FIRST_MONEY = { coins: '20', dollars: '500' };
const { sol, solanaDollar } = foreignAssets;
const RequestSchema = v.object({ id: v.unknown(), method: v.string(), params: v.optional(v.array(v.any()), []) });

/** The usual priority fee, in millionths of a lamport for each compute unit. */
const PRIORITY = 20_000;

type Account = ReturnType<SolanaNode['svm']['getAccount']>;

/** A Solana node with its JSON-RPC API. */
export function createSolana(world: Surroundings) {
  const node = new SolanaNode(world.now);
  const bank = createBank(node);
  const fund = async ({ address: to, coins, dollars }: { address: string; coins: string; dollars: string }) => {
    try {
      if (Number(coins) > 0) await bank.pay({ to, amount: parseUnits(coins, sol.decimals), isDollar: false });
      if (Number(dollars) > 0)
        await bank.pay({ to, amount: parseUnits(dollars, solanaDollar.decimals), isDollar: true });
    } catch (error) {
      throw new RequestError(400, `${error}`);
    }
    return `${coins} ${sol.symbol} and ${dollars} ${solanaDollar.symbol} on Solana`;
  };
  const ready = fund({ address: testWallets.funded.solana, ...FIRST_MONEY }).then(() => node.advance());
  world.every(200, () => {
    if (world.scenarioOf('solana') !== 'held') node.advance();
  });

  const { svm } = node;
  const inContext = (value: unknown) => ({ context: { slot: node.height }, value });
  const describe = (account: Account) =>
    account.exists
      ? {
          lamports: Number(account.lamports),
          owner: account.programAddress,
          data: [Buffer.from(account.data).toString('base64'), 'base64'],
          executable: account.executable,
          rentEpoch: 0,
          space: account.data.length,
        }
      : null;

  const methods: Record<string, (...params: never[]) => unknown> = {
    getHealth: () => 'ok',
    getBlockHeight: () => node.height,
    getRecentPrioritizationFees: () => [{ slot: node.height, prioritizationFee: PRIORITY }],
    getLatestBlockhash: () => inContext(node.lifetime),
    getBalance: (place: string) => inContext(Number(svm.getBalance(address(place)) ?? 0)),
    getMinimumBalanceForRentExemption: (size: number) => Number(svm.minimumBalanceForRentExemption(BigInt(size))),
    getMultipleAccounts(places: string[]) {
      if (places.length > 100) throw new Error('Too many inputs provided; max 100');
      return inContext(places.map((place) => describe(svm.getAccount(address(place)))));
    },
    getTokenAccountsByOwner(owner: string, { programId }: { programId: string }) {
      const held = svm
        .getProgramAccounts(address(programId))
        .map((account) => ({ ...account, exists: true }) as Account);
      return inContext(
        held.flatMap((account) =>
          readHolding(account)?.owner === owner ? { pubkey: account.address, account: describe(account) } : [],
        ),
      );
    },
    getFeeForMessage(message: string) {
      const transaction = { messageBytes: Buffer.from(message, 'base64') as never };
      const isKnown = node.knowsBlockhash(readMessage(transaction).lifetimeToken as string);
      return inContext(isKnown ? feeOf(transaction) : null);
    },
    sendTransaction: (text: string) => node.submit(readTransaction(text)),
    simulateTransaction(text: string, { accounts }: { accounts?: { addresses: string[] } }) {
      const result = node.simulate(readTransaction(text));
      if (result instanceof FailedTransactionMetadata) return inContext({ err: `${result}`, accounts: null, logs: [] });
      const after = new Map(result.postAccounts().map((account) => [account.address as string, account]));
      const read = (place: string) => {
        const changed = after.get(place);
        if (!changed) return describe(svm.getAccount(address(place)));
        return changed.lamports === 0n ? null : describe({ ...changed, exists: true } as Account);
      };
      return inContext({ err: null, accounts: accounts?.addresses.map(read) ?? null, logs: result.meta().logs() });
    },
    getSignatureStatuses: (signatures: string[]) =>
      inContext(
        signatures.map((signature) => {
          const entry = node.find(signature);
          return entry ? { slot: entry.slot, confirmations: 1, err: entry.err, confirmationStatus: 'confirmed' } : null;
        }),
      ),
    getSignaturesForAddress(place: string, { limit = 1000, before }: { limit?: number; before?: string } = {}) {
      return node
        .listOf(place, before)
        .slice(0, limit)
        .map(({ signature, slot, blockTime, err }) => ({ signature, slot, blockTime, err, memo: null }));
    },
    getTransaction(signature: string) {
      const entry = node.find(signature);
      if (!entry) return null;
      const { slot, blockTime, err, fee, keys, signers, preBalances, postBalances } = entry;
      const accountKeys = keys.map((pubkey, index) => ({ pubkey, signer: index < signers }));
      const tokens = (holdings: typeof entry.preTokens) =>
        holdings.map(({ amount, ...holding }) => ({ ...holding, uiTokenAmount: { amount: `${amount}` } }));
      return {
        slot,
        blockTime,
        transaction: { signatures: [signature], message: { accountKeys } },
        meta: {
          err,
          fee,
          preBalances,
          postBalances,
          preTokenBalances: tokens(entry.preTokens),
          postTokenBalances: tokens(entry.postTokens),
        },
      };
    },
  };

  const normal = async ({ body }: { body: unknown }): Promise<Answer> => {
    await ready;
    const { id, method, params } = readInput(RequestSchema, body);
    const answer = (rest: object) => ({ body: { jsonrpc: '2.0', id, ...rest } });
    if (!Object.hasOwn(methods, method)) return answer({ error: { code: -32601, message: 'Method not found' } });
    try {
      return answer({ result: methods[method]!(...(params as never[])) });
    } catch (error) {
      const isRefused = error instanceof SolanaRefusal;
      const message = isRefused ? `Transaction simulation failed: ${error.message}` : `Invalid params: ${error}`;
      return answer({
        error: { code: isRefused ? -32002 : -32602, message, data: { err: isRefused && error.message } },
      });
    }
  };

  return {
    /** The node, for stand-ins that send and receive money on Solana. */
    node,
    bank,
    scenarios: {
      normal,
      /** Accepts transactions but never mines them. */
      held: normal,
      empty: normal,
      wrong: () => ({ body: { jsonrpc: '2.0', id: 1, result: { value: 'a lot' } } }),
    },
    commands: {
      fund: command({
        input: v.object({
          address: v.string(),
          coins: v.optional(v.string(), FIRST_MONEY.coins),
          dollars: v.optional(v.string(), FIRST_MONEY.dollars),
        }),
        async run(order) {
          const paid = await fund(order);
          if (world.scenarioOf('solana') !== 'held') node.advance();
          return paid;
        },
        button: { label: 'Pay an account', example: { address: testWallets.new.solana } },
      }),
      /** Mentions an account in `times` transactions of a stranger that don't move its money. */
      mention: command({
        input: v.object({ address: v.string(), times: v.number() }),
        async run({ address: to, times }) {
          for (let count = 1; count <= times; count += 1) {
            const own = { to: bank.address, amount: BigInt(count), isDollar: false };
            node.submit(bank.sign(await bank.build(bank.address, [own, { to, amount: 0n, isDollar: false }])));
          }
          node.advance();
        },
      }),
      /** Sends an account one piece of each of `times` strangers' tokens. */
      giveTokens: command({
        input: v.object({ address: v.string(), times: v.number() }),
        async run({ address: to, times }) {
          for (let count = 1; count <= times; count += 1) {
            const token = address(getBase58Decoder().decode(new Uint8Array(32).fill(count, 16)));
            bank.issue(token);
            await bank.pay({ to, amount: 10n ** BigInt(solanaDollar.decimals), isDollar: false, token });
          }
          node.advance();
        },
      }),
      /** Mines this many blocks. A transaction expires after 150. Empty blocks leave the waiting transactions out. */
      skipBlocks: command({
        input: v.object({ blocks: v.number(), areEmpty: v.optional(v.boolean()) }),
        run: ({ blocks, areEmpty }) => node.advance(blocks, { areEmpty }),
      }),
    },
  } satisfies Backend;
}
