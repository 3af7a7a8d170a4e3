/*
 * Reads, collects and pays out the dollar token on the local Solana node, and checks signed
 * sign-in messages. The purse's methods all go through one shared runtime that the first call
 * loads. Collecting moves tokens as the delegate that the owner has approved, while the bank pays
 * for the transaction. The sign-in check stands apart and needs neither the runtime nor the chain.
 */
import { ed25519 } from '@noble/curves/ed25519';
import { sha256 } from '@noble/hashes/sha2';
import { utf8ToBytes } from '@noble/hashes/utils';
import { base58 } from '@scure/base';
import { cardSpendersOnSolana } from '../../chain/cardPlaces';
import { foreignAssets } from '../../chain/foreignAssets';
import type { Surroundings } from '../backend';
import type { Region } from './Sessions';

const { solanaDollar } = foreignAssets;
const { decimals } = solanaDollar;

/**
 * The issuer's money on Solana. It collects with a key for which the owner of a token account has approved an amount.
 */
export function createSolanaPurse(world: Surroundings) {
  let loaded: ReturnType<typeof load> | undefined;
  // Loaded on first use: the Solana runtime is slow to load and most runs don't need it.
  const load = async () => {
    const [{ createSolana }, { signWith, TOKEN_PROGRAMS }, kit, program] = await Promise.all([
      import('../solana'),
      import('../solana/SolanaNode'),
      import('@solana/kit'),
      import('@solana-program/token'),
    ]);
    const { bank, node } = world.use(createSolana);
    const mint = kit.address(solanaDollar.address);
    const tokenProgram = TOKEN_PROGRAMS[0]!;
    // The address is derived from owner, mint and token program without asking the chain, so it is
    // known even when no account exists there yet.
    const placeOf = async (owner: string) =>
      (await program.findAssociatedTokenPda({ owner: kit.address(owner), mint, tokenProgram }))[0];
    return { bank, node, signWith, kit, program, mint, tokenProgram, placeOf };
  };
  const open = () => {
    // Keeps the promise, not its result, so calls that overlap during loading share one runtime.
    loaded ??= load();
    return loaded;
  };

  const read = async (owner: string, region: Region) => {
    const { node, program, placeOf } = await open();
    const account = node.svm.getAccount(await placeOf(owner));
    // An owner who never held the token has no account, which counts as zero instead of failing in
    // the decoder.
    if (!account.exists) return { balance: 0n, allowance: 0n };
    const { amount, delegate, delegatedAmount } = program.getTokenDecoder().decode(account.data);
    // A token account has at most one delegate. If the owner has approved 200 for the spender of
    // the other region, the allowance here is 0n.
    const isAllowed = delegate.__option === 'Some' && delegate.value === cardSpendersOnSolana[region];
    return { balance: amount, allowance: isAllowed ? delegatedAmount : 0n };
  };

  return {
    read,
    /** The amount that a transaction has approved; undefined when it approves nothing for this owner. */
    async readApproval({ txHash, owner, region }: { txHash: string; owner: string; region: Region }) {
      const { node } = await open();
      const entry = node.find(txHash);
      // An unknown hash gives undefined, not null, so it fails this test just as a failed
      // transaction does.
      const isApproval = entry?.err === null && entry.keys.some((key) => key === cardSpendersOnSolana[region]);
      // The first key of a Solana transaction is its fee payer, so the owner must have sent it.
      // The amount is the allowance that the account has now, not one parsed from the transaction.
      return isApproval && entry.keys[0] === owner ? (await read(owner, region)).allowance : undefined;
    },
    /** Collects an approved amount and returns the transaction's signature. */
    async collect({ owner, value, region }: { owner: string; value: bigint; region: Region }): Promise<string> {
      const { bank, node, signWith, kit, program, mint, tokenProgram, placeOf } = await open();
      const spender = kit.address(cardSpendersOnSolana[region]);
      // The no-op signers only mark which accounts must sign. The real signatures are added on
      // submission.
      const payer = kit.createNoopSigner(bank.address);
      const [source, destination] = [await placeOf(owner), await placeOf(spender)];
      // The spender's own token account must exist before it can receive. The idempotent
      // instruction creates it the first time and does nothing later, so each collection can
      // include it.
      const opening = { payer, ata: destination, owner: spender, mint, tokenProgram };
      const authority = kit.createNoopSigner(spender);
      const taking = { source, mint, destination, authority, amount: value, decimals };
      const transaction = await bank.build(
        bank.address,
        [],
        [program.getCreateAssociatedTokenIdempotentInstruction(opening), program.getTransferCheckedInstruction(taking)],
      );
      // Two signatures are needed: the bank's as fee payer and the region key's as delegate.
      const hash = node.submit(signWith(bank.sign(transaction), keyOf(region)));
      node.advance();
      return hash;
    },
    async pay(to: string, amount: bigint): Promise<string> {
      const { bank, node } = await open();
      const hash = await bank.pay({ to, amount, isDollar: true });
      node.advance();
      return hash;
    },
  };
}

/**
 * Hashing a fixed label gives the same 32 bytes on each run, the length of an ed25519 secret key.
 * The matching public address must be the region's entry in cardSpendersOnSolana, so changing the
 * label means changing that entry too.
 */
const keyOf = (region: Region) => sha256(utf8ToBytes(`card spender on Solana: ${region}`));

type Proof = { message: string; signature: unknown; address: string; nonce: string };

/** Whether the message contains the nonce and the address's key has signed it. */
export function isSolanaProof({ message, signature, address, nonce }: Proof): boolean {
  // Expects the sign-in sentence on the first line and the bare address on the second. The nonce
  // line may stand anywhere after them, but must match as a whole line.
  const [start, named, ...lines] = message.split('\n');
  if (!start?.endsWith(' wants you to sign in with your Solana account:') || named !== address) return false;
  if (!lines.includes(`Nonce: ${nonce}`) || typeof signature !== 'string') return false;
  // Decoding throws on characters outside base58, and such input counts as a failed proof, not as
  // an error.
  try {
    return ed25519.verify(base58.decode(signature), utf8ToBytes(message), base58.decode(address));
  } catch {
    return false;
  }
}
