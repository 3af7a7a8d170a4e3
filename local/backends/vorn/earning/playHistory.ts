/*
 * Fills the local back end with a past for one funded test wallet, partly in memory and partly on
 * the local chain. Joins and purchases go into the referral tree and the programme first, then the
 * past days are settled from them. After that the wallet gets its tokens and stakes some of them
 * through real contract calls. The steps build on each other, so their order matters.
 */
import { VORN_STAKING_ABI, VORN_TOKEN_ABI } from '@nembra/vorn-protocol';
import type { Hex } from 'viem';
import { encodeFunctionData, getAddress, parseUnits } from 'viem/utils';
import { accountOf } from '../../../chain/keys';
import { VORN_CHAIN_ID, vornPlaces, vornTokens } from '../../../chain/vornTokens';
import { testWallets } from '../../../wallets';
import type { Surroundings } from '../../backend';
import { callContract } from '../callContract';
import type { createProgramme } from '../programme/createProgramme';
import { type ReferralTree, VORN_ROOT_WALLET } from '../ReferralTree';
import { DAY_MS } from './Ledger';

/**
 * The oldest purchase below is 29 days old, so each one falls inside this span.
 */
const DAYS = 30;
const IN_WALLET = { vorn: '4340.5', usdt: '620', wld: '212.4', zelk: '9600' } as const;
const [wallet] = testWallets.funded.addresses;
const dollars = (amount: number) => parseUnits(String(amount), vornTokens.usdt.decimals);
const whole = (amount: string) => parseUnits(amount, vornTokens.vorn.decimals);

/** The wallet's team: invited members and their own invitees, with their purchases in dollars. */
const TEAM: { name: string; inviter?: string; bought: number; daysAgo: number }[] = [
  { name: 'ada', bought: 900, daysAgo: 27 },
  { name: 'ben', bought: 400, daysAgo: 24 },
  { name: 'cleo', bought: 0, daysAgo: 0 },
  { name: 'dan', inviter: 'ada', bought: 1500, daysAgo: 20 },
  { name: 'eve', inviter: 'dan', bought: 600, daysAgo: 12 },
];

/** Creates a month of history for the ready wallet: orders, a team, settled days and a stake. */
export async function playHistory(
  world: Surroundings,
  tree: ReferralTree,
  programme: ReturnType<typeof createProgramme>,
): Promise<void> {
  // One reading of the clock serves every purchase, so their distances in days stay exact.
  const now = world.now();
  tree.join({ wallet, inviterWallet: VORN_ROOT_WALLET, mode: 'OPTIONAL' });
  for (const [amount, daysAgo] of [
    [1200, 29],
    [900, 18],
  ] as const) {
    programme.recordPast(wallet, dollars(amount), now - daysAgo * DAY_MS);
  }
  // Inviters stand before their invitees in TEAM, so they are in the tree when an invitee joins.
  // Eve ends up three levels below the wallet: ada, dan, eve.
  for (const { name, inviter, bought, daysAgo } of TEAM) {
    const member = memberOf(name);
    tree.join({ wallet: member, inviterWallet: inviter ? memberOf(inviter) : getAddress(wallet), mode: 'OPTIONAL' });
    // A member with 0 bought, such as cleo, joins the tree but gets no purchase, and the daysAgo
    // is ignored.
    if (bought) programme.recordPast(member, dollars(bought), now - daysAgo * DAY_MS);
  }
  // Everything above runs before the first await, so a caller that doesn't wait still finds the
  // joins and purchases in place.
  await programme.earning.settlePast(DAYS);
  await stake(world);
}

async function stake(world: Surroundings): Promise<void> {
  const chain = world.chain(VORN_CHAIN_ID);
  const { address: token } = vornTokens.vorn;
  const { staking } = vornPlaces;
  for (const [name, amount] of Object.entries(IN_WALLET)) {
    const { address, decimals } = vornTokens[name as keyof typeof IN_WALLET];
    await chain.mint({ token: address, to: wallet, amount: parseUnits(amount, decimals) });
  }
  const send = async (to: Hex, data: Hex) => {
    const hash = await chain.sendTransaction({ account: wallet, to, data, gas: 500_000n });
    // A reverted transaction still has a receipt, so the status has to be checked. Waiting here
    // also keeps the calls in order.
    const { status } = await chain.waitForTransactionReceipt({ hash });
    if (status !== 'success') throw new Error('The history of the funded wallet could not be played');
  };
  const reward = (amount: string) =>
    callContract(world, 'keeper', {
      contract: 'VornStaking',
      to: staking,
      functionName: 'addReward',
      args: [wallet, whole(amount)],
    });
  // Lets the node accept transactions from the wallet without its key, so it must precede the
  // first send.
  await chain.impersonateAccount({ address: wallet });
  // The staking contract needs this allowance before it can take the 2500 tokens.
  await send(
    token,
    encodeFunctionData({ abi: VORN_TOKEN_ABI, functionName: 'approve', args: [staking, whole('2500')] }),
  );
  await send(staking, encodeFunctionData({ abi: VORN_STAKING_ABI, functionName: 'stake', args: [whole('2500')] }));
  await reward('24.67');
  await send(staking, encodeFunctionData({ abi: VORN_STAKING_ABI, functionName: 'compound' }));
  // Added after the compound, so this amount isn't part of it.
  await reward('4.276943');
  await send(
    staking,
    encodeFunctionData({
      abi: VORN_STAKING_ABI,
      functionName: 'enableAutoCompound',
      args: [1n, BigInt((7 * DAY_MS) / 1000)],
    }),
  );
  await chain.stopImpersonatingAccount({ address: wallet });
}

const memberOf = (name: string) => accountOf(`vorn team ${name}`).address;
