/*
 * Answers the rewards programme's requests and offers commands that change its state from outside.
 * A request passes through a wrapper that checks the access token where one is needed and turns
 * known errors into answers; the handler then reads or changes the shared members and campaigns,
 * and dates leave as ISO text. Commands work on the same objects, so their effect shows in the
 * next answer. Two operations also reach a chain: the claim of Tivra tokens and the first stake
 * for predictions. Both note the payment before it is complete, so that a repeated request does
 * not pay twice, and both drop the note if it fails.
 */
import * as v from 'valibot';
import type { Address } from 'viem';
import { encodeFunctionData, isAddress, parseAbi, parseUnits } from 'viem/utils';
import { POLYGON, polymarketContracts } from '../../chain/polymarketContracts';
import { TIVRA_CHAIN_ID, tivraToken } from '../../chain/rewardTokens';
import { RequestError } from '../../http';
import { type Answer, type Backend, type BackendRequest, command, type Respond, type Surroundings } from '../backend';
import { depositWalletFactoryAbi, safeFactoryAbi } from '../polymarket/abis';
import { readInput } from '../readInput';
import { endpoints, type Route } from '../route';
import { Campaigns } from './Campaigns';
import { type CampaignKind, createBenefits, multipliers, rewardCodes, vipTiers } from './catalogue';
import { type Member, Members } from './Members';
import { toAccountId, verifyProof } from './verifyProof';

/**
 * Entries on a page, and also the number of benefits when the request sets no limit.
 */
const PAGE = 20;
/**
 * The allowed distance between a proof's time and the programme's clock, in either direction.
 */
const LONGEST_LAG_MS = 300_000;
/**
 * Used both for the texts that promise the stake and for the amount that is minted, so the two
 * agree.
 */
const STAKE_USD = 5;
/**
 * In the token's smallest unit. The claim pays this amount and the season-1 route reports it as
 * text, since JSON has no bigint.
 */
const TIVRA_AMOUNT = 1_234_567_890_123_456_789_012n;

/**
 * Refuses the empty string, which a plain string schema would accept.
 */
const Text = v.pipe(v.string(), v.nonEmpty());
/**
 * The timestamp is in seconds. Valibot's object drops keys it does not know, so the same body can
 * carry further fields, such as a referral code, that a route reads with a schema of its own.
 */
const ProofSchema = v.object({ account: Text, timestamp: v.number(), signature: Text });
const mintAbi = parseAbi(['function mint(address to, uint256 value)']);
/** An account; if it is left out, the newest member's. */
const Account = v.optional(v.string());

/** The rewards programme: members, points, campaigns and benefits. */
export function createRewards(world: Surroundings) {
  // The campaigns get this same object, so a trade or prediction added to a member is there for
  // both to read.
  const members = new Members(world);
  const campaigns = new Campaigns(world, members);
  // The end dates are fixed here from the surrounding clock; shifting the programme's clock does
  // not move them.
  const benefits = createBenefits(world.now());
  let minimumMobileVersion: string | undefined;

  // Gives the proven account, or undefined for the one case of a proof that is too old or too far
  // ahead. Callers must test for that before they look up the account, and answer with isLate.
  const readProof = async (request: BackendRequest) => {
    const proof = readInput(ProofSchema, request.body);
    // The proof counts in seconds and the clock in milliseconds. If the programme's clock is
    // shifted by 600 seconds, a proof made just now is about 600,000 ms away and therefore late; a
    // difference of exactly 300,000 still passes.
    if (Math.abs(proof.timestamp * 1000 - members.now()) > LONGEST_LAG_MS) return undefined;
    return verifyProof(proof);
  };
  // The answer carries the programme's shifted time in milliseconds, whereas proofs are sent in
  // seconds.
  const isLate = (): Answer => refuse(400, 'Invalid timestamp', { serverTimestamp: members.now() });

  /** A route for members only. Errors contain a readable message. */
  const own =
    (answer: (member: Member, request: BackendRequest & { values: string[] }) => unknown): Route =>
    (request) =>
      inWords(async () => {
        // The token is read before the handler runs, so an invalid one ends in a 403 without any
        // change.
        const member = members.readToken(request.headers['rewards-access-token'] as string | undefined);
        // Handlers that return nothing, such as the one for a bonus code, answer with null as the
        // body.
        return { body: (await answer(member, request)) ?? null };
      });
  const open =
    (answer: (request: BackendRequest & { values: string[] }) => unknown): Route =>
    (request) =>
      inWords(async () => ({ body: (await answer(request)) ?? null }));

  const findSeason = (id: string) => {
    const season = members.seasons.find((one) => one.id === id);
    if (!season) throw new RequestError(404, 'Season not found');
    return season;
  };
  // The check for an empty list is needed: Math.max without arguments gives -Infinity, which
  // cannot be turned into a date.
  const lastUpdated = (times: number[]) => ({ lastUpdated: times.length ? toText(Math.max(...times)) : null });

  // Checks first, then records, then pays. Only the member's own unlocked rewards are searched, in
  // all seasons, so a reward of a past season can still be claimed, and an id that belongs to
  // another member ends in the same 404 as an unknown one.
  const claim = async (member: Member, unlockedId: string, data: Record<string, string | undefined> = {}) => {
    const found = members.seasons
      .flatMap((season) => members.unlockedOf(member, season))
      .find((reward) => reward.unlockedId === unlockedId);
    if (!found) throw new RequestError(404, 'This reward is not unlocked');
    if (member.claims.has(unlockedId)) throw new RequestError(409, 'This reward has been claimed already');
    // Asks only for the rough form of an address: something, an @, something, a dot and something,
    // without spaces.
    if (found.rewardType === 'METAL_CARD' && !/^\S+@\S+\.\S+$/.test(data.email ?? '')) {
      throw new RequestError(400, 'A card needs an e-mail address');
    }
    const recipient = data.recipientAddress ?? '';
    if (found.rewardType === 'TIVRA_TOKENS' && !isAddress(recipient)) {
      throw new RequestError(400, 'The tokens need an address on Tivra');
    }
    // Record the claim before the payout, so that a second request meanwhile is refused.
    member.claims.set(unlockedId, data);
    // Only this kind of reward is paid on a chain; for the others the recorded claim is all that
    // happens.
    if (found.rewardType === 'TIVRA_TOKENS') {
      const payment = { token: tivraToken.address, to: recipient as Address, amount: TIVRA_AMOUNT };
      await world
        .chain(TIVRA_CHAIN_ID)
        .mint(payment)
        .catch((error) => {
          // A failed payout takes the claim back, so the member can try again, and the error still
          // reaches the caller. Until then the recorded claim makes further requests fail with
          // 409.
          member.claims.delete(unlockedId);
          throw error;
        });
    }
  };

  // Keeps the promise of a payment, not its result, so a request that arrives while the payment is
  // under way waits for the same one. The key is the member's id.
  const stakes = new Map<string, Promise<{ attemptId: string; amountUsd: number; transactionHash: string }>>();
  // Checks that the wallet belongs to the owner, mints the stake to it and waits for the
  // transaction. The attempt id has no influence on the payment; it only goes back with the
  // result.
  const payStake = async (attemptId: string, owner: string, wallet: string) => {
    const chain = world.chain(POLYGON);
    const args = [owner as Address] as const;
    const { depositWalletFactory, safeFactory, pusd } = polymarketContracts;
    // An owner can have a wallet from either factory, so both are asked and a match with one of
    // them is enough.
    const wallets = await Promise.all([
      chain.readContract({
        address: depositWalletFactory,
        abi: depositWalletFactoryAbi,
        functionName: 'walletOf',
        args,
      }),
      chain.readContract({ address: safeFactory, abi: safeFactoryAbi, functionName: 'computeProxyAddress', args }),
    ]);
    // Compared without regard to case, because the chain client returns addresses with checksum
    // capitals and the request may not.
    if (!wallets.some((known) => known.toLowerCase() === wallet.toLowerCase())) {
      throw new RequestError(400, 'This is not the account’s wallet for predictions');
    }
    // With 6 decimals the 5 dollars become 5,000,000 units.
    const amount = parseUnits(`${STAKE_USD}`, 6);
    const data = encodeFunctionData({ abi: mintAbi, functionName: 'mint', args: [wallet as Address, amount] });
    const transactionHash = await world.sendAs('rewards', { chainId: POLYGON, to: pusd, data });
    // The hash is given out only once the transaction is in a block, so a client can read the new
    // balance right away.
    await chain.waitForTransactionReceipt({ hash: transactionHash });
    return { attemptId, amountUsd: STAKE_USD, transactionHash };
  };

  // Also serves the route for the time of the last update, which looks at the dates on this page.
  // That works because the newest trades come first.
  const vipPage = (member: Member, { query }: BackendRequest) => {
    const trades = member.trades.filter(({ type }) => !query.type || query.type === 'ALL' || type === query.type);
    // Trades are appended as they happen, so reversing a copy puts the newest first and leaves the
    // member's list alone. The profit is left out of the answer, and the saving is 40 % of the
    // fee, rounded to cents: a fee of 12.34 gives 4.94.
    return paginate(
      trades.toReversed().map(({ timestamp, pnlUsd: _, ...trade }) => ({
        ...trade,
        timestamp: toText(timestamp),
        feeSavedUsd: Number((trade.feeUsd * 0.4).toFixed(2)),
      })),
      query.cursor,
    );
  };

  // Builds the routes of one kind of campaign from two tables of readers. With the path
  // "perps-trading", the name "leaderboard/me" becomes "GET /perps-trading/:id/leaderboard/me".
  // The first table needs a member, and its campaign id is looked up together with the kind before
  // the reader runs; the second is open to all and hands the id on as it came. Every kind also
  // gets "outcome/me", so callers need not list it.
  const forCampaign = (
    path: string,
    type: CampaignKind,
    reads: Record<string, (id: string, member: Member) => unknown>,
    publicReads: Record<string, (id: string) => unknown>,
  ): Record<string, Route> =>
    Object.fromEntries([
      ...Object.entries({
        ...reads,
        'outcome/me': (id: string, member: Member) => campaigns.outcomeOf(id, member),
      }).map(([name, read]): [string, Route] => [
        `GET /${path}/:id/${name}`,
        own((member, { values: [id] }) => read(campaigns.find(id!, type).id, member)),
      ]),
      ...Object.entries(publicReads).map(([name, read]): [string, Route] => [
        `GET /${path}/:id/${name}`,
        open(({ values: [id] }) => read(id!)),
      ]),
    ]);

  // The keys are method and path. What stands in the place of ":id" reaches the handler as the
  // first entry of values. Routes that need a proof are written out with inWords, because they can
  // answer with a refusal of their own instead of a plain body.
  const normal = endpoints({
    'POST /auth/mobile-login': (request) =>
      inWords(async () => {
        const account = await readProof(request);
        if (!account) return isLate();
        // A correct proof is not enough to log in: an account that has not joined gets a 401, and
        // the client has to opt in first.
        const member = members.find(account);
        return member ? { body: members.open(member) } : refuse(401, 'This account takes no part');
      }),
    'POST /auth/mobile-optin': (request) =>
      inWords(async () => {
        const account = await readProof(request);
        if (!account) return isLate();
        // An account belongs to one member at most. Without this check a second member with the
        // same account could never be found by it, since the search stops at the first.
        if (members.find(account)) return refuse(409, 'This account is already registered');
        const { referralCode } = readInput(v.object({ referralCode: v.optional(v.string()) }), request.body);
        // Tested before joining, because join adds the member first and applies the code last; an
        // unknown code would otherwise be refused after the member exists.
        if (referralCode && !members.findByCode(referralCode)) return refuse(400, 'This referral code does not exist');
        return { body: members.open(members.join(account, referralCode)) };
      }),
    'POST /wr/subscriptions/mobile-join': (request) =>
      inWords(async () => {
        // Two things are needed here: the token says which member is meant, and the proof shows
        // control over the account to be added.
        const member = members.readToken(request.headers['rewards-access-token'] as string | undefined);
        const account = await readProof(request);
        if (!account) return isLate();
        if (members.find(account)) return refuse(409, 'This account is already registered');
        // Appended at the end, so the first account, which trade events name, stays the same.
        member.accounts.push(account);
        // Opens a further token; the one that came with the request remains valid.
        return { body: members.open(member) };
      }),
    'POST /auth/logout': own((member) => members.revokeTokens(member.id)),
    'POST /wr/subscriptions/opt-out': own((member) => {
      // The member is removed with all points and claims. The same account can opt in again later
      // and then starts as a new member.
      members.leave(member);
      return { success: true };
    }),
    'POST /public/rewards/ois': open(({ body }) => {
      const { addresses } = readInput(v.object({ addresses: v.pipe(v.array(Text), v.maxLength(500)) }), body);
      const isMember = (address: string) => {
        // An address that cannot be read counts as not taking part, so one bad entry does not
        // spoil the answer for the others.
        try {
          return members.find(toAccountId(address)) !== undefined;
        } catch {
          return false;
        }
      };
      // The answers stand in the order of the addresses, one for each, duplicates included.
      return { ois: addresses.map(isMember) };
    }),
    'GET /subscriptions/accounts': own((member) => member.accounts),

    'GET /public/seasons/status': open(() => {
      const now = members.now();
      // Gives null for a season that does not exist. After the command that ends the season, for
      // example, the second season is the previous one, and both current and next are null.
      const describe = (season?: { id: string; startDate: number; endDate: number }) =>
        season ? { id: season.id, startDate: toText(season.startDate), endDate: toText(season.endDate) } : null;
      return {
        previous: describe(members.seasons.findLast(({ endDate }) => endDate <= now)),
        current: describe(members.currentSeason()),
        next: describe(members.seasons.find(({ startDate }) => startDate > now)),
      };
    }),
    'GET /public/seasons/:id/meta': open(({ values: [id] }) => {
      const season = findSeason(id!);
      return { ...season, startDate: toText(season.startDate), endDate: toText(season.endDate) };
    }),
    'GET /seasons/:id/state': own((member, { values: [id] }) => {
      const season = findSeason(id!);
      // Events come newest first, so the first is the latest. A member without events in the
      // season gets an answer without updatedAt.
      const [newest] = members.eventsOf(member, season.id);
      return {
        balance: members.balanceOf(member, season.id),
        currentTierId: members.tierOf(member, season).id,
        ...(newest && { updatedAt: toText(newest.updatedAt) }),
      };
    }),
    'GET /seasons/:id/points-events': own((member, { values: [id], query }) =>
      paginate(
        members.eventsOf(member, findSeason(id!).id, query.type).map(({ seasonId: _, ...event }) => ({
          ...event,
          timestamp: toText(event.timestamp),
          updatedAt: toText(event.updatedAt),
        })),
        query.cursor,
      ),
    ),
    'GET /seasons/:id/points-events/last-updated': own((member, { values: [id] }) =>
      lastUpdated(members.eventsOf(member, findSeason(id!).id).map(({ updatedAt }) => updatedAt)),
    ),
    'GET /seasons/:id/active-boosts': own((member, { values: [id] }) => ({
      boosts: members.boostsOf(member, findSeason(id!).id),
    })),
    'GET /seasons/:id/unlocked-rewards': own((member, { values: [id] }) =>
      members.unlockedOf(member, findSeason(id!)).map(({ id: seasonRewardId, unlockedId, rewardType }) => {
        const isClaimed = member.claims.has(unlockedId);
        // Partner rewards show their web address even before the claim, while a code appears for
        // any reward only after it.
        const isPartners = rewardType === 'NANSEN' || rewardType === 'OTHERSIDE';
        const url = `https://${rewardType.toLowerCase()}.example/vornel`;
        return {
          id: unlockedId,
          seasonRewardId,
          claimStatus: isClaimed ? 'CLAIMED' : 'UNCLAIMED',
          expiresAt: null,
          claim: { data: { ...(isPartners && { url }), ...(isClaimed && { code: `TIDE-${seasonRewardId}` }) } },
        };
      }),
    ),
    'POST /public/points-estimate': open(({ body }) => {
      const sent = readInput(v.object({ account: Text, activityContext: v.record(v.string(), v.any()) }), body);
      // The context differs by kind of activity, so it is searched as JSON text: the first
      // usdFeeValue at any depth counts, with or without quotes around the number. If there is
      // none, the fee is 0.
      const fee = /"usdFeeValue":"?([\d.]+)/.exec(JSON.stringify(sent.activityContext))?.[1] ?? '0';
      const member = members.find(
        sent.account.startsWith('eip155:') ? toAccountId(sent.account.split(':')[2]!) : sent.account,
      );
      const season = members.currentSeason();
      // An unknown account, or a time without a season, still gets an estimate, only without
      // boosts.
      const boosts = member && season ? members.boostsOf(member, season.id) : [];
      const bonusBips = boosts.reduce((sum, { boostBips }) => sum + boostBips, 0);
      // Every dollar of fee is worth 100 points before boosts. A fee of 2.50 with 1,000 bips gives
      // 2.5 * 100 * 1.1 = 275.
      return { pointsEstimate: Math.round(Number(fee) * 100 * (1 + bonusBips / 10_000)), bonusBips };
    }),
    'GET /rewards/season-1/tivra-tokens': own((member) => ({
      subscriptionId: member.id,
      amount: TIVRA_AMOUNT.toString(),
    })),
    'POST /wr/rewards/apply-bonus-code': own((member, { body }) =>
      members.applyBonus(member, readInput(v.object({ bonusCode: Text }), body).bonusCode),
    ),
    'POST /wr/rewards/:id/claim': own((member, { values: [id], body }) => {
      // The data can be left out altogether; claim then works with an empty record, which is
      // enough for rewards that ask for nothing.
      const ClaimSchema = v.object({ data: v.optional(v.record(v.string(), v.optional(v.string()))) });
      return claim(member, id!, readInput(ClaimSchema, body).data);
    }),
    'GET /rewards/bonus-code/validate': own((member, { query }) => ({
      valid: query.code?.toUpperCase() === rewardCodes.bonus && !member.bonusCodes.has(rewardCodes.bonus),
    })),

    'GET /subscriptions/referral-details': own((member) => {
      // The member keeps the code even if its owner has left. If the code finds nobody, it is
      // still reported, but the VIP fields read as if there were no VIP.
      const referrer = member.referredByCode ? members.findByCode(member.referredByCode) : undefined;
      return {
        referralCode: member.referralCode,
        totalReferees: member.referees,
        referredByCode: member.referredByCode ?? null,
        isVipReferee: referrer?.isVip ?? false,
        vipReferrer: referrer?.isVip ? { referralCode: referrer.referralCode } : null,
      };
    }),
    'GET /public/referral-code/validate': open(({ query: { code = '' } }) => {
      const friend = members.findByCode(code);
      return { valid: friend !== undefined, isVipCode: friend?.isVip ?? false };
    }),
    'POST /wr/subscriptions/apply-referral': own((member, { body }) =>
      members.applyReferral(member, readInput(v.object({ referralCode: Text }), body).referralCode),
    ),

    'GET /vip/fees': own((member) => {
      // Somebody who is not a VIP gets tier 0 and no fees instead of an error. The fee goes out as
      // text, not as a number.
      const tier = members.vipTierOf(member);
      return tier
        ? { vipTier: tier.tier, fees: { hyperliquid: { builderFeeBips: `${tier.perpsFeeBips}` } } }
        : { vipTier: 0, fees: null };
    }),
    'GET /vip/dashboard': own((member) => {
      const current = members.vipTierOf(member);
      if (!current) return null;
      // Called for tiers other than the current one, so what is not below it must be above. With a
      // volume of $300,000, tier 1 is completed, tier 2 current, and tiers 3 and 4 are locked. The
      // current tier is recognised by identity, as vipTierOf returns an entry of vipTiers itself.
      const statusOf = (tier: number) => (tier < current.tier ? 'completed' : 'locked');
      return {
        tiers: vipTiers.map((tier) => ({ ...tier, status: tier === current ? 'current' : statusOf(tier.tier) })),
        volumeUsd: members.volumeOf(member),
        feesSavedUsd: Number((members.volumeOf(member) * 0.0002).toFixed(2)),
        referralCode: member.referralCode,
        totalReferees: member.referees,
        revenueShareUsd: member.referees * 12.5,
        supportId: `VIP-${member.referralCode}`,
        computedAt: toText(members.now()),
      };
    }),
    'GET /vip/referee-dashboard': own((member) => {
      const referrer = member.referredByCode ? members.findByCode(member.referredByCode) : undefined;
      // Meant for members whom a VIP has invited; whether they are VIPs themselves plays no part.
      if (!referrer?.isVip) return null;
      return {
        referredByCode: referrer.referralCode,
        perpsFeeBips: 8,
        swapFeeBips: 70,
        volumeUsd: members.volumeOf(member),
        feesSavedUsd: Number((members.volumeOf(member) * 0.0002).toFixed(2)),
        endDate: null,
        supportId: `REF-${member.referralCode}`,
      };
    }),
    'GET /vip/equity-multiplier': own((member, { query }) => {
      if (!member.isVip) return null;
      // Takes the last threshold that is reached: 12,000 dollars lead to 1.25, with the next step
      // at 50,000. A negative amount or text that is no number reaches none and gives -1, which is
      // why the index is raised to 0 when the multiplier is read. At the top there is no next
      // entry, and both next fields are null.
      const index = multipliers.findLastIndex(({ equityUsd }) => equityUsd <= Number(query.equityUsd ?? 0));
      const next = multipliers[index + 1];
      const { multiplier } = multipliers[Math.max(index, 0)]!;
      return { multiplier, nextEquityUsd: next?.equityUsd ?? null, nextMultiplier: next?.multiplier ?? null };
    }),
    'GET /vip/transactions': own(vipPage),
    'GET /vip/transactions/last-updated': own((member, request) =>
      lastUpdated(vipPage(member, request).results.map(({ timestamp }) => Date.parse(timestamp))),
    ),
    'GET /benefits/list': own((_, { query }) => ({ benefits: benefits.slice(0, Number(query.limit ?? PAGE)) })),
    'POST /benefits/impression': own(() => null),
    'GET /public/client-version-requirements': open(() => (minimumMobileVersion ? { minimumMobileVersion } : {})),

    'GET /subscriptions/campaigns': own(() =>
      campaigns.list.map((campaign) => ({
        ...campaign,
        startDate: toText(campaign.startDate),
        endDate: toText(campaign.endDate),
      })),
    ),
    'GET /subscriptions/campaigns/:id/status': own((member, { values: [id] }) => campaigns.statusOf(id!, member)),
    'POST /wr/campaigns/:id/opt-in': own((member, { values: [id] }) => campaigns.join(id!, member)),
    'POST /wr/money-account/binding': own((member, { body }) => {
      const { moneyAccountAddress } = readInput(v.object({ moneyAccountAddress: Text }), body);
      // Stored in lower case, because the comparison with other members' accounts is exact.
      const address = moneyAccountAddress.toLowerCase();
      // The member's own binding is left out of the search, so binding the same account again
      // succeeds and a different one replaces it.
      const isTaken = members.list().some((other) => other !== member && other.moneyAccount === address);
      if (isTaken) throw new RequestError(409, 'This money account belongs to another subscription');
      member.moneyAccount = address;
    }),
    ...forCampaign(
      'ondo-gm',
      'ONDO_HOLDING',
      {
        'leaderboard/me': (id, member) => campaigns.ondoPosition(id, member),
        'portfolio/me': (id, member) => campaigns.ondoPortfolio(id, member),
      },
      { leaderboard: (id) => campaigns.ondoLeaderboard(id), deposits: (id) => campaigns.ondoDeposits(id) },
    ),
    'GET /ondo-gm/:id/activity/me': own(async (member, { values: [id], query }) =>
      paginate(await campaigns.ondoActivity(id!, member), query.cursor),
    ),
    'GET /ondo-gm/:id/activity/me/last-updated': own(async (member, { values: [id] }) =>
      lastUpdated((await campaigns.ondoActivity(id!, member)).map(({ timestamp }) => Date.parse(timestamp))),
    ),
    ...forCampaign(
      'perps-trading',
      'PERPS_TRADING',
      { 'leaderboard/me': (id, member) => campaigns.perpsPosition(id, member) },
      { leaderboard: (id) => campaigns.perpsLeaderboard(id), volume: (id) => campaigns.perpsVolume(id) },
    ),
    ...forCampaign(
      'predict-the-pitch',
      'PREDICT_THE_PITCH',
      {
        'leaderboard/me': (id, member) => campaigns.pitchPosition(id, member),
        'positions/me': (id, member) => campaigns.pitchPositions(id, member),
      },
      { leaderboard: (id) => campaigns.pitchLeaderboard(id), 'prize-pool': (id) => campaigns.pitchPrizePool(id) },
    ),
    ...forCampaign(
      'money-account-sweepstakes',
      'MONEY_ACCOUNT_SWEEPSTAKES',
      { 'stats/me': (id, member) => campaigns.sweepstakesStats(id, member) },
      { 'prize-pool': (id) => campaigns.sweepstakesPrizePool(id), 'draw-proof': (id) => campaigns.drawProof(id) },
    ),

    'GET /public/first-predict-on-us': open(async () => {
      // The module for predictions is loaded only when this route is asked.
      const { createPolymarket } = await import('../polymarket');
      // Offers the first five at most, and fewer if fewer are open.
      const marketIds = world.use(createPolymarket).listOpenEventIds().slice(0, 5);
      return {
        amountUsd: STAKE_USD,
        marketIds,
        content: {
          'splashSheet.skip': 'Not now',
          'splashSheet.description': `Choose an outcome, and your first $${STAKE_USD} are on us.`,
          'splashSheet.region': 'Not offered everywhere.',
          'splashSheet.termsApply': 'Terms apply.',
          'tradeConfirm.confirm': 'Place my prediction',
          'tradeConfirm.tradePlaced': 'Prediction placed',
          'tradeConfirm.description': '{amount} on {outcome}',
        },
      };
    }),
    'POST /wr/first-predict-on-us/stake': (request) =>
      inWords(async () => {
        const member = members.readToken(request.headers['rewards-access-token'] as string | undefined);
        const account = await readProof(request);
        if (!account) return isLate();
        // The proven account must be one of the accounts of the member whose token was sent; a
        // proof from a different member or from nobody is refused.
        if (members.find(account) !== member) return refuse(400, 'This account belongs to another subscription');
        const input = v.object({ attemptId: Text, predictAccountAddress: Text });
        const { attemptId, predictAccountAddress } = readInput(input, request.body);
        // A repeated request gets the same payment: the client may have lost the first answer.
        let stake = stakes.get(member.id);
        // Nothing is awaited between the lookup and the entry in the map, so two requests at once
        // cannot both start a payment. One member gets one payment: a later request with another
        // attempt id or wallet receives the first result, including the first attempt id.
        if (!stake) {
          stake = payStake(attemptId, account.split(':')[2]!, predictAccountAddress);
          stakes.set(member.id, stake);
          // Forgets a failed payment so that the next request can try again. This handler hangs on
          // a branch of the promise, so the error still reaches the await below.
          stake.catch(() => stakes.delete(member.id));
        }
        return { body: await stake };
      }),
  });

  const empty: Respond = (request) => {
    const nothing: Record<string, unknown> = {
      '/public/seasons/status': { previous: null, current: null, next: null },
      '/subscriptions/campaigns': [],
      '/benefits/list': { benefits: [] },
      '/public/first-predict-on-us': null,
    };
    // Tests whether the path is listed, not whether its value is truthy, since null is one of the
    // prepared answers. All other paths, such as logging in, work as usual.
    return Object.hasOwn(nothing, request.path) ? { body: nothing[request.path] } : normal(request);
  };

  const memberOf = (account?: string): Member => {
    // The built-in members who lend their codes have no accounts and are passed over, so "newest"
    // means somebody who has really joined.
    const found = account ? members.find(toAccountId(account)) : members.list().findLast(({ accounts }) => accounts[0]);
    if (!found) throw new RequestError(400, 'Nobody has joined with this account');
    return found;
  };

  // Of the scenarios, "normal" is the working programme, "empty" has no seasons, campaigns or
  // benefits to show, and "wrong" gives every request one body whose fields have other types than
  // the routes above send.
  return {
    scenarios: { normal, empty, wrong: () => ({ body: { ois: 'all', balance: 'much', results: 7 } }) },
    pages: ({ path }) => ({ headers: { 'content-type': 'text/plain' }, body: `A page of the rewards: ${path}` }),
    commands: {
      /** Here and below, `account` is an address of the member; without it, the newest member is meant. */
      addPoints: command({
        input: v.object({
          account: Account,
          points: v.number(),
          type: v.optional(v.string(), 'SWAP'),
          description: v.optional(v.string(), ''),
        }),
        // The points go to the running season, since no season is passed on; without one the
        // command fails with a 400. They are credited as given, without any boost.
        run: ({ account, points, ...event }) => members.addPoints(memberOf(account), { ...event, value: points }),
        button: { label: 'Add points to the newest member', example: { points: 1000 } },
      }),
      /** Adds a trade, which counts for points, VIP volume and the perps campaign. */
      addTrade: command({
        input: v.object({
          account: Account,
          type: v.optional(v.picklist(['SWAP', 'PERPS']), 'PERPS'),
          title: v.optional(v.string(), 'ETH long'),
          volumeUsd: v.number(),
          feeUsd: v.optional(v.number(), 1),
          pnlUsd: v.optional(v.number(), 0),
        }),
        // The example trades $30,000 in perps, the default type, which brings 3,000 points.
        run: ({ account, ...trade }) => members.addTrade(memberOf(account), trade),
        button: { label: 'Let the newest member trade', example: { volumeUsd: 30_000, pnlUsd: 900 } },
      }),
      addPrediction: command({
        input: v.object({
          account: Account,
          title: v.string(),
          outcome: v.optional(v.string(), 'Yes'),
          eventId: v.optional(v.string()),
          costUsd: v.number(),
          valueUsd: v.number(),
          isResolved: v.optional(v.boolean(), false),
        }),
        run({ account, ...prediction }) {
          const { predictions } = memberOf(account);
          // Numbered within the member: the first is "prediction-1". The numbers stay distinct
          // because predictions are only appended here.
          const id = `prediction-${predictions.length + 1}`;
          predictions.push({ ...prediction, id, timestamp: members.now() });
        },
      }),
      setMoneyBalance: command({
        input: v.object({ account: Account, dollars: v.number() }),
        run({ account, dollars }) {
          memberOf(account).moneyBalanceUsd = dollars;
        },
      }),
      makeVip: command({
        input: v.object({ account: Account }),
        run({ account }) {
          // The VIP routes read this flag on each request and change at once. The features sent
          // with a token were fixed when it was opened, so a client sees them change only after
          // its next login.
          memberOf(account).isVip = true;
        },
        button: { label: 'Make the newest member a VIP', example: {} },
      }),
      endSeason: command({
        input: v.object({}),
        run() {
          const season = members.currentSeason();
          // The end is not part of a season, so it is over at this very moment. As no other season
          // follows, adding points then fails, while trades are still recorded, only without
          // points.
          if (season) season.endDate = members.now();
        },
        button: { label: 'End the season', example: {} },
      }),
      /** Ends a campaign by its id, such as "perps-trading-running". */
      endCampaign: command({
        input: v.object({ campaign: v.string() }),
        run: ({ campaign }) => campaigns.end(campaign),
        button: { label: 'End a campaign', example: { campaign: 'perps-trading-running' } },
      }),
      /** Names the winners of a campaign; all other participants have lost. */
      nameWinners: command({
        input: v.object({
          campaign: v.string(),
          winners: v.array(v.object({ account: Account, rank: v.number(), prizeUsd: v.number() })),
        }),
        // Each winner's account is resolved to a member first, so an unknown account stops the
        // command before any winner is named.
        run: ({ campaign, winners }) =>
          campaigns.nameWinners(
            campaign,
            winners.map(({ account, ...won }) => ({ ...won, member: memberOf(account) })),
          ),
      }),
      publishDraw: command({
        input: v.object({ campaign: v.string() }),
        run: ({ campaign }) => campaigns.publishDraw(campaign),
      }),
      revokeTokens: command({ input: v.object({}), run: () => members.revokeTokens() }),
      /** Shifts the programme's clock, as if the wallet's clock were wrong. */
      shiftClock: command({
        input: v.object({ seconds: v.number() }),
        // Positive values put the programme ahead. The shift affects the age of proofs as well as
        // which season is running.
        run: ({ seconds }) => members.shiftClock(seconds),
      }),
      setMinimumVersion: command({
        input: v.object({ version: v.optional(v.string()) }),
        run({ version }) {
          // Running the command without a version removes the requirement again.
          minimumMobileVersion = version;
        },
      }),
      /** Reads the member with this referral code; without a code, the member with this account. */
      readMember: command({
        input: v.object({ account: Account, code: v.optional(v.string()) }),
        run({ account, code }) {
          // A code takes precedence over an account. This is also the way to read the built-in
          // members, who have no account to be found by.
          const member = code ? members.findByCode(code) : memberOf(account);
          if (!member) throw new RequestError(400, 'Nobody has this code');
          const { id, accounts, referralCode, referees, claims, campaigns: joined } = member;
          const season = members.currentSeason();
          const points = season ? members.balanceOf(member, season.id) : 0;
          // Turned into a plain object, because a Map would become an empty object in JSON. The
          // joined campaigns are reduced to their ids for the same reason.
          const claimed = Object.fromEntries(claims);
          return { id, accounts, referralCode, referees, points, claims: claimed, campaigns: [...joined.keys()] };
        },
      }),
    },
    notes: () => ({
      'A friend’s code for the rewards': rewardCodes.friend,
      'A VIP’s code for the rewards': rewardCodes.vipFriend,
      'A bonus code for the rewards': rewardCodes.bonus,
    }),
  } satisfies Backend;
}

/**
 * Throws a RangeError for a time that is not a valid date, so callers have to deal with missing
 * times beforehand.
 */
const toText = (time: number) => new Date(time).toISOString();

const refuse = (status: number, message: string, more = {}): Answer => ({ status, body: { message, ...more } });

/**
 * Turns a RequestError from any depth of a handler into an answer with its status and message.
 * Other errors are passed on, so that a fault in the program does not look like a refusal. The
 * await matters: without it a rejected promise would leave the function before the catch could see
 * it.
 */
async function inWords(answer: () => Promise<Answer>): Promise<Answer> {
  try {
    return await answer();
  } catch (error) {
    if (error instanceof RequestError) return refuse(error.status, error.message);
    throw error;
  }
}

/** Cuts a list into pages. The cursor is the index at which the next page starts. */
function paginate<Entry>(entries: Entry[], cursor: string | undefined) {
  const start = Number(cursor ?? 0);
  const end = start + PAGE;
  // With 45 entries the first page gives the cursor "20" and the second "40". The third starts at
  // 40, holds the last 5 and has null as its cursor, which tells the client to stop.
  const has_more = end < entries.length;
  return { results: entries.slice(start, end), has_more, cursor: has_more ? `${end}` : null };
}
