import { testWallets } from 'local-world/wallets';
import { Notification } from '~/components/UI/Notification';
import { ConfirmRoot } from '~/screens/Confirmations';
import { CONFIRMATION_SCREENS } from '~/screens/Confirmations/routes';
import { addPayingAccount } from './addPayingAccount';
import { type Feature, renderFeature } from './renderFeature';

/** Opens a feature's screens with the confirmation screens above them, in a new wallet with a funded account. */
export async function openPayingWallet(feature: Feature = {}, account?: Parameters<typeof addPayingAccount>[0]) {
  const app = await renderFeature(withConfirm(feature), testWallets.new);
  return { app, ...(await addPayingAccount(account)) };
}

export function withConfirm(feature: Feature): Feature {
  const hosts = (
    <>
      {feature.hosts}
      <ConfirmRoot />
      <Notification />
    </>
  );
  return { ...feature, rootScreens: { ...feature.rootScreens, ...CONFIRMATION_SCREENS }, hosts };
}
