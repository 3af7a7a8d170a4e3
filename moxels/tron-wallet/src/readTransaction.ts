import { type Asset, type ChainAccount, describe, type Plan } from '@nembra/chain-moxel';
import { bytesToHex } from '@noble/hashes/utils';
import { fromWord, toAddress } from './addresses';
import type { CallResult, Node } from './node';
import { describeMostFee, ENERGY_MARGIN_PERCENT, priceBandwidth, priceEnergy } from './planPayment';
import { readBytes } from './protobuf';
import { say } from './texts';
import { coin, type Tokens, toTokenId } from './tokens';
import { type Call, CONTRACT, countBytes, limitFee, readCall, readRawData, readTransfer } from './transactions';

/** Changes who may sign for the account. */
const CHANGE_OF_CONTROL = 46;
/** These contracts stake, unstake or vote with the owner's coins, and pay no one else. */
const OWN_STAKE: readonly number[] = [
  CONTRACT.vote,
  CONTRACT.claimRewards,
  CONTRACT.stake,
  CONTRACT.unstake,
  CONTRACT.claim,
];
const TRANSFER = 'a9059cbb';
const APPROVE = '095ea7b3';
/** Other approval methods of tokens: "increaseApproval" and "increaseAllowance". */
const PERMISSIONS = [APPROVE, 'd73dd623', '39509351'];
const WORD = 64;
/**
 * Used for a trade whose approval is not confirmed yet: it fails early in the simulation, which shows too little
 * energy.
 */
const USUAL_TRADE_ENERGY = 200_000n;
/** More than any real balance. */
const UNLIMITED = 2n ** 128n;

/**
 * Finds the effect of a transaction from its bytes. The effect of a contract call is only simulated by the node: that
 * is enough for a trade whose limits are checked, but not for a request of a site.
 */
export async function readTransaction(
  { node, tokens }: { node: Node; tokens: Tokens },
  { text, account, isFromSite = false }: { text: string; account: ChainAccount; isFromSite?: boolean },
): Promise<Plan> {
  const unsigned = text.toLowerCase();
  const { contract, memo, feeLimit, hasMore } = readRawData(unsigned);
  if (toAddress(readBytes(contract.value, 1)) !== account.address) throw new Error('This account is not asked to sign');
  const [resources, prices] = await Promise.all([node.fetchResources(account.address), node.fetchPrices()]);
  const plan: Plan = {
    unsigned,
    sends: [],
    fee: priceBandwidth({ unsigned, resources, prices }),
    ...(memo.length > 0 && { memo: new TextDecoder().decode(memo) }),
    unread: hasMore ? [say('hasMore')] : [],
  };

  if (contract.kind === CONTRACT.transfer) {
    const { to, amount } = readTransfer(contract);
    const { isOpen } = await node.fetchAccount(to);
    return {
      ...plan,
      sends: [{ asset: coin, amount, address: to }],
      ...(!isOpen && {
        fee: priceBandwidth({ unsigned, resources, prices, opensAccount: true }),
        costs: [{ label: say('opensAccount'), amount: prices.openAccount }],
      }),
    };
  }
  if (contract.kind === CHANGE_OF_CONTROL) return { ...plan, unread: [...plan.unread!, say('handsOver')] };
  if (contract.kind !== CONTRACT.call) {
    const unread = [...plan.unread!, say('unknownKind')];
    if (OWN_STAKE.includes(contract.kind)) return { ...plan, unread };
    // Some contract types pay coins to others, and the amount is not read here.
    const { coins } = await node.fetchAccount(account.address);
    return { ...plan, exposes: [{ asset: coin, amount: coins }], unread };
  }

  const call = readCall(contract, feeLimit);
  const tried = await node.call({ ...call, data: bytesToHex(call.data) });
  const done = await describeCall(tokens, call, tried, isFromSite);
  const isWaiting = tried.hasFailed && !isFromSite && tried.energy < USUAL_TRADE_ENERGY;
  const energyFee = priceEnergy(isWaiting ? USUAL_TRADE_ENERGY : tried.energy, resources, prices);
  const isLimited = energyFee > feeLimit;
  // Trading services set far too high energy limits, so the limit is reduced. A site's transaction is signed
  // unchanged or not at all.
  const needed = (tried.energy * prices.energy * (100n + ENERGY_MARGIN_PERCENT)) / 100n;
  const limit = isFromSite || tried.hasFailed || feeLimit < needed ? feeLimit : needed;
  const mostFee = plan.fee + priceEnergy(limit / prices.energy, resources, prices);
  return {
    ...plan,
    ...(limit < feeLimit && { unsigned: limitFee(unsigned, limit) }),
    mostFee,
    sends: [...(call.coins > 0n ? [{ asset: coin, amount: call.coins, address: call.contract }] : []), ...done.sends],
    receives: done.receives,
    allows: done.allows,
    fee: plan.fee + (isLimited ? feeLimit : energyFee),
    // The limit covers only the energy.
    details: [...done.details, describeMostFee(limit + BigInt(countBytes(unsigned)) * prices.byte)],
    unread: [
      ...plan.unread!,
      ...(call.tokens > 0n ? [say('oldTokens')] : []),
      ...(tried.hasFailed ? [say('wouldFail')] : []),
      ...done.unread,
    ],
  };
}

type Done = Required<Pick<Plan, 'sends' | 'receives' | 'allows' | 'details' | 'unread'>>;

async function describeCall(
  tokens: Tokens,
  { owner, contract, coins, data }: Call,
  tried: CallResult,
  isFromSite: boolean,
): Promise<Done> {
  const hex = bytesToHex(data);
  const details = [{ label: say('contract'), value: contract }];
  const nothing: Done = { sends: [], receives: [], allows: [], details, unread: [] };
  const [asset] = await tokens.find([toTokenId(contract)]);
  // The method's selector is followed by two words: the address and the amount. The contract could read longer data
  // differently.
  const [method, words] = [hex.slice(0, 8), hex.slice(8)];
  const isPlain = coins === 0n && words.length === 2 * WORD;
  const isPermission = PERMISSIONS.includes(method);
  if (asset && (isPermission || (isPlain && method === TRANSFER))) {
    // Tokens accept an approval with additional data, and read missing data as zeros.
    const padded = words.padEnd(2 * WORD, '0');
    const [party, amount] = [fromWord(padded.slice(0, WORD)), BigInt(`0x${padded.slice(WORD, 2 * WORD)}`)];
    if (!isPermission) return { ...nothing, sends: [{ asset, amount, address: party }] };
    const details = [...nothing.details, ...describeAllowance(asset, party, amount)];
    const unread = isPlain && method === APPROVE ? [] : [say('callsContract')];
    return { ...nothing, details, allows: [{ asset, amount, address: party }], unread };
  }
  const own = tried.transfers.filter(({ from, to }) => from !== to && (from === owner || to === owner));
  const idOf = ({ token }: CallResult['transfers'][number]) => (token ? toTokenId(token) : coin.id);
  const known = [coin, ...(await tokens.find([...new Set(own.map(idOf))]))];
  const movements = (side: 'from' | 'to') =>
    own.flatMap((one) => {
      const moved = known.find(({ id }) => id === idOf(one));
      return one[side] === owner && moved ? [{ asset: moved, amount: one.amount }] : [];
    });
  const isAllNamed = own.every((one) => known.some(({ id }) => id === idOf(one)));
  const [sends, receives] = [movements('from'), movements('to')];
  // A call that spends nothing could still be an approval to spend later.
  const isTrade = !isFromSite && isAllNamed && !asset && (coins > 0n || sends.length > 0);
  return { ...nothing, sends, receives, unread: isTrade ? [] : [say('callsContract')] };
}

function describeAllowance(asset: Asset, spender: string, amount: bigint) {
  const text = amount === 0n ? say('nothing') : say('upTo', { amount: describe(asset, amount) });
  return [
    { label: say('allowance'), value: spender },
    { label: asset.symbol, value: amount >= UNLIMITED ? say('unlimited', { symbol: asset.symbol }) : text },
  ];
}
