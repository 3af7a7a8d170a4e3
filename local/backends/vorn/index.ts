import {
  type VornPrivateClaim,
  type VornPublicConfig,
  type VornReferralConfig,
  VornReferralErrorCode,
  type VornReferralMode,
} from '@nembra/vorn-protocol';
import * as v from 'valibot';
import type { Hex } from 'viem';
import { getAddress, parseUnits } from 'viem/utils';
import { accountOf } from '../../chain/keys';
import { VORN_CHAIN_ID, vornPlaces, vornTokens } from '../../chain/vornTokens';
import { type Answer, type Backend, type BackendRequest, command, type Respond, type Surroundings } from '../backend';
import { listAnnouncements } from './announcements';
import { callContract } from './callContract';
import { answer, type Call, type Endpoints, Page } from './calls';
import { playHistory } from './earning/playHistory';
import { priceSeries } from './prices';
import { createProgramme } from './programme/createProgramme';
import { POINT_DECIMALS } from './programme/terms';
import { NETWORK_PROFILE, readPublicConfig } from './publicConfig';
import { MAX_DEPTH, ReferralTree, VORN_ROOT_WALLET } from './ReferralTree';
import { Refusal, unauthorized } from './refusal';
import { Sessions } from './Sessions';

/** The VORN back end: sign-in, the referral tree and the programme. Its data survives a change of scenario. */
export function createVorn(world: Surroundings) {
  const { worldUrl, now } = world;
  const sessions = new Sessions(now);
  const tree = new ReferralTree();
  const programme = createProgramme(world, tree, ({ bearer }) => sessions.walletOf(bearer) as Hex);

  let history: Promise<void> | undefined;
  const beginHistory = () => {
    history ??= playHistory(world, tree, programme);
    return history;
  };
  /** Reads the configuration. Under `npm start` the ready wallet has a month of history. */
  const readConfig = async (invitationRequired: boolean) => {
    // The records are there at once. The chain transactions follow in the background, so no request waits for them.
    if (world.isLively) beginHistory().catch(console.error);
    return { ...(await readPublicConfig(worldUrl, invitationRequired)), ...programme.earning.describeScope() };
  };

  const endpointsFor = (mode: VornReferralMode): Endpoints => ({
    'GET /public/config': () => readConfig(mode === 'REQUIRED'),
    ...programme.earning.publicEndpoints,
    'GET /public/market-prices/VORN/history': ({ query }) => priceSeries('history', Number(query.days), now()),
    'GET /public/market-prices/VORN/candles': ({ query }) => priceSeries('candles', Number(query.days), now()),
    'GET /public/announcements': () => listAnnouncements(now()),
    'GET /referrals/config': () => referralConfig(mode),
    'GET /referrals/me': ({ bearer }) => ({
      ...tree.describe(sessions.walletOf(bearer)),
      chainId: VORN_CHAIN_ID,
      network: NETWORK_PROFILE,
    }),
    'POST /auth/siwe/nonce': ({ body, host }) => sessions.begin(body, host),
    'POST /auth/siwe/verify': async ({ body }) => {
      const signIn = await sessions.verify(body);
      tree.join({ ...signIn, mode });
      return sessions.open(signIn.wallet);
    },
    'POST /auth/refresh': ({ body, bearer }) => sessions.renew(body, bearer),
    'GET /orders': (call) => new Page(programme.listOrders(call)),
    ...programme.endpoints,
  });
  const play =
    (mode: VornReferralMode, changes: Endpoints = {}): Respond =>
    (request) =>
      request.path === '/rpc/optimism'
        ? relay(worldUrl, request)
        : answer({ ...endpointsFor(mode), ...changes }, request);
  const refuse = (refusal: Refusal) => () => Promise.reject(refusal);
  const playConfig = (change: (config: VornPublicConfig) => Partial<VornPublicConfig>, changes: Endpoints = {}) =>
    play('OPTIONAL', {
      'GET /public/config': async () => {
        const config = (await readConfig(false)) as VornPublicConfig;
        return { ...config, ...change(config) };
      },
      ...changes,
    });
  const normal = endpointsFor('OPTIONAL');
  const isUnavailable = refuse(new Refusal(503, 'UNAVAILABLE'));
  const isPaused = refuse(new Refusal(409, 'PROGRAMME_PAUSED'));
  const exchange = (functionName: string, arg: unknown) =>
    callContract(world, 'treasury', { contract: 'VornExchange', to: vornPlaces.exchange, functionName, args: [arg] });

  return {
    scenarios: {
      normal: play('OPTIONAL'),
      empty: play('OPTIONAL', {
        'GET /public/market-prices/VORN/history': () => [],
        'GET /public/market-prices/VORN/candles': () => [],
        'GET /public/announcements': () => [],
      }),
      wrong: () => ({ body: { data: { chainId: 'ten' } } }),
      required: play('REQUIRED'),
      'default-root': play('OPTIONAL_DEFAULT_ROOT'),
      /** Refuses every inviter. */
      refusing: play('REQUIRED', {
        'POST /auth/siwe/nonce': ({ body, host }) => {
          if (body.inviterWallet) throw new Refusal(422, VornReferralErrorCode.InviterNotEligible);
          return sessions.begin(body, host);
        },
      }),
      /** Asks for the signature of a sign-in to another site. */
      hostile: play('OPTIONAL', { 'POST /auth/siwe/nonce': ({ body }) => sessions.begin(body, 'exchange.example') }),
      /** Refuses all sessions. */
      unauthorized: play('OPTIONAL', {
        'GET /referrals/me': refuse(unauthorized()),
        'POST /auth/refresh': refuse(unauthorized()),
      }),
      missing: (request) => answer({}, request),
      /** Orders are paid in USDT only. */
      'usdt-only': playConfig(() => ({
        paymentMode: undefined,
        paymentAssets: undefined,
        paymentSplitBps: undefined,
        paymentQuoteVersion: undefined,
        paymentRoutes: [],
        paymentModes: [],
      })),
      /** There is no exchange contract: VORN is bought with a transfer of USDT. */
      'no-exchange': playConfig(() => ({ exchangeAddress: undefined })),
      paused: playConfig(
        ({ settings }) => ({
          settings: { ...settings, ordersEnabled: false, claimsEnabled: false, redemptionsEnabled: false },
        }),
        Object.fromEntries(PAUSED.map((call) => [call, isPaused])),
      ),
      /** Payments aren't booked until "moveOn" or until the scenario ends. */
      'slow-booking': play('OPTIONAL'),
      /** Staked VORN can only be withdrawn. */
      'staking-closed': playConfig(() => ({ legacyStakingDisabled: true })),
      /** The older pool contract, which pays VORN out to the wallet at once. */
      'older-pool': play('OPTIONAL'),
      'no-pool': play('OPTIONAL'),
      /** The records are still being indexed. */
      indexing: play('OPTIONAL'),
      /** Lists return the same cursor again and again. */
      'repeated-cursor': play('OPTIONAL'),
      /** A new period has started, but the configuration still names the old one. */
      'changed-epoch': play('OPTIONAL'),
      /** Earnings are paid as points, which the back end keeps. */
      'private-points': play('OPTIONAL'),
      /** Like "private-points", but the fee in a claim's quote doesn't match the claim's digest. */
      'changed-claim': play('OPTIONAL', {
        'POST /me/points/claims/quote': async (call) => {
          const claim = (await normal['POST /me/points/claims/quote']!(call)) as VornPrivateClaim;
          return { ...claim, pricing: { ...claim.pricing, feeWei: `${claim.pricing.feeWei}0` } };
        },
      }),
      /** Only the earnings can't be read. */
      'no-earnings': play('OPTIONAL', Object.fromEntries(EARNINGS.map((call) => [call, isUnavailable]))),
      /** The token's code on the chain differs from the reviewed one. */
      'wrong-code': playConfig(() => ({ vornCodeHash: `0x${'1'.repeat(64)}` })),
      /** Names other recipients than agreed. */
      'changed-terms': play(
        'OPTIONAL',
        Object.fromEntries(
          Object.entries(normal).flatMap(([call, give]) =>
            /^POST .(orders|positions|claims|redemptions|wallet-purchases)/.test(call)
              ? [[call, async (given: Call) => divert(await give(given), call)]]
              : [],
          ),
        ),
      ),
      /** Asks for the signature of a token permit instead of a claim. */
      permit: play('OPTIONAL', {
        'POST /claims/quote': async (call) => ({
          ...((await normal['POST /claims/quote']!(call)) as object),
          typedData: permitFor(sessions.walletOf(call.bearer)),
        }),
      }),
    },
    commands: {
      creditPoints: command({
        input: v.object({ wallet: v.string(), points: v.string() }),
        run: ({ wallet, points }) => programme.credit(getAddress(wallet), parseUnits(points, POINT_DECIMALS)),
        button: { label: 'Credit points', example: { wallet: '0x…', points: '50' } },
      }),
      moveOn: command({ input: RecordInput, run: ({ id }) => programme.moveOn(id), button: recordButton('Move on') }),
      expire: command({ input: RecordInput, run: ({ id }) => programme.expire(id), button: recordButton('Expire') }),
      refund: command({ input: RecordInput, run: ({ id }) => programme.refund(id), button: recordButton('Refund') }),
      settleDay: command({
        input: v.object({}),
        run: () => programme.settleDay(),
        button: { label: 'Settle a VORN day', example: {} },
      }),
      /** Records a sign-in and a purchase of any wallet, without an app. */
      recordPurchase: command({
        input: v.object({ wallet: v.string(), inviter: v.optional(v.string()), usdt: v.string() }),
        run: ({ wallet, inviter, usdt }) => {
          const inviterWallet = inviter && getAddress(inviter);
          tree.join({ wallet: getAddress(wallet), inviterWallet, mode: 'OPTIONAL' });
          programme.recordPast(getAddress(wallet), parseUnits(usdt, vornTokens.usdt.decimals), world.now());
        },
        button: { label: 'Let a friend buy VORN', example: { wallet: '0x…', inviter: '0x…', usdt: '500' } },
      }),
      /** Creates a month of history for the ready wallet. `npm start` does it by itself. */
      beginHistory: command({ input: v.object({}), run: beginHistory }),
      pauseStaking: command({
        input: v.object({ isPaused: v.boolean() }),
        run: ({ isPaused: paused }) =>
          callContract(world, 'keeper', {
            contract: 'VornStaking',
            to: vornPlaces.staking,
            functionName: 'setPaused',
            args: [paused],
          }),
        button: { label: 'Pause VORN staking', example: { isPaused: true } },
      }),
      /**
       * Changes the daily pool by "setPrice", "setFee", "setMigrationOpen", "drain" or "book". Large numbers are
       * texts.
       */
      setPool: command({
        input: v.object({ functionName: v.string(), args: v.array(v.unknown()) }),
        run: ({ functionName, args }) =>
          callContract(world, 'keeper', { contract: 'VornDailyPool', to: vornPlaces.pool, functionName, args }),
      }),
      pauseTrading: command({
        input: v.object({ isPaused: v.boolean() }),
        run: ({ isPaused }) => exchange('setTradingPaused', isPaused),
        button: { label: 'Pause the exchange', example: { isPaused: true } },
      }),
      setExchangePrice: command({
        input: v.object({ usdt: v.string() }),
        run: ({ usdt }) => exchange('setPrice', parseUnits(usdt, vornTokens.usdt.decimals)),
        button: { label: 'Set the price at the exchange', example: { usdt: '0.55' } },
      }),
    },
    notes: () => ({
      'An inviter for a new wallet': VORN_ROOT_WALLET,
      'The newest VORN records': programme.newest().join(', ') || 'none',
    }),
  } satisfies Backend;
}

const PAUSED = ['POST /orders/quote', 'POST /orders', 'POST /claims/quote', 'POST /claims', 'POST /redemptions/quote'];

const EARNINGS = ['GET /me/earnings/summary', 'GET /me/earnings/ledger', 'GET /me/staking/summary', 'GET /me/team'];

const RecordInput = v.object({ id: v.string() });
const recordButton = (label: string) => ({ label: `${label} a VORN record`, example: { id: '' } });

const THIEF = accountOf('vorn-thief').address;
const PAID_TO = /^(collectionAddress|receivingAddress|settlementAddress|vornReceivingAddress|vornRecipient)$/;

/** Replaces the recipients in an answer with a thief's address. */
function divert(data: unknown, call: string): unknown {
  const diverted = JSON.parse(JSON.stringify(data), (name, value) => (PAID_TO.test(name) ? THIEF : value));
  // The wallet doesn't know this recipient in advance, so change the amount too, for the wallet to notice.
  return call === 'POST /redemptions/quote' ? { ...diverted, vornAmount: `${diverted.vornAmount}0` } : diverted;
}

function permitFor(owner: string) {
  const { address: verifyingContract, name } = vornTokens.vorn;
  const fields = { owner: 'address', spender: 'address', value: 'uint256', nonce: 'uint256', deadline: 'uint256' };
  return {
    domain: { name, version: '1', chainId: VORN_CHAIN_ID, verifyingContract },
    primaryType: 'Permit',
    types: { Permit: Object.entries(fields).map(([field, type]) => ({ name: field, type })) },
    message: { owner, spender: THIEF, value: '1000000000000000000000000', nonce: '0', deadline: '99999999999' },
  };
}

async function relay(worldUrl: string, { body }: BackendRequest): Promise<Answer> {
  const response = await fetch(`${worldUrl}/chains/${VORN_CHAIN_ID}`, { method: 'POST', body: JSON.stringify(body) });
  return { status: response.status, body: await response.json() };
}

function referralConfig(mode: VornReferralMode): VornReferralConfig {
  return {
    invitationRequired: mode === 'REQUIRED',
    mode,
    inputType: 'EVM_WALLET_ADDRESS',
    chainId: VORN_CHAIN_ID,
    network: NETWORK_PROFILE,
    rootConfigured: true,
    rootWallet: VORN_ROOT_WALLET,
    maxDepth: MAX_DEPTH,
    policyVersion: 'local-1',
    immutableBindings: true,
  };
}
