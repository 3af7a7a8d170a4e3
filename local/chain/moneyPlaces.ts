import { localAddress } from './keys';
import { payTokens } from './payPlaces';
import type { LocalToken } from './tokens';

/** The chain of the money accounts. */
export const MONEY_CHAIN_ID = 143;
export const kusd = payTokens[MONEY_CHAIN_ID]![0]!;

/** The savings vault and its helpers. */
export const moneyContracts = {
  vault: localAddress('money vault'),
  teller: localAddress('money teller'),
  accountant: localAddress('money accountant'),
  lens: localAddress('money lens'),
} as const;

/** The shares of the vault. */
export const vaultShares: LocalToken = {
  address: moneyContracts.vault,
  name: 'Vault kUSD',
  symbol: 'vkUSD',
  decimals: 6,
};
