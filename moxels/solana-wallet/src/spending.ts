/*
 * Lets a client of the wallet arrange that another address may spend tokens, and look up what
 * became of it. An approval is planned from fresh chain data, confirmed and sent through the core
 * tools, and stored under the client's reference, by which its outcome is found later. The
 * allowance itself is read from the chain, not from that record. Planning and reading derive the
 * same associated token account, so both concern one account for each owner and token.
 */
import { type Asset, type Chain, type CoreTools, describe, getAsset, type Plan, Refusal } from '@nembra/chain-moxel';
import { type CaipAssetType, isSolanaAddress, type Json, toTokenMinimalUnit } from '@nembra/primitives';
import { address, createNoopSigner, type Instruction } from '@solana/kit';
import {
  findAssociatedTokenPda,
  getApproveCheckedInstruction,
  getCreateAssociatedTokenIdempotentInstruction,
} from '@solana-program/token';
import { checkMeans, encode, fetchBalance, fetchDeposit, fetchRent, validity } from './planPayment';
import { fetchPriority, payPriority } from './priority';
import type { Rpc } from './rpc';
import { say } from './texts';
import { readAccounts, readMint, readTokenAccount } from './tokenAccounts';
import { fetchFee, fetchLifetime } from './transactions';

type Wish = {
  accountId: string;
  assetId: CaipAssetType;
  /** The address that may spend the tokens. */
  spender: string;
  /** In whole tokens. It replaces any earlier allowance. */
  amount: string;
  /** The wallet's id for this approval. */
  reference: string;
};

const STEPS = 60_000;
/**
 * The largest number that fits the unsigned 64-bit amount of a token instruction. A larger one
 * could not be encoded.
 */
const MOST = 2n ** 64n - 1n;

/** A message that proves the owner's address to a card issuer. It authorises nothing else. */
const PROOF =
  /^([\w.-]{1,253}) wants you to sign in with your Solana account:\n(\w+)\n\nProve address ownership\n\nURI: https:\/\/\1\nVersion: 1\nChain ID: 1\nNonce: [!-~]{1,200}\nIssued At: [\dTZ:.-]{1,40}$/;

/** Lets another address spend tokens up to a limit, for example for a card. */
export function createSpendingMethods(getChain: () => Chain, rpc: Rpc): NonNullable<Chain['clientMethods']> {
  return {
    async approveSpender(params: Json, core: CoreTools): Promise<Json> {
      // A `Refusal` becomes an answer with its code, while a user who says no gives "declined".
      // The client can thus tell both from an error, which leaves the outcome open.
      try {
        const { accountId, assetId, reference, ...wish } = params as Wish;
        const [account, asset] = await Promise.all([core.getAccount(accountId), getAsset(getChain(), assetId)]);
        const plan = await planApproval(rpc, { ...wish, asset, owner: account.address, coin: getChain().coin });
        const sent = await core.confirmAndSend(account, plan, say('letSpend', { symbol: asset.symbol }), reference);
        return sent ? { status: 'submitted', transactionId: sent.id } : { status: 'declined' };
      } catch (error) {
        // After any other error, the transaction may already have been sent.
        if (!(error instanceof Refusal)) throw error;
        return { status: 'refused', errors: [{ code: error.code, message: error.message }] };
      }
    },

    /** The status of an approval: "none" when it was never signed. */
    async findApproval(params: Json, core: CoreTools): Promise<Json> {
      const found = await core.findReferred((params as Pick<Wish, 'reference'>).reference);
      if (!found) return { status: 'none' };
      const outcome = await getChain().fetchOutcome({ ...found, text: '' });
      // Only these three outcomes are final and passed on by name. Whatever else the chain reports
      // becomes "pending", so the client should ask again.
      const isDone = outcome === 'confirmed' || outcome === 'failed' || outcome === 'expired';
      return { status: isDone ? outcome : 'pending', transactionId: found.id };
    },

    /** How much the spender may take of a token now, in its smallest unit. */
    async readAllowance(params: Json, core: CoreTools): Promise<Json> {
      const { accountId, assetId, spender } = params as Pick<Wish, 'accountId' | 'assetId' | 'spender'>;
      const [mint, owner] = [readMintAddress(assetId), address((await core.getAccount(accountId)).address)];
      // The mint is read first because its owner, one of the two token programs, is part of what
      // the account's address is derived from. With the wrong program, the address would be
      // another one.
      const { program } = readMint((await readAccounts(rpc, [mint]))[0] ?? null) ?? {};
      if (!program) throw new Error('The token does not exist');
      const [place] = await findAssociatedTokenPda({ owner, tokenProgram: address(program), mint });
      const account = readTokenAccount((await readAccounts(rpc, [place]))[0] ?? null);
      // A missing account, no delegate or a different delegate all mean "0". The amount is
      // returned as text because JSON has no bigint.
      return account?.delegate === spender ? String(account.delegated) : '0';
    },

    async signOwnershipProof(params: Json, core: CoreTools): Promise<Json> {
      const { accountId, message } = params as { accountId: string; message: string };
      const account = await core.getAccount(accountId);
      // The pattern has to match the whole text, and its second group is the address in the
      // message. Without a match the group is undefined, which equals no address, so both cases
      // throw before anything is signed.
      if (PROOF.exec(message)?.[2] !== account.address) throw new Error('This text is not signed without a question');
      return { signature: await core.signText(account, message) };
    },
  };
}

/**
 * The mint's address is what follows the last colon of the asset id.
 */
const readMintAddress = (assetId: CaipAssetType) => address(assetId.slice(assetId.lastIndexOf(':') + 1));

type Approval = Pick<Wish, 'spender' | 'amount'> & { asset: Asset; owner: string; coin: Asset };

/**
 * Builds the unsigned approval together with what the user is shown about it. The steps depend on
 * each other: the mint gives the token program, this gives the account's address, the account
 * decides the instructions, and only the encoded transaction has a fee.
 */
async function planApproval(rpc: Rpc, { asset, owner, spender, coin, ...wish }: Approval): Promise<Plan> {
  if (!isSolanaAddress(spender)) throw new Error('The spender has no address');
  // "2.5" of a token with 6 decimals becomes 2500000n. Zero passes the check below, and so does
  // the full 64-bit maximum.
  const amount = toTokenMinimalUnit(wish.amount, asset.decimals);
  if (amount < 0n || amount > MOST) throw new Error('The chain knows no such amount');
  const mint = readMintAddress(asset.id);
  const [balance, rent, [mintInfo], lifetime, price] = await Promise.all([
    fetchBalance(rpc, owner),
    fetchRent(rpc, 0),
    readAccounts(rpc, [mint]),
    fetchLifetime(rpc),
    fetchPriority(rpc, [owner]),
  ]);
  const { program, supply } = readMint(mintInfo ?? null) ?? {};
  // The supply is compared with undefined because 0n is a valid supply, though falsy.
  if (!program || supply === undefined) throw new Error('The token does not exist');
  const tokenProgram = address(program);
  const signer = createNoopSigner(address(owner));
  const [place] = await findAssociatedTokenPda({ owner: signer.address, tokenProgram, mint });
  const [info = null] = await readAccounts(rpc, [place]);
  const before = readTokenAccount(info);
  const instructions: Instruction[] = [];
  // The approval needs an existing account, so its creation has to come first. The idempotent form
  // does not fail if somebody opens the account between this read and the execution.
  if (!before) {
    const opening = { payer: signer, ata: place, owner: signer.address, mint, tokenProgram };
    instructions.push(getCreateAssociatedTokenIdempotentInstruction(opening));
  }
  const approval = { source: place, mint, delegate: address(spender), owner: signer, amount, decimals: asset.decimals };
  // The checked form names the mint and its decimals, and the token program rejects the
  // instruction if they do not match. A wrong scale thus cannot turn into a different allowance.
  instructions.push(getApproveCheckedInstruction(approval, { programAddress: tokenProgram }));
  const unsigned = encode(owner, lifetime, [...payPriority(price, STEPS), ...instructions]);
  const fee = await fetchFee(rpc, unsigned);
  const opens = await fetchDeposit(rpc, info, mintInfo ?? null);
  // An approval moves no tokens, so only coins are needed: the network fee and the deposit for an
  // account that is opened.
  checkMeans({ coin, balance, rent, costs: fee + opens });
  // A limit above the whole supply is no real limit, so it is put in words. With a supply of
  // 1000n, an amount of 1000n is still shown as a number, and 1001n is not.
  const limit = amount > supply ? say('anyAmount', { symbol: asset.symbol }) : describe(asset, amount);
  // A token account has only one delegate at a time.
  const isReplaced = before?.delegate !== undefined && before.delegate !== spender && before.delegated > 0n;
  // The allowance is listed apart from `sends`, which stays empty because no tokens leave the
  // account now.
  return {
    unsigned,
    sends: [],
    allows: [{ asset, amount, address: spender }],
    type: 'token:approve',
    details: [
      { label: say('token'), value: mint },
      { label: say('spender'), value: spender },
      { label: say('atMost'), value: limit },
      ...(isReplaced ? [{ label: say('noLonger'), value: before.delegate! }] : []),
    ],
    fee,
    ...(opens > 0n && { costs: [{ label: say('deposit'), amount: opens }] }),
    ...validity(lifetime),
  };
}
