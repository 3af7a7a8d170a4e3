import type { Address } from 'viem';
import { getContractAddress } from 'viem/utils';
import { baseDollar } from './cardPlaces';
import { localAddress } from './keys';
import { type LocalToken, stablecoins, tokens } from './tokens';

/** Registers the others. The same on each chain that has a lending pool. */
export const LENDING_REGISTRY = localAddress('registry of the lending pool');

/** The pool to lend to and to borrow from. */
export const LENDING_POOL = getContractAddress({ from: LENDING_REGISTRY, nonce: 1n });
/** Opens the pool for tokens. */
export const LENDING_CONFIGURATOR = getContractAddress({ from: LENDING_REGISTRY, nonce: 2n });

/** In whole tokens of each kind: without borrowers no lender would earn. */
export const LENT_BY_OTHERS = 10_000_000;
export const BORROWED_BY_OTHERS = 7_000_000;

/** What the pool takes, and the receipt that a lender gets for each. */
export type LentToken = { token: LocalToken; receipt: LocalToken };

export const lentTokens: Readonly<Record<number, readonly LentToken[]>> = {
  1: [tokens.dollar, stablecoins.usdt].map((token, index) => lent(token, index, 'Ethereum')),
  8453: [lent(baseDollar, 0, 'Base')],
};

function lent(token: LocalToken, index: number, network: string): LentToken {
  const receipt = {
    address: receiptAddress(index),
    name: `Aave ${network} ${token.symbol}`,
    symbol: `a${network.slice(0, 3)}${token.symbol}`,
    decimals: token.decimals,
  };
  return { token, receipt };
}

/** For each token are created the receipt and two tokens that stand for debts. */
function receiptAddress(index: number): Address {
  return getContractAddress({ from: LENDING_CONFIGURATOR, nonce: BigInt(1 + 3 * index) });
}
