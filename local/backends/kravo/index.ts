/*
 * Plays a service that links addresses to profiles, puts account upgrades on chain and stores
 * delegations and intents, all in maps that live as long as the backend. An address must first be
 * associated by a signature, because the routes that act on one address refuse it otherwise. In
 * the scenario `sweeps`, a block listener then uses what the routes stored: a token transfer to an
 * account with a deposit intent makes the service redeem that account's last two delegations. The
 * other scenarios only change answers.
 */
import { randomUUID } from 'node:crypto';
import {
  createTypedMessageParams,
  type Delegation,
  encodeRedeemDelegations,
  toDelegationStruct,
} from '@nembra/delegation-controller';
import { AddressSchema, HexChainIdSchema } from '@nembra/primitives';
import * as v from 'valibot';
import {
  type Address,
  encodeFunctionData,
  erc20Abi,
  type Hex,
  isAddressEqual,
  parseAbi,
  parseEventLogs,
  recoverMessageAddress,
  recoverTypedDataAddress,
} from 'viem';
import { recoverAuthorizationAddress } from 'viem/utils';
import { accountOf } from '../../chain/keys';
import { kusd, MONEY_CHAIN_ID, moneyContracts } from '../../chain/moneyPlaces';
import { BATCH_EXECUTOR, DELEGATION_MANAGER } from '../../chain/tokens';
import { RequestError } from '../../http';
import { requireProfile } from '../authentication';
import type { Backend, Surroundings } from '../backend';
import { readInput } from '../readInput';
import { endpoints, type Route } from '../route';

/**
 * `toString(16)` gives lower-case digits without leading zeros, and the schemas compare text: for
 * an id of 1, `0x1` would fit and `0x01` would not.
 */
const CHAIN_ID: Hex = `0x${MONEY_CHAIN_ID.toString(16)}`;
const MOST_AGE_MS = 5 * 60_000;
/**
 * Checks the characters only: a bare `0x` and an odd number of digits pass too.
 */
const HexSchema = v.custom<Hex>((value) => typeof value === 'string' && /^0x[\da-f]*$/i.test(value));

const AddressInput = v.object({ address: AddressSchema, signature: HexSchema, timestamp: v.number() });
const UpgradeInput = v.object({
  address: AddressSchema,
  chainId: v.literal(CHAIN_ID),
  authorization: v.object({
    address: AddressSchema,
    chainId: HexChainIdSchema,
    nonce: HexSchema,
    r: HexSchema,
    s: HexSchema,
    yParity: HexSchema,
  }),
});
const DelegationInput = v.object({ chainId: v.literal(CHAIN_ID), signedDelegation: v.custom<Delegation>(Boolean) });
const IntentsInput = v.object({
  address: AddressSchema,
  chainId: v.literal(CHAIN_ID),
  intents: v.array(v.object({ kind: v.string() })),
});
const WithdrawalInput = v.object({ address: AddressSchema, chainId: v.literal(CHAIN_ID), amount: v.string() });

const tellerAbi = parseAbi(['function deposit(address asset, uint256 amount, uint256 minimumMint) returns (uint256)']);

/**
 * The money account service Kravo: upgrades accounts, and in the scenario `sweeps` moves arriving money into the
 * vault.
 */
export function createKravo(world: Surroundings) {
  const redeemer = accountOf('kravo').address;
  /** The profile that owns each address. */
  const owners = new Map<string, string>();
  const upgrades = new Map<string, { address: Address; chainId: Hex; status: string }>();
  // The order of arrival matters here, because `sweep` takes the last two as approval and
  // purchase.
  const delegations = new Map<string, Delegation[]>();
  const intents = new Map<string, { id: string; chainId: Hex; kind: string }[]>();
  const swept = new Set<string>();
  // Brings the mixed-case and lower-case spellings of an address to one key. A map access that
  // skips this would miss entries, since viem returns addresses from events in mixed case.
  const keyOf = (address: string) => address.toLowerCase();

  /** Refuses requests about an address that belongs to another profile. */
  async function requireOwner(request: Parameters<typeof requireProfile>[0], address: string): Promise<void> {
    const profile = await requireProfile(request);
    // An address that nobody has associated is refused as well, because `undefined` equals no
    // profile.
    if (owners.get(keyOf(address)) !== profile) throw new RequestError(403, 'Not an address of this profile');
  }

  const associate: Route = async (request) => {
    const profile = await requireProfile(request);
    const { address, signature, timestamp } = readInput(AddressInput, request.body);
    // Uses the machine's clock, like the wallet, and not the simulated one.
    if (Math.abs(Date.now() - timestamp) > MOST_AGE_MS) throw new RequestError(400, 'The signature is too old');
    // The text must match what the wallet signed to the letter. A timestamp changed after signing
    // recovers a different signer, so the age check above cannot be passed by editing the number.
    const signer = await recoverMessageAddress({ message: `KRAVO Authentication ${timestamp}`, signature });
    if (!isAddressEqual(signer, address)) throw new RequestError(401, 'Signed by another address');
    // No `await` lies between this read and the `set` below, so two requests at the same time
    // cannot both claim a new address. The same profile may repeat the call and then gets
    // `active`.
    const owner = owners.get(keyOf(address));
    if (owner && owner !== profile) throw new RequestError(409, 'The address has another profile');
    owners.set(keyOf(address), profile);
    return { body: { status: owner ? 'active' : 'created' } };
  };

  const upgrade: Route = async (request) => {
    const { address, authorization } = readInput(UpgradeInput, request.body);
    await requireOwner(request, address);
    // The request carries these three as hex text, but viem expects numbers, so they are taken out
    // and converted: `0x1` becomes 1.
    const { chainId, nonce, yParity, ...signed } = authorization;
    const full = { ...signed, chainId: Number(chainId), nonce: Number(nonce), yParity: Number(yParity) };
    const signer = await recoverAuthorizationAddress({ authorization: full });
    // Three things must hold: the account itself signed, it delegates to the batch executor and to
    // no other contract, and the signature is for the money chain.
    const isSound =
      isAddressEqual(signer, address) && isAddressEqual(full.address, BATCH_EXECUTOR) && chainId === CHAIN_ID;
    if (!isSound) throw new RequestError(400, 'The authorization cannot be used');
    // Sends one transaction for each address. The entry is made before the `await`, so a second
    // request that comes during the sending finds it and only gets the answer.
    if (!upgrades.has(keyOf(address))) {
      upgrades.set(keyOf(address), { address, chainId: CHAIN_ID, status: 'submitted' });
      // The call carries neither data nor value; the transaction serves to bring the authorization
      // list on chain.
      await world.sendAs('kravo', {
        chainId: MONEY_CHAIN_ID,
        to: redeemer,
        gas: 200_000n,
        authorizationList: [full],
      });
    }
    return { body: { status: 'submitted' } };
  };

  const verify: Route = async (request) => {
    const { signedDelegation } = readInput(DelegationInput, request.body);
    await requireOwner(request, signedDelegation.delegator);
    const { data } = createTypedMessageParams({
      chainId: MONEY_CHAIN_ID,
      from: signedDelegation.delegator,
      delegation: signedDelegation,
      verifyingContract: DELEGATION_MANAGER,
    });
    // Without this entry viem derives the domain type from the fields of the domain itself. The
    // properties after `...data` below win over those of the same name in it.
    const { EIP712Domain: _, ...types } = data.types;
    const signer = await recoverTypedDataAddress({
      ...data,
      types,
      primaryType: 'Delegation',
      message: toDelegationStruct(signedDelegation),
      signature: signedDelegation.signature,
    } as never);
    const valid = isAddressEqual(signer, signedDelegation.delegator);
    const key = keyOf(signedDelegation.delegator);
    // A wrong signature is no error for the caller: the answer is `valid: false` and nothing is
    // stored. The wallet has to send the approval before the purchase.
    if (valid) delegations.set(key, [...(delegations.get(key) ?? []), signedDelegation]);
    return { body: { valid } };
  };

  const routes: Record<string, Route> = {
    'POST /v1/auth/address': associate,
    'GET /v1/auth/address': async (request) => {
      const profile = await requireProfile(request);
      // The addresses come back in lower case, since they are the keys of the map.
      return { body: [...owners].filter(([, owner]) => owner === profile).map(([address]) => ({ address })) };
    },
    'POST /v1/account-upgrade': upgrade,
    'GET /v1/account-upgrade/:address': async (request) => {
      const [address = ''] = request.values;
      await requireOwner(request, address);
      const known = upgrades.get(keyOf(address));
      return { body: known ? [known] : [] };
    },
    'POST /v1/intent/verify-delegation': verify,
    'POST /v1/intent': async (request) => {
      const { address, intents: wanted } = readInput(IntentsInput, request.body);
      await requireOwner(request, address);
      const made = wanted.map(({ kind }) => ({ id: randomUUID(), chainId: CHAIN_ID, kind }));
      intents.set(keyOf(address), [...(intents.get(keyOf(address)) ?? []), ...made]);
      return { body: made };
    },
    'GET /v1/intent/account/:address': async (request) => {
      const [address = ''] = request.values;
      await requireOwner(request, address);
      return { body: intents.get(keyOf(address)) ?? [] };
    },
    'POST /v1/withdrawal': async (request) => {
      const { address } = readInput(WithdrawalInput, request.body);
      await requireOwner(request, address);
      return { body: { id: randomUUID(), status: 'created' } };
    },
    'GET /v1/kravo': async (request) => {
      await requireProfile(request);
      // The query holds chain ids separated by commas. Without it the list is `['']`, which
      // matches no chain, so the answer is empty.
      const chainIds = (request.query.chainId ?? '').split(',');
      const known = { chainId: CHAIN_ID, delegationContract: BATCH_EXECUTOR, redeemer };
      return { body: chainIds.includes(CHAIN_ID) ? [known] : [] };
    },
  };
  const normal = endpoints(routes);
  const withDetails = (change: object) =>
    endpoints({
      ...routes,
      'GET /v1/kravo': () => ({
        body: [{ chainId: CHAIN_ID, delegationContract: BATCH_EXECUTOR, redeemer, ...change }],
      }),
    });

  // The scenario is looked up at each block, so switching to or from `sweeps` works while the
  // program runs. The routes of `sweeps` are those of `normal`; this listener makes the
  // difference.
  world.followBlocks(async ({ chainId, receipts }) => {
    if (chainId !== MONEY_CHAIN_ID || world.scenarioOf('kravo') !== 'sweeps') return;
    const logs = receipts.flatMap(({ logs: all }) =>
      parseEventLogs({ abi: erc20Abi, eventName: 'Transfer', logs: all }),
    );
    // Other tokens emit the same event, hence the comparison with the token's address. The set
    // makes two transfers to one account in a block lead to one sweep, which is enough because
    // `sweep` moves the whole balance.
    const receivers = new Set(
      logs.filter(({ address }) => isAddressEqual(address, kusd.address)).map(({ args }) => keyOf(args.to)),
    );
    for (const account of receivers) {
      if (intents.get(account)?.some(({ kind }) => kind === 'deposit')) await sweep(account as Address);
    }
  });

  async function sweep(account: Address): Promise<void> {
    // Reads the balance instead of adding up the transfers, so money left from earlier blocks goes
    // along.
    const amount = await world
      .chain(MONEY_CHAIN_ID)
      .readContract({ address: kusd.address, abi: erc20Abi, functionName: 'balanceOf', args: [account] });
    // With delegations a, b, c and d, `approval` is c and `purchase` is d. With only one,
    // `purchase` is undefined and nothing is sent.
    const [approval, purchase] = (delegations.get(account) ?? []).slice(-2);
    if (amount === 0n || !approval || !purchase) return;
    const approve = encodeFunctionData({
      abi: erc20Abi,
      functionName: 'approve',
      args: [moneyContracts.vault, amount],
    });
    const deposit = encodeFunctionData({
      abi: tellerAbi,
      functionName: 'deposit',
      args: [kusd.address, amount, 0n],
    });
    // The two lists run in parallel: the first delegation covers the first call, the second covers
    // the second. The approval comes first so that the allowance exists when the deposit runs. It
    // names the vault, though the deposit is called on the teller.
    const data = encodeRedeemDelegations(
      [[approval], [purchase]],
      [
        [{ target: kusd.address, value: 0n, callData: approve }],
        [{ target: moneyContracts.teller, value: 0n, callData: deposit }],
      ],
    );
    const to = DELEGATION_MANAGER;
    swept.add(await world.sendAs('kravo', { chainId: MONEY_CHAIN_ID, to, data, gas: 2_000_000n }));
  }

  return {
    scenarios: {
      normal,
      sweeps: normal,
      // Names a foreign contract for the upgrade, or a wrong chain.
      hostile: withDetails({ delegationContract: redeemer }),
      'other-chain': withDetails({ chainId: '0x1' }),
      // One body serves all routes that are not GET, so it joins fields that different routes
      // answer with.
      empty: ({ method }) => ({ body: method === 'GET' ? [] : { status: 'created', valid: false, id: 'none' } }),
      wrong: () => ({ body: { status: 7 } }),
    },
  } satisfies Backend;
}
