import type { AssetsControllerState } from '@nembra/assets-controller';
import { testWallets } from 'local-world/wallets';
import { WalletViewSelectorsIDs } from '~/components/UI/Tokens/testIds';
import { LoginViewSelectors } from '~/screens/Login/testIds';
import { OnboardingSelectorIDs } from '~/screens/Onboarding/testIds';
import { filesOfWallet } from '~/test/filesOfWallet';
import type { AndroidBundle } from './AndroidBundle';
import { SimulatedAndroid } from './SimulatedAndroid';

const WALLET = testWallets.funded;
const ETHER = 'eip155:1/slip44:60';
const DOLLAR = `eip155:1/erc20:0x${'d0'.repeat(20)}` as const;
/** The work that a screen starts in its first moments also delays the user's first press. */
const FIRST_LOOK_MS = 2000;

export type StartPoint = 'onboarding' | 'login' | 'home';
type Start = (bundle: AndroidBundle, beforeStart?: () => void) => Promise<SimulatedAndroid>;

/**
 * Starts the app and waits until it shows the named screen. For "login" and "home", an earlier start prepares the
 * files.
 */
export const START_POINTS: Record<StartPoint, Start> = {
  async onboarding(bundle, beforeStart) {
    beforeStart?.();
    return arrive(new SimulatedAndroid(bundle), OnboardingSelectorIDs.NEW_WALLET_BUTTON);
  },
  async login(bundle, beforeStart) {
    const files = await filesAfterUse(bundle);
    beforeStart?.();
    return openLogin(bundle, files);
  },
  home: async (bundle, beforeStart) => unlock(await START_POINTS.login(bundle, beforeStart)),
};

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

function openLogin(bundle: AndroidBundle, files: Record<string, string>): Promise<SimulatedAndroid> {
  return arrive(new SimulatedAndroid(bundle, files), LoginViewSelectors.LOGIN_BUTTON_ID);
}

async function unlock(phone: SimulatedAndroid): Promise<SimulatedAndroid> {
  phone.views.type(LoginViewSelectors.PASSWORD_INPUT, WALLET.password);
  await phone.pass(100);
  phone.views.press(LoginViewSelectors.LOGIN_BUTTON_ID);
  return arrive(phone, WalletViewSelectorsIDs.ACCOUNT_PICKER);
}

async function arrive(phone: SimulatedAndroid, testID: string): Promise<SimulatedAndroid> {
  await phone.waitFor(testID);
  await phone.pass(FIRST_LOOK_MS);
  return phone;
}
