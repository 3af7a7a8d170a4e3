import type { Address } from 'viem';
import { getContractAddress } from 'viem/utils';
import { baseDollar } from './cardPlaces';
import { localAddress } from './keys';
import { type LocalToken, stablecoins, tokens } from './tokens';

/** The registry of the lending contracts, with the same address on each chain that has a pool. */
export const LENDING_REGISTRY = localAddress('registry of the lending pool');

/** The pool for lending and borrowing. */
export const LENDING_POOL = getContractAddress({ from: LENDING_REGISTRY, nonce: 1n });
/** The contract that adds tokens to the pool. */
export const LENDING_CONFIGURATOR = getContractAddress({ from: LENDING_REGISTRY, nonce: 2n });

/** Deposits and debts of other users, in whole tokens: without borrowers, lending would earn nothing. */
export const LENT_BY_OTHERS = 10_000_000;
export const BORROWED_BY_OTHERS = 7_000_000;

/** A token that the pool accepts, and the receipt token for lenders. */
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

/** The address of a receipt token. The pool creates three contracts for each token: the receipt and two debt tokens. */
function receiptAddress(index: number): Address {
  return getContractAddress({ from: LENDING_CONFIGURATOR, nonce: BigInt(1 + 3 * index) });
}
