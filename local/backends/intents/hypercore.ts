/*
 * Lets an order be paid from a balance on the exchange instead of by a transaction on a chain.
 * `signDollars` builds the message to sign and the request that brings it back; `takeDollars`
 * checks the signer, passes the body to the exchange, and tells the solver about the deposit once
 * the exchange accepts it.
 */
import { type Address, isAddressEqual, keccak256, zeroAddress } from 'viem';
import { formatUnits } from 'viem/utils';
import type { Answer, BackendRequest, Surroundings } from '../backend';
import { createHyperliquid } from '../hyperliquid';
import { spotTokens } from '../hyperliquid/marketSeeds';
import { recoverSigner, SignedSchema } from '../hyperliquid/signatures';
import { readInput } from '../readInput';
import { createSolver, type OrderRecord, solverAddress } from '../solver/createSolver';

const PRIMARY_TYPE = 'HyperliquidTransaction:SendAsset';
const TEXTS = ['hyperliquidChain', 'destination', 'sourceDex', 'destinationDex', 'token', 'amount', 'fromSubAccount'];
/**
 * Goes into the signed domain as a number and into the posted action as hex, 0xa4b1. Both come
 * from this constant, so that they agree.
 */
const CHAIN_ID = 42161;
/**
 * With 8 decimals, an amount of 150,000,000 is signed as the text "1.5".
 */
const HYPERCORE_DECIMALS = 8;

/** The typed data that an account of the exchange signs to pay for an order. */
export function signDollars(world: Surroundings, { id, source }: OrderRecord) {
  // Read once, because the same nonce has to appear in the signed value, in the action and beside
  // it in the body.
  const nonce = world.now();
  const [dollar] = spotTokens;
  const value = {
    hyperliquidChain: 'Mainnet',
    destination: solverAddress,
    sourceDex: '',
    destinationDex: '',
    token: `${dollar!.name}:${dollar!.tokenId}`,
    amount: formatUnits(source.amount, HYPERCORE_DECIMALS),
    fromSubAccount: '',
    nonce,
  };
  return {
    sign: {
      domain: {
        name: 'HyperliquidSignTransaction',
        version: '1',
        chainId: CHAIN_ID,
        verifyingContract: zeroAddress,
      },
      types: {
        [PRIMARY_TYPE]: [...TEXTS.map((name) => ({ name, type: 'string' })), { name: 'nonce', type: 'uint64' }],
      },
      primaryType: PRIMARY_TYPE,
      value,
    },
    post: {
      endpoint: `${world.worldUrl}/intents/signatures/${id}`,
      method: 'POST',
      body: { action: { type: 'sendAsset', signatureChainId: `0x${CHAIN_ID.toString(16)}`, ...value }, nonce },
      signatureFormat: 'rsv',
    },
  };
}

/** Forwards a signed payment to the exchange. */
export async function takeDollars(
  world: Surroundings,
  { body, order, sender }: { body: unknown; order: OrderRecord; sender: Address },
): Promise<Answer> {
  // The signer is recovered from the signature and compared with the order's sender before the
  // exchange sees the body, so another account's valid signature can't pay for this order.
  const signer = await recoverSigner(readInput(SignedSchema, body), 'mainnet');
  if (!isAddressEqual(signer, sender)) return { body: { status: 'err', response: 'The payer has not signed this' } };
  const exchange = world.use(createHyperliquid).scenarios.normal;
  const answer = await exchange({ method: 'POST', path: '/mainnet/exchange', body } as BackendRequest);
  // A refusal goes back to the payer unchanged, and the order gets no deposit.
  if (JSON.parse(String(answer.body)).status !== 'ok') return answer;
  const solver = world.use(createSolver);
  // The deposit has no transaction of its own on a chain, so its hash is derived from the order's
  // id. The same order therefore gives the same hash each time.
  solver.noteDeposit(order.id, { ...order.source, depositHash: keccak256(order.id) });
  await solver.find(order.id);
  return answer;
}
