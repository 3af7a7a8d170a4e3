import { ToastSeverity, toast } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import {
  getErrorKey,
  getVornInviterPolicy,
  registerVornWallet,
  signVornMessage,
  type VornInviterPolicy,
} from '~/util/vorn';

type NewWallet = { wallet: string; inviter: string; policy?: VornInviterPolicy };

/** Registers a wallet that has just been made. Never fails: after a refusal the home and the menu offer it again. */
export async function registerNewWallet({ wallet, inviter, policy }: NewWallet): Promise<void> {
  // Under rules that nobody has seen, going without an inviter might bind the wallet to the root for good.
  if (!policy && !inviter) return;
  try {
    const knownPolicy = policy ?? (await getVornInviterPolicy());
    await registerVornWallet({ wallet, inviter, policy: knownPolicy, signMessage: signVornMessage });
  } catch (error) {
    toast({
      title: strings('vorn_registration.not_yet'),
      description: strings(getErrorKey(error)),
      severity: ToastSeverity.Warning,
    });
  }
}
