/*
 * Describes the card's chains to the app, using the contracts and tokens of the local world. EVM
 * chains are generated from the card networks under `eip155:` keys, and Solana is added by hand
 * with its own spenders and no balance scanner. `{world}` stays in the text as a literal
 * placeholder.
 */
import { SolScope } from '@nembra/primitives';
import { cardContracts, cardNetworks, cardSpendersOnSolana } from '../../../chain/cardPlaces';
import { foreignAssets } from '../../../chain/foreignAssets';

/**
 * These belong to the Solana token; the callback for the EVM tokens below declares the same names
 * again for its own.
 */
const { address, symbol, name, decimals } = foreignAssets.solanaDollar;

/** Card flags, with the tokens, spenders and allowance scanner of the local chains. */
export const cardFlags = {
  cardFeature: {
    chains: {
      ...Object.fromEntries(
        Object.values(cardNetworks).map(({ chainId, tokens }) => [
          `eip155:${chainId}`,
          {
            tokens: tokens.map(({ address, symbol, name, decimals }) => ({
              address,
              symbol,
              name,
              decimals,
              enabled: true,
            })),
            tuzoConnectAddresses: { global: cardContracts.global, us: cardContracts.us },
            balanceScannerAddress: cardContracts.scanner,
          },
        ]),
      ),
      [SolScope.Mainnet]: {
        tokens: [{ address, symbol, name, decimals, enabled: true }],
        tuzoConnectAddresses: { global: cardSpendersOnSolana.international, us: cardSpendersOnSolana.us },
      },
    },
    constants: { accountsApiUrl: '{world}/accounts' },
    arrivalEnabled: true,
    immersve: {
      fundingChannelId: 'local-funding-channel',
      cardProgramId: 'local-card-program',
      spenderAddress: cardContracts.immersve,
    },
  },
};
