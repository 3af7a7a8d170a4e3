import {
  type CardDelegationSettings,
  type CardHomeData,
  type CardProviderId,
  CardStatus,
  CardType,
  emptyCardHomeData,
  getDefaultCardControllerState,
} from '@nembra/card-controller';
import { moneyContracts } from 'local-world/addresses';
import { expect, it } from 'vitest';
import { stateWithAssets, toAssetsState } from '~/test/assetsState';
import { selectMoneyNembraCardMode } from './selectMoneyCardState';

const chainId = 'eip155:143';
const { accountant, lens, teller, vault } = moneyContracts;
const card = {
  id: '1',
  status: CardStatus.ACTIVE,
  type: CardType.VIRTUAL,
  lastFour: '4242',
  holderName: '',
  isFreezable: true,
};
const delegationSettings: CardDelegationSettings = {
  networks: [
    {
      network: 'monad',
      chainId: '143',
      delegationContract: teller,
      environment: 'production',
      tokens: { vkusd: { address: vault, symbol: 'vkUSD', decimals: 6 } },
    },
  ],
};

const showCardOf = (activeProviderId: CardProviderId, home: Partial<CardHomeData>) =>
  selectMoneyNembraCardMode(
    stateWithAssets(toAssetsState([]), {
      controllers: {
        CardController: {
          ...getDefaultCardControllerState(),
          activeProviderId,
          isAuthenticated: true,
          cardHomeData: { ...emptyCardHomeData(), ...home },
          cardHomeDataStatus: 'success',
        },
        KeyringController: {
          keyrings: [{ type: 'HD Key Tree', accounts: [], metadata: { id: 'phrase', name: '' } }],
        },
        MoneyAccountController: {
          moneyAccounts: { one: { address: teller, options: { entropy: { id: 'phrase' } } } },
        },
        RemoteFeatureFlagController: {
          remoteFeatureFlags: {
            cardFeature: { chains: { [chainId]: { tokens: [{ address: vault, symbol: 'vkUSD' }] } } },
            moneyEnableMoneyAccount: { enabled: true, minimumVersion: '0.0.0' },
            moneyAccountVaultConfig: {
              accountantAddress: accountant,
              boringVault: vault,
              lensAddress: lens,
              tellerAddress: teller,
              chainId: '0x8f',
            },
          },
        },
      },
    }),
  );

it('offers to link a card only if its issuer accepts the money account', () => {
  expect(showCardOf('baanx', { card, delegationSettings })).toBe('link');
  expect(showCardOf('immersve', { card })).toBeUndefined();
  // An application with this issuer does not end in a card that could be linked.
  expect(showCardOf('immersve', { actions: [{ type: 'enable_card' }] })).toBeUndefined();
});
