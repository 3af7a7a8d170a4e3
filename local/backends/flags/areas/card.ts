import { cardContracts, cardNetworks } from '../../../chain/cardPlaces';

/** The card, with the tokens, spenders and the scanner of the local chains. */
export const cardFlags = {
  cardFeature: {
    chains: Object.fromEntries(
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
    constants: { accountsApiUrl: '{world}/accounts' },
    arrivalEnabled: true,
    immersve: {
      fundingChannelId: 'local-funding-channel',
      cardProgramId: 'local-card-program',
      spenderAddress: cardContracts.immersve,
    },
  },
};
