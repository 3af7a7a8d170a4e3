import { randomBytes, randomInt, randomUUID } from 'node:crypto';
import { AddressSchema } from '@nembra/primitives';
import * as v from 'valibot';
import {
  type Address,
  encodeFunctionData,
  erc20Abi,
  getAddress,
  type Hex,
  isHex,
  parseUnits,
  verifyMessage,
} from 'viem';
import { createSiweMessage } from 'viem/siwe';
import { baseDollar, cardContracts } from '../../chain/cardPlaces';
import { readContract } from '../../chain/contracts';
import { localAddress } from '../../chain/keys';
import { html, page } from '../../html';
import { RequestError } from '../../http';
import { testWallets } from '../../wallets';
import { type Backend, command, notFound, type Respond, type Surroundings } from '../backend';
import { createCardholders } from '../card/createCardholders';
import { readInput } from '../readInput';
import { endpoints, type Route } from '../route';
import { Tokens } from './tokens';

const CHAIN_ID = 8453;
const NETWORK = 'base-mainnet';
const PROGRAM = { channel: 'local-funding-channel', card: 'local-card-program' } as const;
/** The smallest allowance for a new card, and the time that its production takes. */
const LEAST_APPROVAL = parseUnits('1', baseDollar.decimals);
const MAKING_MS = 3000;

type Card = {
  id: string;
  status: 'active' | 'frozen';
  readyAt: number;
  createdAt: string;
  pan: string;
  cvv: string;
  pin?: string;
  fundingSourceIds: string[];
};

type Account = {
  id: string;
  address: Address;
  email?: string;
  phone?: string;
  spend?: string;
  check: 'none' | 'pending' | 'passed' | 'failed';
  redirectUrl?: string;
  sourceId?: string;
  cards: Card[];
  purchases: Record<string, unknown>[];
};

const Text = v.pipe(v.string(), v.nonEmpty());

/** The card issuer Immersve. The first sign-in with an account starts an application for a card. */
export function createImmersve(world: Surroundings) {
  const tokens = new Tokens(world.now);
  const accounts = new Map<string, Account>();
  const logins = new Map<string, { address: Address; message: string }>();
  /** Links to card numbers, each valid once. */
  const callbacks = new Map<string, Card>();

  const findByAddress = (address: string) =>
    [...accounts.values()].find((account) => account.address.toLowerCase() === address.toLowerCase());
  const requireByAddress = (address: string): Account => {
    const account = findByAddress(address);
    if (!account) throw new RequestError(404, 'No such cardholder');
    return account;
  };
  const forUser =
    (answer: (account: Account, request: Parameters<Route>[0]) => unknown): Route =>
    async (request) => {
      const account = accounts.get(tokens.accountOf(request.headers.authorization));
      if (!account) throw new RequestError(401, 'Unauthorized');
      return { body: (await answer(account, request)) ?? {} };
    };
  /** A route that only the account's owner may call. */
  const forOwner = (answer: Parameters<typeof forUser>[0]): Route =>
    forUser((account, request) => {
      if (request.values[0] !== account.id) throw new RequestError(403, 'Forbidden');
      return answer(account, request);
    });
  const forCard = (answer: (card: Card, body: unknown) => unknown): Route =>
    forUser(({ cards }, { values: [id], body }) => {
      const card = cards.find((one) => one.id === id);
      if (!card) throw new RequestError(404, 'No such card');
      return answer(card, body);
    });

  const read = async (functionName: 'balanceOf' | 'allowance', owner: Address): Promise<bigint> => {
    const args = functionName === 'balanceOf' ? [owner] : [owner, cardContracts.immersve];
    const request = { address: baseDollar.address, abi: erc20Abi, functionName, args } as const;
    return world
      .chain(CHAIN_ID)
      .readContract(request as Parameters<ReturnType<typeof world.chain>['readContract']>[0]) as Promise<bigint>;
  };

  /** The prerequisites for a card, each with its status by the real state of the application and the chain. */
  const listPrerequisites = async (account: Account) => {
    const { email, phone, check, spend, address } = account;
    const ask = (actionType: string, params: object = {}) => ({ status: 'action-required', actionType, params });
    const done = { status: 'ok' };
    const kycUrl = `${world.originOf('papers.immersve')}/?account=${account.id}&session=${randomUUID()}`;
    const checks = {
      none: ask('follow_kyc_url', { kycUrl, ctaHint: 'start' }),
      pending: { status: 'pending' },
      passed: done,
      failed: { status: 'kyc_check_failed', params: { kycUrl } },
    };
    const isHostile = world.scenarioOf('immersve') === 'hostile';
    const spender = isHostile ? localAddress('thief') : cardContracts.immersve;
    const write = { contractAddress: baseDollar.address, method: 'approve', args: [spender, String(LEAST_APPROVAL)] };
    const isApproved = (await read('allowance', address)) >= LEAST_APPROVAL;
    return [
      email ? done : ask('submit_contact_email'),
      phone ? done : ask('submit_contact_phone'),
      checks[check],
      spend ? done : ask('set_expected_spend_amount'),
      isApproved ? done : ask('smart_contract_write', write),
    ];
  };

  const describeSource = ({ sourceId, address }: Account) => ({
    id: sourceId,
    network: NETWORK,
    balance: '0',
    balanceCurrency: 'USDC',
    fundingChannelId: PROGRAM.channel,
    externalId: address,
  });
  const describeCard = ({ id, pan, fundingSourceIds, createdAt, ...card }: Card) => ({
    id,
    type: 'virtual',
    status: card.readyAt > world.now() || world.scenarioOf('immersve') === 'making' ? 'created' : card.status,
    panLast4: pan.slice(-4),
    cardholderName: 'Ada Lovelace',
    regionCode: 'AU',
    cardProgramId: PROGRAM.card,
    fundingSourceIds,
    createdAt,
  });

  const api = endpoints({
    'POST /auth/login-init': ({ body }) => {
      const { address, url } = readInput(
        v.object({
          loginMethod: v.literal('siwe'),
          network: v.literal(NETWORK),
          clientApplicationId: v.literal('local-card-client'),
          scopes: v.array(v.literal('cardholder-partner')),
          address: AddressSchema,
          url: v.pipe(v.string(), v.url()),
          autoSignup: v.literal(true),
        }),
        body,
      );
      const isHostile = world.scenarioOf('immersve') === 'hostile-sign-in';
      const site = isHostile ? 'https://exchange.example' : url;
      const id = randomUUID();
      const owner = getAddress(address);
      const message = createSiweMessage({
        address: owner,
        chainId: CHAIN_ID,
        domain: new URL(site).host,
        nonce: randomBytes(12).toString('hex'),
        uri: site,
        version: '1',
        issuedAt: new Date(world.now()),
        expirationTime: new Date(world.now() + 10 * 60_000),
      });
      logins.set(id, { address: owner, message });
      return { body: { id, signingChallenge: { message } } };
    },
    'POST /auth/login-complete': async ({ body }) => {
      const { loginRequestId, signature } = readInput(v.object({ loginRequestId: Text, signature: Text }), body);
      const login = logins.get(loginRequestId);
      logins.delete(loginRequestId);
      const isRight = login && isHex(signature) && (await verifyMessage({ ...login, signature }).catch(() => false));
      if (!isRight) throw new RequestError(401, 'The signature is not right');
      const { address } = login;
      const account = findByAddress(address) ?? {
        id: randomUUID(),
        address,
        check: 'none' as const,
        cards: [],
        purchases: [],
      };
      accounts.set(account.id, account);
      return { body: tokens.open(account.id) };
    },
    'POST /auth/token': ({ body }) => ({
      body: tokens.renew(readInput(v.object({ refreshToken: Text, clientApplicationId: Text }), body).refreshToken),
    }),
    'POST /auth/logout': forUser(({ id }) => tokens.expire(id, true)),

    'GET /api/accounts/:id/funding-sources': forOwner((account) => ({
      items: account.sourceId ? [describeSource(account)] : [],
    })),
    'POST /api/funding-sources': forUser((account, { body }) => {
      readInput(
        v.object({
          accountId: v.literal(account.id),
          fundingChannelId: v.literal(PROGRAM.channel),
          fundingAddress: AddressSchema,
        }),
        body,
      );
      account.sourceId ??= randomUUID();
      return describeSource(account);
    }),
    'GET /api/funding-source/:id': forUser((account, { values: [id] }) => {
      if (id !== account.sourceId) throw new RequestError(404, 'No such funding source');
      return describeSource(account);
    }),
    'PATCH /api/accounts/:id/contact-details': forOwner((account, { body }) => {
      const { email, phone } = readInput(
        v.object({
          email: v.optional(v.object({ emailAddress: v.pipe(v.string(), v.email()) })),
          phone: v.optional(v.object({ phoneNumber: v.pipe(v.string(), v.regex(/^\+\d{6,17}$/)) })),
        }),
        body,
      );
      account.email = email?.emailAddress ?? account.email;
      account.phone = phone?.phoneNumber ?? account.phone;
    }),
    'PATCH /api/accounts/:id/expected-spend': forOwner((account, { body }) => {
      const amount = v.pipe(v.string(), v.regex(/^\d+$/));
      account.spend = readInput(v.object({ monthlyAmount: amount, currency: v.literal('USD') }), body).monthlyAmount;
    }),
    'POST /api/spending-prerequisites': forUser(async (account, { body }) => {
      const { kycRedirectUrl } = readInput(
        v.object({
          cardProgramId: v.literal(PROGRAM.card),
          fundingSourceId: v.literal(account.sourceId ?? ''),
          kycType: v.literal('immersve-conducted'),
          kycRedirectUrl: v.pipe(v.string(), v.url()),
          kycRegion: Text,
        }),
        body,
      );
      account.redirectUrl = kycRedirectUrl;
      return { prerequisites: await listPrerequisites(account) };
    }),

    'GET /api/accounts/:id/cards': forOwner(({ cards }) => ({ items: cards.map(describeCard) })),
    'POST /api/cards': forUser(async (account, { body }) => {
      const source = v.literal(account.sourceId ?? '');
      readInput(
        v.object({
          accountId: v.literal(account.id),
          cardProgramId: v.literal(PROGRAM.card),
          fundingSourceIds: v.array(source),
        }),
        body,
      );
      const missing = (await listPrerequisites(account)).some(({ status }) => status !== 'ok');
      if (missing) throw new RequestError(409, 'A prerequisite is missing');
      // A repeated request doesn't create a second card.
      if (account.cards.length === 0) {
        account.cards.push({
          id: randomUUID(),
          status: 'active',
          readyAt: world.now() + (world.isLively ? MAKING_MS : 0),
          createdAt: new Date(world.now()).toISOString(),
          pan: `5${String(randomInt(1e14)).padStart(14, '0')}2`,
          cvv: String(randomInt(1000)).padStart(3, '0'),
          fundingSourceIds: [account.sourceId!],
        });
        world.use(createCardholders).add(account.address);
      }
      return describeCard(account.cards[0]!);
    }),
    'GET /api/cards/:id': forCard(describeCard),
    'POST /api/cards/:id/freeze': forCard((card) => {
      card.status = 'frozen';
    }),
    'POST /api/cards/:id/unfreeze': forCard((card) => {
      card.status = 'active';
    }),
    'POST /api/cards/:id/pin': forCard((card, body) => {
      card.pin = readInput(v.object({ pin: v.pipe(v.string(), v.regex(/^\d{4}$/)) }), body).pin;
    }),
    'POST /api/cards/:id/pan-token': forCard((card) => {
      const id = randomUUID();
      callbacks.set(id, card);
      return { callbackUrl: `${world.worldUrl}/immersve/pan/${id}` };
    }),
    'GET /pan/:id': ({ values: [id = ''] }) => {
      const card = callbacks.get(id);
      callbacks.delete(id);
      return card ? { body: { pan: card.pan, cvv2: card.cvv, expiryMonth: '09', expiryYear: '2031' } } : notFound;
    },
    'GET /api/accounts/:id/transactions': forOwner(({ purchases }, { query }) => {
      const start = Number(query.cursor ?? 0);
      const end = start + Number(query.limit);
      const within = purchases.filter(
        ({ transactionDate }) =>
          String(transactionDate) >= (query.fromUTC ?? '') && String(transactionDate) <= (query.toUTC ?? '9'),
      );
      return {
        items: within.slice(start, end),
        pageInfo: { nextCursor: end < within.length ? String(end) : undefined },
      };
    }),
  });

  const normal: Respond = async (request) => {
    try {
      return await api(request);
    } catch (error) {
      if (error instanceof RequestError) return { status: error.status, body: { message: error.message } };
      throw error;
    }
  };

  return {
    scenarios: {
      normal,
      /** The card stays in production until the scenario ends. */
      making: normal,
      /** Proposes an allowance for a stranger. */
      hostile: normal,
      /** Asks the user to sign in to another site. */
      'hostile-sign-in': normal,
      empty: () => notFound,
      wrong: () => ({ body: { id: 7, items: 'all', prerequisites: 'none' } }),
    },
    pages: ({ site, method, query }) => {
      const account = accounts.get(query.account ?? '');
      if (site !== 'papers' || !account) return notFound;
      if (method !== 'POST') {
        return page({
          title: 'Who are you?',
          content: html`<form method="post" action="/?account=${account.id}"><button>Show my papers</button></form>`,
        });
      }
      account.check = 'pending';
      // While a person tries the wallet, the identity check approves by itself.
      if (world.isLively) {
        world.after(3000, () => {
          account.check = 'passed';
        });
      }
      return page({
        title: 'Thank you',
        content: html`<p><a href="${account.redirectUrl ?? ''}">Back to the wallet</a></p>`,
      });
    },
    commands: {
      purchase: command({
        input: v.object({ address: AddressSchema, amount: v.string(), merchant: v.string() }),
        run: ({ address, amount, merchant }) => buy(requireByAddress(address), amount, merchant),
        button: {
          label: 'Pay with an account’s card from Australia',
          example: { address: testWallets.funded.addresses[0], amount: '4.20', merchant: 'Corner Café' },
        },
      }),
      decideIdentity: command({
        input: v.object({ address: AddressSchema, isApproved: v.boolean() }),
        run: ({ address, isApproved }) => {
          requireByAddress(address).check = isApproved ? 'passed' : 'failed';
        },
      }),
      expireSession: command({
        input: v.object({ address: AddressSchema, isRevoked: v.boolean() }),
        run: ({ address, isRevoked }) => tokens.expire(requireByAddress(address).id, isRevoked),
      }),
    },
  } satisfies Backend;

  /** Makes a purchase with the card: takes the money from the wallet, or declines. */
  async function buy(account: Account, amount: string, merchant: string): Promise<void> {
    const card = account.cards[0];
    if (!card) throw new RequestError(404, 'No card');
    const value = parseUnits(amount, baseDollar.decimals);
    const [balance, allowance] = await Promise.all([
      read('balanceOf', account.address),
      read('allowance', account.address),
    ]);
    const refusal =
      (card.status === 'frozen' && 'card_frozen') || ((balance < value || allowance < value) && 'insufficient_funds');
    if (!refusal) await collect(account.address, value);
    const now = new Date(world.now()).toISOString();
    account.purchases.unshift({
      id: randomUUID(),
      status: refusal ? 'declined' : 'completed',
      paymentType: 'purchase',
      creditDebitIndicator: 'debit',
      transactionDate: now,
      processedDate: now,
      amount: String(parseUnits(amount, 2)),
      currency: 'USD',
      cardAcceptor: { name: merchant, city: 'Sydney', countryCode: 'AU' },
      description: merchant,
      reference: String(randomInt(1e9)),
      panLast6: card.pan.slice(-6),
      ...(refusal && { failureReason: refusal }),
    });
  }

  async function collect(owner: Address, value: bigint): Promise<Hex> {
    const { abi } = await readContract('card/CardSpender');
    const data = encodeFunctionData({ abi, functionName: 'collect', args: [baseDollar.address, owner, value] });
    const hash = await world.sendAs('immersve', { chainId: CHAIN_ID, to: cardContracts.immersve, data });
    const { status } = await world.chain(CHAIN_ID).waitForTransactionReceipt({ hash });
    if (status !== 'success') throw new Error('The money for a purchase was not given');
    return hash;
  }
}
