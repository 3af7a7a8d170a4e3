import type { AssetsControllerState } from '@nembra/assets-controller';
import { testWallets } from 'local-world/wallets';
import { WalletViewSelectorsIDs } from '~/components/UI/Tokens/testIds';
import { LoginViewSelectors } from '~/screens/Login/testIds';
import { OnboardingSelectorIDs } from '~/screens/Onboarding/testIds';
import { filesOfWallet } from '~/test/filesOfWallet';
import type { AndroidBundle } from './AndroidBundle';
import { PlayedPhone } from './PlayedPhone';

const WALLET = testWallets.funded;
const ETHER = 'eip155:1/slip44:60';
const DOLLAR = `eip155:1/erc20:0x${'d0'.repeat(20)}` as const;
/** What a screen sets going while its user takes it in still stands between them and their first press. */
const FIRST_LOOK_MS = 2000;

/** The three ends of a start. Each starts the app anew and leaves it there. */
export const START_POINTS = {
  onboarding: (bundle: AndroidBundle) => arrive(new PlayedPhone(bundle), OnboardingSelectorIDs.NEW_WALLET_BUTTON),
  login: async (bundle: AndroidBundle) => openLogin(bundle, await filesAfterUse(bundle)),
  home: async (bundle: AndroidBundle) => unlock(await openLogin(bundle, await filesAfterUse(bundle))),
};

export type StartPoint = keyof typeof START_POINTS;

/** The disk of a wallet that has been open before and holds a token: an empty one has less to do at its start. */
async function filesAfterUse(bundle: AndroidBundle): Promise<Record<string, string>> {
  const files = await filesOfWallet(WALLET);
  await unlock(await openLogin(bundle, files));
  const accountId = JSON.parse(files['persist-AccountsController']!).internalAccounts.selectedAccount;
  const assets: Partial<AssetsControllerState> = {
    assetsBalance: { [accountId]: { [ETHER]: { amount: '1.5' }, [DOLLAR]: { amount: '250' } } },
    assetsInfo: {
      [ETHER]: { type: 'native', symbol: 'ETH', name: 'Ether', decimals: 18 },
      [DOLLAR]: { type: 'erc20', symbol: 'LUSD', name: 'Local Dollar', decimals: 6 },
    },
    assetsPrice: {
      [ETHER]: { price: 2000, currency: 'usd', lastUpdated: Date.now() },
      [DOLLAR]: { price: 1, currency: 'usd', lastUpdated: Date.now() },
    },
  };
  return { ...files, 'persist-AssetsController': JSON.stringify(assets) };
}

function openLogin(bundle: AndroidBundle, files: Record<string, string>): Promise<PlayedPhone> {
  return arrive(new PlayedPhone(bundle, files), LoginViewSelectors.LOGIN_BUTTON_ID);
}

async function unlock(phone: PlayedPhone): Promise<PlayedPhone> {
  phone.views.type(LoginViewSelectors.PASSWORD_INPUT, WALLET.password);
  await phone.pass(100);
  phone.views.press(LoginViewSelectors.LOGIN_BUTTON_ID);
  return arrive(phone, WalletViewSelectorsIDs.ACCOUNT_PICKER);
}

async function arrive(phone: PlayedPhone, testID: string): Promise<PlayedPhone> {
  await phone.waitFor(testID);
  await phone.pass(FIRST_LOOK_MS);
  return phone;
}
