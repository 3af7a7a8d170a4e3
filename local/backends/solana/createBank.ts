import { ed25519 } from '@noble/curves/ed25519';
import { sha256 } from '@noble/hashes/sha2';
import { utf8ToBytes } from '@noble/hashes/utils';
import {
  type Address,
  address,
  appendTransactionMessageInstructions,
  blockhash,
  compileTransaction,
  createNoopSigner,
  createTransactionMessage,
  getBase58Decoder,
  type Instruction,
  lamports,
  pipe,
  setTransactionMessageFeePayer,
  setTransactionMessageLifetimeUsingBlockhash,
} from '@solana/kit';
import { getTransferSolInstruction } from '@solana-program/system';
import {
  AccountState,
  findAssociatedTokenPda,
  getCreateAssociatedTokenIdempotentInstruction,
  getMintEncoder,
  getTokenEncoder,
  getTransferCheckedInstruction,
} from '@solana-program/token';
import { foreignAssets } from '../../chain/foreignAssets';
import { type SolanaNode, signWith, TOKEN_PROGRAMS } from './SolanaNode';

const { solanaDollar } = foreignAssets;
const { decimals } = solanaDollar;
const [tokenProgram] = TOKEN_PROGRAMS as [Address];
const systemProgram = address('11111111111111111111111111111111');
const toAddress = (bytes: Uint8Array) => address(getBase58Decoder().decode(bytes));

export type Bank = ReturnType<typeof createBank>;
/** A transfer of coins, dollars or another `token`. Without `from` it takes the payer's money. */
type Movement = { from?: string; to: string; amount: bigint; isDollar: boolean; token?: Address };

/** An account with unlimited money. It pays by real transactions, which appear in the history. */
export function createBank(node: SolanaNode) {
  const { svm } = node;
  const secret = sha256(utf8ToBytes('the bank of the local Solana'));
  const own = toAddress(ed25519.getPublicKey(secret));
  const mint = address(solanaDollar.address);
  const vaultOf = (token: Address) => toAddress(sha256(utf8ToBytes(`the vault for ${token}`)));
  const place = (at: Address, data: Uint8Array, programAddress: Address, coins?: bigint) => {
    const space = BigInt(data.length);
    const held = lamports(coins ?? svm.minimumBalanceForRentExemption(space));
    svm.setAccount({ address: at, data, executable: false, lamports: held, programAddress, space });
  };
  const supply = 10n ** 15n;
  const nobody = { delegate: null, isNative: null, delegatedAmount: 0n, closeAuthority: null };
  const minted = { mintAuthority: own, supply, decimals, isInitialized: true, freezeAuthority: null };
  const issue = (token: Address) => {
    const kept = { mint: token, owner: own, amount: supply, state: AccountState.Initialized, ...nobody };
    place(token, new Uint8Array(getMintEncoder().encode(minted)), tokenProgram);
    place(vaultOf(token), new Uint8Array(getTokenEncoder().encode(kept)), tokenProgram);
  };
  place(own, new Uint8Array(), systemProgram, supply);
  issue(mint);

  const accountOf = async (owner: string, token: Address) =>
    owner === own
      ? vaultOf(token)
      : (await findAssociatedTokenPda({ owner: address(owner), mint: token, tokenProgram }))[0];

  /** Builds a transaction that still needs the signatures of the senders. */
  const build = async (payer: string, movements: Movement[], extra: Instruction[] = []) => {
    const signer = createNoopSigner(address(payer));
    const instructions: Instruction[] = [...extra];
    for (const { from = payer, to, amount, isDollar, token = isDollar ? mint : undefined } of movements) {
      const authority = createNoopSigner(address(from));
      if (!token) {
        instructions.push(getTransferSolInstruction({ source: authority, destination: address(to), amount }));
        continue;
      }
      const [source, destination] = [await accountOf(from, token), await accountOf(to, token)];
      // Like other wallets, it names the recipient only where it opens their token account.
      if (!svm.getAccount(destination).exists) {
        const opening = { payer: signer, ata: destination, owner: address(to), mint: token, tokenProgram };
        instructions.push(getCreateAssociatedTokenIdempotentInstruction(opening));
      }
      const transfer = { source, mint: token, destination, authority, amount, decimals };
      instructions.push(getTransferCheckedInstruction(transfer));
    }
    const lifetime = node.lifetime;
    const lastValidBlockHeight = BigInt(lifetime.lastValidBlockHeight);
    const message = pipe(
      createTransactionMessage({ version: 'legacy' }),
      (blank) => setTransactionMessageFeePayer(signer.address, blank),
      (paid) =>
        setTransactionMessageLifetimeUsingBlockhash(
          { blockhash: blockhash(lifetime.blockhash), lastValidBlockHeight },
          paid,
        ),
      (timed) => appendTransactionMessageInstructions(instructions, timed),
    );
    return compileTransaction(message);
  };
  return {
    address: own,
    build,
    /** Adds only the bank's signature. */
    sign: (transaction: Awaited<ReturnType<typeof build>>) => signWith(transaction, secret),
    /** Sends money and returns the transaction's signature. */
    pay: async (movement: Movement) => node.submit(signWith(await build(own, [movement]), secret)),
    issue,
  };
}
