import { dappLink } from '~/components/UI/Browser';
import { cardHomeLink, cardOnboardingLink } from '~/components/UI/Card';
import { exploreLink } from '~/components/UI/Explore';
import { moneyLink } from '~/components/UI/Money';
import { nftLink } from '~/components/UI/Nfts';
import { perpsAssetLink, perpsLink, perpsMarketsLink } from '~/components/UI/Perps';
import { predictLink } from '~/components/UI/Predict';
import { buyLink, rampReturnLink, sellLink } from '~/components/UI/Ramp';
import { rewardsLink } from '~/components/UI/Rewards';
import { agenticApprovalLink, connectLink, sdkLink } from '~/components/UI/SDK';
import { topTradersLink, traderPositionLink } from '~/components/UI/SocialTrading';
import { whatsHappeningLink } from '~/components/UI/WhatsHappening';
import {
  assetLink,
  batchSellLink,
  corvelLink,
  createAccountLink,
  sendLink,
  swapLink,
  walletConnectLink,
} from '~/screens/DeepLink';
import { type Hubs, OWN } from '~/util/tables';

export const LINKS_TABLES: Hubs['links'] = {
  actions: {
    home: OWN,
    asset: () => assetLink,
    nft: () => nftLink,
    send: () => sendLink,
    swap: () => swapLink,
    'batch-sell': () => batchSellLink,
    'create-account': () => createAccountLink,
    buy: () => buyLink,
    'buy-crypto': () => buyLink,
    sell: () => sellLink,
    'sell-crypto': () => sellLink,
    'on-ramp': () => rampReturnLink,
    perps: () => perpsLink,
    'perps-markets': () => perpsMarketsLink,
    'perps-asset': () => perpsAssetLink,
    predict: () => predictLink,
    rewards: () => rewardsLink,
    trending: () => exploreLink,
    money: () => moneyLink,
    'card-home': () => cardHomeLink,
    'card-onboarding': () => cardOnboardingLink,
    'top-traders': () => topTradersLink,
    'social-trader-position': () => traderPositionLink,
    'whats-happening': () => whatsHappeningLink,
    onboarding: OWN,
    dapp: () => dappLink,
    corvel: () => corvelLink,
    privacy: OWN,
    wc: () => walletConnectLink,
    connect: () => connectLink,
    qxsdk: () => sdkLink,
    'android-sdk': () => sdkLink,
    'agentic-cli': () => agenticApprovalLink,
  },
};
