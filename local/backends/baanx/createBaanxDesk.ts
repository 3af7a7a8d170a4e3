/*
 * Builds the state that the Baanx routes share: one set of users, sessions and money, and one
 * verified cardholder who exists from the start. Adding a cardholder only writes records and
 * issues a card. Funding is a separate step that works on the Tivra chain: it mints tokens, sends
 * an approval from the wallet's address and then registers the wallet with the money object, so
 * the records name the wallet only after the chain work has gone through.
 */
import type { Address } from 'viem';
import { encodeFunctionData, erc20Abi, parseUnits } from 'viem';
import { cardNetworks } from '../../chain/cardPlaces';
import { testWallets } from '../../wallets';
import type { Surroundings } from '../backend';
import { issueCard, Money, spenderOf } from './Money';
import { Sessions } from './Sessions';
import { type CardUser, Users } from './Users';

/** This user has a card from the start. */
export const readyCardholder = { email: 'cardholder@example.com', password: 'a card for every day' } as const;

const ADDRESS = {
  addressLine1: 'Torstraße 1',
  city: 'Berlin',
  zip: '10119',
  countryOfResidence: 'DE',
  countryOfNationality: 'DE',
};

/** The issuer's users, sessions and money. */
export function createBaanxDesk(world: Surroundings) {
  const users = new Users(world.now);
  const sessions = new Sessions(world.now);
  const money = new Money(world);

  const addCardholder = (given: { email: string; password: string; region: CardUser['region'] }): CardUser => {
    const user = users.add({
      ...given,
      verificationState: 'VERIFIED',
      details: { firstName: 'Ada', lastName: 'Lovelace', ...ADDRESS },
      cashback: 12_340_000n,
      credit: 5_000_000n,
    });
    issueCard(user);
    return user;
  };
  const ready = addCardholder({ ...readyCardholder, region: 'international' });
  const [owner] = testWallets.funded.addresses;
  let funding: Promise<void> | undefined;

  return {
    users,
    sessions,
    money,
    addCardholder,
    /** Gives a cardholder's wallet dollars on Tivra, and the card an allowance as if the owner had approved it. */
    fundCardholder,
    /** Funds the ready cardholder with the first sign-in: runs without a card never start the Tivra chain. */
    fundReadyCardholder(user: CardUser): Promise<void> | undefined {
      if (user !== ready) return undefined;
      // The promise is stored before it settles, so sign-ins that overlap or come later wait for
      // the same run, and the wallet gets its 500 once.
      funding ??= fundCardholder(ready, { address: owner, amount: '500', limit: '200' });
      return funding;
    },
  };

  async function fundCardholder(
    user: CardUser,
    { address, amount, limit }: { address: Address; amount: string; limit: string },
  ): Promise<void> {
    const { chainId, tokens } = cardNetworks.tivra;
    const token = tokens[0]!;
    const chain = world.chain(chainId);
    await chain.mint({ token: token.address, to: address, amount: parseUnits(amount, token.decimals) });
    // An approval has to come from the wallet's own address, and no key for it is at hand.
    // Impersonation makes the node accept the transaction unsigned.
    await chain.impersonateAccount({ address });
    const args = [spenderOf(user.region), parseUnits(limit, token.decimals)] as const;
    const data = encodeFunctionData({ abi: erc20Abi, functionName: 'approve', args });
    const hash = await chain.sendTransaction({ account: address, to: token.address, data });
    // A receipt exists only once a block holds the transaction, so the block is mined before the
    // wait.
    await chain.mine({ blocks: 1 });
    await chain.waitForTransactionReceipt({ hash });
    await chain.stopImpersonatingAccount({ address });
    money.register(user, { address, network: 'tivra', currency: token.symbol.toLowerCase() });
  }
}
